// A connection between client and zone server: message bodies go in and come out
// whole and in order. Its end closes it; both sides have a class of their own.
#pragma once

#include <memory>
#include <string>

#include "base/Func.h"
#include "wire/SocketLib/SocketData.h"
#include "wire/SocketLib/SocketError.h"

namespace SocketLib::StreamSocket {

class IStreamSocket {
 public:
  virtual ~IStreamSocket() = default;

  // The handlers run on the I/O thread. Messages that come before they are set are kept for them. The end is reported once, after all
  // received messages; a close by either side is Success.
  virtual void OnReceive(Func<void(SocketData)> handler) = 0;
  virtual void OnDisconnect(Func<void(SocketError)> handler) = 0;

  // Asks for the end; caller is for the log. The end itself is reported as any other.
  virtual void Disconnect(std::string_view caller) = 0;
  virtual bool IsConnected() const = 0;

  // type names the packet's class in messages. A body that the other side would refuse is an ArgumentError; after the
  // end it is logged and dropped.
  virtual void Send(const SocketData& data, std::string_view type) = 0;

  // A few small buffers for received bodies, which owners give back.
  virtual size_t SocketDataPoolLength() const = 0;
  virtual SocketData SocketDataPop() = 0;
  virtual void SocketDataPush(SocketData data) = 0;

  // The system's number of the socket.
  virtual std::string SocketHandle() const = 0;
};

}  // namespace SocketLib::StreamSocket
