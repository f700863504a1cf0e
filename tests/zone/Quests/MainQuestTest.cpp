/*
 * Takes a line of main quests through the whole exchange with the web service: restore on entering
 * a map, count, completion, reward and next quest. Counts go to the service as changes and a
 * completion as a request of its own, and the tests answer, refuse or delay each to see what the
 * player's quest is left with. The state is read in three places: the step itself, the packets to
 * the client and the requests noted by the service.
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/Idspace.h"
#include "tests/zone/Quests/QuestStage.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Persistency/FocPersist.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using Answer = Web::QueryCompleteProgress::Response;

namespace {

// Each quest names the next one, and "q_bring" names none, which ends the line. The reward
// "nothing" is no item: it has to be logged and passed over without costing the player the ore.
constexpr char kLine[] = R"(<category name="Quest_Main">
  <class ClassId="1" ClassName="q_talk" MainQuest="true" QuestType="Trigger" trigger="villager" NextProgressChecker="{q_kill}"/>
  <class ClassId="2" ClassName="q_kill" MainQuest="true" QuestType="Kill" trigger="slime" trigger_count="3" RewardItem="{Ore:2,nothing}"
    RewardExp="7" NextProgressChecker="{q_bring}"/>
  <class ClassId="3" ClassName="q_bring" MainQuest="true" QuestType="Trigger" trigger="villager" RemoveItem="{Ore:2}"/></category>)";

struct MainQuestTest : testing::Test {
  Tests::QuestStage stage{kLine};
  Tests::QuestService& service = stage.Service;

  // Starts from stored records without asking the service. Log and packets of the loading are
  // dropped, but requests noted by the service are not.
  void Load(Seq<DbIESObject> records) {
    stage.Main.LoadProgressChecker(records);
    stage.Frame();
    stage.Log.Take();
    stage.Client.Received.clear();
  }
  // The run after the click gives the quest time to send its count and ask for completion.
  void Talk(const char* quest) {
    NotifyTriggerNpcMessage click;
    click.NpcName = "villager";
    click.QuestName = quest;
    stage.Player.OnReceiveQuestMsg(&stage.Wolf, QuestMsg::NotifyTriggerNpc, &click);
    stage.Run(0.3);
  }
};

}  // namespace

TEST_F(MainQuestTest, TheLineGoesOnUntilItsEnd) {
  stage.Player.HandleMsg(ServerMsg::enteredMap);
  EXPECT_EQ(service.Take(), "restore ");
  Web::QueryRestoreMainQuest::Response restored;
  restored.Success = true;
  restored.Quests = {stage.Record(1, 0, 0)};
  service.Restored.Resolve(restored);
  stage.Frame();
  EXPECT_EQ(stage.Step(1), "0/1 Started");

  Talk("q_talk");
  // The count goes out before the completion that depends on it.
  EXPECT_EQ(service.Take(), "count:1:1 complete:1 ");
  Talk("q_talk");  // while the completion is under way
  EXPECT_EQ(service.Take(), "");
  Answer answer;
  answer.Success = true;
  // Quest 2 is named twice but must start once: the three kills below give a single count and a
  // single completion.
  answer.StartedQuests = {2, 2};
  stage.Client.Received.clear();
  service.Completed.Resolve(answer);
  EXPECT_TRUE(stage.Main.IsCompletedQuest(1));
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_END>()[0].Result, PKS_ZC_PLAYER_QUEST_END::RESULT::COMPLETE);
  stage.Frame();
  EXPECT_EQ(stage.Step(1), "");

  stage.Log.Take();
  stage.Client.Received.clear();
  stage.Kill("slime", 3);
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "count:2:3 complete:2 ");
  answer.StartedQuests = {3};
  const int32_t ore = IES::IESTableManager::GetClass("Item", "Ore")->ClassId();
  DbItemObject ores;
  ores.Guid = 77;
  ores.ClassId = ore;
  ores.Props.Set("StackCount", 2);
  answer.CreatedItems = {ores};
  // The player has just gained as much as the quest gives, and that isn't stored yet.
  stage.Player.Persist()->AddExpByZone(7, true);
  answer.CurrentCharExp = 7;
  service.Completed.Resolve(answer);
  EXPECT_EQ(stage.Player.Exp(), 14);
  const auto rewards = stage.Client.Take<PKS_ZC_REWARD>();
  ASSERT_EQ(rewards.size(), 1u);
  EXPECT_EQ(rewards[0].rewardItems, (Dict<int32_t, int32_t>{{ore, 2}}));
  EXPECT_NE(stage.Log.Take().find("nothing"), std::string::npos);
  stage.Frame();

  // The items are handed over at a check once a second.
  Talk("q_bring");
  stage.Run(1);
  EXPECT_EQ(stage.Step(3), "1/1 WaitingForCompletion_2");
  EXPECT_NE(service.Take().find("complete:3 "), std::string::npos);
  answer = {};
  answer.Success = true;
  // The guid of the ores handed out above. The stack leaves the inventory when the answer names
  // it.
  answer.RemovedItems = {77};
  service.Completed.Resolve(answer);
  EXPECT_EQ(stage.Player.Items()->GetItemStackCount("Ore"), 0);
  stage.Frame();
  // The first restore succeeded, so entering a map again asks for nothing.
  stage.Player.HandleMsg(ServerMsg::enteredMap);
  EXPECT_EQ(service.Take(), "");
}

TEST_F(MainQuestTest, AFailureLosesNothingAndIsTriedAgainAfterAWhile) {
  // Two of three are stored. One kill fills the count, and 1 is sent as the change, not 3.
  Load({stage.Record(2, 2, 2)});
  stage.Kill("slime");
  stage.Run(0.3);
  EXPECT_EQ(service.Take(), "count:2:1 complete:2 ");
  // Without an answer it is unknown whether the service completed the quest, so the stored state
  // is asked for. The count stays at 3/3.
  service.Completed.Reject(Error("no answer"));
  EXPECT_EQ(service.Take(), "restore ");
  EXPECT_EQ(stage.Step(2), "3/3 Started");
  service.Restored.Reject(Error("no answer"));
  // Nothing is sent for 9 seconds, and by 10.5 the completion is tried again. The count isn't sent
  // with it, since it was confirmed the first time.
  stage.Run(9);
  EXPECT_EQ(service.Take(), "");
  EXPECT_EQ(stage.Step(2), "3/3 WaitingForCompletion_1");
  stage.Run(1.5);
  EXPECT_EQ(service.Take(), "complete:2 ");

  // A refusal resets the count.
  Answer refusal;
  // This is an answer, unlike the failure above: the service has decided, so the player starts
  // over from 0 and is told why.
  refusal.Result = Answer::ResultCode::FailedRemove;
  service.Completed.Resolve(refusal);
  EXPECT_EQ(stage.Step(2), "0/3 Started");
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_FAILED>()[0].Result, PKS_ZC_PLAYER_QUEST_FAILED::REASON::REMOVE_ITEM_FAIL);
}

TEST_F(MainQuestTest, AnAnswerAfterARestoreLeavesTheNewStepAlone) {
  Load({stage.Record(2, 2, 3)});
  stage.Run(0.3);
  // A copy of the promise, as another completion request would replace the member.
  const auto late = service.Completed;
  // The new step stands at 1/3. The success that arrives afterwards belongs to the step it
  // replaced and must not end this one.
  stage.Main.Cheat_ResetQuest({stage.Record(2, 2, 1)});
  stage.Frame();
  Answer answer;
  answer.Success = true;
  late.Resolve(answer);
  stage.Run(0.3);
  EXPECT_EQ(stage.Step(2), "1/3 Started");
}

TEST_F(MainQuestTest, CountsAreSentAsChanges) {
  Load({stage.Record(2, 2, 0)});
  stage.Kill("slime");
  // Set before time passes, so that the count request stays open instead of being confirmed at
  // once.
  service.TakesCounts = false;
  stage.Run(61);
  EXPECT_EQ(service.Take(), "count:2:1 ");
  // The save waits for the request under way, and sends refused changes again.
  stage.Kill("slime");
  const Promise<> saved = stage.Main.SaveData();
  EXPECT_EQ(service.Take(), "");
  service.Count.Reject(Error("no answer"));
  // The refused 1 and the kill made meanwhile go out as one change of 2. The save is done when
  // that is confirmed, and a further save with nothing to send is done at once.
  EXPECT_EQ(service.Take(), "count:2:2 ");
  EXPECT_TRUE(saved.IsPending());
  service.Count.Resolve();
  EXPECT_TRUE(saved.IsResolved());
  EXPECT_TRUE(stage.Main.SaveData().IsResolved());
  EXPECT_EQ(service.Take(), "");
}

TEST_F(MainQuestTest, TheClientSeesStepsAndRecords) {
  // Of two records for quest 2 the first wins, so the value stays 1. Quest 99 isn't in the tables.
  // Both are logged, and neither keeps the valid record from loading.
  stage.Main.LoadProgressChecker({stage.Record(2, 2, 1), stage.Record(2, 7, 3), stage.Record(99, 2, 0)});
  EXPECT_EQ(stage.Log.Take(),
            "E FocQuestMain: [] - LoadProgressChecker - Duplicate ClassId : 2 is skipped. \n"
            "E FocQuestMain: [] - LoadProgressChecker - Not found:  99\n");
  stage.Client.Received.clear();
  stage.Frame();
  const auto text = [](const PKS_ZC_IESOBJECT& object) {
    std::string text;
    for (const auto& [id, value] : object.properties) text += Format("{0}={1} ", id, value);
    return text;
  };
  EXPECT_EQ(text(*stage.Client.Take<PKS_ZC_IESOBJECT_ADD>()[0].obj), "IsLoad=1 Value=1 Status=2 IsNew=0 ");
  // The record to be stored has status and value, without the two properties that the client gets
  // in addition.
  EXPECT_EQ(text(*stage.Main.GetRecord()[0]), "Status=2 Value=1 ");
  stage.Client.Received.clear();
  stage.Kill("slime", 2);
  stage.Run(0.3);
  // The client isn't told of the state during the completion.
  std::string seen;
  // Updates of other objects are left out. Each kill sends its own update, from 1 to 2 and then to
  // 3.
  for (const auto& update : stage.Client.Take<PKS_ZC_IESOBJECT_UPDATE>())
    if (update.obj->idspace == GameCommon::EIdspace::Quest) seen += text(*update.obj) + "| ";
  EXPECT_EQ(seen,
            "IsLoad=1 Value=2 Status=2 IsNew=0 | IsLoad=1 Value=3 Status=2 IsNew=0 | IsLoad=1 Value=3 Status=5 IsNew=0 | "
            "IsLoad=1 Value=3 IsNew=0 | ");
}
