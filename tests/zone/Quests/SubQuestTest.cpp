/*
 * Drives a player's sub-quests on a staged zone and checks three things: the requests made to the
 * quest service, the packets sent to the client and the step each quest is at. Kills and quest
 * messages go in, and Run or Frame lets the queued work go out. The service's answers are promises
 * that a test resolves or rejects by hand, so the state between request and answer can be checked
 * too. Take() hands over what has gathered and empties it, so each check sees only what is new
 * since the last one.
 */
#include <gtest/gtest.h>

#include "tests/zone/Quests/QuestStage.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Quests/SubQuestEventChecker.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

// Killing a slime unlocks both 11 and 12, but only 12 asks the player first. 14 and 15 share a
// group and have no Event_ column, so the tests bring them in with records and messages instead of
// kills. Row 1 is a main quest, there to show what the sub-quest code leaves alone.
constexpr char kQuests[] =
    R"(<category name="Quest_Main"><class ClassId="1" ClassName="line" MainQuest="true" QuestType="Kill" trigger="boss"/></category>
  <category name="Quest_Sub">
  <class ClassId="11" ClassName="hunt" QuestType="Kill" trigger="slime" trigger_count="2" Event_NpcKill="slime"
         NpcVisibleState="{yard:keeper:false}"/>
  <class ClassId="12" ClassName="asked" QuestType="Kill" trigger="rat" StartType="Ask" UnlockDialog="offer" Event_NpcKill="slime"/>
  <class ClassId="13" ClassName="moment" QuestType="Kill" trigger="bat" SaveDB="false" Event_NpcKill="bat"/>
  <class ClassId="14" ClassName="east" class_group="gates" QuestType="Kill" trigger="orc"/>
  <class ClassId="15" ClassName="west" class_group="gates" QuestType="Kill" trigger="orc"/></category>)";

struct SubQuestTest : testing::Test {
  Tests::QuestStage stage{kQuests};
  // Refers into stage, so it has to be declared after it.
  Tests::QuestService& service = stage.Service;

  void Send(MsgId id, const char* quest) {
    StartQuestMessage message;
    message.questName = quest;
    stage.Player.OnReceiveQuestMsg(&stage.Player, id, &message);
  }
  // Answers the unlock request that is waiting. The refused ids go into FailQuests; with the
  // default empty list both quests of the request become unlocked.
  void Unlock(Seq<int32_t> refused = {}) {
    Web::QuerySubQuestAdd::Response answer;
    answer.FailQuests = refused;
    service.Unlocked.Resolve(answer);
  }
};

}  // namespace

TEST_F(SubQuestTest, WhatThePlayerDoesUnlocksQuests) {
  // Two kills give one request that names each quest once, not one request per kill.
  stage.Kill("slime", 2);
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "unlock:11:12 ");
  stage.Kill("slime");
  // A rejected request is not lost. It stays away during Run(9) and is back by the end of the
  // following Run(2), with no further kill needed.
  service.Unlocked.Reject(Error("no answer"));
  stage.Run(9);
  EXPECT_EQ(service.Take(), "");
  stage.Run(2);
  EXPECT_EQ(service.Take(), "unlock:11:12 ");
  Unlock();
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_UNLOCK>()[0].quests, (Seq<int32_t>{11, 12}));
  EXPECT_TRUE(stage.Sub.IsUnlockedButNotStartQuest(12));
  stage.Run(0.3);
  // One quest starts by itself, the other asks the player first.
  EXPECT_EQ(service.Take(), "start:11 ");
  service.Started.Resolve({});
  // Three slimes have died by now, yet the count is 0 of 2: kills before the start do not count.
  EXPECT_EQ(stage.Step(11), "0/2 Started");
  EXPECT_EQ(stage.Client.Take<PKS_ZC_DIALOGByName>().size(), 0u);  // there is no such dialogue
  // No dialogue row exists, so nothing was offered; the acceptance alone is enough to send the
  // start request.
  Send(QuestMsg::acceptQuestByDialog, "asked");
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "start:12 ");
}

TEST_F(SubQuestTest, QuestsOfTheMomentEndWithTheMap) {
  stage.Log.Take();
  stage.Kill("bat");
  // With SaveDB false the quest starts without any answer from the service, so a frame is enough.
  // The bat that set it off is not counted, hence 0/1.
  stage.Frame();
  EXPECT_EQ(stage.Step(13), "0/1 Started");
  EXPECT_FALSE(stage.Sub.IsUnlockedQuest(13));
  // Leaving the map drops the quest while it is under way, and the client hears of it as
  // INCOMPLETE.
  stage.Player.HandleMsg(ServerMsg::leavedMap);
  stage.Run(0.3);
  EXPECT_EQ(stage.Step(13), "");
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_END>()[0].Result, PKS_ZC_PLAYER_QUEST_END::RESULT::INCOMPLETE);
  // Once done, it is neither stored nor rewarded.
  stage.Kill("bat");
  stage.Frame();
  // The bat before this only started the quest again, so reaching 1 of 1 takes another kill.
  stage.Kill("bat", 2);
  stage.Run(0.5);
  EXPECT_EQ(stage.Step(13), "");
  EXPECT_EQ(service.Take(), "");
  EXPECT_EQ(stage.Log.Take(), "");
}

TEST_F(SubQuestTest, RequestsReachTheServiceOneAfterTheOther) {
  // The third argument of Record is the count: 11 shows as 1/2 below. Of the two records for 11
  // the first wins; had the second replaced it, the step would be 0/2.
  stage.Sub.LoadProgressChecker({stage.Record(11, 2, 1), stage.Record(14, 0, 0), stage.Record(15, 0, 0), stage.Record(11, 2, 0)});
  EXPECT_EQ(stage.Log.Take(), "E FocQuestSub: [] - Duplicate ClassId : 11 is skipped. \n");
  Send(QuestMsg::startQuestByScript, "east");
  Send(QuestMsg::startQuestByScript, "west");
  stage.Run(0.5);
  EXPECT_EQ(stage.Step(11), "1/2 Started");
  // The request for "west" is held back until the one for "east" is answered. By then 14 is under
  // way, so "west" is turned down without reaching the service.
  EXPECT_EQ(service.Take(), "start:14 ");
  service.Started.Resolve({});
  stage.Run(0.3);
  // Only one quest of a group at a time.
  EXPECT_EQ(service.Take(), "");
  // Searched for rather than compared whole, as the line may have other text around it.
  EXPECT_NE(stage.Log.Take().find("W StartQuest: duplicate quest group(gates)"), std::string::npos);

  stage.Sub.CancelQuest(11);
  stage.Sub.CancelQuest(14);
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "cancel:11:True ");
  // A rejected cancel leaves the quest at its old step and still frees the queue for the cancel of
  // 14.
  service.Cancelled.Reject(Error("no answer"));
  EXPECT_EQ(stage.Step(11), "1/2 Started");
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "cancel:14:True ");
  service.Cancelled.Resolve();
  EXPECT_EQ(stage.Step(14), "");
  // A cancelled quest stays unlocked, so it can be started again.
  EXPECT_TRUE(stage.Sub.IsUnlockedButNotStartQuest(14));
}

TEST_F(SubQuestTest, ARewardCompletesOtherQuests) {
  stage.Sub.LoadProgressChecker({stage.Record(11, 2, 1), stage.Record(14, 2, 0)});
  stage.Run(0.5);
  // Drops the packets caused by loading, so that the later Take sees only what the reward brings.
  stage.Client.Received.clear();
  CompleteProgressCheckerMessage choice;
  choice.completeProgClassName = "hunt";
  // The quest stands at 1 of 2 here, so it is this message and not the count that brings about the
  // completion request.
  stage.Player.OnReceiveQuestMsg(&stage.Wolf, QuestMsg::completeProgressChecker, &choice);
  stage.Frame();
  EXPECT_EQ(service.Take(), "complete:11 ");
  Web::QueryCompleteProgress::Response answer;
  answer.Success = true;
  // The answer clears a sub-quest and a main quest. Both ids are passed on to the client as
  // skipped, but this code marks only 14 as completed; quest 1 stays untouched in Main.
  answer.ClearedQuest = {stage.Record(14, 7, 1), stage.Record(1, 7, 1)};
  // Looked at before the answer: the NPC stays hidden for as long as the completion is only
  // requested.
  EXPECT_EQ(stage.Sub.GetNpcVisibleData("yard").size(), 1u);
  service.Completed.Resolve(answer);
  EXPECT_TRUE(stage.Sub.GetNpcVisibleData("yard").empty()) << "Whom the quest has hidden comes back with its end";
  EXPECT_TRUE(stage.Sub.IsCompletedQuest(14));
  EXPECT_FALSE(stage.Main.IsCompletedQuest(1));
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_SKIPPED>()[0].SkipQuests, (Seq<int32_t>{14, 1}));
  stage.Run(0.5);
  EXPECT_EQ(stage.Step(11) + stage.Step(14), "");
}

TEST_F(SubQuestTest, TheClientAsksForAQuest) {
  stage.Sub.LoadProgressChecker({stage.Record(11, 7, 2), stage.Record(12, 4, 0), stage.Record(14, 2, 0)});
  stage.Run(0.3);
  stage.Sub.OnStartQuestReceive(14);  // under way
  stage.Sub.OnStartQuestReceive(15);  // not unlocked
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "");
  stage.Sub.OnStartQuestReceive(11);  // done: the service decides whether it starts again
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "start:11 ");
  // Settles the pending start, since requests go out one at a time and the next check must not be
  // empty merely because the queue is blocked.
  service.Started.Reject(Error("done"));
  // The ClassName matches the UnlockDialog of quest 12. With this row present the client gets an
  // offer, and no start request goes out.
  stage.Data.Add("<idspace id='DIALOG'><class ClassId='901' ClassName='offer' SelectDialog1='yes'/></idspace>");
  stage.Sub.OnStartQuestReceive(12);  // cancelled before, so the player is asked
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "");
  const auto offers = stage.Client.Take<PKS_ZC_DIALOGByName>();
  ASSERT_EQ(offers.size(), 1u);
  EXPECT_EQ(offers[0].questName, "asked");
}

// The conditions in quests' rows.

TEST_F(SubQuestTest, ConditionsOfQuests) {
  using namespace Components::Quest;
  using namespace SubQuestEventCheckerHelper;
  // The quest conditions read these records from the player: 11 is done, 12 under way and 14
  // cancelled, while 15 has no record at all.
  stage.Sub.LoadProgressChecker({stage.Record(11, 7, 2), stage.Record(12, 2, 0), stage.Record(14, 4, 0)});
  // This checker is fed directly, so its tallies come only from the messages below: two slimes,
  // one click and five Ore.
  SubQuestEventChecker checker(stage.Player);
  NotifyNpcKillMessage kill;
  kill.ClassNameOfTarget = "slime";
  checker.OnReceiveMsg(QuestMsg::NotifyNpcKill, &kill);
  checker.OnReceiveMsg(QuestMsg::NotifyNpcKill, &kill);
  NotifyClickMessage click;
  click.TargetName = "elder";
  checker.OnReceiveMsg(QuestMsg::NotifyClick, &click);
  ItemCountUpdateMessage items("Ore", 5);
  checker.OnReceiveMsg(QuestMsg::NotifyItemAdded, &items);

  // Ore was announced to the checker but not put into the inventory, so {Ore:5} passes as gained
  // while {Ore} fails as owned. With an empty list {} the check for all quests holds, and the
  // check for at least one fails. In State_QuestProgress the cancelled "east" spoils the list, but
  // "west", which has no record, does not.
  const struct {
    Check* check;
    const char *column, *value;
    bool expected;
  } cases[] = {
      {TempStateCheck_NpcKill, "TempState_NpcKill", "{slime:2}", true},
      {TempStateCheck_NpcKill, "TempState_NpcKill", "{slime:3}", false},
      {TempStateCheck_NpcKill, "TempState_NpcKill", "{slime,rat:0}", false},
      {TempStateCheck_NpcKillGroup, "TempState_NpcKillGroup", "2", true},
      {TempStateCheck_NpcKillGroup, "TempState_NpcKillGroup", "3", false},
      {TempStateCheck_TriggerNpc, "TempState_NpcTrigger", "{elder}", true},
      {TempStateCheck_ItemGet, "TempState_ItemGet", "{Ore:5}", true},
      {StateCheck_ItemHave, "State_ItemHave", "{Ore}", false},
      {StateCheck_QuestComplete, "State_QuestComplete", "{hunt}", true},
      {StateCheck_QuestComplete, "State_QuestComplete", "{hunt,asked}", false},
      {StateCheck_QuestComplete, "State_QuestComplete", "{unknown}", false},
      {StateCheck_QuestComplete, "State_QuestComplete", "{}", true},
      {StateAtLeastCheck_QuestComplete, "State_AtLeast_QuestComplete", "{asked,hunt}", true},
      {StateAtLeastCheck_QuestComplete, "State_AtLeast_QuestComplete", "{}", false},
      {StateCheck_QuestProgress, "State_QuestProgress", "{asked,west}", true},
      {StateCheck_QuestProgress, "State_QuestProgress", "{asked,east}", false},
      {StateCheck_Zone, "State_Zone", "test_field", true},
      {StateCheck_JobLevel, "State_JobLevel", "{Nobody:1}", false},
      {EventCheck_NpcKill, "Event_NpcKill", "slime", true},
      {EventCheck_NpcKill, "Event_NpcKill", "rat", false},
  };
  for (const auto& [check, column, value, expected] : cases) {
    // A fresh row with a single column keeps one condition from affecting the next.
    IESClass row("row", 1);
    row.Set(column, value);
    EXPECT_EQ(check(checker, QuestMsg::NotifyNpcKill, &kill, row), expected) << column << ' ' << value;
  }
  // Leaving the map carries no message body, hence the null pointer; it empties both tallies.
  checker.OnReceiveMsg(ServerMsg::leavedMap, nullptr);
  EXPECT_TRUE(checker.MonKillCount().empty() && checker.ItemGetCount().empty());
}
