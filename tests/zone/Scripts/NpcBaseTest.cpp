/*
 * Spawns monsters whose class rows name buffs and checks what they carry shortly afterwards. Three
 * variants of the wolf go into the fight's tables; one lambda then adds a monster by name, runs
 * the fight and formats its buff as level and lifetime, or as none.
 */
#include <gtest/gtest.h>

#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Scripts/Npc/NpcBase.h"

using namespace ZoneServerLib;

namespace {

TEST(NpcBase, BuffsThatMonstersAreBornWith) {
  Tests::Fight fight;
  fight.Data.Add(R"(<idspace id="Npc" partial="true"><category name="Monster">
      <class ClassId="101" ClassName="Chief" Extend="Wolf" BuffSet="{AttackUp:2}" BuffSetLifeTime="{30}"/>
      <class ClassId="102" ClassName="Chaos" Extend="Wolf" RandomBuffSet="{AttackUp:3}"/>
      <class ClassId="103" ClassName="Fault" Extend="Wolf" BuffSet="{AttackUp:2}" BuffSetLifeTime="{}"/></category></idspace>)");
  LogLines log;
  const auto bornWith = [&](const char* name) {
    FieldObject& npc = fight.Add("Npc", name, {5, 0});
    fight.Run(0.2);
    const auto buff = npc.FindBuff("AttackUp");
    return buff ? Format("{0} {1:0}", buff->Level(), buff->LifeTime()) : Str("none");
  };
  EXPECT_EQ(bornWith("Chief"), "2 30");
  // The row gives no lifetime for a random buff, so just the level is compared.
  EXPECT_EQ(bornWith("Chaos").view().substr(0, 1), "3");
  // Empties the log, so that the next Take holds nothing but the lines of the row whose lists
  // differ in length.
  log.Take();
  EXPECT_EQ(bornWith("Fault"), "none");
  EXPECT_EQ(log.Take(), "E NpcBase: Length of BuffList and BuffListLifeTime Dismatch: Fault(Wolf)\n");
}

}  // namespace
