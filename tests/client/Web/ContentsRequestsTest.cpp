/*
 * Checks web requests for blocking families, finishing tutorials and listing friend requests: what
 * the client refuses without asking the server, and what it changes in its own data once an answer
 * comes. The tests put handlers on the local server, where a later one for the same request
 * replaces the earlier, and read the client's data after the promise has settled.
 */
#include "client/Account/BlockList.h"
#include "client/Account/FriendSession.h"
#include "client/Web/ContentsRequests.h"
#include "client/Web/FriendRequests.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Web/Online.h"
#include "tests/support/Tables.h"

namespace ClientLib {
namespace {

using namespace WebGameService::Contracts;
using LocalServices::Account;
using ErrorCode = Block::Response::ErrorCode;

struct ContentsRequestsTest : Tests::Online {
  int32_t told = 0;
  ContentsRequestsTest() {
    client.OnChangeFamilyBlockList.SubscribeForever([this] { ++told; });
    server.On<Block>([](Account&, const Block&) { return Block::Response{ErrorCode::Ok}; });
    server.On<Unblock>([](Account&, const Unblock&) { return Unblock::Response{Unblock::Response::ErrorCode::Ok}; });
  }
};

TEST_F(ContentsRequestsTest, BlocksFamilies) {
  EXPECT_EQ(Wait(WebReqBlock(client, "Loud", 12)).Error, ErrorCode::Ok);
  ASSERT_TRUE(family.Block->Contain("Loud"));
  EXPECT_EQ(family.Block->All().Find("Loud")->FamilyPoint, 12);
  EXPECT_EQ(told, 1);
  // Adds straight to the list, which brings it to 50 names and raises no notice: told ends at 2,
  // once for the block and once for the unblock.
  for (int i = 0; i < 49; ++i) family.Block->Add(Format("{0}", i), {});
  // Without asking.
  EXPECT_EQ(WebReqBlock(client, "Loud", 12).Value().Error, ErrorCode::Duplicate);
  // "Loud" was refused as Duplicate on the same full list, so duplicates are looked for before the
  // limit.
  EXPECT_EQ(WebReqBlock(client, "Other", 12).Value().Error, ErrorCode::AlreadyMax);
  EXPECT_EQ(ErrorOf(WebReqBlock(client, "Us", 1)), "self");
  EXPECT_EQ(ErrorOf(WebReqUnblock(client, "Us")), "self");
  EXPECT_EQ(ErrorOf(WebReqUnblock(client, "Other")), "not found");
  Wait(WebReqUnblock(client, "Loud"));
  EXPECT_FALSE(family.Block->Contain("Loud"));
  EXPECT_EQ(told, 2);
}

TEST_F(ContentsRequestsTest, TutorialsThatAreDone) {
  const Tests::Tables tables{R"(<idspace id="SyncFamilyProperties"><class ClassId="1" ClassName="Tutorial_Move"/></idspace>)"};
  // A name that is empty or not in the table gives a null promise, so there is nothing to wait
  // for.
  EXPECT_TRUE(WebReqTutorialClear(client, "").IsNull());
  EXPECT_TRUE(WebReqTutorialClear(client, "Tutorial_Fly").IsNull());
  server.On<FamilyPropertyUpdateRequest>([](Account&, const auto&) { return FamilyPropertyUpdateRequest::Response{false}; });
  Wait(WebReqTutorialClear(client, "Tutorial_Move"));
  EXPECT_FALSE(family.GetBool("Tutorial_Move"));
  server.On<FamilyPropertyUpdateRequest>([](Account&, const auto& request) {
    // True only for this name with the value 1, so the property being set below proves what was
    // sent. The earlier answer of false left it unset.
    return FamilyPropertyUpdateRequest::Response{request.Key == "Tutorial_Move" && request.Value == 1};
  });
  Wait(WebReqTutorialClear(client, "Tutorial_Move"));
  EXPECT_TRUE(family.GetBool("Tutorial_Move"));
}

TEST_F(ContentsRequestsTest, WhoAsksToBeAFriend) {
  int32_t updates = 0;
  client.Friend->OnUpdatedRequestMe.SubscribeForever([&] { ++updates; });
  server.On<GetGameFriendRequestsMe>([](Account&, const auto&) {
    Seq<FriendRequestData> requests;
    for (const uint64_t id : {9, 4}) requests.Add({}).RequestIdx = id;
    return requests;
  });
  EXPECT_EQ(Wait(WebReqGetGameFriendRequestsMe(client)).size(), 2u);
  EXPECT_EQ(client.Friend->RequestMeCount(), 2);
  // An answer that is no list changes nothing.
  server.On<GetGameFriendRequestsMe>([](Account&, const auto&) { return Seq<FriendRequestData>(); });
  // The call must fail, and the two requests of the first answer stay without a second notice.
  EXPECT_NE(ErrorOf(WebReqGetGameFriendRequestsMe(client)), "none");
  EXPECT_EQ(client.Friend->RequestMeCount(), 2);
  EXPECT_EQ(updates, 1);
}

}  // namespace
}  // namespace ClientLib
