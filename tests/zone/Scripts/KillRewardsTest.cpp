// The rewards that monsters' scripts give to the killer.
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/IESCache.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/DropGenerator.h"
#include "zone/Contracts/FieldMapCheatData.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Persistency/FocPersist.h"

using namespace ZoneServerLib;

namespace {

struct KillRewardsTest : testing::Test {
  Tests::Owner owner;
  FieldObject &wolf = owner.Wolf, &player = owner.Player;

  KillRewardsTest() {
    DropGenerator::Inst() = Tests::Always(0.5);
    owner.Rewards.Load({.StartTime = DateTime::UtcNow().Ticks()});
  }

  // The reward that the client is sent: "Exp:20 JobExp:20 Ore:1", or "none".
  std::string Kill(FieldObject& monster, Ptr<FieldObject> killer, bool isTargetKill = true, bool isCritical = false) {
    // Shows the script a kill in two steps, the last hit and then the death. The hit comes first
    // because the reward depends on what it says. The monster's HP isn't touched, so the same one
    // can be killed again and again.
    auto& script = dynamic_cast<Scripting::INpcScript&>(*monster.ScriptClass());
    HitMessage hit;
    hit.IsTargetKill = isTargetKill;
    hit.IsCritical = isCritical;
    script.OnRecv(killer, FieldBattleMsg::hit, &hit);
    owner.Client.Received.clear();
    EXPECT_EQ(script.OnDead(killer), 2);
    const auto rewards = owner.Client.Take<Packet::Message::PKS_ZC_REWARD>();
    if (rewards.empty()) return "none";
    // Only the first packet is read. Properties come before items, and each entry ends with a
    // space.
    std::string text = rewards[0].LuckyFinish ? "lucky " : "";
    for (const auto& property : rewards[0].rewardProperties)
      text += Format("{0}:{1} ", NameOf(GameCommon::EPropId{property.propId}), property.value);
    for (const auto& [item, count] : rewards[0].rewardItems)
      text += Format("{0}:{1} ", IES::IESTableManager::GetClass("Item", item)->ClassName(), count);
    return text;
  }
  std::string Kill() { return Kill(wolf, &player); }
};

// Changes last from one check to the next, so the type is set back, and the player's death comes
// at the end.
TEST_F(KillRewardsTest, WhoIsPaid) {
  EXPECT_EQ(Kill(), "Exp:20 JobExp:20 ");
  EXPECT_EQ(Kill(wolf, nullptr), "none");
  EXPECT_EQ(Kill(wolf, &owner.Add("Npc", "Wolf", {4, 0})), "none");
  wolf.Set("Type", "Guard");
  EXPECT_EQ(Kill(), "none");
  wolf.Set("Type", "Monster");
  player.Persist()->SyncExpByWeb(PureFormula::IESCache::Player().MaxExp);
  EXPECT_EQ(Kill(), "JobExp:20 ") << "at the highest level";
  player.HP(0);
  EXPECT_EQ(Kill(), "none");
}

TEST_F(KillRewardsTest, TheFellowLearnsFromItsOwnerWhoHearsOnlyOfHisOwnGains) {
  constexpr int32_t kFellow = 10101;
  owner.Service.With("me", [](LocalServices::Account& account) { account.Family.FamilyFellows.Add({.ClassId = kFellow, .Stamina = 100}); });
  auto& fellows = *player.FellowInventory();
  fellows.Load(0, {{.ClassId = kFellow, .Rank = 1, .Stamina = 100}});
  fellows.SummonFellow(kFellow);
  // The service holds the same fellow in the account above, and its answer has to arrive before
  // there is a fellow to equip.
  owner.Settle();
  ASSERT_TRUE(fellows.EquipFellow());
  EXPECT_EQ(Kill(), "Exp:20 JobExp:20 ");
  EXPECT_EQ(fellows.EquipFellow()->Exp(), 0) << "no higher than its owner";
  // Now the owner is ahead, so the fellow may learn. The owner's text stays the same, since the
  // fellow's share isn't in it.
  player.Persist()->SyncExpByWeb(150);
  EXPECT_EQ(Kill(), "Exp:20 JobExp:20 ");
  const int64_t exp = fellows.EquipFellow()->Exp();
  EXPECT_GT(exp, 0);
  // "+100 %" doubles the reward.
  owner.Data.Add("<idspace id='Buff' partial='true'><class ClassId='901' ClassName='Zeal' MulFellowExpBoost='100'/></idspace>");
  Scripting::BuffHelper::AddWithApply(&player, "Zeal", {.applyType = "Force"});
  Kill();
  // One plain share and one doubled: exp + 2 * exp.
  EXPECT_EQ(fellows.EquipFellow()->Exp(), 3 * exp);
}

// Each case also has the changes of those before it. All draws give the middle.
TEST_F(KillRewardsTest, HowMuch) {
  FieldMapCheatData& map = *owner.Map->CheatData();
  // The operators' 250 is in percent: 20 becomes 50, and JobExp stays. One rate for two names
  // drops nothing, though 9999 would win. Without money there is nothing to multiply, so the last
  // case isn't marked as lucky.
  const struct {
    const char* what;
    Func<void()> change;
    const char* reward;
  } cases[] = {
      {"operators", [&] { map.MulExp = 250; }, "Exp:50 JobExp:20 "},
      {"the monster's own", [&] { wolf.Set("RewardExp", 0); }, "JobExp:20 "},
      {"a list",
       [&] {
         // Names and rates belong together by position; 5001 beats the middle and 5000 doesn't.
         wolf.Set("DropItemName", "{Ore,Potion}");
         wolf.Set("DropItemNameRate", "{5001,5000}");
       },
       "JobExp:20 Ore:1 "},
      {"more for the rare",
       [&] {
         // The boost lifts 499 past the middle, while 500 doesn't count as rare, stays as it is
         // and loses.
         player.Set("MulRareItemDropBoost", 1000);
         wolf.Set("DropItemNameRate", "{500,499}");
       },
       "JobExp:20 Potion:1 "},
      {"a list that doesn't match", [&] { wolf.Set("DropItemNameRate", "{9999}"); }, "JobExp:20 "},
      {"everything",
       [&] {
         wolf.Set("DropItemNameRate", "{1,1}");
         map.FieldMatItemDrop100 = true;
       },
       "JobExp:20 Ore:1 Potion:1 "},
      {"money, by luck",
       [&] {
         // Luck is drawn from another source than the drops, so it is fixed here: 0.3 lies within
         // a probability of 5000. The list is emptied because the map still drops everything.
         Util::RAND::Inst() = Tests::Always(0.3);
         wolf.Set("LuckyFinishProbability", 5000);
         wolf.Set("LuckyFinishMulGameMoney", "{3,5}");
         wolf.Set("DropItemName", "{}");
       },
       "lucky JobExp:20 GameMoney:35 "},
      {"no money, no luck", [&] { wolf.Set("RewardGameMoney", 0); }, "JobExp:20 "},
  };
  for (const auto& each : cases) {
    each.change();
    EXPECT_EQ(Kill(), each.reward) << each.what;
  }
}

TEST_F(KillRewardsTest, EquipmentByTheMonstersLevel) {
  // Level 1 leads to the category low, a draw by Ratio there to swords, and that group to the
  // Sword. The middle is just past the first 5000, so the second entry wins; shields have no group
  // here.
  owner.Data.Add(R"(<idspace id="DropItemCategory">
      <category name="DropCategoryLevel"><class ClassId="1" ClassName="Level1" MonLevel="1" DropEquipCategory="low"/></category>
      <category name="low"><class ClassId="2" ClassName="a" CategoryName="shields" Ratio="5000"/>
        <class ClassId="3" ClassName="b" CategoryName="swords" Ratio="5000"/></category></idspace>)");
  owner.Data.Add(R"(<idspace id="DropItemGroup">
      <category name="swords"><class ClassId="1" ClassName="s" ItemName="Sword" Ratio="10000"/></category></idspace>)");
  // This rate wins at 5000 already, unlike those of the item lists, which need 5001.
  wolf.Set("DropEquipItemRate", 5000);
  EXPECT_EQ(Kill(), "Exp:20 JobExp:20 Sword:1 ");
  wolf.Set("DropEquipItemRate", 4999);
  EXPECT_EQ(Kill(), "Exp:20 JobExp:20 ");
}

TEST_F(KillRewardsTest, TheMoreOfOneKindInARow) {
  owner.Data.Add(R"(<idspace id="TermsDropItem">
      <class ClassId="1" ClassName="Fang" TermsConditionCategory="{None,None}" AddPointSubjectCase="{PingPong}" TermsDropItem="Ore"/>
      <class ClassId="2" ClassName="PingPong" MaxPingPong="3" AddDropRate="1700" AddDropCountRate="1700"/></idspace>)");
  FieldObject& boar = owner.Add("Npc", "test_boar", {4, 0});
  for (FieldObject* monster : {&wolf, &boar}) monster->Set("TermsDropItem", "{Fang}");
  std::string drops;
  for (FieldObject* monster : {&wolf, &wolf, &wolf, &wolf, &wolf, &boar, &wolf})
    drops += Kill(*monster, &player).find("Ore:2") != std::string::npos ? '2' : '0';
  // Each repeat of the same kind adds 1700: two repeats make 3400, three make 5100, past the
  // middle, so the fourth wolf drops. The fifth stays at the limit of 3. The boar begins a new
  // row, and so does the wolf after it.
  EXPECT_EQ(drops, "0002200");
  // It would be the second wolf in a row, but without a target kill the row ends instead of
  // growing.
  Kill(wolf, &player, false);
  EXPECT_EQ(player.GetInt("PingPongCount"), 0) << "something else killed it";
}

}  // namespace
