/*
 * Passes each friend operation to the web service as one request and returns the answer in a
 * promise. Only the list of incoming requests leaves something in the client: its ids go to
 * Friend. Adding, deciding, cancelling and deleting change nothing here, so callers must act on
 * those answers themselves.
 */
#include "client/Web/FriendRequests.h"

#include "client/Account/FriendSession.h"
#include "client/Web/WebCall.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;

Promise<Seq<FriendUserData>> FriendRequest::WebReqGetGameFriends(Client& client) { return WebCall(client, GetGameFriends{}); }

Promise<Seq<FriendRequestData>> FriendRequest::WebReqGetGameFriendRequestsMe(Client& client) {
  return WebCall(client, GetGameFriendRequestsMe{}, [](Client& receiver, const Seq<FriendRequestData>& answer) {
    // Null and empty differ: a null list throws before Friend is touched, while an empty one loads
    // no ids.
    if (answer.IsNull()) throw NullError();
    Seq<uint64_t> ids(empty);
    // Only the index is kept: requests 7 and 9 load the ids 7 and 9. The full data reaches the
    // caller through the promise.
    for (const FriendRequestData& request : answer) ids.Add(request.RequestIdx);
    receiver.Friend->LoadRequestMe(ids);
  });
}

Promise<Seq<FriendRequestData>> FriendRequest::WebReqGetGameFriendRequestsMy(Client& client) {
  return WebCall(client, GetGameFriendRequestsMy{});
}
Promise<FriendResponse> FriendRequest::WebReqSetGameFriendRequest(Client& client, const Str& targetFamilyName) {
  return WebCall(client, SetGameFriendRequest{targetFamilyName});
}
Promise<FriendResponse> FriendRequest::WebReqGameFriendDecide(Client& client, uint64_t requestIdx, bool isAccept, const Str& friendName) {
  // Accepting and refusing are the same request; isAccept alone tells them apart.
  return WebCall(client, GameFriendDecide{requestIdx, isAccept, friendName});
}
Promise<FriendResponse> FriendRequest::WebReqGameFriendDelete(Client& client, const Str& targetFamilyName) {
  return WebCall(client, GameFriendDelete{targetFamilyName});
}
Promise<FriendResponse> FriendRequest::WebReqGameFriendCancelRequest(Client& client, uint64_t requestIdx, const Str& friendName) {
  return WebCall(client, GameFriendCancelRequest{requestIdx, friendName});
}
Promise<FriendUserResponse> FriendRequest::WebReqGameFriendSearch(Client& client, const Str& familyName) {
  return WebCall(client, GameFriendSearch{familyName});
}

}  // namespace Extensions
}  // namespace ClientLib
