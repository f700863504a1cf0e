// The rooms of the chat service's stand-in. Public ones are open to all; into a private one its master lets families that
// ask, and any member invites. A family is in one room at a time, and known by its name.
#pragma once

#include <map>
#include <string_view>

#include "base/Func.h"
#include "services/Chat/Packets.h"

namespace LocalServices {

class ChatRooms {
 public:
  // `send` gives a family a line. False if it isn't connected.
  explicit ChatRooms(Func<bool(const Str& family, std::string_view line)> send) : send_(std::move(send)) {}

  // Handlers of a family's requests.
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_LOAD& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_SEARCH& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_CHAT& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_CREATE& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_ENTER& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_LEAVE&) { Leave(who); }
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_ENTER_REQUEST& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_ENTER_RESPONSE& answer);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_INVITE_REQUEST& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_INVITE_RESPONSE& answer);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_KICK_OUT& request);
  void OnPacketReceive(const Str& who, const ChatService::Interface::PACKET_CS_ROOM_MASTER_CHANGE& request);

  // Says so also to a family that is in no room.
  void Leave(Str who);

 private:
  using Status = ChatService::Interface::PACKET_SC_STATUS_CODE::EStatusCode;
  struct Room : ChatService::Interface::PACKET_SC_ROOM_LOAD::Room {
    Seq<Str> Asking{empty}, Invited{empty}, Removed{empty};
  };

  template <class Packet>
  bool Tell(const Str& family, const Packet& packet) const;
  void Tell(const Str& family, Status status) const;
  template <class Packet>
  void TellAll(const Room& room, const Packet& packet) const;
  Room* Find(int32_t handle);
  Room* RoomOf(const Str& family);
  // Where `who` is the master and `member` another member; null, and told why, if it isn't so.
  Room* RoomToRule(const Str& who, const Str& member);
  void Join(Room& room, const Str& who);
  void SetMaster(Room& room, const Str& who);

  const Func<bool(const Str& family, std::string_view line)> send_;
  std::map<int32_t, Room> rooms_;  // by handle
  int32_t lastHandle_ = 0;
};

}  // namespace LocalServices
