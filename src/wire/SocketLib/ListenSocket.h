// The server's side: accepts connections on a port, on IPv4.
#pragma once

#include <memory>

#include "wire/SocketLib/IStreamSocket.h"

namespace SocketLib {

class TcpListener;

class ListenSocket {
 public:
  ListenSocket();
  ~ListenSocket();

  // The handler of new connections, which runs on the I/O thread. Set it before Init.
  void OnAccept(Func<void(std::shared_ptr<StreamSocket::IStreamSocket>)> handler);
  // Listens; port 0 takes a free one.
  void Init(int32_t port);
  int32_t Port() const;
  // Accepts no more.
  void Disconnect();

 private:
  Func<void(std::shared_ptr<StreamSocket::IStreamSocket>)> onAccept_;
  std::unique_ptr<TcpListener> listener_;
};

}  // namespace SocketLib
