// Chat as the game sees it: one chat client for each entry into the world. Without one, requests do nothing. What was
// said is in the lists of client._chatClient.
#pragma once

#include "client/Fwd.h"
#include "services/Chat/Client.h"

namespace ClientLib {

// The service's address, "host:port".
inline void InitChatClient(Client& client, const Str& conn) {}
inline void ChatConnect(Client& client) {}
inline void ChatClientUpdate(Client& client, double dt) {}
inline void ChatDisconnect(Client& client) {}
inline bool IsConnectedChatService(const Client& client) { return {}; }

// Over the zone's connection, not the chat service's.
inline void ReqZoneChat(Client& client, int32_t group, const Str& message) {}

inline void ReqChatChat(Client& client, ChatService::Interface::EChannelType channel, const Str& message) {}
inline void ReqChatDirectChat(Client& client, const Str& target, const Str& msg) {}
inline void ReqChatChangePublicChannel(Client& client, int32_t handle) {}
inline void ReqChatRoomLoad(Client& client, int32_t order, int32_t page) {}
inline void ReqChatRoomSearch(Client& client, int32_t roomHandle) {}
inline void ReqChatRoomChat(Client& client, const Str& message) {}
inline void ReqChatRoomCreate(Client& client, bool isPublic, int32_t maxCount) {}
inline void ReqChatRoomEnter(Client& client, int32_t roomHandle, const Str& privateToken) {}
inline void ReqChatRoomEnterRequest(Client& client, int32_t roomHandle) {}
inline void ReqChatRoomEnterAccept(Client& client, bool accept, const Str& name) {}
inline void ReqChatRoomLeave(Client& client) {}
inline void ReqChatRoomInviteRequest(Client& client, const Str& name) {}
inline void ReqChatRoomInviteResponse(Client& client, bool accept, const Str& name) {}
inline void ReqChatRoomMasterChange(Client& client, const Str& name) {}
inline void ReqChatRoomMemberKick(Client& client, const Str& name) {}
inline void ReqChatCommand(Client& client, const Str& cmd) {}

}  // namespace ClientLib
