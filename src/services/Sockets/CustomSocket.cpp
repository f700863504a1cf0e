/*
 * Resolves host names, which may block, and runs a TCP connection for text lines, which doesn't.
 * The owner drives it through Update: this polls until the connect has ended, and in later calls
 * sends what is left over, reads, and passes on complete lines. A connection that fails after
 * construction goes through End, which records the reason and closes the socket.
 */
#include "services/Sockets/CustomSocket.h"

#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/udp.hpp>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"

namespace ClientLib::Sockets {

using asio::ip::tcp;

namespace {

// Whether a packet would find a way out; none is sent.
bool IsReachable(asio::io_context& context, const asio::ip::address& address) {
  asio::ip::udp::socket socket(context);
  asio::error_code error;
  socket.open(address.is_v6() ? asio::ip::udp::v6() : asio::ip::udp::v4(), error);
  // Connecting a UDP socket only picks a route and a local address, so it fails at once if there
  // is none.
  if (!error) socket.connect({address, 1}, error);
  return !error;
}

}  // namespace

Str ResolveAddress(std::string_view host) {
  asio::error_code error;
  if (const auto address = asio::ip::make_address(host, error); !error) return address.to_string();
  asio::io_context context;
  const auto found = tcp::resolver(context).resolve(host, "", error);
  if (error) throw base::Error(error.message());
  Str address;
  for (auto& entry : found) {
    const auto each = entry.endpoint().address();
    if (each.is_v6() && IsReachable(context, each)) return each.to_string();
    // Kept as a fallback while the loop goes on, since a reachable IPv6 address later in the list
    // still wins.
    if (address.IsNull() && each.is_v4()) address = each.to_string();
  }
  return address;
}

struct CustomSocket::Connection {
  asio::io_context context;
  tcp::socket socket{context};
  asio::error_code error = asio::error::would_block;  // until the connect has ended
  char received[DefaultReceiveBufferSize];
};

CustomSocket::CustomSocket(std::string_view address, int32_t port, Func<void(std::string_view)> log)
    : connection_(new Connection), log_(std::move(log)) {
  asio::error_code error;
  const tcp::endpoint endpoint(asio::ip::make_address(address, error), static_cast<uint16_t>(port));
  // The cast keeps 16 bits, so 65616 would turn into port 80; the comparison rejects it, and
  // negative numbers too.
  if (!error && endpoint.port() != port) error = asio::error::invalid_argument;
  if (!error) connection_->socket.open(endpoint.protocol(), error);
  if (error) {
    delete connection_;
    throw base::Error(error.message());
  }
  // The handler runs only inside the poll in Update, on the caller's thread, so the error needs no
  // lock.
  connection_->socket.async_connect(endpoint, [connection = connection_](const asio::error_code& result) { connection->error = result; });
}

CustomSocket::~CustomSocket() {
  Disconnect();
  delete connection_;
}

CustomSocket::State CustomSocket::Update(const Func<void(std::string_view)>& onLine) {
  auto& [context, socket, error, received] = *connection_;
  if (state_ == State::Connecting) {
    context.poll();
    if (error == asio::error::would_block) return state_;
    if (!error) socket.set_option(tcp::no_delay(true), error);
    // Without this, the reads and writes below would wait for the peer instead of giving
    // would_block.
    if (!error) socket.non_blocking(true, error);
    if (error) {
      End(error.message(), "Connect");
    } else {
      state_ = State::Connected;
    }
    return state_;
  }
  Flush();
  // A peer that never stops sending must not hold up the frame.
  for (int i = 0; i < 16 && state_ == State::Connected; ++i) {
    // Sixteen reads of up to 65540 bytes take at most 1048640 bytes per call; the rest waits for
    // the next one.
    const size_t size = socket.read_some(asio::buffer(received), error);
    if (error == asio::error::would_block || error == asio::error::try_again) break;
    if (error) {
      // A peer's orderly close also arrives here, as an end-of-file error.
      End(error.message(), "ProcessReceive");
    } else {
      TakeLines({received, size}, onLine);
    }
  }
  return state_;
}

void CustomSocket::TakeLines(std::string_view received, const Func<void(std::string_view)>& onLine) {
  // Received as "ab\ncd" and then "e\n", the text gives the lines "ab" and "cde"; "cd" waits in
  // partOfLine_ between the calls.
  for (size_t end; (end = received.find('\n')) != received.npos; received.remove_prefix(end + 1)) {
    partOfLine_ += received.substr(0, end);
    // Converted only when the line is whole, so a character split between two reads is joined
    // first.
    onLine(ToUtf8(ToUtf16(partOfLine_)));
    partOfLine_.clear();
  }
  partOfLine_ += received;
  if (partOfLine_.size() > MaxLineSize) End(Format("A line is longer than {0} bytes.", MaxLineSize), "ProcessReceive");
}

void CustomSocket::Send(std::string_view line) {
  // The line feed counts too, so 8195 bytes is the longest line accepted.
  if (line.size() + 1 > DefaultSendBufferSize) throw ArgumentError("The line is longer than the send buffer.");
  if (state_ != State::Connected) return;
  toSend_ += line;
  toSend_ += '\n';
  Flush();
}

void CustomSocket::Flush() {
  while (!toSend_.empty() && state_ == State::Connected) {
    asio::error_code error;
    // The socket may take only some of the bytes; just those are erased, and the rest keeps its
    // order.
    toSend_.erase(0, connection_->socket.write_some(asio::buffer(toSend_), error));
    if (error == asio::error::would_block || error == asio::error::try_again) return;
    if (error) {
      if (log_) log_(Format("Event_ProcessSend SocketError - {0} {1}", error.message(), true));
      End(error.message(), "Event_ProcessSend");
    }
  }
}

void CustomSocket::Disconnect() {
  asio::error_code ignored;
  // The state stays Connected until a later read or write fails and calls End.
  if (state_ == State::Connected) connection_->socket.shutdown(tcp::socket::shutdown_both, ignored);
}

void CustomSocket::End(Str error, std::string_view caller) {
  // Set first, as the loops in Update and Flush stop on it.
  state_ = State::Disconnected;
  error_ = std::move(error);
  if (log_) log_(Format("Event_Disconnect First call {0} {1}", caller, error_));
  asio::error_code ignored;
  connection_->socket.close(ignored);
}

}  // namespace ClientLib::Sockets
