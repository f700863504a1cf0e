// A stand-in for the chat service, on the loopback interface: the families that are connected hear each other in their
// public channel, zone and guild, whisper to each other, and meet in rooms.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace LocalServices {

class ChatServer {
 public:
  // Port 0 takes a free one.
  explicit ChatServer(int32_t port = 0);
  ChatServer(const ChatServer&) = delete;
  ~ChatServer();

  int32_t Port() const;
  std::string Address() const;  // "host:port"

 private:
  class Family;
  struct Service;
  const std::unique_ptr<Service> service_;
};

}  // namespace LocalServices
