/*
 * Carries whole messages between a TcpStream and the handlers of the socket's owner. Received
 * bytes pass through the frame reader to Deliver, which calls the receive handler or holds the
 * message until there is one. While messages are held no new read is requested, and the end isn't
 * reported. Handlers are set by tasks posted to the I/O thread, so they and the held messages need
 * no lock.
 */
#include "wire/SocketLib/FramedSocket.h"

#include <cerrno>
#include <utility>

#include "base/Errors.h"
#include "foundation/Logger/Log.h"

namespace SocketLib::StreamSocket {

using Logger::Log::Error;
using Logger::Log::Fatal;

void FramedSocket::Start() {
  stream_.Start([this](std::string_view bytes) { Received(bytes); },
                [this](SocketError error, TcpStream::Operation operation) { Ended(error, operation); });
  stream_.Receive();
}

void FramedSocket::OnReceive(Func<void(SocketData)> handler) {
  stream_.Post([this, handler = std::move(handler)] {
    onReceive_ = handler;
    // With nothing held, reading wasn't paused, and a Receive here would put a second read beside
    // the pending one.
    if (!handler || held_.empty()) return;
    for (SocketData& data : std::exchange(held_, {})) Deliver(std::move(data));
    // The connection may have ended while messages were held; its end was kept back until they
    // were delivered.
    if (ended_) {
      ReportEnd();
    } else {
      stream_.Receive();
    }
  });
}

void FramedSocket::OnDisconnect(Func<void(SocketError)> handler) {
  stream_.Post([this, handler = std::move(handler)] {
    onDisconnect_ = handler;
    if (ended_) ReportEnd();
  });
}

void FramedSocket::Disconnect(std::string_view) {
  // The exchange lets only the first of several callers, on whatever threads, close the stream.
  if (!ended_ && !disconnecting_.exchange(true)) stream_.Close();
}

void FramedSocket::Check(const SocketData& data, std::string_view type) {
  if (!data) throw ArgumentNullError("data");
  if (!data.Msg()) throw ArgumentError(Format("Packet Message Id is 0. type name : {0}", type));
}

bool FramedSocket::CanSend(std::string_view type) const {
  if (ended_) {
    Error("StreamSocket", texts_.Disconnected, type);
  } else if (disconnecting_) {
    Error("StreamSocket", texts_.Disconnecting, type);
  } else {
    return true;
  }
  return false;
}

void FramedSocket::SendFrame(const SocketData& data) {
  uint8_t header[SocketHeader::Size];
  SocketHeader::Serialize(header, static_cast<uint32_t>(data.size()), data.Msg());
  stream_.Send({reinterpret_cast<const char*>(header), sizeof header}, data.view());
}

void FramedSocket::Received(std::string_view bytes) {
  const bool sound = frames_.Feed(
      bytes, [this] { return NewBuffer(); }, [this](SocketData data) { Deliver(std::move(data)); });
  if (!sound) {
    Error("StreamSocket", "A frame of {0} bytes or more was announced: the connection ends.", SocketHeader::LimitByteSize_1mb);
    // The reason makes this end an error for the disconnect handler, where a plain close would be
    // Success.
    return stream_.Close(static_cast<SocketError>(EMSGSIZE));
  }
  // With frames on hold the peer waits too.
  if (held_.empty()) stream_.Receive();
}

void FramedSocket::Deliver(SocketData data) {
  if (!Accepts(data.Msg())) {
    Error("StreamSocket", "A message with the id {0} came, which never travels: dropped.", data.Msg());
    return;
  }
  if (!onReceive_) {
    held_.push_back(std::move(data));
    return;
  }
  try {
    // An exception costs only this message: the frames behind it in the same read are still
    // delivered.
    onReceive_(std::move(data));
  } catch (const std::exception& error) {
    Fatal("StreamSocket", "OnReceive Error {0}", error.what());
  }
}

void FramedSocket::Ended(SocketError error, TcpStream::Operation operation) {
  if (error != SocketError::Success) {
    if (operation == TcpStream::Operation::Send) {
      Fatal(texts_.Logger, "Event_ProcessSend SocketError - {0} {1}", NameOf(error), true);
    } else {
      Error(texts_.Logger, "Event_ProcessReceive error {0}", NameOf(error));
    }
  }
  error_ = error;
  ended_ = true;
  ReportEnd();
}

void FramedSocket::ReportEnd() {
  if (!onDisconnect_ || !held_.empty()) return;
  // Taken out before it runs, so that a handler hears of the end only once.
  const auto handler = std::exchange(onDisconnect_, nullptr);
  handler(error_);
}

}  // namespace SocketLib::StreamSocket
