/*
 * Follows a player's counters for achievements, daily quests, master achievements and rankings
 * from a game event to the client and to the service. CounterService writes down each batch and
 * leaves its promise pending, so a test decides when an answer arrives and what may happen before
 * it. Amounts are compared as short "id:count" texts, taken from the client's packets on one side
 * and from the service's calls on the other. Time passes only through stage.Run, which sets off
 * the batches that are sent without being asked for.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/StandInClient.h"
#include "wire/Packet/Message/Achievement.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocRanking.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

using Updates = Dict<int32_t, int32_t>;

// "1:3 2:5 ": the rows below; the world has others, with larger numbers.
std::string Text(const Updates& updates) {
  std::string text;
  for (const auto& [id, count] : updates)
    if (id < 1000) text += Format("{0}:{1} ", id, count);
  return text;
}

// Each promise member belongs to the latest call of its kind: Ask replaces it and returns a copy
// with the same state, so resolving the member answers the caller. To answer an older call after a
// newer one, keep a copy of its promise first.
struct CounterService : StandInClient {
  std::string Calls;
  int32_t SeasonLoads = 0;
  Promise<Web::QueryUpdateAchievementCount::Response> Achievements;
  Promise<Web::QueryUpdateDailyQuest::Response> Daily;
  Promise<Web::QueryUpdateMasterAchievement::Response> Master;
  Promise<Web::MasterAchievementGetListRequest::Response> Season;
  Promise<Web::QueryUpdateHighScoreRankingPoint::Response> HighScore;

  CounterService() {
    On([this](const Web::QueryUpdateAchievementCount& asked) { return Ask(Achievements, Text(asked.UpdateList)); });
    On([this](const Web::QueryUpdateDailyQuest& asked) { return Ask(Daily, Text(asked.UpdateList)); });
    On([this](const Web::QueryUpdateMasterAchievement& asked) { return Ask(Master, Text(asked.UpdateList)); });
    On([this](const Web::MasterAchievementGetListRequest&) {
      // Counted apart and not written to Calls, so the texts of the batches stay free of it.
      ++SeasonLoads;
      return Season = {};
    });
    On([this](const Web::QueryUpdateHighScoreRankingPoint& asked) {
      return Ask(HighScore, Format("best {0}:{1} ", asked.ContentsId, asked.Point));
    });
    // The two handlers for daily and period points return nothing, so a test has no answer to give
    // for them.
    On([this](const Web::QueryUpdateDailyRankingPoint& asked) { Calls += Format("daily {0}:{1} ", asked.ContentsId, asked.Point); });
    On([this](const Web::QueryUpdatePeriodRankingPoint& asked) { Calls += Format("period {0}:{1} ", asked.ContentsId, asked.Point); });
  }
  std::string Take() { return std::exchange(Calls, ""); }
  template <class T>
  Promise<T> Ask(Promise<T>& answer, const std::string& call) {
    // A batch that holds only ids from 1000 up adds an empty text. An empty Take therefore means
    // that no row of these tables was sent, not that no call was made.
    Calls += call;
    return answer = Promise<T>();
  }
};

// An answer that accepts some amounts and refuses others.
template <class Answer>
Answer Taken(const Updates& success, const Updates& failed = {}) {
  // Success is about the call as a whole and stays true even when some amounts are listed as
  // failed.
  Answer answer;
  answer.Success = true;
  answer.SuccessList = success;
  answer.FailedList = failed;
  return answer;
}

// A base class of the fixture and not a member, because bases are built first: the rows have to be
// there before the stage creates its player.
struct CounterTables {
  // Some rows are odd on purpose. The spaces in row 3 of Achievement are ignored, while row 5
  // lacks the "Grade:" part and matches no kill. The season row with 'Unknown' has no master
  // achievement and is left out of the list. StartDate 2000-01-01 with 90000 days spans some 246
  // years, which keeps season 4 running.
  Tests::Tables Tables{R"(<idspace id='Achievement'>
      <class ClassId='1' ClassName='level' SourceType='CharProperty' SourceValue='Fame' CheckType='Max'/>
      <class ClassId='2' ClassName='elite' SourceType='KillCountOfNpc' SourceValue='Grade:Elite' CheckType='Sum'/>
      <class ClassId='3' ClassName='plant' SourceType='KillCountOfNpc' SourceValue=' Grade:Plant ' CheckType='Sum'/>
      <class ClassId='4' ClassName='plant2' SourceType='KillCountOfNpc' SourceValue='Grade:Plant' CheckType='Sum'/>
      <class ClassId='5' ClassName='bad' SourceType='KillCountOfNpc' SourceValue='Plant' CheckType='Sum'/>
      <class ClassId='6' ClassName='equip' SourceType='GetItem' SourceValue='Equip' CheckType='Sum'/>
      <class ClassId='7' ClassName='wing' SourceType='GetItem' SourceValue='Equip:Wing' CheckType='Sum'/>
      <class ClassId='8' ClassName='ore' SourceType='GetItem' SourceValue='None:Ore' CheckType='Sum'/>
      <class ClassId='9' ClassName='weapon' SourceType='CraftItem' SourceValue='CraftItem:Weapon' CheckType='Sum'/>
      <class ClassId='10' ClassName='craft' SourceType='CraftItem' SourceValue='CraftItem:Normal' CheckType='Sum'/>
      <class ClassId='11' ClassName='fusion' SourceType='CardFusion' SourceValue='Count' CheckType='Sum'/>
    </idspace>)",
                       R"(<idspace id='DailyQuest'>
      <class ClassId='1' ClassName='KillCount' MaxCount='10'/><class ClassId='2' ClassName='TotalCount' MaxCount='5'/>
    </idspace>)",
                       R"(<idspace id='Ranking'><category name='MasterAchievementPoint'>
      <class ClassId='1' ClassName='now' StartDate='2000-01-01' SeasonIdx='4' MasterAchievementSeasonCategory='s4'/>
    </category></idspace>)",
                       R"(<idspace id='MasterAchievementSeason'><category name='s4'>
      <class ClassId='1' ClassName='a' MasterAchievementName='MonsterKill'/>
      <class ClassId='2' ClassName='b' MasterAchievementName='Unknown'/>
      <class ClassId='3' ClassName='c' MasterAchievementName='PlantKill' RewardCategory='MonsterKill'/>
      <class ClassId='4' ClassName='d' MasterAchievementName='DungeonClear' RewardCategory='MonsterKill'/>
    </category></idspace>)",
                       R"(<idspace id='MasterAchievement'>
      <class ClassId='1' ClassName='MonsterKill'/><class ClassId='2' ClassName='PlantKill'/><class ClassId='3' ClassName='DungeonClear'/>
    </idspace>)",
                       R"(<idspace id='MasterAchievementReward'><category name='MonsterKill'>
      <class ClassId='1' ClassName='r1' Count='10' Index='1' RewardGameMoney='50'/>
      <class ClassId='2' ClassName='r2' Count='20' Index='2'/>
    </category></idspace>)",
                       "<idspace id='RankingCategory'><class ClassId='1' ClassName='MasterAchievementPoint' Days='90000'/>"
                       "<class ClassId='2' ClassName='OverAllPoint'/>"
                       "<class ClassId='3' ClassName='FieldBossPoint' Events='{Daily, Weekly, Period}'/></idspace>"};
};

// The service is declared after the stage and so destroyed before it, which is why the zone has to
// let go of its pointer in the destructor.
struct CountersTest : testing::Test, CounterTables {
  Tests::Fight stage;
  CounterService service;
  LogLines log;
  FieldObject& player = stage.Player;
  FocAchievement& achievements = *player.Achievement();
  FocDailyQuest& daily = *player.DailyQuest();

  CountersTest() {
    stage.Client.Zone->PersistencyClient(&service);
    // Its first level counts already.
    achievements.SaveData().Done();
    // Has to follow SaveData, which puts the pending promise here. Answering it leaves no batch
    // under way when a test begins.
    service.Achievements.Resolve(Taken<Web::QueryUpdateAchievementCount::Response>({}));
    service.Take();
    stage.Client.Received.clear();
  }
  ~CountersTest() override { stage.Client.Zone->PersistencyClient(nullptr); }

  // The values that the client was sent since the last call.
  std::string Values() {
    // Taking the packets also removes them, so each call covers one step of a test.
    std::string text;
    for (const auto& packet : stage.Client.Take<PKS_ZC_ACHIEVEMENT_UPDATE_VALUE>()) text += Text(packet.AchievementValueList);
    return text;
  }
  std::string Days() {
    std::string text;
    for (const auto& packet : stage.Client.Take<PKS_ZC_UPDATE_DAILY_QUEST_ONCE>()) text += Format("{0}:{1} ", packet.ClassId, packet.Count);
    return text;
  }
};

}  // namespace

TEST_F(CountersTest, EventsCountForTheirRows) {
  // The cases share one player, so counts carry over: row 10 stands at 1 after the weapon and at 2
  // after the herb. Changing the order changes the expected texts. Wings count for row 7 but not
  // for the general equipment row 6, and names are compared with their case, so "count" finds
  // nothing.
  const struct {
    const char* name;
    std::function<void(FocAchievement&)> event;
    const char* values;
  } cases[] = {
      {"every row of a race", [](auto& to) { to.UpdateKillOfNpcAchievement("Plant", 1); }, "3:1 4:1 "},
      {"a grade", [](auto& to) { to.UpdateKillOfNpcAchievement("Elite", 1); }, "2:1 "},
      {"equipment of the plain kind", [](auto& to) { to.UpdateGetItemAchievement("Equip", "Weapon", 2); }, "6:2 "},
      {"wings", [](auto& to) { to.UpdateGetItemAchievement("Equip", "Wing", 2); }, "7:2 "},
      {"a thing by its group", [](auto& to) { to.UpdateGetItemAchievement("None", "Ore", 5); }, "8:5 "},
      {"a crafted weapon", [](auto& to) { to.UpdateCraftAchievement("Weapon"); }, "9:1 10:1 "},
      {"a crafted thing", [](auto& to) { to.UpdateCraftAchievement("Herb"); }, "10:2 "},
      {"by name", [](auto& to) { to.UpdateAchievement("CardFusion", "Count", 1); }, "11:1 "},
      {"an unknown one", [](auto& to) { to.UpdateAchievement("CardFusion", "count", 1); }, ""},
  };
  for (const auto& each : cases) {
    each.event(achievements);
    EXPECT_EQ(Values(), each.values) << each.name;
  }
}

TEST_F(CountersTest, AFailedBatchLosesNothing) {
  // Starts at 10, so that the totals shown to the client (13, then 17) differ from the amounts
  // sent to the service (3, then 7).
  achievements.Load({{.ClassId = 11, .Value = 10}});
  Values();
  achievements.UpdateAchievement("CardFusion", "Count", 3);
  // 31 seconds are enough for a batch to go out without SaveData.
  stage.Run(31);
  EXPECT_EQ(service.Take(), "11:3 ");
  achievements.UpdateAchievement("CardFusion", "Count", 4);
  EXPECT_EQ(Values(), "11:13 11:17 ");
  // Leaving waits for the batch under way, then sends all that is left.
  const Promise<> saved = achievements.SaveData();
  EXPECT_EQ(service.Take(), "");
  // The 3 of the failed batch join the 4 that came meanwhile, and 7 go out at once, because
  // SaveData was waiting for this answer.
  service.Achievements.Reject(Error("no answer"));
  EXPECT_EQ(service.Take(), "11:7 ");
  EXPECT_TRUE(saved.IsPending());
  service.Achievements.Resolve(Taken<Web::QueryUpdateAchievementCount::Response>({{11, 7}}));
  EXPECT_TRUE(saved.IsResolved());
  // The confirmed row is told to the client again with its total, 10 + 7.
  EXPECT_EQ(Values(), "11:17 ");
  EXPECT_EQ(achievements.Achievements().Find(11)->Value, 17);
}

TEST_F(CountersTest, OnlyAHigherMaximumIsTold) {
  player.Set("Fame", 5);
  // Lower than the 5 before it, so neither the client nor the service hears of it.
  player.Set("Fame", 4);
  player.Set("Fame", 7);
  EXPECT_EQ(Values(), "1:5 1:7 ");
  achievements.SaveData().Done();
  // A row of the kind 'Max' sends the value itself, where a 'Sum' row sends what was added.
  EXPECT_EQ(service.Take(), "1:7 ");
  service.Achievements.Resolve(Taken<Web::QueryUpdateAchievementCount::Response>({{1, 7}}));
  EXPECT_EQ(Values(), "1:7 ");
  player.Set("Fame", 6);
  EXPECT_EQ(Values(), "");
}

TEST_F(CountersTest, DailyCountsStopAtTheirMaximumAndRestartAtMidnight) {
  daily.Load({{.DailyQuestClassId = 1, .Count = 7}});
  // Both rows of the table are listed, though only one was loaded.
  EXPECT_EQ(stage.Client.Take<PKS_ZC_UPDATE_DAILY_QUEST>()[0].DailyQuests.size(), 2u);
  daily.UpdateDailyQuestCount("KillCount", 5);
  // The first call takes 7 to the maximum of 10, and this one changes nothing. The service is sent
  // the whole 5 of the first call, not just the 3 that were missing.
  daily.UpdateDailyQuestCount("KillCount", 5);
  EXPECT_EQ(Days(), "1:10 ");
  stage.Run(31);
  EXPECT_EQ(service.Take(), "1:5 ");
  // Amounts that the service refuses still count, and are sent once more.
  service.Daily.Resolve(Taken<Web::QueryUpdateDailyQuest::Response>({}, {{1, 2}}));
  stage.Run(31);
  EXPECT_EQ(service.Take(), "1:2 ");
  // With the refused 2 accepted as well, nothing is left, and the next 31 seconds bring no batch.
  service.Daily.Resolve(Taken<Web::QueryUpdateDailyQuest::Response>({{1, 10}}));
  stage.Run(31);
  EXPECT_EQ(service.Take(), "");
  EXPECT_EQ(Days(), "");
  // After this the next run sets both rows back to 0 and tells the client about each.
  daily.Cheat_DailyQuestYesterDay();
  stage.Run(31);
  EXPECT_EQ(Days(), "1:0 2:0 ");
}

TEST_F(CountersTest, OverallPointsAreComparedWithTheFamilysBest) {
  // The best value is kept for each class of character, under a name that ends in the class name.
  const Str best = "OverAllPoint_" + std::string(player.ClassName());
  // The property is computed, so the test raises its event.
  const auto change = [&](const IES::IESProperty& from, int32_t to) {
    player.IES()->PropertyValueChanged()(Sym("OverAllPoint"), from, to);
  };
  player.FamilyProps()->SetFamilyPropertySync(best, 150);
  // Below the family's best of 150, so nothing is sent.
  change(100, 120);
  // 160 would beat 150, but a change from an empty value does not count as a new record.
  change({}, 160);
  EXPECT_EQ(service.Take(), "");
  change(120, 160);
  // 2 is the ClassId of OverAllPoint in the RankingCategory table.
  EXPECT_EQ(service.Take(), "best 2:160 ");
  Web::QueryUpdateHighScoreRankingPoint::Response answer;
  answer.Success = true;
  // The family's best moves to 160 once the service has accepted it.
  service.HighScore.Resolve(answer);
  EXPECT_EQ(player.FamilyProps()->IES()->GetIntOrDefault(best), 160);
}

TEST_F(CountersTest, PointsGoToTheRankingsThatTheRowNames) {
  auto& ranking = *player.Ranking();
  ranking.UpdateRankingPointFieldBossKill(3);
  // The first 3 is the ClassId of the FieldBossPoint row, the second the points passed in. The
  // Weekly entry between them is logged as an error and does not keep Period from being sent.
  EXPECT_EQ(service.Take(), "daily 3:3 period 3:3 ");
  EXPECT_EQ(log.Take(), "E FocRanking: Undefined RankingEventType! Weekly\n");
  EXPECT_THROW(ranking.UpdateRankingPointFieldBossKill(0), OutOfRangeError);
}

TEST_F(CountersTest, MasterCountsGoOutAsTotalsOneBatchAtATime) {
  using Answer = Web::QueryUpdateMasterAchievement::Response;
  auto& master = *player.MasterAchievement();
  const auto shown = [&] {
    std::string text;
    for (const auto& packet : stage.Client.Take<PKS_ZC_MASTER_ACHIEVEMENT_UPDATE>()) text += Text(packet.updateValues);
    return text;
  };
  stage.Run(0.2);
  EXPECT_EQ(service.SeasonLoads, 1);
  service.Season.Reject(Error("no answer"));
  EXPECT_EQ(log.Take(), "E FocMasterAchievement: no answer\n");
  // A failed load is not repeated at every frame: 29 seconds later there is still one, after 31
  // there are two.
  stage.Run(29);
  EXPECT_EQ(service.SeasonLoads, 1);
  stage.Run(2);
  EXPECT_EQ(service.SeasonLoads, 2);
  // Stored progress of 5 for MonsterKill, on which the totals below build.
  service.Season.Resolve({{{.SeasonIdx = 4, .ClassId = 1, .Count = 5}}});
  EXPECT_EQ(stage.Client.Take<PKS_ZC_MASTER_ACHIEVEMENT_LIST>()[0].masterAchievementList.size(), 3u);

  // One kill counts for two rows, PlantKill from 0 to 3 and MonsterKill from 5 to 8. The ids are
  // those of the MasterAchievement table, where PlantKill is 2, not those of the season rows.
  master.NpcKillCheck("FieldBoss", "Plant", 3);
  EXPECT_EQ(shown(), "2:3 1:8 ");
  const Promise<> first = master.SaveData();
  EXPECT_EQ(service.Take(), "2:3 1:8 ");
  master.UpdateRequest("MonsterKill", 4);
  EXPECT_EQ(shown(), "1:12 ");
  // The first batch is still unanswered, so this one has to wait; the answer to the first sends it
  // off.
  const Promise<> second = master.SaveData();
  EXPECT_EQ(service.Take(), "");
  service.Master.Resolve(Taken<Answer>({{2, 3}, {1, 8}}));
  EXPECT_EQ(service.Take(), "1:12 ");
  service.Master.Resolve(Taken<Answer>({{1, 12}}));
  EXPECT_TRUE(first.IsResolved() && second.IsResolved());
  // The first answer confirms 8 for row 1, yet the client is told 12: what was counted during the
  // exchange is not overwritten.
  EXPECT_EQ(shown(), "2:3 1:12 1:12 ");
  // All rewards together need 30.
  master.UpdateRequest("PlantKill", 70);
  // Rewards at 10 and 20 add up to 30, and of the 70 no more than that is added: 3 + 30 = 33, not
  // 73.
  EXPECT_EQ(shown(), "2:33 ");
  master.DungeonCountCheck("InfiniteDungeon", 1, true);
  EXPECT_EQ(shown(), "3:1 ");
}

TEST_F(CountersTest, AMastersRewardIsToldWithoutWhatHeSpends) {
  using Reward = Web::MasterAchievementRewardRequest;
  auto& master = *player.MasterAchievement();
  Promise<Reward::Response> reward;
  service.On([&](const Reward&) { return reward = {}; });
  stage.Run(0.2);
  // 12 is enough for the first reward, which needs 10, but not for the second at 20.
  service.Season.Resolve({{{.SeasonIdx = 4, .ClassId = 1, .Count = 12}}});
  player.SetGameMoney(100);
  master.RewardRequest(1, 1);
  service.Master.Resolve(Taken<Web::QueryUpdateMasterAchievement::Response>({{1, 12}}));
  player.SetGameMoney(170);  // of which the service will hear
  reward.Resolve({.Result = Reward::Response::ErrorCode::Success, .CurrentGameMoney = 150, .LastRewardedIdx = 1});
  const auto told = stage.Client.Take<PKS_ZC_MASTER_ACHIEVEMENT_REWARD_INFO>();
  ASSERT_EQ(told.size(), 1u);
  // 50 is what the reward row gives, and also 150 less the 100 held at the request. Measured
  // against the 170 held when the answer comes, it would be -20.
  EXPECT_EQ(told[0].rewardedGameMoneny, 50);
}
