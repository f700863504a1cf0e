// Abilities of clerics and their advanced jobs: paladin, inquisitor, plague doctor.
#include <algorithm>
#include <cmath>

#include "foundation/Util/RAND.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Attacks.

ABILITY(Aspergillum_Exorcismus) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // IsUnholy wants an NPC, so players are never affected. The buff itself stays at level 1; the
    // ability's level travels in the property.
    if (Serves(m.SkillName) && IsUnholy(target)) TryBuff(target, "Aspergillum_Exorcismus", 100, 1, {{"Aspergillum_Exorcismus", lvl()}});
  }
};
ABILITY(Aspergillum_HealingWater) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    constexpr std::string_view kDebuff = "Aspergillum_HealingWater_Debuff";
    // A target that still bears the debuff keeps it with the heal power and level of the hit that
    // brought it, until it runs out.
    if (Serves(m.SkillName) && !target.HasBuff(kDebuff))
      TryBuff(target, kDebuff, 100, 1,
              {{"Aspergillum_HealingWater_HealPower", Owner()->GetOrDefault("HealPower")}, {"Aspergillum_HealingWater_Level", lvl()}});
  }
};
// Only targets with full HP; magicians burn more easily.
ABILITY(Inquisitor_Burning) {
  ON(Attack_AfterCalc)(FieldObject& target) {
    if (BattleFunc::GetHPRatio(target) <= 0.99) return;
    const int32_t chance = BattleFunc::IsCharTagCheck(target, "Magician") ? lvl() * 16 + 10 : lvl() * 10 + 10;
    // Two hurdles stand in the way: this roll, then the target's resistance in TryBuff. At level 2
    // the chance is 42 for magicians and 30 for others; it reaches 100 at level 6 and level 9.
    if (Util::RAND::Range(0, 100) < chance)
      TryBuff(target, "Inquisitor_Burning", 100, lvl(),
              {{"CasterAttackPower", Owner()->GetIntOrDefault("AttackPower")},
               {"BurningMulAttackPower", lvl() * 10},
               {"Inquisitor_BurningCasterHandle", Owner()->Handle()}});
  }
};
ABILITY(PearofAnguish_Implosion) {
  ON(Attack)(HitMessage& m) {
    // Multiplies, so it combines with other reductions of defence: level 3 leaves 0.7 of the
    // ratio. The handler below gives the debuff the same strength in percent, 30, so change the
    // two together.
    if (Serves(m.SkillName)) m.ReduceDefenseRatio *= 1 - 10 * lvl() * 0.01;
  }
  ON(AddBuff)(AddBuffMessage& m) {
    if (m.buffName == "PearofAnguish") m.overrideProps.Set("PearofAnguish_Implosion", 10 * lvl());
  }
};
ABILITY(PearofAnguish_Reinforce) {
  ON(Attack)(HitMessage& m) {
    // Adds a fraction, 0.3 at level 3, where the debuff below gets the number 30.
    if (Serves(m.SkillName)) m.DamageBoost_Ability += 10 * lvl() * 0.01;
  }
  ON(AddBuff)(AddBuffMessage& m) {
    if (m.buffName == "PearofAnguish") m.overrideProps.Set("PearofAnguish_Reinforce", 10 * lvl());
  }
};
ABILITY(PearofAnguish_MPBurn) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // Reckoned from the maximum MP and not from what is left: 500 at level 2 takes 60.
    if (Serves(m.SkillName) && target.HasTag(EFOTag::PC))
      FieldBattleMessage::MPReduce(Owner(), &target, target.GetInt("MaxMP") * lvl() * 6 * 0.01, true);
  }
};
ABILITY(PlagueDoctor_Furification) {
  ON(Attack)(DamageMessage& m, FieldObject& target) {
    if (BattleFunc::IsCharTagCheck(target, "Magician")) m.DamageBoost_Ability += 20 * lvl() * 0.01;
  }
};
ABILITY(PlagueDoctor_Reinforce, SkillAbility_AddBuffOverrideProps) {
  ON(Attack)(HitMessage& m) {
    // The value that the base writes into the listed buffs serves here as a percentage, 15
    // becoming 0.15. Changing the row's numbers therefore changes both the buffs and the hits.
    if (Serves(m.SkillName)) m.DamageBoost_Ability += OverridePropValue() * 0.01;
  }
};

// Defence.

ABILITY(Inquisitor_GodPunishment, GodPunishment) {
  ON(TakeDamage)(HitMessage& m, FieldObject& attacker) {
    if (m.damageType != EDamageType::Melee) return;
    // Level 3 returns 30% of the owner's defence. The bleeding is tried separately and may be
    // resisted, while the blow is dealt regardless.
    StrikeBack(attacker, lvl() * 0.1);
    if (UpTo(19)) TryBuff(attacker, "Bleeding");
  }
};
ABILITY(Beatificatio) {
  ON(TakeDamage)(HitMessage& m) {
    if (m.AttackerRace == ERace::Demon) m.DamageReduce_Ability *= 1 - 0.02 * lvl();
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // The infinite cut takes whatever is left of the cooldown and the last argument leaves 0.1
    // seconds of it. Only blocks against demons get here; level 5 rolls against 15.
    if (m.IsBlocking && m.AttackerRace == ERace::Demon && Util::RAND::Range(0, 100) <= 3 * lvl()) CutCooldown("Heal", INFINITY, 0.1);
  }
};
// Each demon or mutant that targets the owner lessens the damage.
ABILITY(Paladin_Defiance) {
  ON(TakeDamage)(DamageMessage& m) {
    const auto attackers = Owner()->GetWhoAreTargetingMe();
    // Goes by tags alone, so unlike IsUnholy it doesn't require an NPC.
    const auto unholy = std::count_if(attackers.begin(), attackers.end(),
                                      [](const Ptr<FieldObject>& fc) { return fc->HasTag("Demon") || fc->HasTag("Mutant"); });
    // At level 3 each one takes off 0.04, so four leave 0.84. Counting stops at ten, which leaves
    // 0.6 at that level.
    m.mulAtkPower *= 1 - (0.01 * lvl() + 0.01) * static_cast<double>(std::min(unholy, decltype(unholy){10}));
  }
};
ABILITY(Paladin_ShieldOfJustice) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (m.IsBlocking) CutCooldown("Heal", 1);
  }
};

// Skills.

ABILITY(Conviction_DivinePower) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    // Below is asked only for a listed skill. When it answers true the use costs no MP and also
    // restores some, 25 at level 4.
    if (!Serves(m.SkillName) || !Below(10 * lvl())) return;
    m.ConsumeMP = 0;
    FieldBattleMessage::MpHeal(Owner(), 5 * lvl() + 5, true);
  }
};
ABILITY(Crusade_Punishment) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    constexpr std::string_view kBuff = "Crusade_Punishment_Buff";
    if (!Serves(m.SkillName)) return;
    const Dict<Str, IESProperty> props{{"LifeTime", 5 * lvl() + 5}};
    TryBuff(*Owner(), kBuff, 100, 1, props);
    // The owner gets the buff with or without a fellow; one who isn't on the map is null and goes
    // without. Both get the same LifeTime, 20 at level 3.
    if (const auto fellow = Fellow()) TryBuff(*fellow, kBuff, 100, 1, props);
  }
};

// Heals.

ABILITY(HealPowerTraining) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Gives 0 while the ability is inactive, so the same call also takes the bonus away. It has to
    // come before the recalculation, which would otherwise work with the old share.
    SetStatus("Mul");
    Recalc(ScriptMsg::recalcStat);
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Every starts its wait when it answers true, so the block is asked first; otherwise unblocked
    // hits would use up the second.
    if (m.IsBlocking && Every(1)) BuffOwner("HealPowerTraining_BlockingBuff");
  }
};
ABILITY(HolyLight_GraceSpread, SkillAbility_ChangeSkillObject) {
  void OnChanged() override {
    // Calls its direct base and not AbilityBase, or the skills would keep their old skill objects.
    SkillAbility_ChangeSkillObject::OnChanged();
    // The 4 is the same at every level; passing 0 would take the row's value instead.
    for (const Str& skill : SkillNames()) SetOwnerSkillProp(skill, "AddSkillSplashCount", 4);
  }
};
ABILITY(Heal_Cure1) {
  ON(Heal)(HealMessage& m, FieldObject& healed) {
    if (Serves(m.SkillName)) BuffHelper::TryRemoveDeBuffRank(&healed, 1);
  }
};
ABILITY(Heal_Reinforce) {
  ON(Heal)(HealMessage& m) {
    // Multiplies the heal, by 1.3 at level 3, so it adds to whatever earlier handlers have made of
    // it.
    if (Serves(m.SkillName)) m.healpower *= 1 + lvl() * 10 * 0.01;
  }
};
ABILITY(Heal_RemainHealing) {
  ON(Heal)(HealMessage& m, FieldObject& healed) {
    if (Serves(m.SkillName))
      BuffHelper::AddWithApply(Owner(), &healed, "Heal_RemainHealing",
                               {.applyType = "Force", .overrideProps = {{"HealPower", Owner()->GetOrDefault("HealPower") * 0.1}}});
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
