// Debuffs that stop, slow or weaken a character. Their rows say which actions they forbid.
#include "zone/Combat/HitHelper.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

// Weakens its owner through stats, through the numbers of hits, or merely by being there. The
// empty classes leave all to their base and row. Those that compute a stat do it in OnInitialize,
// after the base has run. Buffs that end early only set a flag in their event handler; the next
// OnUpdate returns false and so ends them.
BUFF(Stun) {};
BUFF(Silence) {};
BUFF(HoldMove) {};
BUFF(StoneCurse) {};
BUFF(ActionHold) { KEEPS_LIFETIME };

BUFF(FreezeSlow) { STATS({"MulAttackSpeed", 0, -30}) };
BUFF(Slow) { STATS({"MulMoveSpeed", 0, -5}, {"MulAttackSpeed", 0, -5}) };
BUFF(Dark) { STATS({"MulMoveSpeed", -30}) };
BUFF(Daunt) { STATS({"MulAttackPower", -10, -2}) };
BUFF(Terror) { STATS({"MulDodge", -10}, {"MulBlocking", -10}) };
BUFF(Sclerosis) { STATS({"MulAccuracy", -10}, {"MulBlockingIgnore", -10}) };

BUFF(Dune) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // A base of 10 with 5 for each level gives 25 at level 3, the same for all three stats.
    const int32_t value = Int("BasePropertyValue") + lvl() * Int("PropertyValuePerLevel");
    for (const char* name : {"MulMoveSpeed", "MulAttackSpeed", "MulAccuracy"}) Set(name, value);
  }
};
BUFF(ArmorBreak) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulDefense", PropertyValue());
  }
};
BUFF(Fear) {
  STATS({"MulAccuracy", -80})
  ON(Attack)(HitMessage& m) { m.DamageReduce_Buff *= Less(-PropertyValue()); }
};

// Damage ends it.
BUFF(Sleep) {
  STATS({"MulCriticalResist", -100})
  bool needToRemove = false;
  ON(TakeDamage_AfterCalc)() { needToRemove = true; }
  bool OnUpdate(double) override { return !needToRemove; }
};
BUFF(Stumble) {
  bool damageReceived = false;
  // Reacts already at TakeDamage, whereas Sleep waits for TakeDamage_AfterCalc.
  ON(TakeDamage)() { damageReceived = true; }
  bool OnUpdate(double) override { return !damageReceived; }
};

BUFF(Freeze) {
  // Set by an ability of the attacker's.
  STATS({"ShockDamage", 0})
  bool OnUpdate(double) override {
    // Stays 0 unless something sets it, and then the buff only holds its owner without hurting it.
    const int32_t damage = Int("ShockDamage");
    if (damage <= 0) return true;
    HitMessage hit = HitHelper::ScriptHit(damage, GameCommon::EDamageType::Magic);
    // Makes the caster the attacker of the damage.
    hit.AttackerHandle = CasterHandle();
    HitHelper::Hit(Owner(), hit);
    return true;
  }
};

BUFF(Shock) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Taken once at the start, so later changes of the caster's attack don't count, nor need the
    // caster still be there.
    if (const auto caster = Caster()) Set("CasterAttackPower", caster->GetOrDefault("AttackPower"));
  }
  // An AttackPower of 200 and a value of 30 add 60 to each hit.
  ON(TakeDamage)(HitMessage& m) { m.addDamage += Num("CasterAttackPower") * PropertyValue() * 0.01; }
};
BUFF(Electrocute_Shock) {
  ON(TakeDamage)(DamageMessage& m) { m.BoostShockStackValue += 100; }
};

BUFF(DebuffLethargy) {
  STATS({"MulMoveSpeed", -50}, {"MulAttackSpeed", -50})
  ON(TakeDamage)(DamageMessage& m) { m.DamageBoost_Buff += 0.25; }
};
BUFF(WeaknessExposure) {
  ON(TakeDamage)(DamageMessage& m) { m.DamageBoost_Buff += 0.2; }
};

}  // namespace ZoneServerLib::Scripting::Buff
