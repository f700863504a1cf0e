/*
 * Follows the steps of a craft quest, each of which asks the player to hold a number of items. A
 * new step is sent to the service at the next frame and reaches the client once the service has
 * accepted it. Items then raise its count until it is complete and dropped. The tests also cover
 * answers that come too late and steps loaded from storage.
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/Idspace.h"
#include "tests/zone/Quests/QuestStage.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Quests/FocQuestCraft.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct CraftQuestTest : testing::Test {
  Tests::QuestStage stage{""};
  Tests::QuestService& service = stage.Service;
  FocQuestCraft& crafts = *stage.Player.QuestCraft();
  // Declared after the stage, because the lookup needs the tables that the stage loads.
  const int32_t ore = IES::IESTableManager::GetClass("Item", "Ore")->ClassId();

  // Create and the stored records refer to this row by its ClassId 5.
  CraftQuestTest() { stage.Data.Add("<idspace id='QuestType'><class ClassId='5' ClassName='GatherItem' TargetType='Item'/></idspace>"); }

  void Create(int32_t craft, int32_t count) { crafts.CreateProgressChecker(craft, {GameCommon::EIdspace::Item, ore, count, 5, 0, 0, 0}); }
  void Give(int32_t count) {
    const ItemPtr item = ItemFactory::CreateInstance(stage.Engine, "Ore");
    item->StackCount(count);
    stage.Player.Items()->AddItem(item, {.Save = false, .SendOnAddedMessageToFoc = true});
  }
  size_t Shown() { return stage.Client.Take<PKS_ZC_IESOBJECT_ADD>().size(); }
};

}  // namespace

TEST_F(CraftQuestTest, AStepLastsUntilThePlayerHoldsEnough) {
  Create(7, 5);
  stage.Frame();
  EXPECT_EQ(service.Take(), std::string("craft:") + std::to_string(ore) + ":0 ");
  EXPECT_EQ(crafts.CurrentCraftClassId(), 7);
  // The service has not answered yet, so the client knows nothing of the step.
  EXPECT_EQ(Shown(), 0u);
  service.Craft.Resolve();
  EXPECT_EQ(Shown(), 1u);
  Give(3);
  const auto saved = crafts.SaveData();
  EXPECT_EQ(service.Take(), std::string("craft:") + std::to_string(ore) + ":3 ");
  // 3 + 4 = 7 is more than the 5 needed, which completes the step.
  Give(4);
  stage.Run(0.5);
  EXPECT_EQ(service.Take(), std::string("drop:") + std::to_string(ore) + " ");
  EXPECT_EQ(crafts.CurrentCraftClassId(), 0);
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_END>()[0].Result, PKS_ZC_PLAYER_QUEST_END::RESULT::COMPLETE);
  // The player still holds 7, so no new step is started.
  Create(7, 5);
  EXPECT_FALSE(crafts.ContainsProgressChecker(ore));
}

TEST_F(CraftQuestTest, ALateAnswerIsForItsOwnStepOnly) {
  Create(7, 5);
  stage.Frame();
  // A copy, since the next call replaces service.Craft. Both steps ask for the same ore, so the
  // item alone does not tell their answers apart.
  const Promise<> first = service.Craft;
  crafts.CancelProgressCheckersWithoutCertainRecipe(8);
  Create(8, 5);
  stage.Frame();
  service.Craft.Resolve();
  EXPECT_EQ(Shown(), 1u);
  first.Reject(Error("no answer"));
  stage.Run(0.3);
  EXPECT_EQ(crafts.CurrentCraftClassId(), 8);
}

TEST_F(CraftQuestTest, StoredStepsGoOn) {
  const auto record = [&](int32_t type) {
    return DbIESObject{.ClassId = ore,
                       .Idspace = "CraftQuest",
                       .Props = {{"Status", 2}, {"Value", 2}, {"CraftId", 7}, {"trigger_count", 5}, {"QuestTypeId", type}}};
  };
  crafts.LoadProgressChecker({record(6), record(5), record(5)});
  stage.Frame();
  EXPECT_EQ(stage.Log.Take(),
            "W LoadProgressChecker: [] class not found - idspace:QuestType, classid:6\n"
            "E FocQuestCraft: [] - Duplicate ClassId : " +
                std::to_string(ore) + " is skipped. \n");
  // The count goes on from the stored 2, and one step is left of the three records.
  EXPECT_EQ(service.Take(), std::string("craft:") + std::to_string(ore) + ":2 ");
}
