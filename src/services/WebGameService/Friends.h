// Friends and friend requests.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Friend outcome.
ENUM(FriendErrorCode, int32_t, Ok, NOT_EXIST_ACCOUNT, NOT_EXIST_TARGET, DUPLICATE, ALREADY_FRIEND, CANT_BE_FRIEND_MYSELF, MY_FRIEND_FULL,
     MY_REQUEST_FULL, TARGET_REQUEST_FULL, BLOCK, NOT_FRIEND, CANT_FIND_REQUEST);

// Answer to the friend changes.
struct FriendResponse {
  FriendErrorCode errorCode{};
  FIELDS(errorCode)
};

namespace Models {

// One friend.
struct FriendUserData {
  uint64_t FamilyIdx{};
  Str FamilyName;
  int64_t LastSessionTimeDiff{};
  bool Connected{};  // online now
  FIELDS(FamilyIdx, FamilyName, LastSessionTimeDiff, Connected)
};

// One friend request.
struct FriendRequestData : FriendUserData {
  uint64_t RequestIdx{};
  int64_t RequestTimeTimeDiff{};
  FIELDS_OF(FriendUserData, RequestIdx, RequestTimeTimeDiff)
};

}  // namespace Models

// List the family's friends.
struct GetGameFriends {
  NO_FIELDS
  WEB_ROUTE(GET, "friends", Seq<Models::FriendUserData>)
};

// End a friendship.
struct GameFriendDelete {
  Str targetFamilyName;
  FIELDS(targetFamilyName)
  WEB_ROUTE(DELETE, "friends", FriendResponse)
};

// Send a friend request.
struct SetGameFriendRequest {
  Str targetFamilyName;
  FIELDS(targetFamilyName)
  WEB_ROUTE(POST, "friends/request", FriendResponse)
};

// Withdraw a friend request the family sent.
struct GameFriendCancelRequest {
  uint64_t requestIdx{};
  Str FriendName;
  FIELDS(requestIdx, FriendName)
  WEB_ROUTE(DELETE, "friends/request", FriendResponse)
};

// Accept or refuse a friend request the family received.
struct GameFriendDecide {
  uint64_t requestIdx{};
  bool isAccept{};  // true to accept, false to refuse
  Str FriendName;
  FIELDS(requestIdx, isAccept, FriendName)
  WEB_ROUTE(PUT, "friends/request", FriendResponse)
};

// List the friend requests the family received.
struct GetGameFriendRequestsMe {
  NO_FIELDS
  WEB_ROUTE(GET, "friends/request/me", Seq<Models::FriendRequestData>)
};

// List the friend requests the family sent.
struct GetGameFriendRequestsMy {
  NO_FIELDS
  WEB_ROUTE(GET, "friends/request/my", Seq<Models::FriendRequestData>)
};

// Answer to the search.
struct FriendUserResponse {
  bool isSuccess{};  // a family was found
  Ref<Models::FriendUserData> userData;
  FIELDS(isSuccess, userData)
};

// Look a family up by name.
struct GameFriendSearch {
  Str familyName;
  FIELDS(familyName)
  WEB_ROUTE(GET, "friends/search", FriendUserResponse)
};

}  // namespace WebGameService::Contracts
