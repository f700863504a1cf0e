/*
 * Tests the conditions that single quest steps put on counting and completing: the kind of map,
 * time, place and channel. Each test loads one or two quests from a small table as if they had
 * been stored, brings about the condition and reads the step and the requests to the service. The
 * last test works on the stored records directly, without a running step.
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/Enums.h"
#include "tests/zone/Quests/QuestStage.h"
#include "wire/Packet/Message/World.h"
#include "zone/Quests/ProgressCheckerRecord.h"

using namespace ZoneServerLib;

namespace {

constexpr char kSteps[] = R"xml(<category name="Quest_Main">
  <class ClassId="1" ClassName="cave" MainQuest="true" QuestType="Kill" trigger="slime"/>
  <class ClassId="2" ClassName="anywhere" MainQuest="true" QuestType="Kill" trigger="slime" CompletableInDungeon="true"/>
  <class ClassId="3" ClassName="wait" MainQuest="true" QuestType="WaitTime" trigger="5"/>
  <class ClassId="4" ClassName="gate" MainQuest="true" QuestType="WarpRegion" Zone="test_field" EventPosition="{(0,0,5)}" Target="(10,0)"/>
  <class ClassId="5" ClassName="alone" MainQuest="true" QuestType="Kill" trigger="slime" PrivateChannelOnly="true"/>
  <class ClassId="6" ClassName="ring" MainQuest="true" NextProgressChecker="{other_ring}"/>
  <class ClassId="7" ClassName="other_ring" MainQuest="true" NextProgressChecker="{ring}"/></category>)xml";

struct StepTest : testing::Test {
  Tests::QuestStage stage{kSteps};

  void Start(int32_t id) {
    // Loading adds to the steps under way, so two quests can be started one after the other.
    stage.Main.LoadProgressChecker({stage.Record(id, 0, 0)});
    stage.Frame();
  }
};

}  // namespace

TEST_F(StepTest, AQuestMayHaveToWaitForTheEndOfADungeon) {
  stage.Map->FieldMapType = GameCommon::FieldMapType::Dungeon;
  Start(1);
  Start(2);
  stage.Kill("slime");
  stage.Run(0.5);
  // Both quests counted the kill. The first holds back its count as well as its completion, while
  // the second is allowed to finish inside.
  EXPECT_EQ(stage.Step(1), "1/1 WaitLeaveDungeonForComplete");
  EXPECT_EQ(stage.Service.Take(), "count:2:1 complete:2 ");
  // The map itself becomes an ordinary one, and entering it makes the quest look again.
  stage.Map->FieldMapType = GameCommon::FieldMapType::Zone;
  stage.Player.HandleMsg(ServerMsg::enteredMap);
  stage.Run(0.3);
  EXPECT_EQ(stage.Service.Take(), "count:1:1 complete:1 ");
}

TEST_F(StepTest, TimePasses) {
  Start(3);
  // The trigger is the wait in seconds: 4 are too few for 5, and 7 are enough.
  stage.Run(4);
  EXPECT_EQ(stage.Step(3), "0/1 Started");
  stage.Run(3);
  EXPECT_EQ(stage.Step(3), "1/1 WaitingForCompletion_2");
}

TEST_F(StepTest, ThePlayerArrivesAndIsSentOn) {
  Start(4);
  // The region reaches 5 around (0,0). At 20 the player is outside and at 3 inside, where the step
  // is filled and the player is moved to the target at (10,0).
  stage.Player.SetPosition({20, 0});
  stage.Main.RegionQuestCheck(4);
  EXPECT_EQ(stage.Step(4), "0/1 Started");
  stage.Player.SetPosition({3, 0});
  stage.Main.RegionQuestCheck(4);
  EXPECT_EQ(stage.Step(4), "1/1 Started");
  EXPECT_NEAR(stage.Player.Position().X, 10, 0.5);
}

TEST_F(StepTest, SomeCountInPrivateChannelsOnly) {
  Start(5);
  stage.Kill("slime");
  // The kill isn't lost silently: the client is told why it didn't count.
  EXPECT_EQ(stage.Step(5), "0/1 Started");
  EXPECT_EQ(stage.Client.Take<Packet::Message::PKS_ZC_PRIVATE_CHANNEL_ONLY>().size(), 1u);
  stage.Engine.IsLocal(true);
  stage.Kill("slime");
  EXPECT_EQ(stage.Step(5), "1/1 Started");
}

TEST_F(StepTest, RecordsKeepTheirCount) {
  Components::Quest::ProgressCheckerRecord records;
  records.InitRecord({stage.Record(1, 2, 5)}, stage.Player);
  // The new status 7 is taken over, but the value stays 5 and doesn't become 9.
  records.InsertOrUpdateRecord(stage.Record(1, 7, 9), false);
  EXPECT_EQ(records.Get(1)->Props, (Dict<Str, int32_t>{{"Status", 7}, {"Value", 5}}));
  // Quests that follow each other in a circle don't hang it.
  records.InitRecord({stage.Record(6, 7, 1), stage.Record(7, 7, 1)}, stage.Player);
  EXPECT_TRUE(records.LastMainQuestOrDefault());
}
