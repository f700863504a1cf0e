/*
 * Accepts the server's connections, wraps each in a started socket and hands it to the accept
 * handler. On top of the framed base, the server's socket refuses bodies that reach the protocol's
 * limit, logs large ones and counts what it sends. It has no pool, so each received frame gets a
 * new buffer.
 */
#include "wire/SocketLib/ListenSocket.h"

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "wire/SocketLib/FramedSocket.h"
#include "wire/SocketLib/PacketStatistics.h"

namespace SocketLib {
namespace {

constexpr StreamSocket::FramedSocket::Texts kTexts{"ServerStreamSocket", "socket is disconnecting {0}", "socket is disconnected {0}"};

class ServerStreamSocket final : public StreamSocket::FramedSocket {
 public:
  explicit ServerStreamSocket(TcpStream&& stream) : FramedSocket(static_cast<TcpStream&&>(stream), kTexts) {}
  // Stops here because the base has no NewBuffer of its own: a read handled after this class is
  // gone would have none to call.
  ~ServerStreamSocket() override { Stop(); }

  void Disconnect(std::string_view caller) override {
    Logger::Log::Error(kTexts.Logger, "Disconnect - {0}", caller);
    FramedSocket::Disconnect(caller);
  }

  void Send(const SocketData& data, std::string_view type) override {
    Check(data, type);
    if (data.size() >= SocketHeader::LimitByteSize_1mb) throw ArgumentError(Format("Packet size exceeded 1MB. {0}", type));
    // Logged from 8190 bytes on, as 8190 + 6 = 8196, but still sent.
    if (data.size() + SocketHeader::Size >= SocketInfo::DefaultSendBufferSize)
      Logger::Log::Error("StreamSocket", "Packet Size Over SendBuffer size {0} : {1}", type, data.size());
    if (!CanSend(type)) return;
    // Counted after CanSend, so that messages dropped at the end of a connection stay out of the
    // statistics.
    StreamSocket::PacketStatistics::Add(data.Msg(), type, data.size());
    SendFrame(data);
  }

  // A server keeps no buffers.
  size_t SocketDataPoolLength() const override { return 0; }
  SocketData SocketDataPop() override { throw NotImplementedError(); }
  void SocketDataPush(SocketData) override { throw NotImplementedError(); }

 private:
  SocketData NewBuffer() override { return SocketData(0); }
};

}  // namespace

// Defined here and not in the header, where TcpListener is only declared and the unique_ptr
// couldn't delete it.
ListenSocket::ListenSocket() = default;
ListenSocket::~ListenSocket() = default;

void ListenSocket::OnAccept(Func<void(std::shared_ptr<StreamSocket::IStreamSocket>)> handler) { onAccept_ = std::move(handler); }

void ListenSocket::Init(int32_t port) {
  listener_ = std::make_unique<TcpListener>(
      port, SocketInfo::DefaultBacklog,
      [onAccept = onAccept_](TcpStream&& stream) {
        auto socket = std::make_shared<ServerStreamSocket>(std::move(stream));
        socket->Start();
        if (onAccept) onAccept(std::move(socket));
      },
      [](SocketError) { Logger::Log::Error("Socket", "Accept SocketError"); });
}

int32_t ListenSocket::Port() const { return listener_ ? listener_->Port() : 0; }

void ListenSocket::Disconnect() { listener_.reset(); }

}  // namespace SocketLib
