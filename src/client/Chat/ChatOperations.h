// Chat as the game sees it: one chat client for each entry into the world. Without one, requests do nothing. What was
// said is in the lists of client._chatClient.
#pragma once

#include "client/Fwd.h"
#include "services/Chat/Client.h"

namespace ClientLib {

// The service's address, "host:port".
void InitChatClient(Client& client, const Str& conn);
inline void ChatConnect(Client& client) {}
inline void ChatClientUpdate(Client& client, double dt) {}
inline void ChatDisconnect(Client& client) {}
bool IsConnectedChatService(const Client& client);

// Over the zone's connection, not the chat service's.
void ReqZoneChat(Client& client, int32_t group, const Str& message);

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
