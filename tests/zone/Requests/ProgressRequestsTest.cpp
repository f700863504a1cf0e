/*
 * Checks the packets for rest points, titles, job changes, emoticons and emotions. The first two
 * go through the fake service and take effect only when a test settles the stored promise; the
 * others are decided within the zone. Each test sends packets through the dispatcher and compares
 * the replies, the player's state or the recorded calls.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Requests/ClientPacketDispatcher.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

// Calls tells whether a request got as far as the service. The promises let a test choose when and
// how it is answered.
struct Service : FakeService {
  Promise<Web::GetRestPointReward::Response> Rest;
  Promise<Web::SetCharacterTitle::Response> Title;
  Service() {
    On([this](const Web::GetRestPointReward&) {
      Calls += "rest ";
      return Rest = {};
    });
    On([this](const Web::SetCharacterTitle& asked) {
      Calls += Format("title {0}-{1} ", asked.PrevTitleId, asked.CharTitleId);
      return Title = {};
    });
  }
};

struct ProgressRequestsTest : testing::Test {
  Service service;
  Tests::Fight fight;
  FieldObject& player = fight.Player;

  ProgressRequestsTest() {
    fight.Client.Zone->PersistencyClient(&service);
    // Forgets what connecting the service may have recorded.
    service.Take();
  }
  void Ask(const auto& request) { fight.Client.Zone->PacketDispatchInst().OnPacketReceive(request); }
};

}  // namespace

TEST_F(ProgressRequestsTest, RestPointsAreRewardedOneRequestAtATime) {
  const auto results = [&] {
    std::string text;
    for (const auto& reply : fight.Client.Take<PKS_ZC_GET_REST_POINT_REWARD>()) text += Format("{0} {1} ", reply.result, reply.resultPoint);
    return text;
  };
  LogLines log;
  Ask(PKS_CZ_GET_REST_POINT_REWARD());
  // Refused at once because the first is still open: one call, one FAILED.
  Ask(PKS_CZ_GET_REST_POINT_REWARD());
  EXPECT_EQ(service.Take(), "rest ");
  EXPECT_EQ(results(), "FAILED 0 ");
  // The rejection gives the first request its own FAILED and ends the wait, so the next request
  // can go out.
  service.Rest.Reject(Error("no service"));
  EXPECT_EQ(results(), "FAILED 0 ");
  EXPECT_EQ(log.Take(), "E GetRestPointReward: no service\n");

  player.FamilyCash()->LoadGameMoney(50);
  Ask(PKS_CZ_GET_REST_POINT_REWARD());
  Web::GetRestPointReward::Response answer;
  // The answer sets only the points. They land in the family's property, and the money loaded
  // above stays at 50.
  answer.RestPoint = 7;
  service.Rest.Resolve(answer);
  EXPECT_EQ(results(), "SUCCESS 7 ");
  EXPECT_EQ(player.GameMoney(), 50);
  EXPECT_EQ(player.FamilyProps()->IES()->GetInt("RestPoint"), 7);
}

TEST_F(ProgressRequestsTest, TitlesChangeWhenTheServiceAgrees) {
  using Code = Web::SetCharacterTitle::Response::ErrorCode;
  fight.Data.Add(R"(<idspace id="CharacterTitle"><class ClassId="93" ClassName="Hero"/></idspace>)");
  PKS_CZ_SET_CHARACTERTITLE request;
  // The request's default title equals the player's, so nothing is asked.
  Ask(request);
  EXPECT_EQ(service.Take(), "") << "that is its title";
  request.Title = 93;
  // Both answers name title 93, but the first carries an error and leaves the title at 0. The
  // order matters, since a title once set would hide that.
  for (const auto& [code, title] : {std::pair(Code::NotFoundCharacterTitle, 0), {Code::Ok, 93}}) {
    Ask(request);
    service.Title.Resolve({code, 93});
    EXPECT_EQ(player.Title(), title);
  }
}

TEST_F(ProgressRequestsTest, JobsAreNotChangedInAFight) {
  const auto results = [&] {
    std::string text;
    for (const auto& reply : fight.Client.Take<PKS_ZC_JOB_CHANGE>()) text += Format("{0} {1} ", reply.result, reply.handle);
    return text;
  };
  WebGameService::Contracts::Models::Persistency::DbJobObject job;
  job.ClassId = 1;
  // Loads a single job as the current one, so its handle is known but can't be changed to.
  player.JobInventory()->Load({job}, 1);
  PKS_CZ_JOB_CHANGE request;
  Ask(request);
  EXPECT_EQ(results(), "INVALID_HANDLE 0 ");
  request.handle = player.JobInventory()->Instances()[0]->Handle();
  Ask(request);
  EXPECT_EQ(results(), Format("INVALID_HANDLE {0} ", request.handle)) << "it is the current one";
  player.SetStateTrigger(GameCommon::ACTIONFSMSTATE::FREEZE);
  // The state is only triggered above; the stage has to run before the player is frozen.
  fight.Run(0.3);
  ASSERT_TRUE(player.IsFreeze());
  Ask(request);
  // The handle is the one refused above as current, now with another error and handle 0: the
  // freeze is checked first.
  EXPECT_EQ(results(), "FAILED_INCOMBAT 0 ");
}

TEST_F(ProgressRequestsTest, OthersSeeOnlyEmoticonsOfTheGame) {
  fight.Data.Add(R"(<idspace id="Emoticon"><class ClassId="1" ClassName="Smile"/></idspace>)");
  // The unknown name gets no reply at all, not an error.
  for (const Str name : {"Smile", "Anything else"}) {
    PKS_CZ_EMOTICON request;
    request.iconName = name;
    Ask(request);
    EXPECT_EQ(fight.Client.Take<PKS_ZC_EMOTICON>().size(), name == "Smile" ? 1u : 0u) << name.view();
  }
}

TEST_F(ProgressRequestsTest, SomeEmotionsAreForTheFew) {
  // Only the second emotion names a family buff as its condition. Id 3 has no class and is never
  // shown.
  fight.Data.Add(R"(<idspace id="Emotion"><class ClassId="1" ClassName="wave"/>
    <class ClassId="2" ClassName="bow" CheckFamilyBuffNames="{Noble}"/></idspace>)");
  fight.Data.Add(R"(<idspace id="FamilyBuff" partial="true"><class ClassId="901" ClassName="Noble"/></idspace>)");
  const auto show = [&](int32_t id) {
    PKS_CZ_EMOTION request;
    request.classId = id;
    Ask(request);
    return fight.Client.Take<PKS_ZC_EMOTION>().size();
  };
  EXPECT_EQ(show(1), 1u);
  EXPECT_EQ(show(2), 0u);
  EXPECT_EQ(show(3), 0u);
  // Id 901 is the class Noble, so emotion 2 passes from here on.
  player.FamilyBuffInventory()->AddBuff({901, 100, 0});
  EXPECT_EQ(show(2), 1u);
}
