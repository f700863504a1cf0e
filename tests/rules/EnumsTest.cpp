#include <gtest/gtest.h>

#include "base/EnumInfo.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/GameCommon/Idspace.h"

using namespace GameCommon;

TEST(Idspace, NamesAndNumbersOfTablesAndProperties) {
  EXPECT_EQ(static_cast<int>(EIdspace::CollectingResource), 18);
  EXPECT_EQ(NameOf(EIdspace::CollectingResource), Sym("CollectingResource"));
  EXPECT_EQ(IdspaceOf(Sym("PC")), EIdspace::PC);
  EXPECT_EQ(IdspaceOf(Sym("pc")), EIdspace::None);

  EXPECT_EQ(NameOf(EPropId(197)), Sym("dungeonId"));
  EXPECT_EQ(NameOf(EPropId(146)), Sym("remainTime"));
  EXPECT_EQ(PropIdOf(Sym("DungeonId")), EPropId::None);
  EXPECT_EQ(PropIdOf(Sym()), EPropId::None);
  for (int id = 0; id < 248; ++id) EXPECT_EQ(PropIdOf(NameOf(EPropId(id))), EPropId(id));
  EXPECT_EQ(static_cast<int>(EPropId::RestPoint), 247);
  EXPECT_FALSE(NameOf(EPropId(248)));
  EXPECT_FALSE(NameOf(EPropId(65535)));
}

TEST(Enums, ValuesWithGaps) {
  EXPECT_EQ(static_cast<int>(ButtonType::Skill1), 0);
  EXPECT_EQ(static_cast<int>(DialogSelectType::EXIT), 9);
  EXPECT_EQ(static_cast<int>(DialogSelectType::ACCEPT), 100);
  EXPECT_EQ(static_cast<int>(HitType::BLOCKINGIGNORE), 16777216);
  EXPECT_EQ(EnumName(HitType::All), "All");
}

TEST(HitMaskUtil, AnyCommonBitCounts) {
  const int32_t mask = HitMaskUtil::AddFlag(HitMaskUtil::AddFlag(0, HitType::CRITICAL), HitType::FIRE);
  EXPECT_EQ(mask, 8194);
  EXPECT_TRUE(HitMaskUtil::HasFlag(mask, HitType::FIRE | HitType::ICE));
  EXPECT_FALSE(HitMaskUtil::HasFlag(mask, HitType::ICE));
  EXPECT_EQ(HitMaskUtil::RemoveFlag(mask, HitType::CRITICAL), 8192);
  HitType hit = HitType(mask);
  HitMaskUtil::ReversalFlag(hit, HitType::FIRE | HitType::DOT);
  EXPECT_EQ(hit, HitType::CRITICAL | HitType::DOT);
  HitMaskUtil::ReversalFlag(hit, HitType::FIRE | HitType::DOT);
  EXPECT_EQ(static_cast<int32_t>(hit), mask);
}
