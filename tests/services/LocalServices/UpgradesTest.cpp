// What becomes of equipment and abilities that are improved, in worlds with rows of every kind.
#include <gtest/gtest.h>

#include "services/LocalServices/Rules.h"
#include "tests/services/LocalServices/Game.h"

namespace {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using LocalServices::Account;
using Tests::Data, Tests::Game;

// Puts an item straight into the bag, past shops and crafting, and gives back the Guid that
// requests name it by. That Guid comes from the server's own counter, as do those of items the
// server makes.
uint64_t Own(Game& game, int32_t classId, const Dict<Str, int32_t>& props = {empty}, int32_t reinforce = 0) {
  return game.With([&](Account& account) {
    DbItemObject item;
    item.Guid = game.Server.NextGuid(), item.ClassId = classId, item.Idspace = "Item", item.Props = props, item.Reinforce = reinforce;
    return account.Player().Items.Add(item).Guid;
  });
}

// The level picks the row by its ClassName, so level 2 reads W_N_R02 and level 6 finds none. Rows
// without a Probability fail here and the one with 100 succeeds, so no result hangs on chance.
// Each case gets an item of its own.
TEST(Upgrades, AFailureTakesWhatTheRefiningPanelWarnsOf) {
  using enum CharEquipItemReinforce::Response::ErrorCode;
  const Data data{
      {"Item",
       "<category name='Weapon'><class ClassId='1' ClassName='Sword' Group='Weapon' Grade='1'/>"
       "<class ClassId='2' ClassName='Glass' Group='Weapon' Grade='1' Durability='7'/></category>"},
      {"ItemReinforceCost",
       "<class ClassId='100' ClassName='Durability' DefaultValue='20' ReduceLevel='3'/>"
       "<class ClassId='1' ClassName='W_N_R00'/><class ClassId='2' ClassName='W_N_R02'/>"
       "<class ClassId='3' ClassName='W_N_R03' ProtectPerLevel='3'/><class ClassId='4' ClassName='W_N_R04' ProtectPerLevel='0'/>"
       "<class ClassId='5' ClassName='W_N_R05' Probability='100'/>"}};
  // A failure at level 2 costs a level and a point of durability: 2 and 20 become 1 and 19, or 1
  // and 6 for Glass, whose own row says 7. At level 3 ProtectPerLevel='3' keeps the level, at 4
  // ProtectPerLevel='0' doesn't. With no durability left, the sword at level 2 still drops to 1,
  // but the one at 4 is gone.
  const struct {
    int32_t Kind, Level;
    Dict<Str, int32_t> Props;
    CharEquipItemReinforce::Response::ErrorCode Result;
    // -1 stands for an item that has no Durability of its own, which shows that the refusal at
    // level 6 wrote nothing to it. An item that is gone counts as 0 and 0.
    int32_t LevelAfter, DurabilityAfter;
  } cases[] = {{1, 0, {empty}, FailedRate, 0, 20},
               {1, 2, {empty}, FailedRate, 1, 19},
               {2, 2, {empty}, FailedRate, 1, 6},
               {1, 2, {{"Durability", 0}}, FailedRate, 1, 0},
               {1, 3, {{"Durability", 5}}, FailedRate, 3, 4},
               {1, 4, {{"Durability", 5}}, FailedRate, 3, 4},
               {1, 4, {{"Durability", 0}}, Disassemble, 0, 0},
               {1, 5, {empty}, Ok, 6, 20},
               {1, 6, {empty}, CannotReinforce, 6, -1}};
  Game game(data.Options());
  for (const auto& [kind, level, props, result, levelAfter, durabilityAfter] : cases) {
    const uint64_t guid = Own(game, kind, props, level);
    const auto answer = game.Ask(CharEquipItemReinforce{.ItemGuid = guid});
    const std::string label = Format("{0} at {1}", kind, level);
    EXPECT_EQ(answer.Error, result) << label;
    EXPECT_EQ(bool(answer.MainItem), result == Ok || result == FailedRate) << label;
    // As the next login finds it.
    const auto left = game.With([&](Account& account) {
      const DbItemObject* item = LocalServices::FindItem(account, guid);
      return item ? std::pair(item->Reinforce, item->GetOrDefault("Durability", -1)) : std::pair(0, 0);
    });
    EXPECT_EQ(left, std::pair(levelAfter, durabilityAfter)) << label;
    // A lost item and a refused request bring no MainItem to compare with the account.
    if (!answer.MainItem) continue;
    EXPECT_EQ(std::pair(answer.MainItem->Reinforce, answer.MainItem->Durability), left) << label;
  }
}

// ItemOption numbers the options, so "2:9" is Ice with rank 9. Ice has the ranks 7 and 9 in its
// rows; Wind has none and gets 1, while Wit on the crafted sword gets 5.
TEST(Upgrades, EnchantingGivesWhatItsListPromises) {
  using enum CharItemEnchant::Response::ResultCode;
  const Data data{
      {"Item",
       "<class ClassId='1' ClassName='Ore' MaxStackPerSlot='99'/><class ClassId='2' ClassName='Ruby' MaxStackPerSlot='99'/>"
       "<class ClassId='11' ClassName='Sword' Group='Weapon' Grade='1' MaxOptionCount='3' FixedOption='{Fire}'/>"
       "<class ClassId='12' ClassName='Boots' Group='Boots' Grade='1' MaxOptionCount='3'/>"
       "<class ClassId='13' ClassName='Stick' Group='Weapon' Grade='1'/>"
       "<class ClassId='14' ClassName='Wand' Group='Weapon' Grade='1' MaxOptionCount='1'/>"},
      {"Craft", "<class ClassId='1' ClassName='Smithing' CraftResult='Sword'/><class ClassId='2' ClassName='Mining' CraftResult='Ore'/>"},
      {"CraftResult",
       "<category name='Sword'><class ClassId='1' RewardClassName='Sword'/></category>"
       "<category name='Ore'><class ClassId='2' RewardClassName='Ore'/></category>"},
      {"ItemOption",
       "<class ClassId='1' ClassName='Fire'/><class ClassId='2' ClassName='Ice'/><class ClassId='3' ClassName='Wind'/>"
       "<class ClassId='4' ClassName='Wit'/>"},
      {"EquipmentOptionType_Drop",
       "<category name='Weapon'><subcategory name='Grade1'><class ClassId='1' OptionName='Ice'/><class ClassId='2' OptionName='Wind'/>"
       "</subcategory></category>"},
      {"EquipmentOptionRank_Drop",
       "<category name='Ice'><subcategory name='Grade1'><class ClassId='1' Rank='7'/><class ClassId='2' "
       "Rank='9'/></subcategory></category>"},
      {"EquipmentOptionType_Craft",
       "<category name='Weapon'><subcategory name='Grade1'><class ClassId='1' OptionName='Wit'/></subcategory></category>"},
      {"EnchantCost_GameMoney",
       "<class ClassId='1' Grade1='10'/><category name='GameMoneyMultipleValue'><subcategory name='Grade1'>"
       "<class ClassId='101' FixedOptionCount='0' MultipleValue='1'/><class ClassId='102' FixedOptionCount='1' MultipleValue='2'/>"
       "</subcategory></category>"},
      {"EnchantCost_Material",
       "<category name='Grade1'><class ClassId='1' FixedOptionCount='0' CostItemSet='{Ore}' CostItemCount='2'/><class ClassId='2' "
       "FixedOptionCount='1' CostItemSet='{Ore}' CostItemCount='2' FixedCostItemSet='{Ruby}' FixedCostItemCount='1'/></category>"}};
  Game game(data.Options());
  // Counts money and loose materials. Materials have a ClassId below 10 and equipment one from 11
  // up, so gear stays out of the sum.
  const auto has = [&] {
    return game.With([](Account& account) {
      int32_t materials = 0;
      for (const DbItemObject& item : account.Player().Items)
        if (item.ClassId < 10) materials += item.StackCount();
      return std::pair(account.Family.CurrentGameMoney, materials);
    });
  };
  // The materials are ten of each.
  const auto enchant = [&](uint64_t thing, const Seq<int32_t>& locks, int32_t ores, int32_t rubies) {
    // Fresh stacks and 100 money for each call, so a request can't fail for what an earlier one
    // took. Leftovers stay in the bag, so materials have to be compared with a count made just
    // before.
    Dict<uint64_t, int32_t> materials{empty};
    if (ores) materials.Set(Own(game, 1, {{"StackCount", 10}}), ores);
    if (rubies) materials.Set(Own(game, 2, {{"StackCount", 10}}), rubies);
    game.With([](Account& account) { account.Family.CurrentGameMoney = 100; });
    return game.Ask(CharItemEnchant{thing, locks, materials});
  };
  // Writes the filled slots in order as "option:value "; an option of 0 is an empty slot and is
  // left out.
  const auto options = [&](uint64_t thing) {
    return game.With([&](Account& account) {
      std::string all;
      for (int32_t i = 0; i < 5; ++i)
        if (const int32_t option = LocalServices::FindItem(account, thing)->GetOrDefault(Format("OptionSlot{0}", i), 0))
          all += Format("{0}:{1} ", option, LocalServices::FindItem(account, thing)->GetOrDefault(Format("OptionSlotValue{0}", i), 0));
      return all;
    });
  };

  // Two swords of the same row: the one laid in the bag draws from EquipmentOptionType_Drop, the
  // crafted one from EquipmentOptionType_Craft, which lists Wit alone.
  const uint64_t sword = Own(game, 11), made = game.Ask(CharItemCraft{.CraftName = "Smithing", .CraftCount = 1}).CreatedResultItems[0].Guid;
  EXPECT_FALSE(game.Ask(CharItemCraft{.CraftName = "Mining", .CraftCount = 1}).CreatedResultItems[0].Props.Find("Born"))
      << "ores that are alike lie in one stack";
  // A filled slot gets a different option: with two in the list, slot 0 goes Ice, Wind, Ice, Wind.
  // The strings are exact, so the rank drawn for Ice must repeat from run to run.
  for (const char* expected : {"2:9 ", "3:1 2:9 ", "2:7 3:1 ", "3:1 2:7 "}) {
    EXPECT_EQ(enchant(sword, {empty}, 2, 0).Error, Success);
    EXPECT_EQ(options(sword), expected);
  }
  EXPECT_EQ(enchant(made, {empty}, 2, 0).Error, Success);
  EXPECT_EQ(options(made), "4:5 ");

  // What isn't locked changes, and locks cost more.
  EXPECT_EQ(enchant(sword, {1}, 2, 0).Error, FailedNotEnoughMaterial);
  // One lock picks the rows with FixedOptionCount='1': the price is 10 times 2, so 100 becomes 80,
  // and a Ruby is due on top of two Ore. Slot 1 keeps its 2:7 while slot 0 turns from Wind to Ice,
  // even though the sword then has Ice twice.
  EXPECT_EQ(enchant(sword, {1}, 2, 1).Error, Success);
  EXPECT_EQ(has().first, 80);
  EXPECT_EQ(options(sword), "2:7 2:7 ");

  // Where nothing would change, nothing is taken.
  for (const auto& [thing, locks] :
       {std::pair(Own(game, 12), Seq<int32_t>(empty)), {Own(game, 13), {empty}}, {Own(game, 14, {{"OptionSlot0", 2}}), {0}}}) {
    // Boots have no category in the drop list, the Stick has no MaxOptionCount, and the Wand's
    // single slot is locked. The 20 below are the ten Ore and ten Ruby that enchant itself lays in
    // the bag.
    const int32_t before = has().second;
    EXPECT_EQ(enchant(thing, locks, 2, 1).Error, Failed);
    EXPECT_EQ(has(), std::pair(100, before + 20));
  }
}

// Three pieces in any mix of Ore and Ruby pay for the level. Two are too few, three Ore are more
// than the stack holds, and a Leaf spoils an otherwise good payment. The order of the cases
// matters: the fifth needs both Ore, so the refusals before it must have taken none. After it the
// ability is past the one row of AbilityLevelUp, hence InvalidLevel although enough Ruby is left.
TEST(Upgrades, AreOnlyForTheMaterialsOfTheirRows) {
  using enum LearnAbility::Response::ResultCode;
  const Data data{{"Item",
                   "<class ClassId='1' ClassName='Ore' MaxStackPerSlot='99'/><class ClassId='2' ClassName='Ruby' MaxStackPerSlot='99'/>"
                   "<class ClassId='3' ClassName='Leaf' MaxStackPerSlot='99'/>"},
                  {"Ability", "<class ClassId='1' ClassName='Dig' LevelUpCategory='Ore'/>"},
                  {"AbilityLevelUp",
                   "<category name='Ore'><class ClassId='1' Level='1' CostGameMoney='5' CostItemSet='{Ore,Ruby}' CostItemCount='3'/>"
                   "</category>"}};
  Game game(data.Options());
  const uint64_t ore = Own(game, 1, {{"StackCount", 2}}), ruby = Own(game, 2, {{"StackCount", 5}}), leaf = Own(game, 3);
  // Exactly the price of one level, so a refusal that took money would make the later success
  // fail.
  game.With([](Account& account) { account.Family.CurrentGameMoney = 5; });
  const std::pair<Dict<uint64_t, int32_t>, LearnAbility::Response::ResultCode> cases[] = {
      {{empty}, FailedLowItem},         {{{ore, 2}}, FailedLowItem},
      {{{ore, 3}}, FailedLowItem},      {{{ore, 2}, {ruby, 1}, {leaf, 1}}, FailedLowItem},
      {{{ore, 2}, {ruby, 1}}, Success}, {{{ruby, 3}}, InvalidLevel}};
  for (const auto& [materials, result] : cases) EXPECT_EQ(game.Ask(LearnAbility{1, materials}).Result, result) << materials.size();
}

// Solvent lifts BindOnChar and Seal lifts BindOnFamily. Four cases share one ring, so their order
// matters: the third lifts its first bond, the fourth finds that gone, and the fifth shows that
// the other was still there.
TEST(Upgrades, EachKeyLiftsItsOwnBond) {
  using enum CharItemBindUnlock::Response::ErrorCode;
  const Data data{{"Item",
                   "<class ClassId='1' ClassName='Ring'/><class ClassId='2' ClassName='Solvent'/><class ClassId='3' ClassName='Seal'/>"
                   "<class ClassId='4' ClassName='Ore'/>"},
                  {"BindOn",
                   "<class ClassId='1' ClassName='BindOnChar' ItemName='Solvent'/><class ClassId='2' ClassName='BindOnFamily' "
                   "ItemName='Seal'/>"}};
  Game game(data.Options());
  const uint64_t both = Own(game, 1, {{"BindOnChar", 1}, {"BindOnFamily", 1}}), familys = Own(game, 1, {{"BindOnFamily", 1}});
  const struct {
    uint64_t Thing;
    int32_t Key;
    CharItemBindUnlock::Response::ErrorCode Result;
    const char* Bond;
  } cases[] = {{both, 4, NotMatchItem, ""},
               {familys, 2, AlreadyBindUnlock, ""},
               {both, 2, Ok, "BindOnChar"},
               {both, 2, AlreadyBindUnlock, ""},
               {both, 3, Ok, "BindOnFamily"}};
  for (const auto& [thing, key, result, bond] : cases) {
    // A new key for each try, so a refusal can't come from a key that was used up.
    const auto answer = game.Ask(CharItemBindUnlock{.TargetItemGuid = thing, .UnlockItemGuid = Own(game, key)});
    EXPECT_EQ(answer.Error, result) << key;
    EXPECT_EQ(answer.UpdatedKey, bond) << key;
  }
}

}  // namespace
