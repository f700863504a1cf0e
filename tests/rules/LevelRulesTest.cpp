/*
 * Pins the results of the PureFormula calculations for levels, rewards, costs and caps by running
 * them on small tables written as inline XML. Each test owns a Tables object, adds the rows it
 * needs and passes the tables to the function under test, or lets the function find them by
 * itself, as with ExpMon and FellowStatus. Random draws, time and log output go through shared
 * objects, so tests seed the generator, hold the clock and capture the log before calling code
 * that uses them.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "foundation/Util/RAND.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/PureFormula/Pure.h"
#include "rules/PureFormula/SeasonUtil.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

using namespace PureFormula;
using namespace PureFormula::Pure;
using Tests::Tables;

namespace {

// A table whose rows 1, 2, ... hold the values in one column.
Ptr<IES::IESTable> Exps(Tables& tables, std::string_view column, const std::vector<int32_t>& values) {
  // The column name doubles as the id of the table.
  std::string xml = Format("<idspace id='{0}'>", column);
  // Ids start at 1 while the vector starts at 0, so row i holds values[i - 1].
  for (size_t i = 1; i <= values.size(); ++i) xml += Format("<class ClassId='{0}' ClassName='l{0}' {1}='{2}'/>", i, column, values[i - 1]);
  return tables.Add(xml + "</idspace>");
}

TEST(Levels, ComeFromExperience) {
  Tables tables;
  const auto table = Exps(tables, "CharExp", {100, 300, 600});
  // Row 1 holds the experience that ends level 1, so 99 is still level 1 and 100 is level 2. Three
  // rows give level 2 at most: reaching row 2's 300 changes nothing. The last case does not fit in
  // 32 bits and guards against narrowing.
  const std::pair<int64_t, int32_t> cases[] = {{0, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 2}, {10'000, 2}, {int64_t{1} << 40, 2}};
  for (const auto& [exp, level] : cases) EXPECT_EQ(CalcLevel(table, exp, "CharExp"), level) << exp;
  // An unknown column or a null table gives level 1 instead of an error.
  EXPECT_EQ(CalcLevel(table, 10'000, "Other"), 1);
  EXPECT_EQ(CalcLevel(nullptr, 500, "CharExp"), 1);
  // A level starts at the value of the row before it: level 3 reads row 2, which is 300. Level 1
  // has no earlier row and gives 0, and so does level 4, although row 3 exists.
  EXPECT_EQ(CalcExp(table, 1, "CharExp"), 0);
  EXPECT_EQ(CalcExp(table, 2, "CharExp"), 100);
  EXPECT_EQ(CalcExp(table, 3, "CharExp"), 300);
  EXPECT_EQ(CalcExp(table, 4, "CharExp"), 0);

  std::vector<int32_t> many;
  for (int i = 1; i <= 200; ++i) many.push_back(i * 10);
  const auto jobs = Exps(tables, "JobExp2", many);
  // CalcLevel and CalcExp stop at level 100 even when the table is longer: asking for level 150
  // gives row 99's 990.
  EXPECT_EQ(CalcLevel(jobs, 1'000'000, "JobExp2"), 100);
  EXPECT_EQ(CalcExp(jobs, 150, "JobExp2"), 990);
  // The job versions go past 100: level 150 starts at row 149's 1490, and 1495 lies between that
  // and row 150's 1500. Experience beyond the last row falls back to level 1, not to the highest
  // level.
  EXPECT_EQ(CalcJobExp(jobs, 150, 2), 1490);
  EXPECT_EQ(CalcJobLevel(jobs, 1495, 2), 150);
  EXPECT_EQ(CalcJobLevel(jobs, 1'000'000, 2), 1);
  EXPECT_EQ(CalcImmediatelyDeleteCashByExp(table, 100, "CharExp"), 20);
}

TEST(Levels, OfFamiliesAndKupolesEndInTheirOwnWay) {
  Tables tables;
  // INT32_MAX marks the end of the family levels. 25 has passed row 2's 20 but stays at level 2,
  // because the next row is the marker; the rows after it do not count.
  const auto family = Exps(tables, "FamilyExp", {10, 20, INT32_MAX, 40, 50});
  EXPECT_EQ(CalcFamilyLevel(family, 15), 2);
  EXPECT_EQ(CalcFamilyLevel(family, 25), 2);
  const auto open = Exps(tables, "OpenExp", {10, 20});
  // Without an end marker, experience past the last row gives level 1.
  EXPECT_EQ(CalcFamilyLevel(open, 25), 1);

  const auto kupole = Exps(tables, "Grade3", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12});
  // The level is one more than the number of rows reached, so 4 gives 5, and it is held at 10 for
  // counts 10 and 11. A count of 12 reaches all the rows, finds none above it and gives -1.
  const std::pair<int32_t, int32_t> cases[] = {{0, 1}, {4, 5}, {10, 10}, {11, 10}, {12, -1}};
  for (const auto& [count, level] : cases) EXPECT_EQ(CalcVidaruLevel(kupole, count, 3), level) << count;
  // The last argument selects the column, here Grade4, which does not exist. Failure is -1 here,
  // where CalcLevel gives 1.
  EXPECT_EQ(CalcVidaruLevel(kupole, 0, 4), -1);
  EXPECT_EQ(CalcVidaruLevel(nullptr, 0, 3), -1);
}

TEST(Levels, AreCappedByTheTables) {
  Tables tables;
  const auto exp = Exps(tables, "CharExp", {100, 300, 600});
  const auto limits = tables.Add(R"(<idspace id="MaxLevelLimit"><class ClassId="1" ClassName="Player" MaxLimitValue="3"/></idspace>)");
  const auto items = tables.Add(R"(<idspace id="Item"><class ClassId="1" ClassName="Scroll"/></idspace>)");
  const auto acquisitions = tables.Add(R"(<idspace id="CraftAcquisition"><class ClassId="1" ClassName="Item" AbleToCraft="true"/>
    <class ClassId="2" ClassName="Old"/></idspace>)");
  const auto categories = tables.Add(R"(<idspace id="CraftCategory"><class ClassId="1" ClassName="a" Type="Item" Value="Scroll"/>
    <class ClassId="2" ClassName="b" Type="Item" Value="Scroll"/><class ClassId="3" ClassName="c" Type="Old" Value="Scroll"/>
    <class ClassId="4" ClassName="d" Type="Item" Value="Gone"/></idspace>)");
  // The getters below read what this call stores, so it has to come first.
  IESCache::Cache(exp, limits, items, categories, acquisitions);
  EXPECT_EQ(IESCache::Player().MaxLevel, 3);
  // MaxExp is the experience at which the highest level starts: level 3 starts at row 2's 300.
  EXPECT_EQ(IESCache::Player().MaxExp, 300);
  // The limits table has a row for Player only, so these two values are the fallbacks.
  EXPECT_EQ(IESCache::Companion().MaxLevel, 10);
  EXPECT_EQ(IESCache::Fellow().MaxLevel, 50);
  // A limit of 2 gives row 1's 10.
  EXPECT_EQ(IESCache::GetFellowCache(Exps(tables, "FellowExp", {10, 30}),
                                     tables.Add(R"(<idspace id="Low"><class ClassId="1" ClassName="Fellow" MaxLimitValue="2"/></idspace>)"))
                .MaxExp,
            10);
  // Rows a and b both match Scroll and the later one wins. Row c comes later still but is left
  // out, since its type Old is not marked AbleToCraft. Row d names an item that is not in the Item
  // table, so it cannot be looked up.
  EXPECT_EQ(IESCache::Craft()->GetClassByKeyItem("Scroll")->ClassName(), "b");
  EXPECT_FALSE(IESCache::Craft()->GetClassByKeyItem("Gone"));
}

TEST(Rewards, OfAKill) {
  // A first argument of 0 pays nothing, while -1 pays in full.
  EXPECT_EQ(CalcMonsterExp(0, 100, 1, 1, 0), 0);
  // 100 * 1.5 * 1.1 is 165, and 10 percent more is 181.5; the fraction is dropped, as it is for
  // 12.5 below.
  EXPECT_EQ(CalcMonsterExp(-1, 100, 1.5, 1.1, 10), 181);
  EXPECT_EQ(CalcMonsterJobExp(-1, 10, 1, 1.25, 0), 12);

  // The generator is shared, so a fixed seed makes the counts below repeatable.
  Util::RAND::Inst() = Util::Random(1);
  std::map<int32_t, int> drawn;
  for (int i = 0; i < 10000; ++i) ++drawn[GetRewardGameMoney(-1, 1, 11, 1.5)];
  // About 55 percent of the draws pay nothing. The margin of 200 is roughly four standard
  // deviations for 10,000 draws.
  EXPECT_NEAR(drawn[0], 5500, 200);
  EXPECT_EQ(drawn.size(), 6u);  // 0 and 8 to 12, times 1.5
  EXPECT_EQ(drawn.begin()->first, 0);
  EXPECT_EQ(std::next(drawn.begin())->first, 12);
  EXPECT_EQ(drawn.rbegin()->first, 18);
  for (int i = 0; i < 100; ++i) EXPECT_EQ(GetRewardGameMoney(0, 1, 11, 1.5), 0);

  LogLines log;
  Tables tables{R"(<idspace id="ExpMon"><class ClassId="5" ClassName="l5" CharExp="10"/></idspace>)"};
  // The level 5.9 is cut to 5, and row 5 gives 10 * 1.5 * 2 = 30. The second argument still pays
  // at 99 and pays nothing from 100.
  EXPECT_EQ(CalcMonsterCompanionExp(5.9, 99, 1.5, 2), 30);
  EXPECT_EQ(CalcMonsterCompanionExp(5, 100, 1.5, 2), 0);
  EXPECT_EQ(CalcMonsterCompanionExp(6, 1, 1, 1), 0);
  // Only the missing row 6 is logged; the zero returned for 100 is a normal result and leaves no
  // line.
  EXPECT_EQ(log.Take(), "E PureFormula: not found exp in ExpMon : 6\n");
}

TEST(Companions, AreFedAndConsumed) {
  EXPECT_EQ(CalcRewardExp(0, 1), 700);
  EXPECT_EQ(CalcRewardExp(1, 2), 3645);
  Tables tables;
  const auto food = tables.Add(R"(<idspace id="FamilyItem"><class ClassId="1" ClassName="Hay" AddCompanionExp="100"/></idspace>)")->Get(1);
  // Needing 450 at 100 per item takes 4.5, rounded up to 5; a great success doubles the gain, so
  // 2.25 becomes 3. The count limits the result to count + 1, so 3 gives 4, and the result does
  // not drop below 1 even for -4.
  const std::tuple<int32_t, int32_t, bool, int32_t> cases[] = {
      {10, 450, false, 5}, {3, 450, false, 4}, {10, 50, false, 1}, {10, 450, true, 3}, {0, 450, false, 1}, {-4, 450, false, 1},
  };
  for (const auto& [count, needed, isGreat, expected] : cases) {
    EXPECT_EQ(GetMaxLevelStackCount(*food, count, 1000, 1000 + needed, isGreat, 2), expected) << count << " " << needed;
  }
}

TEST(Guild, RoundsDonationsToSymbols) {
  // One symbol stands for 10 donated, with halves rounded to the even number: 15 gives 2, 25 also
  // gives 2, and 125 gives 12. Any donation other than 0 yields at least 1, which is why -5 gives
  // 1.
  const std::pair<int64_t, int64_t> cases[] = {{0, 0}, {9, 1}, {-5, 1}, {14, 1}, {15, 2}, {25, 2}, {26, 3}, {125, 12}, {135, 14}};
  for (const auto& [donation, symbols] : cases) EXPECT_EQ(CalcDonationPerGuildSymbol(donation), symbols) << donation;
}

TEST(Fellows, GrowWithTheirRank) {
  Tables tables{R"(<idspace id="FellowStatus"><category name="Fellow_BaseStatus">
    <class ClassId="1" ClassName="b1" CharLevel="7" AttackPower="100" Dodge="100"/></category>
    <category name="Fellow_StatusFix"><class ClassId="2" ClassName="Guard" AttackPowerFix="1.5" DodgeFix="1.5"/></category></idspace>)"};
  // Base 100 times the fix of 1.5 is 150. Rank 3 raises AttackPower by another 10 percent to 165,
  // but leaves Dodge at 150.
  EXPECT_EQ(GetFellowStatus("Guard", 3, 7, "AttackPower"), 165);
  EXPECT_EQ(GetFellowStatus("Guard", 3, 7, "Dodge"), 150);
  // A missing level or fellow gives 0, whereas a status that the rows do not have throws.
  EXPECT_EQ(GetFellowStatus("Guard", 3, 8, "Dodge"), 0);
  EXPECT_EQ(GetFellowStatus("Nobody", 3, 7, "Dodge"), 0);
  EXPECT_ANY_THROW(GetFellowStatus("Guard", 3, 7, "MaxHP"));
}

TEST(Statues, ChargeForTheWay) {
  Tables tables;
  const auto npcs = tables.Add(R"(<idspace id="StaticNpc"><category name="Warp_statue">
    <class ClassId="1" ClassName="a1" Zone="A"/><class ClassId="2" ClassName="b1" Zone="B"/><class ClassId="3" ClassName="x1" Zone="X"/>
    <class ClassId="4" ClassName="c1" Zone="C"/><class ClassId="5" ClassName="c2" Zone="C"/></category></idspace>)");
  const auto warps = tables.Add(R"(<idspace id="Warp"><class ClassId="1" ClassName="b1" CostGameMoney="10"/>
    <class ClassId="2" ClassName="c1" CostGameMoney="5"/><class ClassId="3" ClassName="c2" CostGameMoney="100"/></idspace>)");
  // Statues are found by zone and priced by the Warp row of the same ClassName. The starting zone
  // A is free and needs no Warp row; B adds 10 and C adds 5 from c1, not the 100 of c2.
  EXPECT_EQ(CalcStatueWarpCostGameMoney({"A", "B", "C"}, *npcs, *warps), 15);
  EXPECT_EQ(CalcStatueWarpCostGameMoney({"A"}, *npcs, *warps), 0);
  EXPECT_EQ(CalcStatueWarpCostGameMoney({}, *npcs, *warps), 0);
}

TEST(Materials, ArePricedByLevelAndGrade) {
  Tables tables;
  const auto table = tables.Add(R"(<idspace id="ItemLevelUpReward"><category name="Armor">
    <class ClassId="1" ClassName="a1" Condition="1" GameMoney_Grade1="10" Exp_Grade2="7"/></category></idspace>)");
  // Level 0 and grade 0 are raised to 1, so this reads GameMoney_Grade1 of the row with Condition
  // 1. A level or category without a row costs 0.
  EXPECT_EQ(CalcItemLevelUpCostGameMoney(0, 0, "Armor", *table), 10);
  EXPECT_EQ(CalcItemLevelUpRewardExp(1, 2, "Armor", *table), 7);
  EXPECT_EQ(CalcItemLevelUpCostGameMoney(2, 1, "Armor", *table), 0);
  EXPECT_EQ(CalcItemLevelUpCostGameMoney(1, 1, "Weapon", *table), 0);
}

TEST(SeasonUtil, FindsTheSeasonThatRuns) {
  Tables tables;
  const auto category = tables
                            .Add(R"(<idspace id="RankingCategory"><class ClassId="1" ClassName="MasterAchievementPoint"
    StartTime="05:00:00" EndTime="04:00:00" Days="8"/></idspace>)")
                            ->Get(1);
  const auto ranking = tables.Add(R"(<idspace id="Ranking"><category name="MasterAchievementPoint">
    <class ClassId="1" ClassName="s1" StartDate="2021-05-01"/>
    <class ClassId="2" ClassName="s2" StartDate="2021-06-01"/></category></idspace>)");
  // Season times are local but the clock takes UTC, hence the conversion here and in the lambda.
  HeldClock clock(DateTime(2021, 5, 1, 4, 59).ToUniversalTime());
  const auto season = SeasonUtil::GetMasterAchievementRankingClass(*category, ranking);
  // The same season object is used throughout, so moving the clock also tests that Value() looks
  // again once the held result has expired. ExpiredAt() is meaningful only after such a read.
  const auto at = [&](DateTime local) {
    clock.Set(local.ToUniversalTime());
    return season.Value() ? season.Value()->ClassName() : Str("none");
  };
  EXPECT_EQ(at(DateTime(2021, 5, 1, 4, 59)), "none");
  EXPECT_EQ(at(DateTime(2021, 5, 1, 5, 0)), "s1");
  // Days counts the first day, so 8 days from May 1 end on May 8, at EndTime.
  EXPECT_EQ(season.ExpiredAt(), DateTime(2021, 5, 8, 4, 0));
  EXPECT_EQ(at(DateTime(2021, 5, 8, 4, 1)), "none");
  // Between seasons the empty result is held until the next one starts.
  EXPECT_EQ(season.ExpiredAt(), DateTime(2021, 6, 1, 5, 0));
  EXPECT_EQ(at(DateTime(2021, 6, 5)), "s2");
  EXPECT_EQ(at(DateTime(2021, 7, 1)), "none");
  // With no later season in the table, the empty result is held for one hour.
  EXPECT_EQ(season.ExpiredAt(), DateTime(2021, 7, 1, 1, 0));
  EXPECT_THROW(SeasonUtil::GetMasterAchievementRankingClass(*category, nullptr), ArgumentNullError);
}

// TEST_F builds a new fixture for each test. The tables member has to stay first, because the
// initializers of caps and exps use it.
struct LocalRewards : testing::Test {
  Tables tables;
  Ptr<IES::IESTable> caps = tables.Add(R"(<idspace id="LocalRewards">
    <class ClassId="1" ClassName="l1" Level="1" Exp="500" JobExp="100" GameMoney="100" Equip_Item="3" Material_Normal="5" Material_Rare="10"/>
    <class ClassId="2" ClassName="l2" Level="2" Exp="2000"/></idspace>)");
  Ptr<IES::IESTable> exps = Exps(tables, "CharExp", {5150, 9000, 9999});
  LogLines log;
};

TEST_F(LocalRewards, CapExperience) {
  using LocalRewardsLimitation::ClampExp;
  struct Case {
    int32_t current, next, earned, multiplier;
    int32_t exp, level;
  };
  // Level 1 allows 500 times the multiplier. In the first case 900 of 1000 is used, so only 100 of
  // the 300 is added. The step to 5200 passes the 5150 that starts level 2, whose cap is 2000. A
  // loss of 100 passes unchanged, but a loss of 1000 is limited to the 900 earned, giving 4100.
  const Case cases[] = {
      {5000, 5300, 900, 2, 5100, 1},   // 1000 in all
      {5000, 5300, 1000, 2, 5000, 1},  // at the cap
      {5000, 5300, 900, 1, 5000, 1},   // the token ran out: nothing is taken away
      {5000, 5200, 0, 1, 5200, 2},     // a new level has its own cap
      {5000, 6000, 0, 1, 6000, 2},    {5000, 4900, 900, 2, 4900, 1}, {5000, 4000, 900, 2, 4100, 1},
  };
  for (const Case& c : cases) {
    const auto result = ClampExp(*caps, *exps, c.current, c.next, c.earned, 1, c.multiplier);
    EXPECT_EQ(result.exp, c.exp) << c.next << " " << c.earned;
    EXPECT_EQ(result.level, c.level) << c.next << " " << c.earned;
    EXPECT_EQ(result.levelChanged, c.level > 1) << c.next << " " << c.earned;
  }
  EXPECT_EQ(log.Take(), "");
  // Without a cap row for the level, experience stays at its current value and an error is logged.
  EXPECT_EQ(ClampExp(*caps, *exps, 5000, 5300, 0, 77, 1).exp, 5000);
  EXPECT_EQ(log.Take(), "E : not localreward ExpClass-ClampExp\n");
}

TEST_F(LocalRewards, CapTheRest) {
  using namespace LocalRewardsLimitation;
  // This returns the new total: 100 less 90 leaves 10, so 50 becomes 60.
  EXPECT_EQ(ClampJobExp(*caps, 50, 80, 90, 1, 1), 60);
  EXPECT_EQ(ClampJobExp(*caps, 50, 80, 150, 1, 1), 50);
  // Here the first number is the amount to add and the result is the part still allowed: 100 - 80
  // = 20, and never below 0.
  EXPECT_EQ(ClampAddGameMoney(*caps, 50, 80, 1, 1), 20);
  EXPECT_EQ(ClampAddGameMoney(*caps, 50, 180, 1, 1), 0);
  EXPECT_EQ(ClampAddGameMoney(*caps, 50, 80, 1, 2), 50);
  // A level without a row leaves money uncapped, the opposite of ClampExp.
  EXPECT_EQ(ClampAddGameMoney(*caps, 50, 80, 77, 1), 50);
  EXPECT_EQ(ClampMaterial_Rare(*caps, 5, 8, 1), 2);
  EXPECT_EQ(ClampMaterial_Normal(*caps, 5, 8, 1), 0);
  EXPECT_TRUE(CreateItem_Equip(*caps, 2, 1));
  EXPECT_FALSE(CreateItem_Equip(*caps, 3, 1));

  const auto items = tables.Add(R"(<idspace id="Item"><category name="Manufactured_Rare"><class ClassId="1" ClassName="a" ItemType="Equip"/>
    <class ClassId="2" ClassName="b"/></category><category name="Other"><class ClassId="3" ClassName="c" Group="Manufactured"/>
    <class ClassId="4" ClassName="d" Group="Box"/></category></idspace>)");
  // Item 1 is in the rare category too, but its ItemType of Equip is decisive. Item 3 counts as
  // normal material through its Group, and item 4 fits no type and gives an empty name.
  const char* types[] = {"Equip_Item", "Material_Rare", "Material_Normal", ""};
  for (int32_t id = 1; id <= 4; ++id) EXPECT_EQ(GetItemType(*items->Get(id)), types[id - 1]);
}

}  // namespace
