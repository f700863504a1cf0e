// The connection to the chat service, and all that the game knows of chat: public
// channels, recent messages, conversations and rooms. Lost connections are for the
// owner to restore; the rooms seen so far survive them.
#pragma once

#include <deque>
#include <vector>

#include "base/DateTime.h"
#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Ptr.h"
#include "services/Chat/Packets.h"

namespace ChatService::Interface {
class IMessageTable;
}
namespace ClientLib::Sockets {
class CustomSocket;
}

namespace ClientLib::Chat::Structures {

struct ChatMessage {
  Str Guid;          // of channel messages, as their sender chose it
  int32_t Handle{};  // counts up within the message's kind
  ChatService::Interface::EChannelType Channel{};
  Str Name, Message;
  bool Failed{};         // a direct message that wasn't delivered
  DateTime ReceiveTime;  // local; the zero time if Failed
  friend bool operator==(const ChatMessage& a, const ChatMessage& b) { return a.Handle == b.Handle; }
};

// A conversation between two families, in either order.
struct DMKey {
  Str Target, My;
  friend bool operator==(const DMKey& a, const DMKey& b) {
    return (a.Target == b.Target && a.My == b.My) || (a.Target == b.My && a.My == b.Target);
  }
};

struct Room {
  int32_t Handle{};
  Str MasterName;
  Seq<Str> MemberNames;  // shared by all copies of the room
  bool Public{};
  int32_t MaxCount{};
  friend bool operator==(const Room& a, const Room& b) { return a.Handle == b.Handle; }
};

// Numbers messages: each key counts for itself.
class ChatHandler {
 public:
  int32_t GetHandle(std::string_view key);

 private:
  OrderedMap<Str, int32_t> last_;
};

// The families that the player doesn't want to hear.
class IBlock {
 public:
  virtual bool Contain(std::string_view name) const = 0;

 protected:
  ~IBlock() = default;
};

}  // namespace ClientLib::Chat::Structures

template <>
struct base::Hash<ClientLib::Chat::Structures::DMKey> {
  uint64_t operator()(const ClientLib::Chat::Structures::DMKey& key) const { return Hash<Str>()(key.Target) ^ Hash<Str>()(key.My); }
};

namespace ClientLib::Chat::Clients {

ENUM(EYesOrNo, int32_t, EnterAccept, Invite);

// A question to the player: may a family enter the room, or is its invitation accepted?
struct IYesOrNo {
  EYesOrNo Type{};
  Str Message, RequesterName;
};

class Client {
 public:
  using EChannelType = ChatService::Interface::EChannelType;
  using ChatMessage = Structures::ChatMessage;
  using DMKey = Structures::DMKey;
  using Room = Structures::Room;
  ENUM(ELogLevel, int32_t, Debug, Warn, Error, Fatal);
  ENUM(State, int32_t, Connecting, Connect, Disconnect);
  static constexpr uint32_t MinSaveLine = 5, MaxSaveLine = 200;

  // Throws Error when the host's name can't be resolved.
  Client(Str familyName, Str guildName, Str fieldName, std::string_view ip, int32_t port);
  Client(const Client&) = delete;
  ~Client();

  // Connects, unless it is connected or about to be.
  void Reconnect();
  // The end of this client's use.
  void EndNetwork();
  // Forgets all but the rooms seen so far.
  void Close(bool reset);

  // In every frame: PostUpdate works on the connection, Update applies what was received.
  void PostUpdate();
  void Update();

  State ConnectState() const { return state_; }
  bool IsConnected() const { return state_ == State::Connect; }

  // Requests. Without a connection they are dropped.
  void ReqChat(EChannelType channel, Str msg, Str guid = {});
  void ReqChangePublicChannel(int32_t channel);
  void ReqDirectChat(Str targetName, Str message);
  void ReqRoomLoad(int32_t order, int32_t page);
  void ReqRoomSearch(int32_t roomHandle);
  void ReqRoomChat(Str message);
  void ReqRoomCreate(bool isPublic, int32_t maxCount);
  void ReqRoomEnter(int32_t roomHandle, Str privateToken);
  void ReqRoomLeave();
  void ReqRoomEnterRequest(int32_t handle);
  void ReqRoomEnterAccept(bool accept, Str requesterName);
  void ReqRoomInviteRequest(Str name);
  void ReqRoomInviteResponse(bool accept, Str name);
  void ReqRoomMasterChange(Str name);
  void ReqRoomMemberKick(Str name);
  // A finished line.
  void SendPacket(std::string_view text);
  // "ddos" tries the service's protection against floods.
  void Command(std::string_view cmd);

  const Str& FamilyName() const { return familyName_; }
  void FamilyName(const Str& value);
  // These two also tell the service to change the channel.
  const Str& GuildName() const { return guildName_; }
  void GuildName(const Str& value);
  const Str& FieldName() const { return fieldName_; }
  void FieldName(const Str& value);
  // A list holds one message more than this. Ignores values out of bounds.
  uint32_t SaveLine() const { return saveLine_; }
  void SaveLine(uint32_t value);
  int32_t CurrentPublicChannel() const { return currentPublicChannel_; }
  // The room that the player is in or enters; -1 after leaving.
  int32_t SelectedRoomHandle() const { return selectedRoomHandle_; }

  // The selected room, an empty one if it isn't known.
  Room GetRoom() const;
  DMKey CreateDMKey(Str target) const { return {target, familyName_}; }
  bool RemoveDM(const Str& target) { return DMList.Remove(CreateDMKey(target)); }
  // The table must outlive the client; null brings back the built-in one.
  void SetErrorMessageTable(const ChatService::Interface::IMessageTable* table);

  std::vector<int32_t> CurrentPublicChannels;
  OrderedMap<EChannelType, std::vector<ChatMessage>> ChattingList;
  std::vector<ChatMessage> SystemMessages, RoomChatList;
  OrderedMap<DMKey, std::vector<ChatMessage>> DMList;
  std::vector<std::pair<DMKey, ChatMessage>> DMAllList;
  OrderedMap<int32_t, Room> Rooms;  // of the last list received
  bool OnRoomEntered{};
  bool OnRoomUpdated{};  // set back by its reader
  Ptr<const Structures::IBlock> Block;

  Func<void(const ChatMessage&)> ReceiveChatEvent, ReceiveSystemEvent;
  Func<void(const DMKey&, const ChatMessage&)> ReceiveDMEvent;
  Func<void(const Str& error)> EnteredResponse;  // absent when the connection was made
  Func<void(const IYesOrNo&)> YesOrNoAction;
  Func<void(const Str&)> PopUpAction;
  Func<void(ELogLevel, const Str&)> ExtraLogging;  // else lines go to the standard output

  // The handlers of the packets.
  void OnPacketReceive(ChatService::Interface::PACKET_SC_PING&) {}
  void OnPacketReceive(ChatService::Interface::PACKET_SC_CHAT& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_SYSTEM_CHAT& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_DIRECT_CHAT& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_ROOM_CHAT& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_CHANNEL_LOAD& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_CHANNEL_CHANGE& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_CHANNEL_ADD& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_ROOM_LOAD& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_ROOM_RESPONSE& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_ROOM_UPDATE& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_ROOM_REQUEST& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_STATUS_CODE& packet);
  void OnPacketReceive(ChatService::Interface::PACKET_SC_ERROR& packet);

 private:
  template <class Packet>
  void Send(const Packet& packet);
  void ReqChangeChannel(EChannelType type, Str channelName);
  void ProcessReceive(std::string_view line);
  void Logging(ELogLevel level, std::string_view text);
  ChatMessage Make(std::string_view key, Str name, Str message);
  template <class T>
  void Append(std::vector<T>& list, T item);
  bool IsBlocked(const Str& name) const { return Block && Block->Contain(name); }
  void PopUp(std::string_view key);

  Str familyName_, guildName_, fieldName_;
  Str address_;  // absent if the host has none that can be used
  int32_t port_;
  State state_ = State::Disconnect;
  bool ended_ = false;
  Sockets::CustomSocket* socket_ = nullptr;
  std::deque<Func<void(Client&)>> received_;
  const ChatService::Interface::IMessageTable* texts_;
  Structures::ChatHandler handles_;
  uint32_t saveLine_ = MaxSaveLine;
  int32_t currentPublicChannel_ = 0, selectedRoomHandle_ = 0;
  OrderedMap<int32_t, Room> cacheRooms_;
};

}  // namespace ClientLib::Chat::Clients
