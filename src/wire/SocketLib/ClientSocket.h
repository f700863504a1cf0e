// The client's side of a connection to a zone server.
#pragma once

#include "wire/SocketLib/IStreamSocket.h"

namespace SocketLib::ClientSocket {

// Looks the host up at once; an unknown one is an Error. Exactly one of the handlers runs, on the I/O thread.
void Connect(std::string_view ip, int32_t port, Func<void(std::shared_ptr<StreamSocket::IStreamSocket>)> onConnect,
             Func<void(SocketError)> onConnectFail);

}  // namespace SocketLib::ClientSocket
