/*
 * Opens connections for the client and gives its stream socket rules of its own: a limit on the
 * frames it sends, a filter on the ids it takes and a small pool of receive buffers. When a
 * connect succeeds, the stream is wrapped, started and handed to the caller. Buffers go from the
 * pool to the frame reader and on to the receive handler, and return only if their owner pushes
 * them back.
 */
#include "wire/SocketLib/ClientSocket.h"

#include <mutex>

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/PacketList.h"
#include "wire/SocketLib/FramedSocket.h"

namespace SocketLib {
namespace {

constexpr StreamSocket::FramedSocket::Texts kTexts{"ClientStreamSocket", "socket disconnecting. {0}", "socket disconnected. {0}"};
constexpr size_t kPoolSize = 4;

class ClientStreamSocket final : public StreamSocket::FramedSocket {
 public:
  explicit ClientStreamSocket(TcpStream&& stream) : FramedSocket(static_cast<TcpStream&&>(stream), kTexts) {}
  // Stops here, while the pool, its lock and the overrides still exist: a handler on the I/O
  // thread may be using them.
  ~ClientStreamSocket() override { Stop(); }

  void Disconnect(std::string_view caller) override {
    Logger::Log::Info(kTexts.Logger, "Disconnect {0}", caller);
    FramedSocket::Disconnect(caller);
  }

  void Send(const SocketData& data, std::string_view type) override {
    Check(data, type);
    // The header counts too, so the longest body is 8196 - 6 = 8190 bytes.
    const size_t size = data.size() + SocketHeader::Size;
    if (size > SocketInfo::DefaultSendBufferSize)
      throw ArgumentError(Format("Packet size exceed limit. {0} - {1} > {2}", type, size, SocketInfo::DefaultSendBufferSize));
    if (CanSend(type)) SendFrame(data);
  }

  size_t SocketDataPoolLength() const override {
    std::lock_guard guard(lock_);
    return pool_.size();
  }

  SocketData SocketDataPop() override {
    std::lock_guard guard(lock_);
    // An empty pool isn't an error: the caller gets a new buffer, marked so that a later push can
    // keep it.
    if (pool_.empty()) return SocketData(0, 0, true);
    SocketData data = std::move(pool_.back());
    pool_.pop_back();
    return data;
  }

  void SocketDataPush(SocketData data) override {
    if (!data || !data.CanPool()) return;
    data.Reset();
    std::lock_guard guard(lock_);
    // With four buffers in the pool a fifth is simply freed with its handle.
    if (pool_.size() < kPoolSize) pool_.push_back(std::move(data));
  }

 private:
  SocketData NewBuffer() override { return SocketDataPop(); }
  // The client raises these for itself; a server that sends one is after handlers that aren't meant for it.
  bool Accepts(uint16_t msg) const override { return !Packet::PacketList::IsClientInternal(msg); }

  mutable std::mutex lock_;
  std::vector<SocketData> pool_;
};

}  // namespace

void ClientSocket::Connect(std::string_view ip, int32_t port, Func<void(std::shared_ptr<StreamSocket::IStreamSocket>)> onConnect,
                           Func<void(SocketError)> onConnectFail) {
  if (!onConnect) throw ArgumentNullError("onConnect");
  if (!onConnectFail) throw ArgumentNullError("onConnectFail");
  // A server on this machine may listen on either address.
  ConnectTcp(
      ip == "127.0.0.1" || ip == "::1" ? "localhost" : ip, port,
      [onConnect = std::move(onConnect)](TcpStream&& stream) {
        Logger::Log::Info("ClientSocket", "ConnectAsync {0}", stream.Peer());
        auto socket = std::make_shared<ClientStreamSocket>(std::move(stream));
        // The stream needs its callbacks before the caller sees the socket. Messages that come
        // before the caller sets a handler are held.
        socket->Start();
        onConnect(std::move(socket));
      },
      [onConnectFail = std::move(onConnectFail)](SocketError error) {
        Logger::Log::Error("Socket", "Error - Not Connected : {0}", NameOf(error));
        onConnectFail(error);
      });
}

}  // namespace SocketLib
