// A TCP connection that carries bytes. All connections share one I/O thread; their
// handlers run on it and so must only hand work on.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/Func.h"
#include "wire/SocketLib/SocketError.h"

namespace SocketLib {

class TcpStream {
 public:
  enum class Operation { Receive, Send };  // in which the connection ended
  using OnBytes = Func<void(std::string_view bytes)>;
  using OnEnd = Func<void(SocketError error, Operation operation)>;

  TcpStream() noexcept = default;
  TcpStream(TcpStream&&) noexcept = default;
  TcpStream& operator=(TcpStream&&) = delete;
  ~TcpStream();

  // Once, before the rest. The end is reported once; a close by the peer or by us is Success.
  void Start(OnBytes onBytes, OnEnd onEnd);
  // Asks for the next bytes: each call leads to one of `onBytes`, so an owner that isn't ready lets the peer wait.
  void Receive();
  // Copies the bytes. They are sent in the order of the calls, from any thread.
  void Send(std::string_view head, std::string_view body = {});
  // Ends the connection after a last attempt to send the waiting bytes.
  void Close(SocketError reason = SocketError::Success);
  // Ends the connection without a report: from now on no handler runs, and a running one has returned, unless that one
  // calls this. Don't hold a lock here that a handler takes. The destructor does the same.
  void Stop();
  // Runs a task on the I/O thread, in order with the handlers and never after Stop.
  void Post(Func<void()> task);

  // The system's number of the socket, and the peer's address with its port.
  const std::string& Handle() const;
  const std::string& Peer() const;

  struct Core;
  explicit TcpStream(std::shared_ptr<Core> core) noexcept : core_(static_cast<std::shared_ptr<Core>&&>(core)) {}

 private:
  std::shared_ptr<Core> core_;
};

// Looks the host up at once (an Error if there is no such host), then tries its addresses in order, those of IPv6
// first, until one connects. Exactly one of the handlers runs, on the I/O thread.
void ConnectTcp(std::string_view host, int32_t port, Func<void(TcpStream&&)> onConnect, Func<void(SocketError)> onFail);

// Accepts connections to a port of this machine.
class TcpListener {
 public:
  // Port 0 takes a free one. Throws Error if the port can't be had.
  TcpListener(int32_t port, int32_t backlog, Func<void(TcpStream&&)> onAccept, Func<void(SocketError)> onFail);
  // Waits as TcpStream::Stop does.
  ~TcpListener();
  int32_t Port() const;

  struct Core;

 private:
  std::shared_ptr<Core> core_;
};

}  // namespace SocketLib
