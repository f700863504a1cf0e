// The second ability that every job brings. Most grow with the job's level, and only players have jobs.
#include <cmath>

#include "foundation/Util/RAND.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;
using FieldBattleMessage::MpHeal;

ABILITY(ArcherDefaultAbility2) {
  ON(Attack_AfterHitCheck)(HitMessage& m) {
    const auto job = m.IsAccuracy ? FindPlayerJob("Archer") : nullptr;
    if (job) MpHeal(Owner(), std::floor(Owner()->MaxMP() * (1 + 0.3 * job->JobLevel()) * 0.01), true);
  }
};
ABILITY(RangerDefaultAbility2) {
  ON(TakeDamage)(HitMessage& m) {
    const auto job = Owner()->IsInMove() && Owner()->CasterState() == CasterState::Walkshot ? FindPlayerJob("Ranger") : nullptr;
    if (job) m.DodgeRatio += 0.5 * job->JobLevel() + 10;
  }
};
ABILITY(ElementalistDefaultAbility2) {
  ON(Attack_Kill)() {
    static constexpr std::string_view kBuffs[] = {"ElementalistDefaultAbility2_Fire_Buff", "ElementalistDefaultAbility2_Ice_Buff",
                                                  "ElementalistDefaultAbility2_Electro_Buff", "ElementalistDefaultAbility2_Earth_Buff"};
    if (Owner()->HasTag(EFOTag::PC) && !Owner()->HasBuffGroup("ElementalistDefaultAbility2_Buff"))
      BuffOwner(kBuffs[Util::RAND::RangeInt(0, 4)]);
  }
};
ABILITY(WizardDefaultAbility2) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    const auto job = FindPlayerJob("Wizard");
    if (job && Util::RAND::Range(0, 1) < (job->JobLevel() * 0.5 + 10) * 0.01) m.ConsumeMP = 0;
  }
};
// Survives a deadly hit now and then.
ABILITY(CryomancerDefaultAbility2) {
  ON(TakeDamage_BeforeDeath)(DamageMessage& m) {
    if (Owner()->HasBuff("EmergencyCooling_Cooldown") || !DamageMessageExtensions::Survive(m, Owner()->HP())) return;
    BuffOwner("EmergencyCooling");
    BuffOwner("EmergencyCooling_Cooldown");
  }
};
ABILITY(InquisitorDefaultAbility2) {
  ON(Attack)(HitMessage& m) {
    const auto job = m.SkillType == ESkillType::ActiveSkillAttack ? FindPlayerJob("Inquisitor") : nullptr;
    if (job) m.ReduceDefenseRatio *= 1 - (job->JobLevel() * 0.5 + 5) * 0.01;
  }
};
// A heal by the owner may also restore the healed player's MP.
ABILITY(PlagueDoctorDefaultAbility2) {
  ON(Heal)(HealMessage& m, FieldObject& healed) {
    const auto job = !m.SkillName.empty() && healed.HasTag(EFOTag::PC) ? FindPlayerJob("PlagueDoctor") : nullptr;
    if (job && Util::RAND::Range(0, 1) < (0.5 * job->JobLevel() + 5) * 0.01)
      MpHeal(Owner(), &healed, std::floor(healed.GetOrDefault("MaxMP") * 0.05), true);
  }
};
// Hits harder while a single enemy targets the owner.
ABILITY(MurmilloDefaultAbility2) {
  ON(Attack)(HitMessage& m) {
    const auto job = FindPlayerJob("Murmillo");
    if (job && Owner()->GetWhoAreTargetingMe().size() == 1) m.DamageBoost_Ability += (job->JobLevel() * 0.5 + 5) * 0.01;
  }
};
ABILITY(SwordsmanDefaultAbility2) {
  ON(TakeDamage_AfterCalc)(DamageMessage& m) {
    const auto job = m.damage > 0 && !m.IsDodge ? FindPlayerJob("Swordsman") : nullptr;
    if (job && Below(job->JobLevel() * 0.25 + 2.5)) MpHeal(Owner(), std::floor(Owner()->GetOrDefault("MaxMP") * 0.1), true);
  }
};
ABILITY(RogueDefaultAbility2) {
  ON(TakeDamage_AfterHitCheck)(HitMessage& m) {
    const auto job = m.IsDodge ? FindPlayerJob("Rogue") : nullptr;
    if (job) MpHeal(Owner(), std::floor(Owner()->GetOrDefault("MaxMP") * (job->JobLevel() * 0.5 + 10) * 0.01), true);
  }
};
// Hits on targets with full HP are critical.
ABILITY(ShinobiDefaultAbility2) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    const double hp = target.GetOrDefault("HP");
    const auto job = hp > 0 && hp >= target.GetOrDefault("MaxHP") ? FindPlayerJob("Shinobi") : nullptr;
    if (!job) return;
    m.IsCritical = true;
    m.CriticalTrueDamageRatio += (job->JobLevel() * 2 + 40) * 0.01;
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
