#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "data/IES/DateTimeConverter.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/RAND.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/CardUtil.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "rules/PureFormula/ItemUtil.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

using namespace PureFormula;
using Tests::Tables;

namespace {

using Properties = std::initializer_list<std::pair<const char*, IES::IESProperty>>;

Ref<IES::IESObject> Item(Properties properties) {
  auto item = Ref<IES::IESObject>::New();
  for (const auto& [name, value] : properties) item->Set(Sym(name), value);
  return item;
}

TEST(ItemUtil, SortsGroupsIntoKinds) {
  struct Case {
    const char *group, *category, *upgradeCategory, *achievement;
    bool isEquipment, isBossCard, isBosscard, isAbleToLevel;
  };
  const Case cases[] = {
      {"Weapon", "Weapon", "Weapon", "Equip", true, false, false, true},
      {"Gloves", "Armor", "Armor", "Equip", true, false, false, true},
      {"SubWeapon", "SubWeapon", "SubWeapon", "Equip", true, false, false, true},
      {"Necklace", "Accessory", "Material", "Equip", false, false, false, false},
      {"Manufactured", "Material", "Material", "Equip", false, false, false, false},
      {"Box", "Consume", "Material", "Equip", false, false, false, false},
      {"JumpStamp", "Costume", "Material", "Equip", false, false, false, false},
      {"HairAcc3", "Costume", "Material", "HairAcc", false, false, false, false},
      {"FaceAcc1", "Costume", "Material", "FaceEye", false, false, false, false},
      {"Wing", "Costume", "Material", "Wing", false, false, false, false},
      {"BossCard", "BossCard", "Material", "Equip", false, true, true, true},
      {"BossCard_Weapon", "BossCard", "Material", "Equip", false, true, true, false},
      {"BossCard_Ring", "BossCard", "Material", "Equip", false, true, false, false},
      {"BossCards", "Material", "Material", "Equip", false, false, false, false},
      {"", "Material", "Material", "Equip", false, false, false, false},
  };
  for (const Case& c : cases) {
    const auto item = Item({{"Group", c.group}});
    EXPECT_EQ(ItemUtil::GetCategory(c.group), c.category) << c.group;
    EXPECT_EQ(ItemUtil::GetCategory(*item), c.category) << c.group;
    EXPECT_EQ(ItemUtil::ConvertToCategory(*item), c.upgradeCategory) << c.group;
    EXPECT_EQ(ItemUtil::GetAchievementItemCondition(c.group), c.achievement) << c.group;
    EXPECT_EQ(ItemUtil::IsEquipment(*item), c.isEquipment) << c.group;
    EXPECT_EQ(ItemUtil::IsBossCard(c.group), c.isBossCard) << c.group;
    EXPECT_EQ(ItemUtil::IsBosscard(c.group), c.isBosscard) << c.group;
    EXPECT_EQ(ItemUtil::IsAbleToLevel(c.group), c.isAbleToLevel) << c.group;
  }
}

TEST(ItemUtil, KnowsWhoMayEquipWhat) {
  Tables tables;
  const auto items = tables.Add(R"(<idspace id="Item">
    <class ClassId="1" ClassName="Shirt" Group="Shirts" SubCategory="Plate" EquipSlot="3"/>
    <class ClassId="2" ClassName="Bow" Group="Weapon" SubCategory="Bow" EquipSlot="1"/>
    <class ClassId="3" ClassName="Herb" Group="Material"/></idspace>)");
  const auto jobs = tables.Add(R"(<idspace id="Job"><class ClassId="1" ClassName="Archer" EquipWeaponCategory="{Bow;Dagger}"/>
    <class ClassId="2" ClassName="Cleric" EquipWeaponCategory="{Mace}"/></idspace>)");
  const auto isAble = [&](const char* job, const char* item) {
    return ItemUtil::IsAbleToEquipItem(jobs->TryGet(job), items->TryGet(item));
  };
  EXPECT_TRUE(isAble("Archer", "Bow"));
  EXPECT_FALSE(isAble("Cleric", "Bow"));
  EXPECT_TRUE(isAble("Cleric", "Shirt"));
  EXPECT_FALSE(isAble("Archer", "Herb"));
  EXPECT_FALSE(isAble("Nobody", "Bow"));
  EXPECT_FALSE(ItemUtil::IsAbleToEquipItem(jobs->Get(1), jobs->Get(2)));

  tables.Add(R"(<idspace id="ItemSubExtend"><category name="Weapon"><class ClassId="1" ClassName="Bow" THWeapon="true"/>
    <class ClassId="2" ClassName="Dagger"/></category><category name="Armor"><class ClassId="3" ClassName="Plate"/></category></idspace>)");
  EXPECT_TRUE(ItemUtil::IsTHWeapon(*items->Get("Bow")));
  EXPECT_FALSE(ItemUtil::IsOHWeapon(*items->Get("Bow")));
  EXPECT_TRUE(ItemUtil::IsOHWeapon(*Item({{"SubCategory", "Dagger"}})));
  EXPECT_FALSE(ItemUtil::IsOHWeapon(*items->Get("Shirt")));
}

TEST(ItemUtil, BindsItems) {
  const auto sword = Item({{"BindType", "family"}, {"BindWay", "pick"}}), ring = Item({{"BindType", "char"}, {"BindWay", "equip"}}),
             herb = Item({{"BindType", "char"}});
  EXPECT_EQ(ItemUtil::BindOn(sword.get()), "BindOnFamily");
  EXPECT_EQ(ItemUtil::BindOn(herb.get()), "");
  EXPECT_EQ(ItemUtil::BindOnPick(*sword), "BindOnFamily");
  EXPECT_EQ(ItemUtil::BindOnPick(*ring), "");
  Dict<Str, int32_t> props;
  for (const auto& item : {sword, ring, herb}) ItemUtil::BindOnPick(*item, props);
  for (const auto& item : {sword, ring, herb}) ItemUtil::BindOnEquip(*item, props);
  EXPECT_EQ(props, (Dict<Str, int32_t>{{"BindOnFamily", 1}, {"BindOnChar", 1}}));
  EXPECT_THROW(ItemUtil::BindOnEquip(*ring, props), ArgumentError);

  for (const bool isCharacter : {false, true}) {
    for (const bool isFamily : {false, true}) {
      const auto item = Item({{"BindOnChar", isCharacter}, {"BindOnFamily", isFamily}});
      EXPECT_EQ(ItemUtil::IsAbleToMarket(*item), !(isCharacter && isFamily));
      EXPECT_EQ(ItemUtil::IsAbleToStorage(*item), !isCharacter);
    }
  }
}

TEST(ItemUtil, SaysWhyAnItemCantBeUsed) {
  using enum ItemUtil::UsedResp;
  const HeldClock clock(DateTime(2021, 5, 1, 12));
  const int32_t now = IES::DateTimeConverter::DateTimeToSeconds(DateTime::UtcNow());
  EXPECT_EQ(ItemUtil::CanBeUsed(*Item({{"Group", "Box"}, {"UsableMaxLevel", 30}}), 31), ABOVE_USAGE_LEVEL);
  EXPECT_EQ(ItemUtil::CanBeUsed(*Item({{"Group", "Box"}, {"UsableMaxLevel", 30}}), 30), Ok);
  EXPECT_EQ(ItemUtil::CanBeUsed(*Item({{"Group", "Weapon"}}), 1), CAN_NOT_USED_GROUP);
  EXPECT_EQ(ItemUtil::CanBeUsed(*Item({{"Group", "Consume"}, {"ExpireTime", now - 1}}), 1), TIME_EXPIRED);
  EXPECT_EQ(ItemUtil::CanBeUsed(*Item({{"Group", "Consume"}, {"ExpireTime", now}}), 1), Ok);
}

TEST(StorageUtil, PricesTheSteps) {
  using enum StorageUtil::ECost;
  Tables tables;
  const auto table = tables.Add(R"(<idspace id="FamilyStorage"><class ClassId="100" ClassName="LimitAddCount" Value="5"/>
    <class ClassId="4" ClassName="s4" CostTP="100"/><class ClassId="5" ClassName="s5" CostTP="200"/></idspace>)");
  const std::tuple<int32_t, int32_t, StorageUtil::ECost, int32_t, int32_t> cases[] = {
      {3, 2, Ok, 300, 5}, {3, 3, AlreadyMax, 0, 0}, {3, 0, Ok, 0, 3}, {2, 2, AlreadyMax, 0, 0}, {3, INT32_MAX, AlreadyMax, 0, 0},
  };
  for (const auto& [current, increase, answer, cost, next] : cases) {
    int32_t costTp = 7, nextId = 7;
    EXPECT_EQ(StorageUtil::GetCostTp(*table, current, increase, costTp, nextId), answer) << increase;
    EXPECT_EQ(costTp, cost) << increase;
    EXPECT_EQ(nextId, next) << increase;
  }
}

TEST(Availability, OpensAndCloses) {
  Tables tables;
  const auto table = tables.Add(R"(<idspace id="GachaScheduling">
    <class ClassId="1" ClassName="May" OpenDateTime="2021-05-01 00:00:00Z" CloseDateTime="2021-06-01 00:00:00Z"
      DisplayStartTime="2021-05-01 00:00:00Z" DisplayEndTime="2021-06-01 00:00:00Z"/>
    <class ClassId="2" ClassName="Always" OpenDateTime="2099-01-01"/></idspace>)");
  HeldClock clock(DateTime(2021, 5, 1));
  const auto shop = [&] { return ShopUtil::Display(DateTime::UtcNow(), table->Get("May")); };
  EXPECT_TRUE(GachaUtil::Display("May"));  // at the very start
  EXPECT_FALSE(shop());
  clock.Advance(TimeSpan::FromSeconds(1));
  EXPECT_TRUE(shop());
  clock.Set(DateTime(2021, 6, 1));
  EXPECT_TRUE(GachaUtil::Display("May"));
  EXPECT_FALSE(shop());
  EXPECT_TRUE(GachaUtil::Display("Always"));
  EXPECT_FALSE(GachaUtil::Display("Never"));
  EXPECT_TRUE(ShopUtil::Display(DateTime::UtcNow(), table->Get("Always")));
  EXPECT_FALSE(ShopUtil::Display(DateTime::UtcNow(), nullptr));
}

TEST(CardUtil, FusesCards) {
  Tables tables;
  const auto items = tables.Add(R"(<idspace id="Item"><class ClassId="10" ClassName="Main" Group="BossCard" Grade="4"/>
    <class ClassId="11" ClassName="Other" Group="BossCard_Weapon" Grade="4" CardExpValue="1.5"/></idspace>)");
  const auto exps = tables.Add(R"(<idspace id="CardExp"><class ClassId="1" ClassName="l1" Grade4="50"/></idspace>)");
  const auto needs = tables.Add(R"(<idspace id="CardFusionExp"><class ClassId="3" ClassName="l3" Grade4="600"/></idspace>)");
  const auto costs =
      tables.Add(R"(<idspace id="CardFusionCost"><class ClassId="2" ClassName="l2" CostGameMoney_SR="7" CostGameMoney_UR="9"/></idspace>)");

  const CardUtil::Card same{1, 10}, other{1, 11}, unknown{1, 12}, tooHigh{2, 10};
  EXPECT_EQ(CardUtil::GetFusionSucceedRate(*exps, *items, *needs, 10, 2, std::vector{same, other}), (2 * 50 + 75) / 600.0 * 100);
  EXPECT_EQ(CardUtil::GetFusionTotalRewardExp(*exps, *items, {}), 0);
  EXPECT_EQ(CardUtil::GetFusionTotalRewardExp(*exps, *items, std::vector{same, same}), 100);
  EXPECT_FALSE(CardUtil::GetFusionTotalRewardExp(*exps, *items, std::vector{same, unknown}));
  EXPECT_FALSE(CardUtil::GetFusionTotalRewardExp(*exps, *items, std::vector{tooHigh}));
  EXPECT_FALSE(CardUtil::GetFusionSucceedRate(*exps, *items, *needs, 10, 1, std::vector{same}));

  EXPECT_EQ(CardUtil::GetFusionCostGameMoney(*costs, *items->Get("Main"), 2), 7);
  EXPECT_EQ(CardUtil::GetFusionCostGameMoney(*costs, 6, 2), 9);
  for (const int32_t grade : {2, 7}) EXPECT_EQ(CardUtil::GetFusionCostGameMoney(*costs, grade, 2), 0);

  EXPECT_TRUE(CardUtil::CanEquipCard(*Item({{"Group", "Wing"}}), *items->Get("Main")));
  EXPECT_FALSE(CardUtil::CanEquipCard(*Item({{"Group", "Weapon"}}), *items->Get("Main")));
  EXPECT_FALSE(CardUtil::CanEquipCard(*Item({{"Group", "Wing"}}), *items->Get("Other")));
}

TEST(CraftUtil, TakesMaterialsAndGivesByChance) {
  Tables tables{R"(<idspace id="CraftResult"><category name="Swords">
    <class ClassId="1" ClassName="r1" RewardClassName="Iron" Probability="6000"/>
    <class ClassId="2" ClassName="r2" RewardClassName="Steel" Probability="3000"/></category></idspace>)"};
  const auto crafts = tables.Add(R"(<idspace id="Craft"><class ClassId="1" ClassName="Sword" CraftResult="Swords"
    Material1="Ore" Material1Count="3" Material2="Coal" Material4="Gold" Material4Count="1"/>
    <class ClassId="2" ClassName="Nothing" CraftResult="None"/></idspace>)");
  const IES::IESClass &sword = *crafts->Get("Sword"), &nothing = *crafts->Get("Nothing");
  EXPECT_EQ(CraftUtil::GetMaterialItem(*crafts, "Sword"), (std::vector<std::pair<Str, int32_t>>{{"Ore", 3}, {"Coal", 0}}));
  EXPECT_THROW(CraftUtil::GetMaterialItem(*crafts, 9), KeyNotFoundError);
  EXPECT_EQ(CraftUtil::GetCraftFirstResultItem(sword), "Iron");
  EXPECT_EQ(CraftUtil::GetCraftFirstResultItem(nothing), "");
  EXPECT_TRUE(CraftUtil::HasCraftResultItem(sword, "Steel"));
  EXPECT_FALSE(CraftUtil::HasCraftResultItem(sword, "Gold"));

  Util::Random random(1);
  std::map<std::string, int> counts;
  for (int i = 0; i < 10000; ++i) ++counts[std::string(CraftUtil::GetCraftResultItem(sword, random))];
  EXPECT_NEAR(counts["Iron"], 6000, 200);
  EXPECT_NEAR(counts["Steel"], 3000, 200);
  EXPECT_NEAR(counts[""], 1000, 200);
  EXPECT_EQ(CraftUtil::GetCraftResultItem(nothing, random), "");
  EXPECT_TRUE(CraftUtil::GetCategories(CraftUtil::ECategory::Material).empty());
  EXPECT_EQ(CraftUtil::GetCategories(CraftUtil::ECategory::Accessory)[1], "Necklace");
}

TEST(RandUtil, DrawsATextByWeight) {
  LogLines log;
  Util::Random random(1);
  const auto row = Item({{"Prizes", "{a;b;c}"}});
  const auto draw = [&](std::vector<int32_t> weights) { return RandUtil::GetStringByCalcRatio(*row, weights, random, "Prizes"); };
  EXPECT_EQ(draw({0, 5, 0}), "b");
  EXPECT_EQ(draw({0, 0, 0}), "");
  EXPECT_EQ(log.Take(), "");
  EXPECT_EQ(draw({1, 1}), "");
  EXPECT_EQ(log.Take(), "E Util: GetStringByCalcRatio - Doesn't equal stringArray.Length and columnRatioList.Length. 3, 2\n");
}

struct ItemStats : testing::Test {
  Tables tables{R"(<idspace id="Grade"><class ClassId="4" ClassName="SR" Name="SR"/></idspace>)",
                R"(<idspace id="ItemLevelUpValue"><category name="LevelUpValue">
                  <class ClassId="3" ClassName="l3" AttackPower_SR="10"/></category></idspace>)",
                R"(<idspace id="ItemReinforceValue"><category name="ReinforceValue">
                  <class ClassId="2" ClassName="r2" AttackPower_SR="20"/></category></idspace>)",
                R"(<idspace id="DisplayEquipStatus"><class ClassId="1" ClassName="Sword" AttackPowerFix="0.5" MaxHPFix="2"/></idspace>)"};
  Ptr<IES::IESTable> quality = tables.Add(R"(<idspace id="EquipmentQuality"><category name="Weapon">
    <class ClassId="1" ClassName="q1" Quality="1" SumFactor="0.1"/></category></idspace>)");
  Ref<IES::IESObject> sword = Item({{"Group", "Weapon"},
                                    {"SubCategory", "Sword"},
                                    {"Grade", 4},
                                    {"Level", 3},
                                    {"BaseAttackPower", 100},
                                    {"AttackPowerFix", 1.5},
                                    {"BaseDodge", 8},
                                    {"BaseMaxHP", 7},
                                    {"BaseRegenHP", 7},
                                    {"BaseAddDamage", 4},
                                    {"LevelUpProp", "{AttackPower}"}});
};

TEST_F(ItemStats, AddUpWithUpgrades) {
  const auto power = [&] { return ItemUtil::GetItemAttackPower(*sword, quality); };
  EXPECT_EQ(power(), 115);
  EXPECT_EQ(ItemUtil::GetItemDodge(*sword), 8);  // no level raises it
  sword->Set(Sym("Quality"), 1);
  EXPECT_EQ(power(), 125);
  sword->Set(Sym("Quality"), 2);  // a quality without a row counts in full
  EXPECT_EQ(power(), 215);
  EXPECT_EQ(ItemUtil::GetItemAttackPower(*sword, nullptr), 115);
  sword->Set(Sym("ReinforceProp"), "{Dodge;AttackPower}");
  sword->Set(Sym("Reinforce"), 2);
  EXPECT_EQ(power(), 245);
  EXPECT_EQ(ItemUtil::GetItemOverAllPoint(*sword, quality), 253);
}

TEST_F(ItemStats, AreShown) {
  const auto shown = [&](std::string_view name) { return DisplayItemExtensions::GetDisplayItemProperty(*sword, name, -1, quality); };
  EXPECT_EQ(shown("AttackPower"), 58);
  EXPECT_EQ(shown("MaxHP"), 14);
  EXPECT_EQ(shown("RegenHP"), 7);
  EXPECT_EQ(shown("AddDamage"), 4);
  EXPECT_EQ(shown("Speed"), -1);
  sword->Set(Sym("SubCategory"), "Axe");
  EXPECT_EQ(shown("MaxHP"), 0);
  EXPECT_EQ(DisplayItemExtensions::DisplayItemPropNames().size(), 21u);
  EXPECT_EQ(DisplayItemExtensions::GetDisplayItemAttackSpeed(*Item({{"BaseAttackSpeed", 7}})), 7);
}

TEST(ItemUpgrade, HasItsPrice) {
  using namespace ItemUtil;
  EXPECT_EQ(GetItemReinforceCostClassName("Armor", 4, 7), "A_SR_R07");
  EXPECT_EQ(GetItemReinforceCostClassName("Weapon", 1, 100), "W_N_R100");
  EXPECT_EQ(GetItemReinforceCostClassName("Material", 9, 3), "__R03");

  Tables tables;
  const auto items = tables.Add(R"(<idspace id="Item"><class ClassId="1" ClassName="Ore"/><class ClassId="2" ClassName="Gem"/></idspace>)");
  const auto costs = tables.Add(R"(<idspace id="Cost">
    <class ClassId="1" ClassName="W_N_R02" CostGameMoney="50" CostItemSet="{Ore;Gem;Ore}" CostItemCount="3" Grade1="1000"/>
    <class ClassId="2" ClassName="W_N_R03" CostItemSet="{Ore;Dust}"/>
    <category name="Grade1"><class ClassId="3" ClassName="e" FixedOptionCount="1" CostItemSet="{Ore;Ore}" FixedCostItemSet="{Gem}" Transcendence="2"/></category>
    <category name="GameMoneyMultipleValue"><subcategory name="Grade1">
      <class ClassId="4" ClassName="m" FixedOptionCount="1" MultipleValue="1.15"/></subcategory></category></idspace>)");
  EXPECT_EQ(CalcReinforceCost(*costs, "Weapon", 2, 1), 50);
  EXPECT_EQ(CalcReinforceCost(*costs, "Weapon", 2, 1, 5), 50);
  EXPECT_EQ(CalcReinforceCost(*costs, "Weapon", 2, 1, 0), 100);
  EXPECT_EQ(CalcReinforceCost(*costs, "Weapon", 9, 1, 0), 0);

  const auto names = [](const std::optional<MaterialSet>& set) {
    std::string text;
    if (!set) return text;
    for (const auto item : set->items) text += std::string(item->ClassName()) + " ";
    return text + std::to_string(set->count);
  };
  EXPECT_EQ(names(GetReinforceMaterialSet(*items, *costs, "Weapon", 1, 2)), "Ore Gem 3");
  EXPECT_EQ(names(GetReinforceMaterialSet(*items, *costs, "Weapon", 1, 3)), "");
  EXPECT_EQ(names(GetEnchantMaterialSet(*items, *costs, 1, 1)), "Ore Ore 1");
  EXPECT_EQ(names(GetEnchantFixedOptionMaterialSet(*items, *costs, 1, 1)), "Gem 0");
  EXPECT_EQ(names(GetEnchantMaterialSet(*items, *costs, 1, 2)), "");

  EXPECT_EQ(CalcEnchantCost(*costs, 1, 1, 1), 1150);
  EXPECT_EQ(CalcEnchantCost(*costs, 2, 1, 1), 0);
  EXPECT_TRUE(GetTranscendenceCost(*costs, 1, 2));
  EXPECT_FALSE(GetTranscendenceCost(*costs, 1, 3));
  EXPECT_EQ(GetMaxLevel(*Item({{"BaseMaxLevel", 20}, {"TranscendenceValue", 2}, {"TranscendenceMultipleValue", 5}})), 30);
}

}  // namespace
