// The second ability that every job brings. Most grow with the job's level, and only players have jobs.
#include <cmath>

#include "foundation/Util/RAND.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;
using FieldBattleMessage::MpHeal;

// Rewards events of a fight with MP, cheaper skills, buffs or better ratios. The handlers that
// scale first test the message and then ask PlayerJobLevel; a level of 0 means that the ability
// doesn't apply, which is how owners without the job drop out. The Elementalist and Cryomancer
// abilities use no level and limit themselves through buffs on the owner instead. The abilities
// keep no fields of their own, so nothing has to be reset between fights.
ABILITY(ArcherDefaultAbility2) {
  ON(Attack_AfterHitCheck)(HitMessage& m) {
    const int32_t level = m.IsAccuracy ? PlayerJobLevel("Archer") : 0;
    // At level 10 this is 4 percent: 20 MP for an owner with 500.
    if (level) MpHeal(Owner(), std::floor(Owner()->MaxMP() * (1 + 0.3 * level) * 0.01), true);
  }
};
ABILITY(RangerDefaultAbility2) {
  ON(TakeDamage)(HitMessage& m) {
    // Both must hold: the owner is moving and is shooting as it walks.
    const int32_t level = Owner()->IsInMove() && Owner()->CasterState() == CasterState::Walkshot ? PlayerJobLevel("Ranger") : 0;
    // Level 10 adds 15.
    if (level) m.DodgeRatio += 0.5 * level + 10;
  }
};
ABILITY(ElementalistDefaultAbility2) {
  ON(Attack_Kill)() {
    static constexpr std::string_view kBuffs[] = {"ElementalistDefaultAbility2_Fire_Buff", "ElementalistDefaultAbility2_Ice_Buff",
                                                  "ElementalistDefaultAbility2_Electro_Buff", "ElementalistDefaultAbility2_Earth_Buff"};
    // No job level is asked here, so the tag has to rule out owners that aren't players. The group
    // test leaves a running buff alone, whichever element it has.
    if (Owner()->HasTag(EFOTag::PC) && !Owner()->HasBuffGroup("ElementalistDefaultAbility2_Buff"))
      BuffOwner(kBuffs[Util::RAND::RangeInt(0, 4)]);
  }
};
ABILITY(WizardDefaultAbility2) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    const int32_t level = PlayerJobLevel("Wizard");
    // Level 10 gives a chance of 15 percent that the skill costs nothing.
    if (level && Util::RAND::Range(0, 1) < (level * 0.5 + 10) * 0.01) m.ConsumeMP = 0;
  }
};
// Survives a deadly hit now and then.
ABILITY(CryomancerDefaultAbility2) {
  ON(TakeDamage_BeforeDeath)(DamageMessage& m) {
    // The cooldown is tested first, because Survive works on the message and must not be reached
    // while the ability is resting.
    if (Owner()->HasBuff("EmergencyCooling_Cooldown") || !DamageMessageExtensions::Survive(m, Owner()->HP())) return;
    BuffOwner("EmergencyCooling");
    BuffOwner("EmergencyCooling_Cooldown");
  }
};
ABILITY(InquisitorDefaultAbility2) {
  ON(Attack)(HitMessage& m) {
    const int32_t level = m.SkillType == ESkillType::ActiveSkillAttack ? PlayerJobLevel("Inquisitor") : 0;
    // Level 10 multiplies by 0.9.
    if (level) m.ReduceDefenseRatio *= 1 - (level * 0.5 + 5) * 0.01;
  }
};
// A heal by the owner may also restore the healed player's MP.
ABILITY(PlagueDoctorDefaultAbility2) {
  ON(Heal)(HealMessage& m, FieldObject& healed) {
    // Heals without a skill name don't count, nor do healed objects that aren't players. The level
    // is the healing owner's, not that of the healed player.
    const int32_t level = !m.SkillName.empty() && healed.HasTag(EFOTag::PC) ? PlayerJobLevel("PlagueDoctor") : 0;
    // A chance of 10 percent at level 10. The amount is taken from the healed player's MaxMP: 1010
    // gives 50.
    if (level && Util::RAND::Range(0, 1) < (0.5 * level + 5) * 0.01)
      MpHeal(Owner(), &healed, std::floor(healed.GetOrDefault("MaxMP") * 0.05), true);
  }
};
// Hits harder while a single enemy targets the owner.
ABILITY(MurmilloDefaultAbility2) {
  ON(Attack)(HitMessage& m) {
    const int32_t level = PlayerJobLevel("Murmillo");
    // Exactly one: with no enemy on the owner the bonus is missing, just as with two. Level 10
    // adds 0.1.
    if (level && Owner()->GetWhoAreTargetingMe().size() == 1) m.DamageBoost_Ability += (level * 0.5 + 5) * 0.01;
  }
};
ABILITY(SwordsmanDefaultAbility2) {
  ON(TakeDamage_AfterCalc)(DamageMessage& m) {
    const int32_t level = m.damage > 0 && !m.IsDodge ? PlayerJobLevel("Swordsman") : 0;
    // Level 10 passes 5 to Below; the amount itself doesn't grow with the level.
    if (level && Below(level * 0.25 + 2.5)) MpHeal(Owner(), std::floor(Owner()->GetOrDefault("MaxMP") * 0.1), true);
  }
};
ABILITY(RogueDefaultAbility2) {
  ON(TakeDamage_AfterHitCheck)(HitMessage& m) {
    // Whether the owner dodged is settled by the hit check, hence this message and not TakeDamage.
    const int32_t level = m.IsDodge ? PlayerJobLevel("Rogue") : 0;
    if (level) MpHeal(Owner(), std::floor(Owner()->GetOrDefault("MaxMP") * (level * 0.5 + 10) * 0.01), true);
  }
};
// Hits on targets with full HP are critical.
ABILITY(ShinobiDefaultAbility2) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    const double hp = target.GetOrDefault("HP");
    // A target with both values at 0 would pass the comparison, so HP must also be above 0.
    const int32_t level = hp > 0 && hp >= target.GetOrDefault("MaxHP") ? PlayerJobLevel("Shinobi") : 0;
    if (!level) return;
    m.IsCritical = true;
    // Level 10 adds 0.6.
    m.CriticalTrueDamageRatio += (level * 2 + 40) * 0.01;
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
