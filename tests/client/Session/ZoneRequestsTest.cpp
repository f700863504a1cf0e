/*
 * Calls the functions that send requests to the zone and compares the JSON of what arrived with
 * the text expected. The fixture replaces the boot clock with a number the tests move by hand,
 * because some requests are refused when they follow another too soon. Sent and Take both empty
 * the record of requests, so a check sees just what was sent since the one before.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/TaskManager.h"
#include "foundation/Util/Time.h"
#include "services/WebGameService/Partners.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;

struct ZoneRequestsTest : testing::Test {
  Tests::Meadow field{
      R"(<idspace id="SyncFamilyProperties"><category name="Tutorial"><class ClassId="4" ClassName="Tutorial_Move"/></category>
                         <category name="Limit"><class ClassId="5" ClassName="MaxBarrackSlot"/></category></idspace>)"};
  Client& client = field.client;
  // Static, so that the clock's lambda can read it without a capture; the constructor sets it back
  // to 1000 for each test.
  static double now;

  ZoneRequestsTest() {
    now = 1000;
    Util::Time::BootTimeSource = [] { return now; };
    field.zone.Take();
  }
  ~ZoneRequestsTest() override { Util::Time::BootTimeSource = nullptr; }
  // The only request since the last look, or the empty text.
  template <class P>
  std::string Sent() {
    if (field.zone.Last->Requests.empty()) return "";
    std::string text = Json::Encode(field.zone.LastRequest<P>());
    EXPECT_EQ(field.zone.Last->Requests.size(), 1u);
    field.zone.Take();
    return text;
  }
};
double ZoneRequestsTest::now;

TEST_F(ZoneRequestsTest, KindsThatMayNotFollowEachOtherQuickly) {
  EXPECT_TRUE(ReqFellowSummon(client, 7));
  EXPECT_EQ(Sent<PKS_CZ_FELLOW_SUMMON>(), R"({"fellowId":7})");
  now += 0.4;
  // Refused at 1000.4 but accepted at 1000.6: the wait lies between 0.4 and 0.6 seconds and counts
  // from the request that was sent, since the refused one is only 0.2 seconds back by then.
  EXPECT_FALSE(ReqFellowUnSummon(client));
  EXPECT_EQ(field.zone.Take(), "");
  now += 0.2;
  EXPECT_TRUE(ReqFellowUnSummon(client));
  EXPECT_EQ(Sent<PKS_CZ_FELLOW_SUMMON>(), R"({"fellowId":0})");
}

TEST_F(ZoneRequestsTest, WhatIsSentDiffersFromWhatIsAsked) {
  // Counts below one are raised: 0 here and -3 below both leave as 1.
  ReqVidaruPresentItem(client, 1, 2, 0);
  EXPECT_EQ(Sent<PKS_CZ_VIDARU_PRESENT_ITEM>(), R"({"vidaruId":1,"vidaruPresentId":2,"Count":1})");
  ReqZoneFellowLevelUp(client, 1, 2, -3);
  EXPECT_EQ(Sent<PKS_CZ_FELLOW_LEVEL_UP>(), R"({"FellowId":1,"FamilyItemId":2,"Count":1})");
  ReqZoneItemRecycle(client, {});
  ReqZoneTutorialClear(client, "MaxBarrackSlot");
  ReqZoneTutorialClear(client, "Tutorial_Unknown");
  // None of the three calls above sends: the list is empty, MaxBarrackSlot is in the table but
  // under another category, and Tutorial_Unknown has no row.
  EXPECT_EQ(field.zone.Take(), "");
  ReqZoneTutorialClear(client, "Tutorial_Move");
  EXPECT_EQ(Sent<PKS_CZ_TUTORIALCLEAR>(), R"({"ClassId":4})");
  ReqZoneSetCharTitle(client, 9);
  EXPECT_EQ(Sent<PKS_CZ_SET_CHARACTERTITLE>(), R"({"Set":true,"Title":9})");
  ReqChangeCustomize(client, {3}, {{1, 2, 4}}, true, 5);
  EXPECT_EQ(Sent<PKS_CZ_CHANGE_CUSTOMIZE>(),
            R"({"UsedTp":true,"Costumes":[3],"Customizes":[{"Type":1,"ShopId":2,"ColorId":4}],"CouponItem":5})");
}

TEST_F(ZoneRequestsTest, Companions) {
  ReqCompanionStatus(client, 8, ECompanionStatus::Max);
  EXPECT_EQ(field.zone.Take(), "");
  EXPECT_EQ(field.log.Take(), "E Client_Request: 컴패니언 스테이터스 변경이 enum값을 초과 했다. There is no such status.\n");
  ReqCompanionRideOff(client, 8);
  EXPECT_EQ(Sent<PKS_CZ_COMPANION_STATUS>(), R"({"Handle":8,"Status":2})");
  client.End(Ended::Stay);
  client.Player = nullptr;
  ReqCompanionRide(client, 8);
  EXPECT_EQ(field.zone.Take(), "");
}

TEST_F(ZoneRequestsTest, AnOfferToResurrectIsAnsweredInTown) {
  const auto choose = [&](bool isTown) {
    // Steps past the wait between two requests, so that the choice itself is what gets tested.
    now += 1;
    EXPECT_TRUE(ReqZoneResurrectChoice(client, "here", isTown));
    return Sent<PKS_CZ_RESURRECT_CHOICE>();
  };
  EXPECT_EQ(choose(true), R"({"id":"here","handle":0})");
  client.TaskManager->AddResurrect(6);
  EXPECT_EQ(choose(false), R"({"id":"here","handle":0})");
  // No time has passed since the last choice, so this one is refused, and the waiting task must
  // stay unprocessed for the next try.
  EXPECT_FALSE(ReqZoneResurrectChoice(client, "here", true));
  EXPECT_FALSE(client.TaskManager->IsFirstProcess());
  field.log.Take();
  EXPECT_EQ(choose(true), R"({"id":"here","handle":6})");
  EXPECT_TRUE(client.TaskManager->IsFirstProcess());
  EXPECT_EQ(field.log.Take(), "");
  // A repeated choice is still sent with handle 6; only the log tells that the task was processed
  // before.
  EXPECT_EQ(choose(true), R"({"id":"here","handle":6})");
  EXPECT_EQ(field.log.Take(), "E ReqZoneResurrectChoice: dup req, resurrect task already process\n");
}

}  // namespace
}  // namespace ClientLib
