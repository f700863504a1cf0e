#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/Fight.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Objects/FieldObjectLoader.h"

using namespace Tests;
using namespace ZoneServerLib;

TEST(Fight, RollsAreHeld) {
  Fight fight(0.25);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Util::RAND::RangeInt(0, 100), 25);
    EXPECT_DOUBLE_EQ(Util::RAND::Range(0, 1), 0.25);
  }
  EXPECT_EQ(fight.Wolf.CurrentMap(), fight.Player.CurrentMap());
}

// From stored skills and a pressed button to the damage, through all layers.
TEST(Fight, GoesBySkills) {
  using namespace WebGameService::Contracts::Models::Persistency;
  using enum GameCommon::ButtonType;
  Fight t;
  FieldObject &player = t.Player, &wolf = t.Wolf;
  const auto id = [](const char* table, const char* name) { return IES::IESTableManager::GetClass(table, name)->ClassId(); };
  PcLoadInfo stored;
  stored.Level = 1;
  stored.JobId = id("Job", "Recruit");
  DbJobObject job;
  job.ClassId = stored.JobId;
  stored.Jobs.Add(job);
  stored.Abilities = {{id("Ability", "Training"), {id("Ability", "Training"), 1}}};
  stored.Skills = Ref<DbSkillInventory>::New();
  Extensions::FieldObjectLoader::LoadPc(player, {}, stored);
  player.HP(player.MaxHP());
  player.MP(player.MaxMP());
  t.Run(0.3);

  const auto lost = [&](FieldObject& victim, GameCommon::ButtonType button) {
    const double before = victim.HP();
    player.ChaseTarget(&victim);
    EXPECT_EQ(player.SkillInventory()->UseSkillByButtonType(button), GameCommon::UseSkillResult::Success) << EnumName(button).view();
    t.Run(1.5);
    return before - victim.HP();
  };
  EXPECT_EQ(lost(wolf, Attack), 10);
  EXPECT_EQ(lost(wolf, Skill1), 15);
  EXPECT_EQ(lost(wolf, Skill2), 0);
  EXPECT_TRUE(player.HasBuff("AttackUp"));
  EXPECT_EQ(lost(wolf, Attack), 21);
}
