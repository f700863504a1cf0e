// Web requests about friends. Answers come as the service gives them, refusals too. Without an access token they throw
// UnAuthorizedException.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Friends.h"

namespace ClientLib {
inline namespace Extensions {
inline namespace FriendRequest {

using WebGameService::Contracts::FriendResponse;
using WebGameService::Contracts::FriendUserResponse;
using WebGameService::Contracts::Models::FriendRequestData;
using WebGameService::Contracts::Models::FriendUserData;

Promise<Seq<FriendUserData>> WebReqGetGameFriends(Client& client);
// Friend requests to the player; client.Friend keeps them from then on.
Promise<Seq<FriendRequestData>> WebReqGetGameFriendRequestsMe(Client& client);
// Friend requests by the player.
Promise<Seq<FriendRequestData>> WebReqGetGameFriendRequestsMy(Client& client);
Promise<FriendResponse> WebReqSetGameFriendRequest(Client& client, const Str& targetFamilyName);
Promise<FriendResponse> WebReqGameFriendDecide(Client& client, uint64_t requestIdx, bool isAccept, const Str& friendName);
Promise<FriendResponse> WebReqGameFriendDelete(Client& client, const Str& targetFamilyName);
Promise<FriendResponse> WebReqGameFriendCancelRequest(Client& client, uint64_t requestIdx, const Str& friendName);
Promise<FriendUserResponse> WebReqGameFriendSearch(Client& client, const Str& familyName);

}  // namespace FriendRequest
}  // namespace Extensions
}  // namespace ClientLib
