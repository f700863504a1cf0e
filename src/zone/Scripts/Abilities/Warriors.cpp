// Abilities of swordsmen and their advanced jobs: highlander, peltasta, murmillo.
#include <algorithm>
#include <cmath>

#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Changes hits, stats and buffs of the owner at the stage of battle where each can still take
// effect. Attack and TakeDamage handlers alter the numbers of a hit, while those for AfterCalc
// read its outcome, such as a block, and answer with buffs, healing or a shorter cooldown.
// Abilities that change stats do so in OnChanged, after the base class has run. The stance named
// here is a condition shared by two abilities.
constexpr std::string_view kHighGuard = "Peltasta_Sword_HighGuard";

// The ability has no effect besides those in its row.
ABILITY(PainBarrier) {};

// Attacks.

ABILITY(Annihilation_BladeOfCounterattack) {
  ON(Attack)(HitMessage& m) {
    // At a fifth of the HP or less, level 3 adds 24.
    if (Serves(m.SkillName) && BattleFunc::GetHPRatio(*Owner()) <= 0.2) m.AddCriticalRate += 8 * lvl();
  }
};
ABILITY(Annihilation_TimeOfMassacre) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Written before Recalc, so that the recalculation finds the new value. It becomes false again
    // when a change leaves the ability inactive.
    Owner()->Set("Annihilation_TimeOfMassacre", IsActivated());
    Recalc(ScriptMsg::recalcSkillBase);
  }
};
// With at least three enemies near the owner.
ABILITY(BattleUplift) {
  ON(Attack)(DamageMessage& m) {
    // Level 3 adds (15 + 5) * 0.01 = 0.2.
    if (Owner()->EnumerateFieldCharByRelationCount(3, "Enemy") > 2) m.DamageBoost_Ability += (5 * lvl() + 5) * 0.01;
  }
};
ABILITY(BreakThrough) {
  ON(Attack_AfterCalc)(HitMessage& m) {
    if (m.SkillName == "ShieldTrain" || m.SkillName == "FrenziedSlash") BuffOwner("BreakThrough_Defense", lvl());
  }
};

// Defence.

ABILITY(ShieldMastery_Blocking) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // With 200 Strength at level 3 this is floor(200 / 11) = 18. The lower bound of 1 keeps the
    // divisor positive from level 7 on.
    SetStatus("MulBlocking", std::floor(Owner()->GetOrDefault("Strength") / std::max(20 - 3 * lvl(), 1)));
  }
};
ABILITY(SwordMastery_Agility) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    SetStatus("Mul");
    Recalc(ScriptMsg::recalcStat);
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (m.IsBlocking) BuffOwner("SwordMastery_AgilityAttackSpeed", 6 * lvl() + 2);
  }
};
ABILITY(HighGuard_ConcentrationDefense) {
  ON(TakeDamage)(HitMessage& m) {
    if ((m.damageType == EDamageType::Melee || m.damageType == EDamageType::Shoot) && Owner()->CurrentStanceName() == kHighGuard)
      m.BlockingRatio += 30;
  }
};
ABILITY(Adrenaline) {
  ON(Attack_Kill)() { FieldBattleMessage::MpHeal(Owner(), 2.5 * lvl() + 2.5, true); }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Every(1) is asked only for blocked hits.
    if (m.IsBlocking && Every(1)) FieldBattleMessage::MpHeal(Owner(), 5, true);
  }
};
ABILITY(ContinueCombat) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    const auto owner = Owner();
    // Survive works on a copy. The real message changes only if Every(100) agrees as well, and
    // that is asked only once Survive has succeeded.
    auto survived = m;
    if (!DamageMessageExtensions::Survive(survived, owner->HP()) || !Every(100)) return;
    m = survived;
    // At level 3 an owner with 1000 MaxHP gets back 160.
    FieldBattleMessage::HpHeal(owner, owner->MaxHP() * (2 * lvl() + 10) * 0.01, "");
    BuffOwner("ContinueCombat", lvl());
  }
};
ABILITY(AutoEndurance) {
  ON(Attack)() { Endure(); }
  ON(TakeDamage)() { Endure(); }

  void Endure() {
    // The buff carries a property with this ability's class name, worth 0.2 for each level.
    // Every(30) isn't asked while the buff is there.
    if (!Owner()->HasBuff("Endurance") && Every(30)) BuffOwner("Endurance", 1, {{Self()->ClassName(), 0.2 * lvl()}});
  }
};

// Skills.

ABILITY(ProficientProvocation) {
  ON(AddBuff)(AddBuffMessage& m) {
    // Hands the buff a number under this ability's class name before it is added.
    if (m.buffName == "Provoke" || m.buffName == "SwashBuckling") m.overrideProps.Set(Self()->ClassName(), 4 * lvl());
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (m.IsBlocking && FindOwnerSkill("SwashBuckling") && Every(1)) CutCooldown("SwashBuckling", 0.1 * lvl());
  }
};
ABILITY(HighGuard_SwashBuckling) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName) && Owner()->CurrentStanceName() == kHighGuard) BuffOwner("HighGuard_SwashBuckling", lvl());
  }
};
// Every third use adds a buff for the next strikes to the owner and its fellow.
ABILITY(Endurance_Spirit) {
  int32_t enduranceUsageCount = 0;

  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    // The count goes up only for skills that the ability serves, since the first test ends the
    // line otherwise.
    if (!Serves(m.SkillName) || ++enduranceUsageCount < 3) return;
    enduranceUsageCount = 0;
    Dict<Str, IESProperty> props{{"AbilityLevel", lvl()}};
    // One event for each level; the last one serves all higher levels.
    const auto events = GetStringArray(*Self(), "ChangeEventNameList");
    // Never below 1, because the index below subtracts 1. With three events, level 2 takes the
    // second and level 5 the third.
    const auto level = static_cast<size_t>(std::max(lvl(), 1));
    if (!events.empty()) props.Set("SkillObjectEventName", events[std::min(level, events.size()) - 1]);
    // Endurance_Spirit_Buff reads AbilityLevel for the power of its strikes and
    // SkillObjectEventName for their event.
    BuffOwner("Endurance_Spirit_Buff", 1, props);
    BuffHelper::AddWithApply(Owner(), Fellow(), "Endurance_Spirit_Buff", {.applyType = "Force", .overrideProps = props});
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
