// Fights: all stats of a player anew, one hit with all that it sets off, one search for
// the targets of an area.
#include <benchmark/benchmark.h>

#include <string>

#include "base/Format.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/Fight.h"
#include "tests/support/Objects.h"
#include "tests/support/Owner.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"

using namespace ZoneServerLib;
using Tests::Fight;

namespace {

// Rows as wide as the real ones, each with a few stats.
void Dress(FieldObject& fo) {
  const char* stats[] = {"AttackPower", "Defense", "MaxHP", "Strength", "Dodge", "BoostDamageBossMonster", "MoveSpeed", "CriticalHit"};
  // Together 120 rows.
  const std::pair<const char*, int> kinds[] = {{"Ability", 20}, {"Item", 10}, {"Skill", 30}, {"Buff", 10}, {"ItemOption", 50}};
  // Runs on across the kinds, so the stats keep rotating instead of starting again with each kind.
  int i = 0;
  for (const auto& [kind, count] : kinds) {
    for (int k = 0; k < count; ++k, ++i) {
      std::string text = kind;
      // These columns give no stats but make the row wide, so that the few that count lie among
      // many others.
      for (int column = 0; column < 60; ++column) text += Format(" {0}Column{1}={2}", kind, column, column);
      // Row 9 gets AddDefense=4 and MulDodge=4: 9 % 8 picks the first stat, 12 % 8 the second, and
      // 9 % 5 is the amount for both.
      text += Format(" Add{0}={1} Mul{2}={1}", stats[i % 8], i % 5, stats[(i + 3) % 8]);
      fo.IES()->AddChild(Tests::Object(text));
    }
  }
}

void RecalculatePlayer(benchmark::State& state) {
  Fight fight;
  Dress(fight.Player);
  const auto ies = fight.Player.IES();
  // The list of stats is fetched once, so the loop times the recalculation alone.
  const auto stats = ies->CalculatedProperties();
  for (auto _ : state) ies->RecalcCP(stats);
}
BENCHMARK(RecalculatePlayer);

// The shared loop of all benchmarks that strike a single defender. They differ only in what the
// two characters carry.
void Hit(benchmark::State& state, FieldObject& attacker, FieldObject& defender) {
  for (auto _ : state) {
    // Full health again before each blow, or repeated damage would kill the defender and later
    // passes would measure something else.
    defender.HP(100);
    // A fresh message each time, so nothing that one hit writes into it can reach the next.
    HitMessage msg;
    msg.AttackerHandle = attacker.Handle();
    msg.damage = 20;
    msg.damageType = GameCommon::EDamageType::Melee;
    msg.SkillType = GameCommon::ESkillType::NormalAttack;
    msg.mulAtkPower = msg.installSkillBoostDamage = msg.BoostDamageNormalAttack = 1;
    Scripting::HitHelper::Hit(&attacker, &defender, msg);
  }
}
// BENCHMARK takes this overload, since the one above needs the two characters as well.
void Hit(benchmark::State& state) {
  Fight fight;
  Dress(fight.Player);
  Dress(fight.Wolf);
  Hit(state, fight.Player, fight.Wolf);
}
BENCHMARK(Hit);

// Between two players with that many abilities each, of which three have to do with it.
void HitWithAbilities(benchmark::State& state) {
  Fight fight;
  FieldObject& other = fight.AddPlayer({1, 1}).Player();
  for (int i = 0; i < state.range(0); ++i) {
    // The first three get the scripts that matter for this hit. From the fourth on, odd numbers
    // get SearchNDestroy and even ones ElementAssimilate, so with 20 there are 9 and 8 of these.
    const char* script = i == 0 ? "Threat" : i == 1 ? "Guts" : i == 2 ? "Guardian" : i % 2 ? "SearchNDestroy" : "ElementAssimilate";
    fight.Data.Add(Format("<idspace id='Ability' partial='true'><class ClassId='{0}' ClassName='Ability{0}' Script='{1}'/></idspace>",
                          300 + i, script));
    // The row has to be in the table first, since the inventory is given only its id. Both sides
    // learn it, so attacker and defender each bring their abilities to the hit.
    for (FieldObject* fo : {&fight.Player, &other}) fo->AbilityInventory()->UpdateAbility(300 + i, 1);
  }
  Hit(state, fight.Player, other);
}
BENCHMARK(HitWithAbilities)->Arg(0)->Arg(20);

// By a player with that many working cards, of which three have to do with it.
void HitWithCards(benchmark::State& state) {
  Tests::Owner owner;
  owner.Data.Add(
      "<idspace id='Item'><class ClassId='2000' ClassName='Coat' ItemType='Equip' Group='Costume_Body' EquipSlot='[20]'/></idspace>");
  const ItemPtr coat = owner.Give("Coat");
  // Counting starts at 1 because 2000 is the coat itself. The cards become 2001 to 2020 in slots 1
  // to 20.
  for (int i = 1; i <= state.range(0); ++i) {
    owner.Data.Add(
        Format("<idspace id='Item' partial='true'><class ClassId='{0}' ClassName='Card{0}' ItemType='Card' Group='BossCard' "
               "SubScript='{1}'/></idspace>",
               2000 + i, i <= 3 ? "MummyGhast_FieldBoss" : "Bramble"));
    coat->AddCardSlot(i, 2000 + i, 1);
  }
  // The coat goes on last, when all its cards are in place, and into the slot that its row allows.
  owner.Items.EquipItem(coat->Handle(), 20, true, true);
  Hit(state, owner.Player, owner.Wolf);
}
BENCHMARK(HitWithCards)->Arg(0)->Arg(20);

// One frame of 10 buffs on each of 500 characters.
void UpdateBuffs(benchmark::State& state) {
  Fight fight;
  std::vector<FocBuffInventory*> inventories;
  for (int i = 0; i < 500; ++i) {
    // Rows of 25 with 3 between neighbours, so x runs from -36 to 36 and z from -30 to 27, and no
    // two stand on the same spot.
    auto& buffs = *fight.Add("Npc", "Wolf", {i % 25 * 3.0 - 36, i / 25 * 3.0 - 30}).Buffs();
    for (int k = 0; k < 10; ++k) buffs.LoadBuff("AttackUp", 1, 1 << 30);
    inventories.push_back(&buffs);
  }
  for (auto _ : state)
    for (auto* buffs : inventories) buffs->OnUpdate(0.016);
}
BENCHMARK(UpdateBuffs);

// One blow on everybody in a circle of 3, of 200 characters around.
void HitArea(benchmark::State& state) {
  Fight fight;
  fight.Data.Add(R"(<idspace id="SkillObject" partial="true">
    <class ClassId="101" ClassName="Blast" Extend="Hit" AreaShape="circle" AreaMax="3" EventName="" LifeTime="100"/></idspace>)");
  std::vector<FieldObject*> crowd;
  // Ten rows of 20, with 2 between neighbours. Most stand outside a circle of 3, so the search has
  // many to reject.
  for (int i = 0; i < 200; ++i) crowd.push_back(&fight.Add("Npc", "Wolf", {i % 20 * 2.0 - 20, i / 20 * 2.0 - 10}));
  const auto row = IES::IESTableManager::GetClass("Skill", "Hit");
  const auto numbers = Scripting::BattleFunc::SetBaseSkillPropInfo(*row, *IES::IESTableManager::GetClass("SkillObject", "Blast"));
  numbers->SplashCount = 100;
  const auto blast =
      fight.Map->AddFieldSkill(&fight.Player, row, numbers, "Blast", Scripting::BattleFunc::SetBaseSkillUseInfo(fight.Player));
  fight.KeepPackets(false);
  // The crowd and the blast go through one frame of zero length before the timing starts, so no
  // game time passes for the blast.
  fight.Frame(0);
  int64_t hits = 0;
  for (auto _ : state) {
    blast->FieldSkill()->ProcessHit();
    for (FieldObject* wolf : crowd) {
      // Whoever still has the 100 was not struck. The others are counted and healed, so that the
      // next blow finds them alive and is counted afresh. This check of all 200 is part of the
      // measured time.
      if (wolf->HP() == 100) continue;
      ++hits;
      wolf->HP(100);
    }
  }
  // The average for one blow.
  state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(state.iterations());
}
BENCHMARK(HitArea)->Unit(benchmark::kMicrosecond);

}  // namespace
