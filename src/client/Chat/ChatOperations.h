// Chat as the game sees it. Without a connection to the service, requests do nothing.
#pragma once

#include <optional>

#include "client/Fwd.h"
#include "client/Session/Subject.h"
#include "services/Chat/Client.h"
#include "services/Sockets/AddressSearch.h"

namespace ClientLib {

// The connection to the chat service: a new one for each entry into the world.
class ChatLink final : public Subject {
 public:
  using Subject::Subject;

  // The service's address, "host:port". One of another form is logged and changes nothing.
  void Address(const Str& value);
  Str ServiceInfo() const;  // "tcp://host:port"
  void Enter();
  void Leave();
  // In every frame: the channels follow the player's guild and zone, and a lost connection is restored.
  void Update(double dt);

  // Of this stay in the world, with all that is known of chat; null outside, and until the host is found.
  const Ref<Chat::Clients::Client>& Service() const { return service_; }

  void Forget(Ended what) override;

 private:
  void Connect();

  std::optional<Sockets::AddressSearch> search_;  // under way
  Ref<Chat::Clients::Client> service_;
  Str host_;
  int32_t port_ = 0;
  double lostFor_ = 0;  // seconds since the last try to connect
};

// All that is known of chat, to read: of a client that knows nothing if there is none.
const Chat::Clients::Client& ChatOf(const Client& client);
inline bool IsConnectedChatService(const Client& client) { return ChatOf(client).IsConnected(); }
int32_t CurrentChannel(const Client& client);  // -1 outside the world

// Over the zone's connection, not the chat service's.
void ReqZoneChat(Client& client, int32_t group, const Str& message);
// To another zone at once, which only game masters may.
void ReqCheatMoveZone(Client& client, int32_t zoneId);

// These three are false if the line is lost, for want of a connection.
[[nodiscard]] bool ReqChatChat(Client& client, ChatService::Interface::EChannelType channel, const Str& message);
[[nodiscard]] bool ReqChatDirectChat(Client& client, const Str& target, const Str& msg);
[[nodiscard]] bool ReqChatRoomChat(Client& client, const Str& message);
void ReqChatChangePublicChannel(Client& client, int32_t handle);
void ReqChatRoomLoad(Client& client, int32_t order, int32_t page);
void ReqChatRoomSearch(Client& client, int32_t roomHandle);
void ReqChatRoomCreate(Client& client, bool isPublic, int32_t maxCount);
void ReqChatRoomEnter(Client& client, int32_t roomHandle, const Str& privateToken);
void ReqChatRoomEnterRequest(Client& client, int32_t roomHandle);
void ReqChatRoomEnterAccept(Client& client, bool accept, const Str& name);
void ReqChatRoomLeave(Client& client);
void ReqChatRoomInviteRequest(Client& client, const Str& name);
void ReqChatRoomInviteResponse(Client& client, bool accept, const Str& name);
void ReqChatRoomMasterChange(Client& client, const Str& name);
void ReqChatRoomMemberKick(Client& client, const Str& name);
void ReqChatCommand(Client& client, const Str& cmd);

}  // namespace ClientLib
