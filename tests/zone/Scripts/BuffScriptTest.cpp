/*
 * Tests the macros and base behaviour that buff scripts are built on, with small scripts defined
 * here. The scripts that answer events write to a shared diary; Tell raises an event with the wolf
 * as the other party, then returns and empties that diary. The remaining tests watch properties,
 * HP and the log instead, while hits and time pass through the fight.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripts/Buff/BuffCommon.h"

using namespace ZoneServerLib;
using namespace Tests;
namespace BuffHelper = Scripting::BuffHelper;

namespace ZoneServerLib::Scripting::Buff {
namespace {

// Shared by the buffs of all fixtures, so the constructor of the fixture clears it.
std::string diary;

// A base and an amount per level: at level 4 AddAttackPower is 10 + 4 * 2 = 18. AddDefense has no
// second number and stays 3.
BUFF(TestStats) { STATS({"AddAttackPower", 10, 2}, {"AddDefense", 3}) };
// Inherits the numbers, but its lifetime ignores MulLifeTime and the like.
BUFF(TestStats_Fixed, TestStats) {
  KEEPS_LIFETIME;
};

BUFF(TestEvents) {
  // The parameter type filters events: a DOTMessage sent as Attack doesn't get here, while
  // DamageMessage in the next handler accepts both hits and ticks.
  ON(Attack)(HitMessage& hit) { diary += Format("hit{0} ", hit.damage); }
  ON(TakeDamage)(DamageMessage& damage) { diary += Format("damage{0} ", damage.damage); }
  ON_CHARACTER(Attack_Kill)(FieldObject& victim) { diary += Format("killed {0} ", victim.ClassName()); }
  ON(RideCompanion)() { diary += "rides "; }
};
BUFF(TestEvents_More, TestEvents) {
  ON(Attack)(HitMessage& hit, FieldObject& other) {
    // This handler replaces the inherited one, so the base has to be called by hand to keep its
    // entry.
    TestEvents::Attack(hit);
    diary += Format("of {0} ", other.ClassName());
  }
};

BUFF(TestPoison) {
  bool OnUpdate(double) override {
    DamageOverTime(0, 1);
    return true;
  }
};

BUFF(TestRevenge) {
  // When both sides wear this buff, each answer causes another one, nested inside the first hit.
  ON(TakeDamage_AfterCalc)(HitMessage&, FieldObject& attacker) {
    HitMessage hit = HitHelper::ScriptHit(1, GameCommon::EDamageType::Melee);
    HitHelper::Hit(Owner(), &attacker, hit);
  }
};

constexpr std::string_view kBuffs = R"(<idspace id='Buff'>
  <class ClassId='101' ClassName='Stats' Script='TestStats' BuffType='Buff' LifeTime='10'/>
  <class ClassId='102' ClassName='Stats_Fixed' Extend='Stats' Script='TestStats_Fixed'/>
  <class ClassId='103' ClassName='Events' Extend='Stats' Script='TestEvents'/>
  <class ClassId='104' ClassName='Events_More' Extend='Stats' Script='TestEvents_More'/>
  <class ClassId='105' ClassName='Poison' Script='TestPoison' BuffType='DOT' LifeTime='10' Update='true' UpdateInterval='1' DOTAttribute='Poison' DOTDamageType='Magic' IsIgnoreDefenseDOT='true'/>
</idspace>)";

struct BuffScripts : testing::Test {
  Fight fight;
  FieldObject &player = fight.Player, &wolf = fight.Wolf;

  BuffScripts() {
    fight.Data.Add(kBuffs);
    diary.clear();
    fight.Run(0.2);
  }
  Ptr<BuffInstance> Add(std::string_view name, const Dict<Str, IESProperty>& props = {}, int32_t level = 1) {
    BuffHelper::AddWithApply(&player, name, {.buffLevel = level, .applyType = "Force", .overrideProps = props});
    return player.FindBuff(name);
  }
  std::string Tell(std::string_view event, Ptr<IES::MessageBase> body) {
    player.ApplyBuffs(&wolf, event, body);
    return std::exchange(diary, "");
  }
};

TEST_F(BuffScripts, ChangeNumbersOfTheirOwner) {
  const double power = player.Get("AttackPower"), defense = player.Get("Defense");
  const auto buff = Add("Stats", {{"MulLifeTime", 50}, {"AddDurationTime", 2}}, 4);
  // The percentage comes before the added time: 10 * 1.5 + 2 = 17, not (10 + 2) * 1.5 = 18.
  EXPECT_EQ(buff->LifeTime(), 17);
  EXPECT_EQ(player.Get("AttackPower"), power + 18);
  EXPECT_EQ(player.Get("Defense"), defense + 3);
  EXPECT_EQ(Add("Stats_Fixed", {{"MulLifeTime", 50}})->LifeTime(), 10);
  // The first buff is still on: 18 from it and 10 + 2 = 12 from Stats_Fixed at level 1.
  EXPECT_EQ(player.Get("AttackPower"), power + 30);
}

TEST_F(BuffScripts, AnswerEvents) {
  Add("Events");
  HitMessage hit;
  hit.damage = 5;
  DOTMessage tick;
  tick.damage = 6;
  EXPECT_EQ(Tell("Attack", &hit), "hit5 ");
  EXPECT_EQ(Tell("Attack", &tick), "");
  // The two calls may run in either order, since each returns just its own entries.
  EXPECT_EQ(Tell("TakeDamage", &hit) + Tell("TakeDamage", &tick), "damage5 damage6 ");
  EXPECT_EQ(Tell("Attack_Kill", nullptr), "killed Wolf ");
  EXPECT_EQ(Tell("RideCompanion", nullptr) + Tell("TakeOffCompanion", nullptr), "rides ");

  BuffHelper::TryRemove(&player, "Events");
  Add("Events_More");
  EXPECT_EQ(Tell("Attack", &hit), "hit5 of Wolf ");
  EXPECT_EQ(Tell("RideCompanion", nullptr), "rides ");
}

TEST_F(BuffScripts, EndlessRevengeEnds) {
  LogLines log;
  fight.Data.Add("<idspace id='Buff' partial='true'><class ClassId='106' ClassName='Revenge' Script='TestRevenge'/></idspace>");
  for (FieldObject* fo : {&player, &wolf}) BuffHelper::AddWithApply(fo, "Revenge", {.applyType = "Force"});
  const double hp = player.HP();
  HitMessage hit = HitHelper::ScriptHit(1, GameCommon::EDamageType::Melee);
  HitHelper::Hit(&wolf, &player, hit);
  // HitHelper has to break the chain, which leaves a small, fixed loss and an error in the log.
  EXPECT_EQ(hp - player.HP(), 4);
  EXPECT_TRUE(log.Take().starts_with("E HitHelper: Hits without end"));
}

TEST_F(BuffScripts, TicksComeFromTheCaster) {
  const double before = wolf.HP();
  BuffHelper::AddWithApply(&player, &wolf, "Poison", {.applyType = "Force"});
  // Long enough for one tick at an interval of 1. The row ignores defense, so the loss equals the
  // caster's AttackPower.
  fight.Run(1.2);
  const double lost = before - wolf.HP();
  EXPECT_EQ(lost, player.Get("AttackPower"));
  // After the caster has left the buff does no damage.
  fight.Map->Remove(player, false);
  fight.Run(1.2);
  EXPECT_EQ(before - wolf.HP(), lost);
  // The buff itself stays, since only 2.4 of its lifetime of 10 have passed; it just finds no
  // caster for its damage.
  EXPECT_TRUE(wolf.HasBuff("Poison"));
}

}  // namespace
}  // namespace ZoneServerLib::Scripting::Buff
