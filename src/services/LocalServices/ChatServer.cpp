/*
 * Runs the chat service on a thread of its own. Service accepts connections and makes a Family for
 * each, which reads a line, turns it into a packet, calls the handler for it and listens again;
 * answers are queued and written one batch at a time. A connection first has to give its name, and
 * only then is it among `families`, where chat, whispers and rooms find it. All handlers run on
 * that one thread, so neither the families nor the rooms need a lock.
 */
#include "services/LocalServices/ChatServer.h"

#include <algorithm>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/read_until.hpp>
#include <asio/write.hpp>
#include <thread>
#include <vector>

#include "base/Format.h"
#include "services/Chat/Messages.h"
#include "services/Chat/Packets.h"
#include "services/LocalServices/ChatRooms.h"
#include "services/Sockets/CustomSocket.h"
#include "services/Sockets/Lines.h"

namespace LocalServices {

using namespace ChatService::Interface;
using asio::ip::tcp;

namespace {

constexpr char kSeparator = ',';
constexpr int32_t kPublicChannels[] = {1, 2, 3};
constexpr size_t kMostUnsent = 1 << 20;  // for one that doesn't read

}  // namespace

struct ChatServer::Service {
  // Declared first and so destroyed last, as the acceptor and the sockets of the families depend
  // on it.
  asio::io_context context;
  tcp::acceptor acceptor;
  std::vector<std::shared_ptr<Family>> families;  // that have entered
  ChatRooms rooms;
  std::thread thread;

  explicit Service(int32_t port);
  void Accept();
  Family* Find(const Str& name) const;
};

// The connection of a family. All of it runs on the service's thread.
class ChatServer::Family : public std::enable_shared_from_this<Family> {
 public:
  Family(Service& service, tcp::socket socket) : service_(service), socket_(std::move(socket)) {}

  const Str& Name() const { return who_.FamilyName; }
  void Listen() {
    // The handler holds a shared pointer, which keeps the connection alive while a read is
    // pending, even when it isn't among `families`.
    const auto heard = [self = shared_from_this()](const asio::error_code& error, size_t size) {
      // `size` counts the line break: "abc\n" gives 4, and Hear gets the 3 bytes before it. After
      // an error Hear isn't called, so `size` is not used then.
      if (error || !self->Hear({self->received_.data(), size - 1})) return self->Leave();
      // Erased after Hear, whose line is a view into this buffer. Bytes that came after the line
      // stay for the next round.
      self->received_.erase(0, size);
      self->Listen();
    };
    // The size given to the buffer is the longest line allowed; a longer one ends in an error, and
    // with it the connection.
    asio::async_read_until(socket_, asio::dynamic_buffer(received_, ClientLib::Sockets::CustomSocket::DefaultSendBufferSize), '\n', heard);
  }
  void Leave() {
    // True just once for a connection that has entered. Without the check, an old connection that
    // ends late would take the family out of the room that it joined by its new one.
    if (std::erase(service_.families, shared_from_this()) > 0) service_.rooms.Leave(Name());
    Close();
  }
  void Write(std::string_view line) {
    // Gathered here while a write is under way, because `sending_` must not change until that
    // write is done.
    unsent_ += line;
    unsent_ += '\n';
    if (unsent_.size() > kMostUnsent) return Close();
    // `sending_` is empty only when nothing is being written, so two writes never overlap on the
    // socket.
    if (sending_.empty()) Flush();
  }
  template <class Packet>
  void Send(const Packet& packet) {
    Write(ClientLib::Sockets::WriteLine(packet, kSeparator));
  }

  // Handlers of its packets. The first one that counts is PACKET_CS_ENTER, with its name.
  void OnPacketReceive(const PACKET_CS_ENTER& packet) {
    if (packet.FamilyName.empty() || !Name().empty()) return Close();
    // It comes anew before its last connection is known to be lost.
    if (const auto former = service_.Find(packet.FamilyName)) former->Leave();
    who_ = packet;
    // From here on others can find it by name, and Leave has something to undo.
    service_.families.push_back(shared_from_this());
    // The list of channels is sent unasked, ahead of the channel that the family is in.
    OnPacketReceive(PACKET_CS_CHANNEL_LOAD());
    Send(PACKET_SC_CHANNEL_CHANGE{channel_});
    service_.rooms.Leave(Name());  // it may still believe to be in one
  }
  void OnPacketReceive(const PACKET_CS_PING&) { Send(PACKET_SC_PING()); }
  void OnPacketReceive(const PACKET_CS_CHANNEL_LOAD&) {
    PACKET_SC_CHANNEL_LOAD answer;
    for (const int32_t channel : kPublicChannels) answer.Channels.Add(channel);
    Send(answer);
  }
  void OnPacketReceive(const PACKET_CS_CHANGE_CHANNEL_PUBLIC& packet) {
    if (std::ranges::find(kPublicChannels, packet.Channel) == std::end(kPublicChannels))
      return Send(PACKET_SC_STATUS_CODE{PACKET_SC_STATUS_CODE::EStatusCode::ChannelChangeFail});
    channel_ = packet.Channel;
    Send(PACKET_SC_CHANNEL_CHANGE{channel_});
  }
  void OnPacketReceive(const PACKET_CS_CHANGE_CHANNEL& packet) {
    if (packet.Type == EChannelType::Zone) who_.Field = packet.ChannelName;
    if (packet.Type == EChannelType::Guild) who_.GuildName = packet.ChannelName;
  }
  void OnPacketReceive(const PACKET_CS_CHAT& packet) {
    const PACKET_SC_CHAT message{packet.Type, Name(), packet.Message, packet.Guid};
    // The sender is compared with itself, too, and so gets its own message back, unless it has no
    // zone or guild to speak in.
    for (const auto& each : service_.families)
      if (each->IsWith(*this, packet.Type)) each->Send(message);
  }
  void OnPacketReceive(const PACKET_CS_CHAT_DIRECT& packet) {
    const auto target = service_.Find(packet.TargetName);
    if (!target) return Send(PACKET_SC_DIRECT_CHAT{false, packet.TargetName, Name(), EMessage::Message::NotFound});
    const PACKET_SC_DIRECT_CHAT message{true, packet.TargetName, Name(), packet.Message};
    Send(message);
    // One who whispers to itself gets the line once.
    if (target != this) target->Send(message);
  }
  // Takes the packets for which there is no handler of their own above, since an exact overload is
  // preferred to this template.
  void OnPacketReceive(const auto& ofRooms) { service_.rooms.OnPacketReceive(Name(), ofRooms); }

 private:
  // False if it makes no sense.
  bool Hear(std::string_view line) {
    using ClientLib::Sockets::ReadLine;
    // A line that can't be read, or a handler that throws, ends this connection and not the thread
    // that serves them all.
    try {
      // Before it has a name, a connection can do nothing but enter; afterwards it can't enter
      // again. A line with another packet gives an empty call, and so false.
      const auto call =
          Name().empty()
              ? ReadLine<Family, PACKET_CS_ENTER>(line, kSeparator)
              : ReadLine<Family, PACKET_CS_PING, PACKET_CS_CHAT, PACKET_CS_CHAT_DIRECT, PACKET_CS_CHANNEL_LOAD,
                         PACKET_CS_CHANGE_CHANNEL_PUBLIC, PACKET_CS_CHANGE_CHANNEL, PACKET_CS_ROOM_LOAD, PACKET_CS_ROOM_SEARCH,
                         PACKET_CS_ROOM_CHAT, PACKET_CS_ROOM_CREATE, PACKET_CS_ROOM_ENTER, PACKET_CS_ROOM_LEAVE,
                         PACKET_CS_ROOM_ENTER_REQUEST, PACKET_CS_ROOM_ENTER_RESPONSE, PACKET_CS_ROOM_INVITE_REQUEST,
                         PACKET_CS_ROOM_INVITE_RESPONSE, PACKET_CS_ROOM_KICK_OUT, PACKET_CS_ROOM_MASTER_CHANGE>(line, kSeparator);
      if (call) call(*this);
      return static_cast<bool>(call);
    } catch (const std::exception&) {
      return false;
    }
  }
  bool IsWith(const Family& other, EChannelType channel) const {
    switch (channel) {
      case EChannelType::World:
        return channel_ == other.channel_;
      case EChannelType::Zone:
        // Empty names don't match each other, or all families without a zone would hear one
        // another. The same holds for guilds.
        return !who_.Field.empty() && who_.Field == other.who_.Field;
      case EChannelType::Guild:
        return !who_.GuildName.empty() && who_.GuildName == other.who_.GuildName;
      default:
        return false;
    }
  }
  void Flush() {
    // Takes all that has gathered as one batch. When nothing has, `sending_` is left empty, which
    // lets the next Write start anew.
    sending_ = std::exchange(unsent_, {});
    if (sending_.empty()) return;
    asio::async_write(socket_, asio::buffer(sending_), [self = shared_from_this()](const asio::error_code& error, size_t) {
      if (!error) self->Flush();
    });
  }
  // Ends its pending reads, and with them its stay.
  void Close() {
    asio::error_code ignored;
    // This form reports an error instead of throwing, and it may be called for a socket that is
    // closed already.
    socket_.close(ignored);
  }

  Service& service_;
  tcp::socket socket_;
  PACKET_CS_ENTER who_;
  int32_t channel_ = kPublicChannels[0];
  std::string received_, unsent_, sending_;
};

ChatServer::Service::Service(int32_t port)
    : acceptor(context, {asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}),
      rooms([this](const Str& name, std::string_view line) {
        // Looked up for each line, so rooms hold names and not connections, which may be replaced
        // meanwhile.
        Family* family = Find(name);
        if (family) family->Write(line);
        return family != nullptr;
      }) {
  Accept();
}

void ChatServer::Service::Accept() {
  acceptor.async_accept([this](const asio::error_code& error, tcp::socket socket) {
    if (!error) std::make_shared<Family>(*this, std::move(socket))->Listen();
    // Asks for the next connection also after a failed one. The chain ends when the context is
    // stopped.
    Accept();
  });
}

// The pointer is borrowed: it holds only as long as the family stays in `families`.
ChatServer::Family* ChatServer::Service::Find(const Str& name) const {
  const auto found = std::ranges::find(families, name, [](const auto& family) { return family->Name(); });
  return found == families.end() ? nullptr : found->get();
}

ChatServer::ChatServer(int32_t port) : service_(new Service(port)) {
  // Started after the service is complete. If the port can't be taken, the constructor throws
  // before there is a thread to join.
  service_->thread = std::thread([this] { service_->context.run(); });
}

ChatServer::~ChatServer() {
  // The thread has to end before the service is destroyed, as its handlers use it. Handlers that
  // are still waiting are dropped without being run.
  service_->context.stop();
  service_->thread.join();
}

// Asked of the acceptor, since with port 0 the system has chosen the number.
int32_t ChatServer::Port() const { return service_->acceptor.local_endpoint().port(); }
std::string ChatServer::Address() const { return Format("127.0.0.1:{0}", Port()); }

}  // namespace LocalServices
