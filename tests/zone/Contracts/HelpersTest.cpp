#include <gtest/gtest.h>

#include <thread>

#include "data/IES/IESTableManager.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/DropGenerator.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Contracts/MoreLinq.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::Contracts;
using IES::IESClass;
using IES::IESTable;

TEST(MoreLinq, KeepsTheFirstItemOfEachKey) {
  const Seq<int32_t> numbers{5, 15, 7, 25, 8};
  const auto result = MoreLinq::DistinctBy(numbers, [](int32_t n) { return n % 10; });
  EXPECT_EQ(result, (Seq<int32_t>{5, 7, 8}));
  EXPECT_EQ(result, (Seq<int32_t>{5, 7, 8})) << "the second walk";
}

TEST(MoreLinq, ReadsDirectionsInDegrees) {
  IESClass row("Row", 1);
  row.SetProperty("Angle", 90);
  row.SetProperty("Text", "north");
  const Vec2 down = MoreLinq::GetDir(row, "Angle");
  EXPECT_NEAR(down.X, 0, 1e-9);
  EXPECT_NEAR(down.Y, -1, 1e-9);
  EXPECT_EQ(MoreLinq::GetDirOrDefault(row, "Text"), Vec2::zero);
  EXPECT_EQ(MoreLinq::GetDirOrDefault(row, "Missing"), Vec2::zero);
}

TEST(MoreLinq, CopiesWantedProperties) {
  IESClass from("From", 1), some("Some", 2), all("All", 3);
  from.SetProperty("HP", 100);
  from.SetProperty("Name", "Ox");
  MoreLinq::CopyPropertiesFrom(some, from, [](std::string_view name) { return name != "Name"; });
  EXPECT_EQ(some.GetIntOrDefault("HP"), 100);
  EXPECT_FALSE(some.ContainsKey("Name"));
  MoreLinq::CopyPropertiesFrom(all, from);
  EXPECT_EQ(all.GetString("Name"), "Ox");
}

TEST(DropGenerator, GivesEachThreadItsOwn) {
  DropGenerator::Inst() = Util::Random(1);
  const int32_t first = DropGenerator::RangeInt(0, 1'000'000);
  Util::Random* other = nullptr;
  std::thread([&] {
    other = &DropGenerator::Inst();
    DropGenerator::RangeInt(0, 10);
  }).join();
  EXPECT_NE(other, &DropGenerator::Inst());
  Util::Random same(1);
  EXPECT_EQ(first, same.RangeInt(0, 1'000'000));
  EXPECT_EQ(DropGenerator::RangeInt(0, 1'000'000), same.RangeInt(0, 1'000'000));
}

TEST(FieldBossData, PhasesCountFromOne) {
  FieldBossData boss;
  boss.SPKMaxCountPhase = {30, 50};
  EXPECT_EQ(boss.GetMaxCount(1), 30);
  EXPECT_EQ(boss.GetMaxCount(2), 50);
  EXPECT_EQ(boss.GetMaxCount(3), 0);
}

TEST(FieldBossData, BonusComesFromThePhasesRow) {
  IES::IESTableManager::ParseFromString(
      R"(<idspace id="FieldBossSPK"><category id="FieldBossSPK"><class ClassId="1" ClassName="Phase2" AddExpRate="20"/></category></idspace>)");
  FieldBossData boss;
  double exp = 5, drop = 5;
  boss.SPKPhase = 1;
  EXPECT_FALSE(boss.TryGetSPKBonus(exp, drop));
  EXPECT_EQ(exp + drop, 0);
  boss.SPKPhase = 2;
  EXPECT_TRUE(boss.TryGetSPKBonus(exp, drop));
  EXPECT_EQ(exp, 20);
  EXPECT_EQ(drop, 0);
  IES::IESTableManager::Drop("FieldBossSPK");
}
