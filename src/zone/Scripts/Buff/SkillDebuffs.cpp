// Debuffs that skills leave on characters: weaknesses, last blows when they end, and holy ground.
#include <cmath>

#include "foundation/Util/RAND.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;

// Changes how a character fares after a skill has marked it, through stats set at the start,
// handlers on the hits it deals or takes, and effects that go off when the buff ends. The numbers
// are partly fixed and partly ability values that Num and Int read from the buff. Flags and counts
// carry what one hit did over to the next hit or tick. The caster can be gone when it is needed,
// so the code tests it before use.
BUFF(Demolition_ReduceMoveSpeed) { STATS({"MulMoveSpeed", -20}) };
BUFF(AnkleSlingShot_BarbedWire_Debuff) { STATS({"MulMoveSpeed", -20}) };
BUFF(TectonicDisruption_Debuff) { STATS({"MulMoveSpeed", -50}) };
BUFF(Annihilation_LegCutting_Debuff) { STATS({"MulMoveSpeed", 0, -10}) };
BUFF(NightOfTheHunter_Debuff) { STATS({"MulAttackSpeed", -50}) };
BUFF(SmokeBomb_Debuff) { STATS({"MulAccuracy", -30}) };
BUFF(CriticalShot_Impact_Debuff) { STATS({"AddCriticalResist", -10}) };

// Lasts until damage by another skill.
BUFF(Conviction_ReduceDefense) {
  STATS({"MulDefense", -50})
  bool receivedDamage = false;
  // The flag stays once set. Only the next tick reads it, so the buff is still there during the
  // hit that breaks it.
  ON(TakeDamage_AfterCalc)(HitMessage& m) { receivedDamage |= m.SkillName != "Conviction"; }
  bool OnUpdate(double) override { return !receivedDamage; }
};

BUFF(Warcry_Debuff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    LifeTime(LifeTime() + Num("Warcry_Keep"));
    // A Warcry_Reinforce of 5 sets -15; the 10 apply even when that value is 0.
    Set("MulAttackPower", -(Num("Warcry_Reinforce") + 10));
    Set("AddCriticalResist", -Num("Warcry_Diffidence"));
  }
};

BUFF(StormCalling_Debuff) {
  ON(TakeDamage)(DamageMessage& m) {
    if (HitMaskUtil::HasFlag(m.hitType, HitType::ELECTRO)) m.DamageBoost_Buff += 0.5;
    m.BoostShockStackValue += 100;
  }
};

BUFF(FlameIncarnation_BurningOnion_Buff) {
  int32_t abilityLevel = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    abilityLevel = Int("AbilityLevel");
    // Level 1 gives no extra HP and, in the handler below, no extra damage; level 3 gives 40 and a
    // boost of 0.4.
    Set("MulMaxHP", abilityLevel * 20 - 20);
  }
  ON(Attack)(DamageMessage& m) { m.DamageBoost_Buff += (abilityLevel - 1) * 0.2; }
};

// Effects at the buff's end.

BUFF(ExplosionDebuff) {
  void OnRemove() override {
    if (const auto caster = Caster()) UseSkillGroundPos(caster, Owner()->Position(), "explosiondebuff", "explosiondebuff");
  }
};

BUFF(SnowRollingAttached_Debuff) {
  void OnRemove() override {
    const auto owner = Owner();
    if (!owner->IsAlive()) return;
    KnockbackMessage_Direction kb;
    kb.IsKbDir = true;
    kb.KbDir.X = Util::RAND::Range(0, 2) - 1;
    kb.KbDir.Y = Util::RAND::Range(0, 2) - 1;
    kb.KbForce = {0, 0, 4};
    kb.KbDuration = 0.1;
    kb.KbBuffTime = 0.2;
    kb.CasterHandle = CasterHandle();
    FieldBattleMessage::KnockbackDirection(owner, owner, kb);
  }
};

// Longer by the caster's stack of AnkleSlingShot_PeekAtOpportunityStackBuff, which it uses up.
BUFF(AnkleSlingShot_HoldMove) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    constexpr const char* kStack = "AnkleSlingShot_PeekAtOpportunityStackBuff";
    const auto caster = Caster();
    if (!caster || !caster->HasBuff(kStack)) return;
    // Read before the removal below, which would take the level away: level 4 makes the hold
    // longer by 2.
    LifeTime(LifeTime() + caster->BuffLevel(kStack) * 0.5);
    BuffHelper::TryRemove(caster, kStack);
  }
  void OnRemove() override {
    if (Is("AnkleSlingShot_BarbedWire"))
      BuffHelper::AddWithApply(Owner(), "AnkleSlingShot_BarbedWire_Debuff", {.casterLevel = CasterLevel()});
  }
};

// Holy ground and water.

// Heals the characters that hit the owner, from the second hit on.
BUFF(Aspergillum_HealingWater_Debuff) {
  bool activated_AfterOneHit = false;
  int32_t maxActivateCount = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    maxActivateCount = Int("Aspergillum_HealingWater_Level");
  }
  ON_CHARACTER(TakeDamage_AfterCalc)(HitMessage&, FieldObject& attacker) {
    // The exchange sets the flag and returns its old value, so the first hit only arms the buff.
    // Attackers at full health are turned away before the count goes down.
    if (!std::exchange(activated_AfterOneHit, true) || attacker.HP() >= attacker.MaxHP()) return;
    SkillPropertyInfo numbers;
    numbers.HealPower = Num("Aspergillum_HealingWater_HealPower");
    UseSkillExistTarget(&attacker, &attacker, "CommonTargetSkill", "Aspergillum_HealingWater", {.Numbers = &numbers});
    // With 3 the third heal ends the buff; with 1 or less, the first.
    if (--maxActivateCount < 1) RemoveSelf();
  }
};

// With Sanctuary_Devotion the caster takes a part of the owner's damage.
BUFF(Sanctuary) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulDefense", Int("Sanctuary_Reinforce") + 25);
  }
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    const auto race = target.GetEnumOrDefault("Race", ERace::None);
    // Demons and mutants take half as much again: 10 becomes 15.
    m.addDamage += Int("Sanctuary_DivineAttack") * (race == ERace::Demon || race == ERace::Mutant ? 1.5 : 1);
  }
  ON(TakeDamage)(HitMessage& m) {
    if (Int("Sanctuary_Devotion") > 0) m.DamageReduce_Ability *= 0.5;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    const int32_t devotion = Int("Sanctuary_Devotion");
    const auto caster = devotion > 0 ? Caster() : nullptr;
    // A caster who is also the owner would be hurt twice by the same hit.
    if (!caster || caster->Handle() == Owner()->Handle()) return;
    DOTMessage share;
    // The share falls as the ability rises: of 200 damage, devotion 10 passes on 40 %, so 80. From
    // 50 on nothing is left, and fractions of a point are dropped.
    share.TrueDamage = std::trunc(m.damage * (0.5 - devotion * 0.01));
    if (share.TrueDamage <= 0) return;
    share.AttackerHandle = attacker.Handle();
    share.damageType = m.damageType;
    share.hitType = m.hitType;
    DOTHelper::SendMessage(&attacker, caster, share);
  }
};

}  // namespace ZoneServerLib::Scripting::Buff
