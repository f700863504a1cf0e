/*
 * Keeps the chat rooms and carries out the requests of families, answering by lines through
 * `send_`. Each handler finds a room, by its handle or by who is in it, checks what the family may
 * do, and then changes the room through Join, Leave or SetMaster, which tell those concerned.
 * Asking, Invited and Removed of a room remember who may come in by consent and who may not come
 * back. There is no locking, so all calls must come from one thread.
 */
#include "services/LocalServices/ChatRooms.h"

#include <algorithm>

#include "services/Sockets/Lines.h"

namespace LocalServices {

using namespace ChatService::Interface;
using Response = PACKET_SC_ROOM_RESPONSE;
using Update = PACKET_SC_ROOM_UPDATE;
using Request = PACKET_SC_ROOM_REQUEST;

static constexpr int32_t kMostMembers = 100, kLongestPage = 100;

template <class Packet>
bool ChatRooms::Tell(const Str& family, const Packet& packet) const {
  // The result is that of `send_`, false for a family that isn't connected; OnPacketReceive for
  // invitations relies on it.
  return send_(family, ClientLib::Sockets::WriteLine(packet, ','));
}
void ChatRooms::Tell(const Str& family, Status status) const { Tell(family, PACKET_SC_STATUS_CODE{status}); }
template <class Packet>
void ChatRooms::TellAll(const Room& room, const Packet& packet) const {
  for (const Str& member : room.MemberNames) Tell(member, packet);
}

ChatRooms::Room* ChatRooms::Find(int32_t handle) {
  const auto found = rooms_.find(handle);
  return found == rooms_.end() ? nullptr : &found->second;
}
ChatRooms::Room* ChatRooms::RoomOf(const Str& family) {
  // The first match is the only one, as Join refuses whoever is in a room already.
  for (auto& [handle, room] : rooms_)
    if (room.MemberNames.Contains(family)) return &room;
  return nullptr;
}
ChatRooms::Room* ChatRooms::RoomToRule(const Str& who, const Str& member) {
  Room* room = RoomOf(who);
  const bool isMaster = room && room->MasterName == who;
  if (isMaster && member != who && room->MemberNames.Contains(member)) return room;
  // A master who names himself or a stranger gets NotFoundMember. Anyone else, also one without a
  // room, gets OnlyMaster.
  Tell(who, isMaster ? Status::NotFoundMember : Status::OnlyMaster);
  return nullptr;
}

// Coming and going.

void ChatRooms::Join(Room& room, const Str& who) {
  // All checks come before the first change, so a refused family leaves the room as it was.
  if (room.Removed.Contains(who)) return Tell(who, Status::Block);
  if (static_cast<int32_t>(room.MemberNames.size()) >= room.MaxCount) return Tell(who, Status::AlreadyFull);
  if (RoomOf(who)) return Tell(who, Status::InvalidRequest);
  room.MemberNames.Add(who);
  Tell(who, PACKET_SC_ROOM_LOAD{{room}});  // an invited family doesn't know the room yet
  Tell(who, Response{Response::EType::Enter, room.Handle, room.MaxCount, room.Public});
  // Sent after the family was added, so the newcomer gets this update as well.
  TellAll(room, Update{Update::EUpdateType::Enter, who});
}

// The name is taken by value: a caller may pass one that lives in the room, and it must outlast
// its removal from there.
void ChatRooms::Leave(Str who) {
  Tell(who, Response{.Type = Response::EType::Leave});
  Room* room = RoomOf(who);
  if (!room) return;
  room->MemberNames.Remove(who);
  if (room->MemberNames.empty()) {
    // `room` dangles from here on, hence the return. No room is left without members.
    rooms_.erase(room->Handle);
    return;
  }
  TellAll(*room, Update{Update::EUpdateType::Leave, who});
  // The first of those who remain takes over, so that a room has a master as long as it exists.
  if (room->MasterName == who) SetMaster(*room, room->MemberNames[0]);
}

void ChatRooms::SetMaster(Room& room, const Str& who) {
  room.MasterName = who;
  TellAll(room, Update{Update::EUpdateType::MasterChange, who});
}

// Requests.

void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_LOAD& request) {
  PACKET_SC_ROOM_LOAD page;
  // Order is the size of a page here, and pages count from 1. With Order 20 and Page 3, `before`
  // starts at 40, so 40 rooms are passed over and the 41st to 60th are sent. The 64-bit product
  // can't overflow, and a page below 1 gives the first.
  const int64_t size = std::clamp(request.Order, 1, kLongestPage);
  int64_t before = size * (request.Page - int64_t{1});
  for (const auto& [handle, room] : rooms_)
    if (before-- <= 0 && static_cast<int64_t>(page.Rooms.size()) < size) page.Rooms.Add(room);
  Tell(who, page);
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_SEARCH& request) {
  PACKET_SC_ROOM_LOAD found;
  // An unknown handle is answered with an empty list, not with a status.
  if (const Room* room = Find(request.RoomHandle)) found.Rooms.Add(*room);
  Tell(who, found);
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_CHAT& request) {
  if (const Room* room = RoomOf(who)) TellAll(*room, PACKET_SC_ROOM_CHAT{request.Message, who});
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_CREATE& request) {
  if (RoomOf(who)) return Tell(who, Status::InvalidRequest);
  // Handles count up from 1 and aren't given again after a room is gone, so an old handle can't
  // lead into a newer room.
  Room& room = rooms_[++lastHandle_];
  room.Handle = lastHandle_;
  room.MasterName = who;
  room.MaxCount = std::clamp(request.MaxCount, 1, kMostMembers);
  room.Public = request.IsPublic;
  Tell(who, Response{Response::EType::Create, room.Handle, room.MaxCount, room.Public});
  // Join can't refuse the founder: he is in no room, nobody is removed yet, and there is a place
  // for at least one. Otherwise an empty room would stay behind.
  Join(room, who);
}

void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_ENTER& request) {
  Room* room = Find(request.Handle);
  if (!room) return Tell(who, Status::NotFoundRoom);
  if (!room->Public) return Tell(who, Status::InvalidRequest);
  Join(*room, who);
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_ENTER_REQUEST& request) {
  Room* room = Find(request.Handle);
  if (!room) return Tell(who, Status::NotFoundRoom);
  // Noted once however often it asks, though the master is told each time.
  if (!room->Asking.Contains(who)) room->Asking.Add(who);
  Tell(room->MasterName, Request{Request::EType::EnterAccept, who});
  Tell(who, Status::Requested);
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_ENTER_RESPONSE& answer) {
  Room* room = RoomOf(who);
  if (!room || room->MasterName != who) return Tell(who, Status::OnlyMaster);
  // Remove takes the request off the list and tells whether it was there, so one request allows
  // one answer. Join can still refuse, for instance when the room has filled up, and then tells
  // the family that asked.
  if (!room->Asking.Remove(answer.RequesterName)) return Tell(who, Status::NotFoundMember);
  if (answer.Accept) return Join(*room, answer.RequesterName);
  Tell(answer.RequesterName, Status::Rejected);
}

void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_INVITE_REQUEST& request) {
  Room* room = RoomOf(who);
  // In this packet InviterName holds the family that is invited; in the response it is the one
  // that invited.
  const Str& invited = request.InviterName;
  // The order matters: the invitation is sent only if the inviter has a room and the other has
  // none, and it is noted only if it could be delivered.
  if (!room || RoomOf(invited) || !Tell(invited, Request{Request::EType::Invite, who})) return Tell(who, Status::InviteFail);
  if (!room->Invited.Contains(invited)) room->Invited.Add(invited);
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_INVITE_RESPONSE& answer) {
  // The room is the one where the inviter is now. If he has moved since, the invitation isn't
  // found there and counts for nothing.
  Room* room = RoomOf(answer.InviterName);
  if (!room || !room->Invited.Remove(who)) return Tell(who, Status::NotFoundRoom);
  if (answer.Accept) return Join(*room, who);
  Tell(answer.InviterName, Status::Rejected);
}

void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_KICK_OUT& request) {
  Room* room = RoomToRule(who, request.Name);
  if (!room) return;
  // Noted before the family leaves; from then on Join answers it with Block. The room outlives
  // this, as its master is still in it.
  room->Removed.Add(request.Name);
  Leave(request.Name);
  Tell(request.Name, Status::Kick);
}
void ChatRooms::OnPacketReceive(const Str& who, const PACKET_CS_ROOM_MASTER_CHANGE& request) {
  if (Room* room = RoomToRule(who, request.Name)) SetMaster(*room, request.Name);
}

}  // namespace LocalServices
