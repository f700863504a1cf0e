/*
 * Checks how the zone turns box openings and companion status packets into replies, cash and log
 * lines. A test sends a packet, settles the promise the fake service kept for it, and takes the
 * reply from the client. The order matters: a known box is answered only after its promise is
 * settled, while an unknown one is refused at once.
 */
#include <gtest/gtest.h>

#include "rules/ServiceCommon/FamilyCash.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Partners.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Requests/ClientPacketDispatcher.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using FellowBox = Web::FellowLootBoxRequest::Response;
using VidaruBox = Web::QueryVidaruBoxOpen::Response;

namespace {

// A new request overwrites the promise of the one before, so a test settles each request before it
// sends the next.
struct Service : FakeService {
  Promise<FellowBox> Fellows;
  Promise<VidaruBox> Vidarus;
  Service() {
    On([this](const Web::FellowLootBoxRequest&) { return Fellows = {}; });
    On([this](const Web::QueryVidaruBoxOpen&) { return Vidarus = {}; });
  }
};

struct PartnerRequestsTest : testing::Test {
  Service service;
  Tests::Fight fight;
  LogLines log;

  PartnerRequestsTest() {
    // Id 1 is the only box of either kind that the tests use as known; id 2 serves as the unknown
    // one.
    fight.Data.Add(R"(<idspace id="FellowBox"><class ClassId="1" ClassName="box"/></idspace>)");
    fight.Data.Add(R"(<idspace id="VidaruBox"><class ClassId="1" ClassName="box"/></idspace>)");
    fight.Client.Zone->PersistencyClient(&service);
  }
  void Ask(const auto& request) { fight.Client.Zone->PacketDispatchInst().OnPacketReceive(request); }
};

}  // namespace

TEST_F(PartnerRequestsTest, FellowsComeOutOfBoxes) {
  PKS_CZ_FELLOW_LOOTBOX_OPEN request;
  request.lootboxId = 1;
  // Takes the replies since the last call; at throws when there is none, which fails the test.
  const auto result = [&] { return fight.Client.Take<PKS_ZC_FELLOW_LOOTBOX_RESULT>().at(0); };
  using enum FellowBox::ResultCode;
  std::string results;
  // The first two codes share one reply, FAILED, and a rejected promise below ends the same way.
  for (const auto code : {Unknown, NotFoundFellowBox, NotEnoughTp, NotEnoughCostItem}) {
    Ask(request);
    FellowBox answer;
    answer.Result = code;
    service.Fellows.Resolve(answer);
    results += Format("{0} ", result().result);
  }
  Ask(request);
  service.Fellows.Reject(Error("no service"));
  results += Format("{0} ", result().result);
  EXPECT_EQ(results, "FAILED FAILED NOT_ENOUGHT_TP NOT_ENOUGHT_ITEM FAILED ");

  Ask(request);
  FellowBox answer;
  answer.Result = Success;
  // The first entry carries a fellow and no item, so it is new. The second has no fellow but item
  // 70, and the reply marks it as duplicated.
  answer.GachaResult = {{11, Ref<Web::FellowData>::New(), 0}, {12, nullptr, 70}};
  service.Fellows.Resolve(answer);
  const auto opened = result();
  ASSERT_EQ(opened.GachaList.size(), 2u);
  EXPECT_FALSE(opened.GachaList[0].Duplicated);
  EXPECT_TRUE(opened.GachaList[1].Duplicated);
  EXPECT_EQ(opened.GachaList[1].RankUpItemId, 70);
  log.Take();
  request.lootboxId = 2;
  Ask(request);
  // No promise is settled here: the reply comes from the lookup of the box.
  EXPECT_EQ(result().result, PKS_ZC_FELLOW_LOOTBOX_RESULT::Result::INVALID_REQUEST);
  EXPECT_EQ(log.Take(), "E OnPacketReceive(PKS_CZ_FELLOW_LOOTBOX_OPEN): not found fellowBox : 2\n");
}

TEST_F(PartnerRequestsTest, SoDoKupoles) {
  PKS_CZ_VIDARU_BOX_OPEN request;
  request.vidaruBoxId = 1;
  using enum VidaruBox::ResultCode;
  std::string results;
  for (const auto code : {Success, InvalidRequest, NotEnoughTP, NotEnoughItem, Failed}) {
    Ask(request);
    VidaruBox answer;
    answer.Result = code;
    // Every answer holds one entry, yet only Success passes it on; the other replies have 0.
    answer.GachaList = {{5, true, 80}};
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(3, 4);
    service.Vidarus.Resolve(answer);
    const auto reply = fight.Client.Take<PKS_ZC_VIDARU_BOX_OPEN_RESULT>().at(0);
    results += Format("{0} {1} ", reply.result, reply.GachaList.size());
  }
  EXPECT_EQ(results, "Success 1 Failed 0 FailedNotEnoughCost 0 FailedNotEnoughCost 0 Failed 0 ");
  // A frame runs before the cash is read. The sum is 3 + 4 = 7.
  fight.Frame();
  EXPECT_EQ(fight.Player.Cash(), 7);
}

TEST_F(PartnerRequestsTest, ACompanionsStatusIsOneOfFour) {
  PKS_CZ_COMPANION_STATUS request;
  // Tries both ends of the accepted range, 0 and 3, and their neighbours. Only the neighbours
  // write to the log.
  for (const int16_t status : {-1, 0, 3, 4}) {
    request.Status = status;
    Ask(request);
    EXPECT_EQ(log.Take().empty(), status == 0 || status == 3) << status;
  }
}
