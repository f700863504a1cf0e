// A TCP connection that carries lines of UTF-8 text. Nothing happens behind its
// owner's back: it connects, sends and receives inside the calls made to it, and
// none of them waits.
#pragma once

#include <string>
#include <string_view>

#include "base/Func.h"
#include "base/Str.h"

namespace ClientLib::Sockets {

// The host's first IPv6 address if this machine has such a network, else its first
// IPv4 address, else nothing. Throws Error when the name can't be resolved.
Str ResolveAddress(std::string_view host);

class CustomSocket {
 public:
  static constexpr size_t DefaultSendBufferSize = 8196, DefaultReceiveBufferSize = 65540;
  // A longer line ends the connection.
  static constexpr size_t MaxLineSize = 1 << 20;
  enum class State : uint8_t { Connecting, Connected, Disconnected };

  // Starts to connect to a numeric address; throws Error if that isn't possible.
  CustomSocket(std::string_view address, int32_t port, Func<void(std::string_view)> log = {});
  CustomSocket(const CustomSocket&) = delete;
  CustomSocket& operator=(const CustomSocket&) = delete;
  ~CustomSocket();

  // To be called in every frame. Lines come without their line feed, and only in
  // the calls after the one that reported the connection.
  State Update(const Func<void(std::string_view)>& onLine);
  // Adds the line feed. Bytes that don't go out at once follow in later updates, in
  // order; without a connection the line is dropped. ArgumentError if it is longer
  // than the send buffer.
  void Send(std::string_view line);
  // The next update reports the end.
  void Disconnect();
  bool IsConnected() const noexcept { return state_ == State::Connected; }
  // Why it ended.
  const Str& Error() const noexcept { return error_; }

 private:
  struct Connection;

  void Flush();
  void TakeLines(std::string_view received, const Func<void(std::string_view)>& onLine);
  void End(Str error, std::string_view caller);

  Connection* connection_;
  State state_ = State::Connecting;
  std::string toSend_, partOfLine_;
  Func<void(std::string_view)> log_;
  Str error_;
};

}  // namespace ClientLib::Sockets
