// Abilities of archers and their advanced jobs: ranger, fletcher, mergen.
#include <algorithm>
#include <cmath>

#include "data/IES/IESTableManager.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

ABILITY(Fletcher_TargetFixation, TargetFixation) {};
ABILITY(Mergen_MultipleArrow, ReinforcedSplash) {};

// Attacks.

ABILITY(Archer_Concentration) {
  // From half of the maximum MP upwards the hit gains the whole bonus, below it nothing; level 4
  // adds 8.
  ON(Attack)(HitMessage& m) {
    if (BattleFunc::GetMPRatio(*Owner()) >= 0.5) m.CriticalHit += 2 * lvl();
  }
};
ABILITY(Ranger_ImmovableTarget) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Either condition is enough, and a target that meets both still adds 10 only once.
    if (BattleFunc::IsCharTagCheck(target, "Fixture") || target.HasBuff("AnkleSlingShot_HoldMove")) m.CriticalHit += 10;
  }
};
ABILITY(Ranger_LegShooting) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // A target already slowed by any buff with this tag is left alone, so a normal attack doesn't
    // try to renew the slow.
    if (m.SkillType == ESkillType::NormalAttack && !target.HasBuffTag("Slow")) TryBuff(target, "Slow", 10);
  }
};

// A hit without a skill name, or whose skill has no row, counts as not targeted, so the Fletcher
// abilities below leave it unchanged.
static bool IsTargeted(const HitMessage& m) {
  const auto skill = m.SkillName.empty() ? nullptr : IES::IESTableManager::GetClass("Skill", m.SkillName);
  return skill && skill->GetStringOrDefault("ActiveCondition") == "target";
}
ABILITY(Fletcher_BackReinforce) {
  ON(Attack_IsCritical)(HitMessage& m) {
    if (IsTargeted(m)) m.CriticalTrueDamageRatio += lvl() * 0.06;
  }
};
ABILITY(Fletcher_FeatherReinforce) {
  ON(Attack)(HitMessage& m) {
    if (IsTargeted(m)) m.AddCriticalRate += lvl() * 2;
  }
};
ABILITY(Fletcher_PointReinforce) {
  ON(Attack)(HitMessage& m) {
    // Multiplies what the accuracy already is: 1.1 at level 1, 1.2 at level 3.
    if (IsTargeted(m)) m.Accuracy *= 1.05 + lvl() * 0.05;
  }
};
ABILITY(Mergen_MultipleTarget) {
  ON(Attack)(HitMessage& m) {
    const auto skill = m.SkillName.empty() ? nullptr : IES::IESTableManager::GetClass("Skill", m.SkillName);
    // Goes by the splash count in the skill's row, not by how many targets were hit or by splash
    // that abilities add.
    if (skill && skill->GetIntOrDefault("BaseSplashCount") > 0) m.CriticalHit += lvl() * 2;
  }
};
ABILITY(Mergen_RapidControl) {
  ON(Attack_IsCritical)() {
    // A critical hit while the buff runs neither renews nor strengthens it. Level 3 gives
    // MulAttackPower 30.
    if (!Owner()->HasBuff("Mergen_RapidControl")) BuffOwner("Mergen_RapidControl", lvl(), {{"MulAttackPower", lvl() * 10}});
  }
};

// Dodges.

// Hits harder at close quarters, and a dodge shortens the cooldowns of SpreadShot and Zenith.
ABILITY(Mergen_ShortDistanceArchery) {
  ON(Attack)(HitMessage& m) {
    if (m.AttackerDistance < 3) m.DamageBoost_Ability += lvl() * 5 * 0.01;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    const auto spreadShot = m.IsDodge ? FindOwnerSkill("SpreadShot") : nullptr, zenith = m.IsDodge ? FindOwnerSkill("Zenith") : nullptr;
    // Both stay null unless the hit was dodged. An owner who lacks one of the two skills gets no
    // cut on the other either.
    if (!spreadShot || !zenith) return;
    const double now = Now(), cut = std::min(lvl() * 0.2, 1.0);
    const auto rest = [&](SkillInstance& skill) {
      const double left = skill.GetRestCooldown(now) - cut;
      // At level 3 the cut is 0.6: 5 seconds left become 4.4, while 1 second would become 0.4,
      // which is below the cut, and so is set to 0.1.
      return left < cut ? 0.1 : left;
    };
    // Reads both before setting either: they may share a cooldown.
    const double ofSpreadShot = rest(*spreadShot), ofZenith = rest(*zenith);
    spreadShot->SetCooldownStamp(now, ofSpreadShot);
    zenith->SetCooldownStamp(now, ofZenith);
  }
};
ABILITY(AnkleSlingShot_PeekAtOpportunity) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    constexpr std::string_view kBuff = "AnkleSlingShot_PeekAtOpportunityStackBuff";
    // The buff's level serves as the counter: each dodge gives it again one level higher, and from
    // 6 on it stays at 6.
    if (m.IsDodge) BuffOwner(kBuff, std::min(Owner()->BuffLevel(kBuff) + 1, 6));
  }
};
ABILITY(ArrowRain_dodge) {
  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    // The chance passed on is 40 at level 1, 70 at level 2 and 100 from level 3, though the
    // attacker may still resist.
    if (m.IsDodge && Owner()->CasterState() == CasterState::Channeling && Owner()->HasBuff("ArrowRain_StumbleBuff"))
      TryBuff(attacker, "Stumble", 30 * lvl() + 10);
  }
};
ABILITY(Ranger_RunningShot) {
  ON(Attack)(HitMessage& m) {
    if (m.SkillType == ESkillType::NormalAttack && Owner()->IsInMove()) m.DamageBoost_Ability += (2 * lvl() + 10) * 0.01;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    constexpr std::string_view kLast = "RunningShotStumble_CoolTime";
    if (!m.IsDodge || m.damageType != EDamageType::Melee || !Owner()->IsInMove() || !Below(6 * lvl())) return;
    if (Now() <= Self()->GetOrDefault(kLast) + 5) return;
    // Stamped before the attempt, so a stumble that the attacker resists starts the five seconds
    // too. The time is kept in the ability's own properties.
    Self()->Set(kLast, Now());
    TryBuff(attacker, "Stumble");
  }
};

// Skills.

ABILITY(BounceShot_Escape) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    // While the buff lasts, further objects of the same skill don't add it again.
    if (Serves(m.SkillName) && !Owner()->HasBuff("BounceShot_Escape")) BuffOwner("BounceShot_Escape", lvl());
  }
};
ABILITY(CriticalShot_QuickLoading) {
  ON(Attack_Kill)() {
    const auto skill = FindOwnerSkill("CriticalShot");
    // Cuts only when more than 5 seconds are left, so the cooldown never ends outright: 8 becomes
    // 3, but 4 stays 4.
    if (skill && skill->GetRestCooldown(Now()) > 5) CutCooldown("CriticalShot", 5);
  }
};
ABILITY(Zenith_Prediction) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName)) BuffOwner("Zenith_Prediction");
  }
};

ABILITY(Ranger_SearchSense) {
  // Works by polling and not by an event, so it asks IsActivated itself. The buff returns at the
  // first update that finds it missing, and a new level reaches it only then.
  void OnUpdate(double) override {
    if (IsActivated() && !Owner()->HasBuff("Ranger_SearchSense_Buff")) BuffOwner("Ranger_SearchSense_Buff", lvl());
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
