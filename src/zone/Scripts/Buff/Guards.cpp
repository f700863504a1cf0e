// Buffs of skills that guard, shield, hide and heal, and of those that taunt.
#include <algorithm>
#include <cmath>

#include "foundation/Util/RAND.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;
using namespace ScriptLib;
using FieldBattleMessage::HpHeal;
using FieldBattleMessage::MpHeal;
using Util::RAND::Range;
using Util::RAND::RangeInt;

namespace {

void NoKnockback(HitMessage& m) {
  if (m.KbMsg) m.KbMsg->isActive = false;
}
// Takes away the chance of a debuff with the tag. Debuffs that are forced still come.
void Refuse(AddBuffMessage& m, std::string_view tag) {
  if (m.IsDebuff && BuffHelper::IsTagged(m.buffName, tag)) m.applyResist = 0;
}

}  // namespace

// Guards.

// Players change to their next stance while they guard.
BUFF(HighGuard) {
  Str before, chosen;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulBlocking", Num("HighGuard_Reinforce") + 20);
    ChangeStance();
  }
  void ChangeStance() {
    FieldObject& owner = *Owner();
    const auto stances = owner.GetStanceList();
    if (!Kv7ScriptHelper::IsPC(owner) || stances.size() < 2) return;
    before = owner.CurrentStanceName();
    size_t next = 0;
    for (size_t i = 0; i < stances.size(); ++i)
      if (stances[i]->ClassName() == before) next = (i + 1) % stances.size();
    if (owner.ChangeStanceByIndex(static_cast<int32_t>(next))) chosen = owner.CurrentStanceName();
  }
  // The stance may have changed meanwhile, with another weapon.
  void OnRemove() override {
    if (!chosen.empty() && Owner()->CurrentStanceName() == chosen) Owner()->ChangeStanceByName(before);
  }
  ON_CHARACTER(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    if (!m.IsBlocking) return;
    const auto owner = Owner();
    BuffHelper::AddWithApply(owner, &attacker, "Stun", {.applyChance = 5});
    if (const auto aggro = attacker.AggroTable()) aggro->AddAggro(owner->Handle(), aggro->GetAggro(owner->Handle()) * 0.1);
    MpHeal(owner, Num("HighGuard_SPRegen"), false);
  }
};

BUFF(HighGuard_Wall) {
  STATS({"MulMoveSpeed", -50})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("AddDefense", Owner()->GetInt("Constitution") * level);
  }
  ON(TakeDamage)(HitMessage& m) {
    if (m.damageType == EDamageType::Melee || m.damageType == EDamageType::Shoot) m.BlockingRatio += 10;
  }
};

// Counters a melee hit with WagonWheel_CrossGuard, after which it may be ready again.
BUFF(CrossGuard) {
  bool countered = false;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    LifeTime(LifeTime() + Num("CrossGuard_Reinforce"));
    Set("MulBlockingIgnore", Num("CrossGuard_BlockingIgnore"));
  }
  ON(TakeDamage)(HitMessage& m) {
    if (countered || m.damageType != EDamageType::Melee) return;
    const auto owner = Owner();
    owner->Set("IsCrossGuard_DoubleAttack", Num("CrossGuard_DoubleAttack") >= RangeInt(0, 100));
    m.mulAtkPower *= 0.9;
    countered = true;
    owner->LookTarget(m.AttackerHandle);
    owner->ForcedUseSkill("WagonWheel_CrossGuard");
  }
  ON(Attack)(HitMessage& m) {
    if (m.SkillName != "WagonWheel_CrossGuard") return;
    m.DamageBoost_Ability += ElapsedTime() * Num("CrossGuard_Potential") * 0.01;
    countered = Range(0, 1) >= Num("CrossGuard_Recharge") * 0.01;
    if (countered) RemoveSelf();
  }
};

BUFF(Endurance) {
  int32_t doubleSlashCount = 0;
  double autoEndurance = 0;  // above 0 for the weaker one that an ability gives by itself
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    autoEndurance = Num("AutoEndurance");
    Set("MulDefense", 100 + Num("Endurance_Reinforce") * Part());
  }
  double Part() const { return autoEndurance > 0 ? autoEndurance : 1; }
  bool OnUpdate(double) override {
    const double regeneration = Num("Endurance_Regeneration");
    if (regeneration != 0) HpHeal(Owner(), Owner()->MaxHP() * regeneration * 0.01 * Part(), "");
    return true;
  }
  ON(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    if (attacker.Level() > Owner()->Level()) m.DamageReduce_Buff *= Less(Num("Endurance_Courage") * Part());
  }
  ON(TakeDamage_AfterHitCheck)(HitMessage& m) {
    if (!m.IsBlocking || ++doubleSlashCount != 5) return;
    const auto skill = Owner()->FindSkill("DoubleSlash");
    if (!skill) return;
    skill->SetCooldownStamp(Owner()->Time_Total(), 0.1);
    doubleSlashCount = 0;
  }
};

// Shields.

// Lasts for a number of hits.
BUFF(DivineProtect) {
  int32_t remainShield = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulDefense", 20);
    remainShield = Int("DivineProtect_Reinforce") + 10;
    if (const auto caster = Caster()) Set("AddBlocking", std::floor(caster->GetOrDefault("Blocking") * 0.1));
  }
  bool OnUpdate(double) override { return remainShield > 0; }
  ON(TakeDamage)(HitMessage& m) {
    if (Int("DivineProtect_Will") > 0) NoKnockback(m);
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    if (remainShield < 1) return;
    --remainShield;
    m.HitDelay = 0;
    const int32_t power = Int("DivineProtect_Exorcismus");
    // No answer to ticks: the attacker may have this buff, too, and the two would answer each other without end.
    if (power == 0 || m.IsDOT) return;
    const auto owner = Owner();
    HitMessage hit = HitHelper::ScriptHit(owner->Get("AttackPower"), EDamageType::Magic, ESkillAttribute::Holy);
    hit.mulAtkPower = power * 0.01;
    hit.AttackerHandle = owner->Handle();
    HitHelper::Hit(owner, &attacker, hit);
  }
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (Int("DivineProtect_Will") != 0) Refuse(m, "Stun");
  }
};

// Hits cost MP. With ReflectShield_Condensation the first skill returns a part of the damage taken.
BUFF(MagicShield) {
  STATS({"MulBlocking", 15})
  double condensationDamage = 0;
  bool condensationApplied = false;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    LifeTime(LifeTime() + Num("ReflectShield_DurationTime"));
    Set("MulAccuracy", Num("ReflectShield_Concentration"));
  }
  ON(TakeDamage)(DamageMessage& m) { m.DamageReduce_Buff *= Less(Num("ReflectShield_Reinforce") + 30); }
  ON(TakeDamage_AfterCalc)(DamageMessage& m) {
    if (!condensationApplied) condensationDamage += m.damage * std::max(0.0, Num("ReflectShield_Condensation")) * 0.01;
    if (m.IsDodge) return;
    const auto owner = Owner();
    FieldBattleMessage::MPReduce(owner, owner, std::min(std::floor(owner->Get("MaxMP") * 0.01), owner->Get("MP")), false);
  }
  ON(Attack)(HitMessage& m) {
    if (m.SkillType != ESkillType::ActiveSkillAttack || condensationDamage <= 0) return;
    m.addDamage += std::min(condensationDamage, m.damage);
    condensationDamage = 0;
    condensationApplied = true;
  }
};

// Takes an amount of damage.
BUFF(Demolition_Barrier) {
  double barrierDurability = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    barrierDurability = (level * 5 + 50) * Owner()->MaxHP() * 0.01;
  }
  bool OnUpdate(double) override { return barrierDurability > 0; }
  ON(TakeDamage)(DamageMessage& m) {
    if (barrierDurability <= m.damage) {
      barrierDurability = 0;
      return;
    }
    barrierDurability -= m.damage;
    m.IsDodge = true;
    // IsDodge has no effect on a DOT's tick, so its damage is set to 0.
    if (IES::As<DOTMessage>(&m)) m.damage = m.TrueDamage = 0;
  }
};

struct Invulnerability : BuffCommon {
  ON(TakeDamage)(DamageMessage& m) { m.IsInvulnerable = true; }
};
BUFF(Invulnerable, Invulnerability) {};
BUFF(Annihilation_Buff, Invulnerability) {};
BUFF(EmergencyCooling, Invulnerability) {
  void OnRemove() override {
    if (const int32_t level = JobLevel("Cryomancer")) HpHeal(Owner(), std::floor(Owner()->Get("MaxHP") * (level * 1.5 + 10) * 0.01), "");
  }
};
// Lasts until the owner attacks or uses a skill. Ticks of its DOT buffs don't count.
BUFF(InvincibleResurrection_Buff, Invulnerability) {
  ON(UseActiveSkill)() { RemoveSelf(); }
  ON(Attack)(HitMessage&) { RemoveSelf(); }
};
BUFF(Martyrium_Invulnerable, Invulnerability) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    HpHeal(Owner(), Owner()->MaxHP() * Int("Martyrium_Heal") * 0.01, "");
  }
  void OnRemove() override {
    if (const int32_t level = Int("Martyrium_StoneSkin")) AddBuff("Martyrium_StoneSkin", level);
  }
};
BUFF(Martyrium_StoneSkin) {
  ON(TakeDamage)(DamageMessage& m) { m.DamageReduce_Ability *= Less(lvl() * 10); }
};
BUFF(BreakThrough_Defense) {
  ON(TakeDamage)(DamageMessage& m) { m.DamageReduce_Ability *= Less(lvl() * 4); }
};
BUFF(Zenith_Prediction) {
  ON(TakeDamage)(HitMessage& m) { m.IsInvulnerable |= !m.IsDOT; }
};
BUFF(Annihilation_TimeOfMassacre_Buff) {
  ON(knockback_direction)(KnockbackMessage& m) { m.isActive = false; }
  ON(knockback_location)(KnockbackMessage& m) { m.isActive = false; }
};
BUFF(Hallucination_Active) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (m.IsBlocking) LifeTime(LifeTime() - 1);
  }
};
BUFF(SmokeBomb_Buff) {
  STATS({"MulDodge", 30})
  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    if (m.IsDodge && m.damageType == EDamageType::Melee) BuffHelper::AddWithApply(Owner(), &attacker, "Stumble");
  }
};

// Masks.

BUFF(CassisCrista) {
  ON(TakeDamage)(DamageMessage& m) { m.DamageReduce_Ability *= 0.7; }
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (m.crowdControlGroup == "Mind") m.applyResist *= Less(Num("CassisCrista_Will"));
  }
  ON(Attack)(HitMessage& m) {
    if (m.SkillName == "HeadButt") {
      m.AddCriticalRate += Num("CassisCrista_HeadButt");
      m.CriticalTrueDamageRatio += Num("CassisCrista_HeadButt") * 0.01;
    } else if (m.SkillName == "FrenziedSlash" && Self()->ContainsKey("CassisCrista_FrenziedSlash")) {
      m.buffName = "Bleeding";
      m.buffRate = Int("CassisCrista_FrenziedSlash");
      m.buffLevel = 1;
      m.buffActivate = true;
      m.buffType = "Normal";
    }
  }
};

// Keeps off poison; strengthens the wearer's own diseases.
BUFF(BeakMask) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    if (Num("BeakMask_ShutOut") <= 0) return;
    Seq<Str> poisons{empty};
    for (const auto buff : Owner()->BuffList())
      if (buff->BuffTags().Contains("Poison")) poisons.Add(buff->ClassName());
    for (const Str& name : poisons) BuffHelper::TryRemove(Owner(), name);
  }
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (Num("BeakMask_ShutOut") != 0) Refuse(m, "Poison");
  }
  ON(Attack)(HitMessage& m) {
    if (m.SkillName == "PlagueVapor") Worsen(m, "BeakMask_PlagueVapor", "Plague_Rank3");
    if (m.SkillName == "Incineration") Worsen(m, "BeakMask_Incineration", "Incineration_Rank3");
  }
  void Worsen(HitMessage& m, const char* ability, const char* disease) {
    const double level = Num(ability);
    if (level != 0 && Range(0, 1) <= level * 0.07 + 0.3) m.buffName = disease;
  }
  ON(TakeDamage)(DamageMessage& m) {
    if ((HitMaskUtil::HasFlag(m.hitType, HitType::POISON) || m.SkillAttribute == ESkillAttribute::Poison) &&
        Kv7ScriptHelper::IsPC(*Owner()))
      m.DamageReduce_Buff *= Less(Num("BeakMask_Reinforce") + 20);
  }
};

// Healing.

BUFF(HealingFactor) {
  double healvalue = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    LifeTime(LifeTime() + Num("HealingFactor_Reinforce"));
    Set("MulMoveSpeed", Num("HealingFactor_Modafinil"));
    healvalue = Num("CasterHealPower") * Num("MulHealPower");
    const auto caster = Caster();
    if (!caster) return;
    // Other receivers get the value from when the caster last healed itself.
    constexpr const char* kDodge = "HealingFactorAddDodgeValue";
    if (IsCaster(*caster)) caster->Set(kDodge, std::floor(caster->Get("Dodge") * 0.1));
    Set("AddDodge", caster->GetOrDefault(kDodge));
  }
  bool IsCaster(FieldObject& caster) const { return caster.Handle() == Owner()->Handle(); }
  bool OnUpdate(double) override {
    const auto caster = Caster();
    if (!caster) return false;
    const double heal = std::min(healvalue, Owner()->MaxHP() - Owner()->HP());
    if (heal > 0) HpHeal(caster, Owner(), heal * (IsCaster(*caster) ? 2 : 1), "HealingFactorBuff");
    return true;
  }
  ON(TakeDamage)(HitMessage& m) {
    if (Num("HealingFactor_Metadon") <= 0) return;
    m.HitDelay = 0;
    NoKnockback(m);
  }
};

BUFF(PatronSaint) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    if (CasterHandle() == Owner()->Handle()) Set("MulHealPower", Int("PatronSaint_Reinforce") + 20);
  }
  bool OnUpdate(double) override {
    HpHeal(Owner(), Owner()->GetOrDefault("HealPower") * 0.1, "");
    return true;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    const double now = Owner()->Time_Total();
    if (!m.IsBlocking || now <= Num("PatronSaintMpRegen_CoolTime") + 1) return;
    MpHeal(Owner(), 8, false);
    Set("PatronSaintMpRegen_CoolTime", now);
  }
};

BUFF(Heal_RemainHealing) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulDefense", Int("Heal_Protection"));
  }
  bool OnUpdate(double) override {
    HpHeal(Owner(), Num("HealPower"), "");
    return true;
  }
};

// The hidden owner can't move, or moves slowly with Hiding_TunnelBurrowing. Damage ends the buff.
BUFF(Hiding_Buff) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    if (const int32_t tunnel = Int("Hiding_TunnelBurrowing"); tunnel > 0) {
      Set("MulMoveSpeed", tunnel * 5 - 100);
    } else if (!Owner()->HasBuff("Hiding_UnableToMove")) {
      AddBuff("Hiding_UnableToMove");
    }
  }
  ON(TakeDamage)(DamageMessage& m) {
    if (m.damage > 0) RemoveSelf();
  }
  void OnRemove() override { BuffHelper::TryRemove(Owner(), "Hiding_UnableToMove"); }
};
BUFF(Hiding_UnableToMove) {
  bool OnUpdate(double) override { return Owner()->HasBuff("Hiding_Buff"); }
};

// Taunts.

struct Taunt : BuffCommon {
  void LowerCriticals(const char* ability) {
    for (const char* stat : {"MulCriticalHit", "MulCriticalResist"}) Set(stat, -Num(ability));
  }
};
BUFF(Provoke, Taunt) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Set("MulDefense", -(Num("Provoke_Rage") + 15));
    if (Self()->ContainsKey("ProficientProvocation")) LowerCriticals("ProficientProvocation");
  }
};
// The second one since the owner appeared is the strongest.
BUFF(SwashBuckling, Taunt) {
  STATS({"MulAttackSpeed", -15}, {"MulDefense", -15})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    const int32_t count = Owner()->GetIntOrDefault("SwashBucklingCount") + 1;
    Owner()->Set("SwashBucklingCount", count);
    if (count == 2) {
      const double berserk = Num("SwashBucking_Berserk");
      Set("MulDefense", -15 - berserk);
      Set("AddAccuracy", -berserk);
      Set("AddBlockingIgnore", -berserk);
    }
    for (const char* ability : {"ProficientProvocation", "Fellow_ProficientProvocation"})
      if (Self()->ContainsKey(ability)) return LowerCriticals(ability);
  }
};

}  // namespace ZoneServerLib::Scripting::Buff
