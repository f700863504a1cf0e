/*
 * Holds one chat connection and turns what arrives into message lists, rooms and callbacks.
 * Reconnect opens the socket; PostUpdate drives it, enters the chat once connected and queues each
 * parsed line as a call; Update later runs those calls, which lead to the OnPacketReceive
 * overloads. Both have to be called again and again for anything to arrive. Requests go straight
 * to the socket, and the handlers share the selected room and the room cache with them.
 */
#include "services/Chat/Client.h"

#include <algorithm>
#include <cstdio>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "services/Chat/Messages.h"
#include "services/Sockets/CustomSocket.h"
#include "services/Sockets/Lines.h"

namespace ClientLib::Chat::Structures {

// Each key counts for itself, up to 0x7FFFFF9C (2147483548), and then starts again at 0, before
// int32_t could overflow. A handle is therefore unique only together with its key.
int32_t ChatHandler::GetHandle(std::string_view key) {
  int32_t& last = last_[Str(key)];
  return last = last >= 0x7FFFFF9C ? 0 : last + 1;
}

}  // namespace ClientLib::Chat::Structures

namespace ClientLib::Chat::Clients {

using namespace ChatService::Interface;

namespace {

constexpr char kSeparator = ',';
// Stands in wherever no table is set, so texts_ is never null.
const DefaultMessageTable kDefaultTexts;

}  // namespace

Client::Client(Str familyName, Str guildName, Str fieldName, std::string_view ip, int32_t port)
    : familyName_(familyName),
      guildName_(guildName),
      fieldName_(fieldName),
      address_(Sockets::ResolveAddress(ip)),
      port_(port),
      texts_(&kDefaultTexts) {
  // A bad address is only logged here; Reconnect then returns without trying.
  if (address_.IsNull()) Logging(ELogLevel::Error, Format("wrong ip protocol - {0}", ip));
}

Client::~Client() { delete socket_; }

// The connection.

void Client::Reconnect() {
  if (state_ == State::Connect) return;
  if (state_ == State::Connecting) return Logging(ELogLevel::Warn, "duplicate connect");
  if (address_.IsNull()) return;
  try {
    // The callback holds `this`, so the socket must not outlive the client; Close and the
    // destructor delete it.
    socket_ = new Sockets::CustomSocket(
        address_, port_, [this](std::string_view text) { Logging(ELogLevel::Error, Format("[{0}] {1}", "CustomSocket", text)); });
    // Set only after the constructor succeeded: if it throws, the state stays as it was and
    // Reconnect can be tried again.
    state_ = State::Connecting;
  } catch (const std::exception& error) {
    if (EnteredResponse) EnteredResponse(error.what());
    Logging(ELogLevel::Error, error.what());
  }
}

void Client::PostUpdate() {
  if (!socket_) return;
  const auto state = socket_->Update([this](std::string_view line) { ProcessReceive(line); });
  // The socket reports Connected at each call, but state_ is Connecting only the first time, so
  // the client enters once.
  if (state == Sockets::CustomSocket::State::Connected && state_ == State::Connecting) {
    state_ = State::Connect;
    Send(PACKET_CS_ENTER{familyName_, fieldName_, guildName_});
    // An empty text means success, any other is the error.
    if (EnteredResponse) EnteredResponse({});
  } else if (state == Sockets::CustomSocket::State::Disconnected) {
    // Read now, because Close deletes the socket.
    const Str error = socket_->Error();
    state_ = State::Disconnect;
    Logging(ELogLevel::Error, Format("[CHATTING] connect fail : {0} - {1}:{2}", error, address_, port_));
    if (EnteredResponse) EnteredResponse(error);
    // Without reset, ended_ stays as it is, so packets of a later connection are still handled.
    Close(false);
  }
}

// Runs inside the socket's Update. A line that can't be parsed or has no known packet leaves
// `call` empty and ends the connection.
void Client::ProcessReceive(std::string_view line) {
  Func<void(Client&)> call;
  try {
    call =
        Sockets::ReadLine<Client, PACKET_SC_PING, PACKET_SC_CHANNEL_LOAD, PACKET_SC_CHANNEL_CHANGE, PACKET_SC_CHANNEL_ADD, PACKET_SC_CHAT,
                          PACKET_SC_SYSTEM_CHAT, PACKET_SC_DIRECT_CHAT, PACKET_SC_ROOM_CHAT, PACKET_SC_ERROR, PACKET_SC_ROOM_LOAD,
                          PACKET_SC_ROOM_RESPONSE, PACKET_SC_ROOM_UPDATE, PACKET_SC_ROOM_REQUEST, PACKET_SC_STATUS_CODE>(line, kSeparator);
  } catch (const std::exception& error) {
    Logging(ELogLevel::Error, Format("[Client] error - packet parse - {0}", error.what()));
  }
  if (call) return received_.push_back(std::move(call));
  // Disconnect and not Close, which would delete the socket while its Update is still running.
  // PostUpdate closes it once the state shows Disconnected.
  socket_->Disconnect();
  Logging(ELogLevel::Error, Format("[Client] error - not found packet - {0}", line));
}

void Client::Update() {
  // The count is fixed at the start, so calls queued while these run wait for the next Update.
  for (size_t count = received_.size(); count > 0 && !received_.empty(); --count) {
    // Taken off the queue before it runs, so the handler may change the queue.
    const auto call = std::move(received_.front());
    received_.pop_front();
    // After EndNetwork the remaining calls are thrown away one by one without running.
    if (ended_) continue;
    try {
      call(*this);
    } catch (const std::exception& error) {
      Logging(ELogLevel::Error, error.what());
    }
  }
}

// Empties the lists that screens show. The queue, the room cache, the selected room and the names
// stay. `reset` ends packet handling as well.
void Client::Close(bool reset) {
  ChattingList.clear();
  DMList.clear();
  DMAllList.clear();
  SystemMessages.clear();
  RoomChatList.clear();
  Rooms.clear();
  CurrentPublicChannels.clear();
  if (reset) ended_ = true;
  // socket_ is null before the deletion starts, so nothing called meanwhile can reach the dying
  // socket.
  delete std::exchange(socket_, nullptr);
  state_ = State::Disconnect;
}

void Client::EndNetwork() { Close(true); }

void Client::Logging(ELogLevel level, std::string_view text) {
  // A callback replaces the console output; it isn't added to it.
  if (ExtraLogging) return ExtraLogging(level, text);
  std::puts(Format("[{0}] {1}", level, text).c_str());
}

// Requests.

void Client::SendPacket(std::string_view text) {
  // Sends the text as given, without the packet format that Send writes.
  if (socket_) socket_->Send(text);
}

// Without a socket the packet is dropped silently; it isn't kept for the next connection.
template <class Packet>
void Client::Send(const Packet& packet) {
  if (socket_) socket_->Send(Sockets::WriteLine(packet, kSeparator));
}

void Client::ReqChat(EChannelType channel, Str msg, Str guid) {
  // Zone and guild chat need a zone and a guild to go to. The other channels are sent without a
  // check.
  if (channel == EChannelType::Zone && fieldName_.empty()) return;
  if (channel == EChannelType::Guild && guildName_.empty()) return;
  Send(PACKET_CS_CHAT{channel, msg, guid});
}
void Client::ReqChangePublicChannel(int32_t channel) { Send(PACKET_CS_CHANGE_CHANNEL_PUBLIC{channel}); }
void Client::ReqChangeChannel(EChannelType type, Str channelName) { Send(PACKET_CS_CHANGE_CHANNEL{type, channelName}); }
void Client::ReqDirectChat(Str targetName, Str message) { Send(PACKET_CS_CHAT_DIRECT{targetName, message}); }
void Client::ReqRoomLoad(int32_t order, int32_t page) { Send(PACKET_CS_ROOM_LOAD{order, page}); }
void Client::ReqRoomSearch(int32_t roomHandle) { Send(PACKET_CS_ROOM_SEARCH{roomHandle}); }
void Client::ReqRoomChat(Str message) { Send(PACKET_CS_ROOM_CHAT{message}); }
void Client::ReqRoomCreate(bool isPublic, int32_t maxCount) { Send(PACKET_CS_ROOM_CREATE{isPublic, maxCount}); }
void Client::ReqRoomEnter(int32_t roomHandle, Str privateToken) {
  // Set before the server answers, so GetRoom, room updates and status codes already refer to this
  // room. A Block answer takes it back.
  selectedRoomHandle_ = roomHandle;
  Send(PACKET_CS_ROOM_ENTER{roomHandle, privateToken});
}
void Client::ReqRoomLeave() { Send(PACKET_CS_ROOM_LEAVE{}); }
void Client::ReqRoomEnterRequest(int32_t handle) { Send(PACKET_CS_ROOM_ENTER_REQUEST{handle}); }
void Client::ReqRoomEnterAccept(bool accept, Str requesterName) { Send(PACKET_CS_ROOM_ENTER_RESPONSE{accept, requesterName}); }
void Client::ReqRoomInviteRequest(Str name) { Send(PACKET_CS_ROOM_INVITE_REQUEST{name}); }
void Client::ReqRoomInviteResponse(bool accept, Str name) { Send(PACKET_CS_ROOM_INVITE_RESPONSE{accept, name}); }
void Client::ReqRoomMasterChange(Str name) { Send(PACKET_CS_ROOM_MASTER_CHANGE{name}); }
void Client::ReqRoomMemberKick(Str name) { Send(PACKET_CS_ROOM_KICK_OUT{name}); }

void Client::Command(std::string_view cmd) {
  if (cmd != "ddos") return;
  for (int i = 0; i < 10; ++i) ReqChat(EChannelType::World, "DDOS");
}

// Sends nothing: the server learns the name from the next PACKET_CS_ENTER.
void Client::FamilyName(const Str& value) {
  if (!value.empty()) familyName_ = value;
}
// Unlike the other two names, an empty one is taken: it stands for no guild and stops guild chat
// in ReqChat.
void Client::GuildName(const Str& value) {
  if (value == guildName_) return;
  guildName_ = value;
  ReqChangeChannel(EChannelType::Guild, value);
}
void Client::FieldName(const Str& value) {
  if (value.empty() || value == fieldName_) return;
  fieldName_ = value;
  ReqChangeChannel(EChannelType::Zone, value);
}
void Client::SaveLine(uint32_t value) {
  // A value out of range is ignored, not clamped. A lower limit shortens each list at its next
  // message.
  if (value >= MinSaveLine && value <= MaxSaveLine) saveLine_ = value;
}
// The table is borrowed, not owned, so it must live as long as it is set here. Null brings back
// the default texts.
void Client::SetErrorMessageTable(const IMessageTable* table) { texts_ = table ? table : &kDefaultTexts; }

Client::Room Client::GetRoom() const {
  // Looks in the cache and not in Rooms, which holds just the last loaded page. An unknown handle,
  // such as -1 after leaving, gives an empty room.
  const Room* room = cacheRooms_.Find(selectedRoomHandle_);
  return room ? *room : Room();
}

// Packets.

Client::ChatMessage Client::Make(std::string_view key, Str name, Str message) {
  // Guid and channel stay empty; the handler for channel chat fills them in.
  return {{}, handles_.GetHandle(key), {}, name, message, false, DateTime::Now()};
}

template <class T>
void Client::Append(std::vector<T>& list, T item) {
  // Cuts before it adds, so a list holds up to one more than saveLine_: with 100, a list of 101 is
  // cut to 100 and grows to 101 again.
  if (list.size() > saveLine_) list.erase(list.begin(), list.end() - saveLine_);
  list.push_back(std::move(item));
}

void Client::OnPacketReceive(PACKET_SC_CHAT& packet) {
  if (IsBlocked(packet.Sender)) return;
  // The channel's name is the key, so each channel numbers its own messages.
  ChatMessage message = Make(EnumName(packet.Type), packet.Sender, packet.Message);
  message.Guid = packet.Guid;
  message.Channel = packet.Type;
  Append(ChattingList[packet.Type], message);
  if (ReceiveChatEvent) ReceiveChatEvent(message);
}

void Client::OnPacketReceive(PACKET_SC_SYSTEM_CHAT& packet) {
  const auto sender = packet.Type == ESystemType::System ? EMessage::Sender::System : EMessage::Sender::Notice;
  // The packet carries the key of a text, which the message table turns into words.
  const ChatMessage message = Make(EnumName(packet.Type), texts_->GetSender(sender), texts_->GetMsg(packet.Message));
  Append(SystemMessages, message);
  if (ReceiveSystemEvent) ReceiveSystemEvent(message);
}

void Client::OnPacketReceive(PACKET_SC_DIRECT_CHAT& packet) {
  if (IsBlocked(packet.Sender)) return;
  // If delivery failed, Message is the key of the reason and not what was written.
  ChatMessage message = Make("Direct", packet.Sender, packet.IsOk ? packet.Message : texts_->GetMsg(packet.Message));
  if (!packet.IsOk) {
    message.Failed = true;
    message.ReceiveTime = {};
  }
  // Puts the other person first, whoever wrote. For the family A, both A to B and B to A give {B,
  // A}, so one list holds the whole conversation.
  const DMKey key = packet.Sender == familyName_ ? DMKey{packet.Target, packet.Sender} : DMKey{packet.Sender, packet.Target};
  Append(DMList[key], message);
  Append(DMAllList, {key, message});
  if (ReceiveDMEvent) ReceiveDMEvent(key, message);
}

void Client::OnPacketReceive(PACKET_SC_ROOM_CHAT& packet) {
  if (!IsBlocked(packet.Sender)) Append(RoomChatList, Make("Room", packet.Sender, packet.Message));
}

void Client::OnPacketReceive(PACKET_SC_CHANNEL_LOAD& packet) {
  CurrentPublicChannels.assign(packet.Channels.begin(), packet.Channels.end());
}
void Client::OnPacketReceive(PACKET_SC_CHANNEL_CHANGE& packet) { currentPublicChannel_ = packet.CurrentChannel; }
void Client::OnPacketReceive(PACKET_SC_CHANNEL_ADD& packet) {
  // A channel that is already listed isn't added twice.
  if (std::ranges::find(CurrentPublicChannels, packet.AddedChannel) == CurrentPublicChannels.end())
    CurrentPublicChannels.push_back(packet.AddedChannel);
}

void Client::OnPacketReceive(PACKET_SC_ROOM_LOAD& packet) {
  // Rooms is replaced by the new page, while the cache only gains entries, so the selected room is
  // still found after turning the page.
  Rooms.clear();
  for (auto& each : packet.Rooms.Edit()) {
    const Room room{each.Handle, each.MasterName, each.MemberNames.Share(), each.Public, each.MaxCount};
    cacheRooms_[room.Handle] = room;
    Rooms.Add(room.Handle, room);
  }
  // A flag and not a callback; the handlers here only raise it.
  OnRoomUpdated = true;
}

void Client::OnPacketReceive(PACKET_SC_ROOM_RESPONSE& packet) {
  using enum PACKET_SC_ROOM_RESPONSE::EType;
  if (packet.Type == Create) {
    selectedRoomHandle_ = packet.RoomHandle;
    // The server sends no room data here, so the entry is made from what is known: this family as
    // master and no members yet.
    cacheRooms_[packet.RoomHandle] = {packet.RoomHandle, familyName_, Seq<Str>(empty).Share(), packet.Public, packet.MaxCount};
  } else if (packet.Type == Enter) {
    OnRoomEntered = true;
    selectedRoomHandle_ = packet.RoomHandle;
  } else if (packet.Type == Leave) {
    OnRoomEntered = false;
    // -1 selects no room, so later room updates find nothing in the cache and are dropped.
    selectedRoomHandle_ = -1;
    RoomChatList.clear();
  }
}

void Client::OnPacketReceive(PACKET_SC_ROOM_UPDATE& packet) {
  using enum PACKET_SC_ROOM_UPDATE::EUpdateType;
  // The packet is applied to the selected room. If that isn't in the cache, the update is dropped,
  // its notice included.
  Room* room = cacheRooms_.Find(selectedRoomHandle_);
  if (!room) return;
  const auto notice = [&](std::string_view key) -> Str { return Format("{0}{1}", packet.Name, texts_->GetMsg(key)); };
  Str text;
  if (packet.Type == Enter) {
    text = notice(EMessage::Message::RoomEnter);
    // The loaded room may already list the one who enters.
    if (!room->MemberNames.Contains(packet.Name)) room->MemberNames.Add(packet.Name);
  } else if (packet.Type == Leave) {
    text = notice(EMessage::Message::RoomLeave);
    room->MemberNames.Remove(packet.Name);
  } else if (packet.Type == MasterChange) {
    text = notice(EMessage::Message::RoomMasterChange);
    room->MasterName = packet.Name;
  }
  Append(RoomChatList, Make("Room", texts_->GetSender(EMessage::Sender::System), text));
  OnRoomUpdated = true;
}

void Client::OnPacketReceive(PACKET_SC_ROOM_REQUEST& packet) {
  using enum PACKET_SC_ROOM_REQUEST::EType;
  if (packet.RequesterName.empty()) {
    Logging(ELogLevel::Error, "YesOrNo receive error - requester name is null");
  } else if (packet.Type != Invite && packet.Type != EnterAccept) {
    // Only invitations and requests to enter are questions for the player; other types end here.
    Logging(ELogLevel::Error, Format("unknown YesOrNo Type : {0}", packet.Type));
  } else if (YesOrNoAction) {
    // The requester's name goes along because the answer, ReqRoomInviteResponse or
    // ReqRoomEnterAccept, has to name that person.
    const bool invite = packet.Type == Invite;
    YesOrNoAction({invite ? EYesOrNo::Invite : EYesOrNo::EnterAccept,
                   texts_->GetMsg(invite ? EMessage::Message::RoomInvite : EMessage::Message::RoomEnterRequested), packet.RequesterName});
  }
}

void Client::PopUp(std::string_view key) {
  if (PopUpAction) PopUpAction(texts_->GetMsg(key));
}

void Client::OnPacketReceive(PACKET_SC_STATUS_CODE& packet) {
  using enum PACKET_SC_STATUS_CODE::EStatusCode;
  using namespace EMessage::Message;
  // Most codes only show a text; two also act on the selected room.
  switch (packet.StatusCode) {
    case NotFoundRoom:
      return PopUp(RoomEnterNotFoundRoom);
    case NotFoundMaster:
      return PopUp(RoomEnterNotFoundMaster);
    case Requested:
      return PopUp(RoomEnterRequestedWait);
    case Rejected:
      return PopUp(RoomRejected);
    case OnlyMaster:
      return PopUp(RoomOnlyMasterChange);
    case NotFoundMember:
      PopUp(RoomEnterNotFoundMember);
      // Asks for the room again, as the member list shown may be out of date.
      return ReqRoomSearch(selectedRoomHandle_);
    case Kick:
      return PopUp(RoomKick);
    case Block:
      PopUp(RoomEnterBlock);
      // Undoes the selection that ReqRoomEnter made in advance.
      selectedRoomHandle_ = -1;
      return;
    case InviteFail:
      return PopUp(RoomInviteFail);
    case ChannelChangeFail:
      // Qualified because the plain name would mean the status code; the next two texts share
      // their codes' names as well.
      return PopUp(EMessage::Message::ChannelChangeFail);
    case AlreadyFull:
      return PopUp(EMessage::Message::AlreadyFull);
    case InvalidRequest:
      return PopUp(EMessage::Message::InvalidRequest);
    case Fail:
      return;
  }
}

// Only logged: an error from the server doesn't close the connection.
void Client::OnPacketReceive(PACKET_SC_ERROR& packet) { Logging(ELogLevel::Error, packet.ErrorMessage); }

}  // namespace ClientLib::Chat::Clients
