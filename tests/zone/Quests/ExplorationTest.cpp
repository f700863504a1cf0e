#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/StandInClient.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Quests/FocFieldAchievement.h"
#include "zone/Quests/FocMapFog.h"
#include "zone/Quests/FocPlayWikiChecker.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using FogState = PKS_ZC_MAPFOG_UPDATE::STATE;

namespace {

// The assignment in a handler stores a new promise and returns it, and both copies share their
// state: settling the member answers the component that asked. A later request of the same kind
// replaces the member, so an earlier one can then no longer be answered through it.
struct Explorers : StandInClient {
  std::string Calls;
  Promise<Web::QueryUpdatePlayWiki::Response> Wiki;
  Promise<Web::QueryUpdateMapfog::Response> Fog;
  Promise<Web::CompleteFieldAchievement::Response> Complete;
  Promise<Web::RewardFieldAchievement::Response> Reward;

  std::string Take() { return std::exchange(Calls, ""); }

  Explorers() {
    // One entry for each changed row, as category:row:mask. The boar in row 7 gives "wiki 2:7:1".
    On([this](const Web::QueryUpdatePlayWiki& asked) {
      for (const auto& wiki : asked.WikiList)
        for (const auto& [row, mask] : wiki.PageBits) Calls += Format("wiki {0}:{1}:{2} ", int32_t(wiki.CategoryId), row, mask);
      return Wiki = {};
    });
    // Answered at once. Group 5 is in the fog table below and 99 isn't, so the list for the client
    // has to leave 99 out.
    On([](const Web::GetFamilyMapFog&) { return Web::GetFamilyMapFog::Response{.IdList = {5, 99}}; });
    On([this](const Web::QueryUpdateMapfog& asked) {
      Calls += "fog";
      for (const int32_t id : asked.UpdateData) Calls += Format(" {0}", id);
      Calls += asked.ToBeCompleted ? " all " : " ";
      return Fog = {};
    });
    On([this](const Web::CompleteFieldAchievement& asked) {
      Calls += Format("complete {0} ", asked.FieldAchievementId);
      return Complete = {};
    });
    On([this](const Web::RewardFieldAchievement& asked) {
      Calls += Format("reward {0} ", asked.FieldAchievementId);
      return Reward = {};
    });
  }
};

// Gives the sample zone a fog before its map is created.
struct FogMaker : IServerModule {
  void OnAdded(GameEngine&) override { IES::IESTableManager::GetClass("Zone", "c_dadidura")->Set("UseMapFog", true); }
};

// This is a base of the fixture because bases are built before members: the tables must be filled
// by the time the stage creates its map.
struct WikiTables {
  // SelectNameN takes bit N-1 of its row's mask: boar is 1, wolf 2 and slime 16, so a full
  // "forest" is 19. SelectName32 takes the sign bit, which makes the mask of the bat -2147483648.
  // The fog has five areas but four groups, since the first two share group 1.
  Tests::Tables Tables{R"(<idspace id='MonsterWiki'>
      <class ClassId='7' ClassName='forest' SelectName1='boar' SelectName2='wolf' SelectName5='slime'/>
      <class ClassId='8' ClassName='cave' SelectName32='bat' SelectName1='boar' SelectName3='rat'/>
    </idspace>)",
                       R"(<idspace id='FieldAchievement'><category name='c_dadidura'>
      <class ClassId='1' ClassName='monsters' Type='FindMonster' Value='{boar, wolf}'/>
      <class ClassId='2' ClassName='fog' Type='MapFog'/>
    </category><category name='elsewhere'>
      <class ClassId='3' ClassName='wolves' Type='FindMonster' Value='{wolf}'/>
    </category></idspace>)",
                       R"(<idspace id='c_dadidura_mapfog'><class ClassId='9' ClassName='size' GroupCount='4'/><category name='MapFogData'>
      <class ClassId='1' ClassName='a' GroupID='1' CenterPos='(0,0)' Rect='{3, 4, 6, 8}'/>
      <class ClassId='2' ClassName='b' GroupID='1' CenterPos='(10,0)' Rect='{13, 4, 6, 8}'/>
      <class ClassId='3' ClassName='c' GroupID='2' CenterPos='(0,0)' Rect='{3, 4, 6, 8}'/>
      <class ClassId='4' ClassName='d' GroupID='5' CenterPos='(20,0)' Rect='{23, 4, 6, 8}'/>
      <class ClassId='5' ClassName='e' GroupID='6' CenterPos='(20,0)' Rect='{23, 4, 6, 8}'/>
    </category></idspace>)"};
};

struct ExplorationTest : testing::Test, WikiTables {
  LogLines log;
  Tests::Stage stage{"c_dadidura", {std::make_shared<FogMaker>()}};
  Tests::FakeClient& client = stage.AddPlayer();
  FieldObject& player = client.Player();
  Explorers service;
  FocPlayWikiChecker& wiki = *player.PlayWiki();
  FocMapFog& fog = *player.MapFog();

  ExplorationTest() {
    // The service is connected once the player is there, and what the start has logged and sent is
    // thrown away, so the tests see their own effects alone.
    client.Zone->PersistencyClient(&service);
    log.Take();
    client.Received.clear();
  }
  // The service is declared after the stage and so destroyed before it. The zone has to let go of
  // the pointer first.
  ~ExplorationTest() override { client.Zone->PersistencyClient(nullptr); }

  // "achievement:count" of each report since the last call.
  std::string Progress() {
    std::string text;
    for (const auto& packet : client.Take<PKS_ZC_FIELDACHIEVEMENT_UPDATE>())
      for (const auto& [id, each] : packet.faList) text += Format("{0}:{1} ", id, each.Count);
    return text;
  }
  template <class Answer>
  static Answer Ok() {
    Answer answer;
    answer.Success = true;
    return answer;
  }
};

}  // namespace

TEST_F(ExplorationTest, DiscoveriesFillTheirRowsAndAreSavedEvenAfterAFailure) {
  wiki.OnReceiveWikiMsg("MonsterWiki", "boar");
  stage.Frame();
  EXPECT_EQ(service.Take(), "");  // not loaded yet
  // Null stands for a player with nothing stored. From here on finds are sent.
  wiki.Load(nullptr);
  // The second boar changes nothing and the dragon is in no row, so one bit of one row is sent.
  // The boar is also listed in row 8, but the find goes to row 7 alone.
  for (const char* name : {"boar", "boar", "dragon"}) wiki.OnReceiveWikiMsg("MonsterWiki", name);
  stage.Frame();
  EXPECT_EQ(service.Take(), "wiki 2:7:1 ");
  EXPECT_EQ(Progress(), "1:1 ");
  EXPECT_EQ(client.Take<PKS_ZC_PLAY_WIKI_UPDATE>()[0].typePageValues[PKS_ZC_PLAY_WIKI_UPDATE::CATEGORY::MONSTER][7], 1);

  wiki.OnReceiveWikiMsg("MonsterWiki", "bat");
  wiki.OnReceiveWikiMsg("MonsterWiki", "wolf");
  // The first wiki request is still open, so the two new finds wait. The achievements don't wait
  // for it: the wolf completes both 1, which already had the boar, and 3.
  stage.Frame();
  EXPECT_EQ(service.Take(), "complete 1 complete 3 ") << "wolves live in both lands";
  service.Wiki.Reject(Error("no answer"));
  stage.Run(5);
  EXPECT_EQ(service.Take(), "");
  wiki.OnReceiveWikiMsg("MonsterWiki", "slime");
  // Saving sends at once what the failed request carried together with the finds made since. Row 7
  // now has 1 + 2 + 16 = 19, all its names, and a full row is sent as -1. Row 8 has the bat's bit
  // alone.
  const Promise<> saved = wiki.SaveData();
  EXPECT_EQ(service.Take(), "wiki 2:8:-2147483648 wiki 2:7:-1 ");
  service.Wiki.Resolve(Ok<Web::QueryUpdatePlayWiki::Response>());
  EXPECT_TRUE(saved.IsResolved());
  EXPECT_TRUE(wiki.IsFind("MonsterWiki", "bat"));
  EXPECT_FALSE(wiki.IsFind("MonsterWiki", "rat"));
}

TEST_F(ExplorationTest, StoredRowsThatAreFullCountAsComplete) {
  // 19 is the mask of all three names in row 7, stored as it is and not as -1.
  wiki.Load({{.CategoryId = ServiceCommon::EPlayWikiCategory::MonsterWiki, .PagePerBits = {{7, 19}}}});
  // Achievement 1 is stored as complete, so it isn't reported again. With this map's id in the
  // second list, achievement 2 stands at 4, the GroupCount of the table, and isn't reported
  // either.
  player.FieldAchievement()->Load({{1, true}}, {stage.Map->ClassId()});
  EXPECT_EQ(Progress(), "1:2 2:4 3:1 ");
  EXPECT_EQ(service.Take(), "complete 3 ") << "the service doesn't know it yet";
  EXPECT_TRUE(wiki.IsFind("MonsterWiki", "slime"));
}

TEST_F(ExplorationTest, FogOpensWhereThePlayerStandsAndStaysOpenOnceSaved) {
  const int32_t zone = stage.Map->ClassId();
  // Returns the state in the last update. back() needs at least one packet, so this relies on an
  // answer to every check, refusals included.
  const auto check = [&](int32_t group) {
    fog.RequestMapFogCheck(zone, group);
    return client.Take<PKS_ZC_MAPFOG_UPDATE>().back().state;
  };
  fog.LoadMapFog(zone);
  const auto list = client.Take<PKS_ZC_FAMILY_MAPFOG_LIST>()[0];
  EXPECT_EQ(list.groupState, (Dict<int32_t, bool>{{1, false}, {2, false}, {5, true}, {6, false}}));
  EXPECT_EQ(check(1), FogState::UPDATE_GROUPID);
  EXPECT_EQ(check(1), FogState::DUPLICATE_GROUPID);
  // Group 5 has the same area as group 6, where the player isn't standing. The answer is still
  // "duplicate", so an open group is recognised before the position is looked at.
  EXPECT_EQ(check(5), FogState::DUPLICATE_GROUPID);
  EXPECT_EQ(check(6), FogState::FAILED_NOT_COLLISION);
  EXPECT_EQ(check(9), FogState::INVALID_GROUPID);

  stage.Run(31);
  EXPECT_EQ(service.Take(), "fog 1 ");
  // The request is unanswered, but group 1 already counts as open.
  EXPECT_EQ(check(1), FogState::DUPLICATE_GROUPID);
  EXPECT_EQ(check(2), FogState::UPDATE_GROUPID);
  // The save waits for the open request. When that fails, the refused group 1 goes out again
  // together with the new group 2, in one request.
  const Promise<> saved = fog.SaveData();
  service.Fog.Reject(Error("no answer"));
  EXPECT_EQ(service.Take(), "fog 2 1 ");
  auto answer = Ok<Web::QueryUpdateMapfog::Response>();
  answer.UpdatedData = {1, 2};
  service.Fog.Resolve(answer);
  EXPECT_TRUE(saved.IsResolved());
  // Groups 1 and 2, and group 5 from the start. The count rises when the service confirms, not
  // when the fog opens.
  EXPECT_EQ(Progress(), "2:3 ");

  // Inside the area of group 6, the last one closed. That makes four of four, so the request is
  // marked as completing the map, and its answer also completes achievement 2.
  player.Position({20, 0});
  EXPECT_EQ(check(6), FogState::UPDATE_GROUPID);
  stage.Run(31);
  EXPECT_EQ(service.Take(), "fog 6 all ");
  answer.UpdatedData = {6};
  service.Fog.Resolve(answer);
  EXPECT_EQ(client.Take<PKS_ZC_MAPFOG_UPDATE>().back().state, FogState::COMPLETE);
  EXPECT_EQ(Progress(), "2:4 ");
  EXPECT_EQ(service.Take(), "complete 2 ");
}

TEST_F(ExplorationTest, ARefusedRewardIsAnsweredEmpty) {
  player.FieldAchievement()->Reward(1);
  Web::RewardFieldAchievement::Response answer;
  answer.Result = Web::RewardFieldAchievement::Response::ErrorCode::CannotReward;
  // A bonus in a refused answer must not reach the client.
  answer.RewardBonusTp = 5;
  service.Reward.Resolve(answer);
  EXPECT_EQ(client.Take<PKS_ZC_FIELDACHIEVEMENT_REWARD>()[0].TP, 0);
  EXPECT_EQ(log.Take(), "E FocFieldAchievement: RewardFieldAchievement - CannotReward\n");
}
