// Chat as the game sees it: one chat client for each entry into the world. Without one, requests do nothing.
#pragma once

#include "client/Fwd.h"
#include "services/Chat/Client.h"

namespace ClientLib {

// The service's address, "host:port". An address of another form is logged and changes nothing.
void InitChatClient(Client& client, const Str& conn);
// On each entry. Hooks of the chat client must be set anew.
void ChatConnect(Client& client);
// In every frame: the channels follow the player's guild and zone, and a lost connection is restored.
void ChatClientUpdate(Client& client, double dt);
void ChatDisconnect(Client& client);

// All that is known of chat, to read: of a client that knows nothing if there is none.
const Chat::Clients::Client& ChatOf(const Client& client);
inline bool IsConnectedChatService(const Client& client) { return ChatOf(client).IsConnected(); }
int32_t CurrentChannel(const Client& client);  // -1 without a chat client
Str ChatServiceInfo(const Client& client);     // "tcp://host:port"

// Over the zone's connection, not the chat service's.
void ReqZoneChat(Client& client, int32_t group, const Str& message);
// To another zone at once, which only game masters may.
void ReqCheatMoveZone(Client& client, int32_t zoneId);

void ReqChatChat(Client& client, ChatService::Interface::EChannelType channel, const Str& message);
void ReqChatDirectChat(Client& client, const Str& target, const Str& msg);
void ReqChatChangePublicChannel(Client& client, int32_t handle);
void ReqChatRoomLoad(Client& client, int32_t order, int32_t page);
void ReqChatRoomSearch(Client& client, int32_t roomHandle);
void ReqChatRoomChat(Client& client, const Str& message);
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
