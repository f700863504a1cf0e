// Abilities that add effects to hits: a debuff, a buff for the owner, a push, the end of a cooldown.
#include <cmath>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Debuffs.

// Tries the debuff at each hit of the listed skills, before it is known whether the hit meets its target.
struct HitDebuff : AbilityBase {
  struct Row {
    std::string_view Name, Buff;
    // The chance is a percentage, Chance + PerLevel * level: 10 and 2 give 20 at level 5. A row
    // without PerLevel has the same chance at all levels.
    double Chance, PerLevel = 0;
    // Not for targets that have a buff with this tag already.
    std::string_view UnlessTag = {};
    // Only for the hits of this object.
    std::string_view SkillObject = {};
  };
  // Attack reads this without a null check, so it must be set to the table entry beforehand.
  const Row* row = nullptr;

  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // A row with no SkillObject accepts hits of any object of the skill.
    if (!Serves(m.SkillName) || (!row->SkillObject.empty() && m.SkillObjectName != row->SkillObject)) return;
    // A target that already has the tag is not even tried, so the running debuff is not renewed by
    // this ability.
    if (row->UnlessTag.empty() || !target.HasBuffTag(row->UnlessTag)) TryBuff(target, row->Buff, row->Chance + row->PerLevel * lvl());
  }
};
// HighAnchoring_Stun and Singigeon_FireAttack name no tag, so they try again on a target that
// already has the debuff. Rows with a Chance of 0 live from the level alone:
// DaggerSlash_VocalCordsAttack has 60 at level 3.
SCRIPT_ROWS(HitDebuff,  //
            {"DaggerSlash_VocalCordsAttack", "Silence", 0, 20, "Silence", "DaggerSlashSecond"},
            {"DaggerSlash_Bleeding", "Bleeding", 100, 0, "Bleeding", "DaggerSlashSecond"},
            {"DaggerFinish_Aftereffect", "Slow", 10, 2, "Slow"}, {"HighAnchoring_Stun", "Stun", 30},
            {"IcePike_ImmediatelyFreeze", "Freeze", 10, 1, "Freeze"}, {"KatonNoJutsu_Shock", "Stun", 0, 10, "Stun"},
            {"KnifeThrowing_SneakAttack", "Stun", 5, 15, "Stun"}, {"Singigeon_FireAttack", "Burning", 0, 10},
            {"SuitonNoJutsu_Slow", "Slow", 100, 0, "Slow"}, {"SurpriseAttack_Scare", "Stumble", 20, 5, "Stumble", "SurpriseAttackFinish"});

ABILITY(PiercingHeart_HemorrhagicShock) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Follows up on bleeding caused by any source, and leaves targets alone that are already
    // stunned.
    if (Serves(m.SkillName) && target.HasBuffTag("Bleeding") && !target.HasBuffTag("Stun")) TryBuff(target, "Stun");
  }
};
// Half the chance against players.
ABILITY(Backstab_SneakAttack) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    if (!Serves(m.SkillName) || target.HasBuffTag("Stun")) return;
    const int32_t chance = 30 * lvl() + 10;
    // Level 3 gives 100, or 50 against a player.
    TryBuff(target, "Stun", target.HasTag(EFOTag::PC) ? chance / 2 : chance);
  }
};
ABILITY(BounceShot_Stun) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (!Serves(m.SkillName)) return;
    const int32_t chance = 15 * lvl() + 5;
    // Hits of other objects of the skill get half the chance, rounded down: level 2 gives 35 for
    // the first kind and 17 for the rest.
    TryBuff(target, "Stun", m.SkillObjectName == "BounceShot" ? chance : chance / 2);
  }
};
ABILITY(CriticalShot_Impact) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // The debuff has to end before a hit can set it again, so quick hits do not prolong it.
    if (Serves(m.SkillName) && !target.HasBuff("CriticalShot_Impact_Debuff")) TryBuff(target, "CriticalShot_Impact_Debuff");
  }
};
ABILITY(Annihilation_LegCutting) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    constexpr std::string_view kDebuff = "Annihilation_LegCutting_Debuff";
    if (Serves(m.SkillName) && !target.HasBuff(kDebuff)) TryBuff(target, kDebuff, 100, lvl());
  }
};
ABILITY(Crosscut_ArmorBreak, SkillAbility_Debuff) {
  ON(Attack)(HitMessage& m) {
    // Hits with an index of 1 or more never reach the base class, so the later hits of a series do
    // not try the debuff again.
    if (m.HitIndex < 1) SkillAbility_Debuff::Attack(m);
  }
};
// Freezes always if the row has no rates.
ABILITY(ElementalStrife_Freezing) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // The attribute is taken from the hit itself, so the same skill freezes only when it strikes
    // with ice.
    if (Serves(m.SkillName) && m.SkillAttribute == ESkillAttribute::Ice) TryBuff(target, "Freeze", AtLevel("DebuffRate"));
  }
};
ABILITY(Smite_DivineMight) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (!Serves(m.SkillName) || !IsUnholy(target)) return;
    // A target without a grade counts as Common and can be affected. Just the two boss grades
    // below are left out.
    const EMonGrade grade = target.GetEnumOrDefault("MonsterGrade", EMonGrade::Common);
    if (grade != EMonGrade::StageBoss && grade != EMonGrade::FieldBoss) TryBuff(target, "Smite_DivineMight");
  }
};

// Buffs for the owner.

ABILITY(ImpaleDagger_MovementAcceleration) {
  ON(Attack)(HitMessage& m) {
    // Hits of the skill's other objects give nothing. A running buff is not checked, so a further
    // hit of this object applies it again.
    if (Serves(m.SkillName) && m.SkillObjectName == "ImpaleDaggerLast") BuffOwner("ImpaleDagger_MovementAcceleration_Buff", lvl());
  }
};
ABILITY(DaggerSlash_AttackAcceleration) {
  ON(Attack)(HitMessage& m) {
    constexpr std::string_view kBuff = "DaggerSlash_AttackAcceleration_Buff";
    // Unlike the ability above, a running buff is left alone until it ends.
    if (Serves(m.SkillName) && m.SkillObjectName == "DaggerSlashSecond" && !Owner()->HasBuff(kBuff)) BuffOwner(kBuff, lvl());
  }
};
ABILITY(FireBall_BlueEffect) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage&, FieldObject& target) {
    // No skill is checked, so any hit on a burning target may trigger this. Every comes last, so
    // it is asked only when the target burns and the roll has succeeded.
    if (target.HasBuffTag("Burning") && UpTo(lvl()) && Every(30)) BuffOwner("FireBall_BlueEffect");
  }
};

// Turns and pushes.

ABILITY(DaggerSlash_TurnBack) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // Facing the same way as the owner, the target shows its back, which opens it to back attacks.
    // A hit that already came from behind needs no turn.
    if (Serves(m.SkillName) && !m.IsBackAttack) target.LookDirection(Owner()->LookDirection());
  }
};

// `stun` in seconds.
static KnockbackMessage_Direction Push(FieldObject& from, double force, double duration, double stun) {
  KnockbackMessage_Direction push;
  // The source of the push is not always the attacker: LeapBack passes the target here.
  push.CasterHandle = from.Handle();
  push.KbDuration = duration;
  push.KbForce = {0, 0, force};
  push.KbBuffTime = stun;
  return push;
}
// Fixes force and duration for abilities that push the target, so that they differ only in the
// stun.
static void Push(FieldObject& owner, FieldObject& target, double stun) {
  auto push = Push(owner, 6, 0.1, stun);
  FieldBattleMessage::KnockbackDirection(&owner, &target, push);
}
static void LeapBack(FieldObject& owner, FieldObject& target, double force, double stun) {
  // The roles are swapped: the target is the source, and the owner is the one who gets moved.
  auto leap = Push(target, force, 0.25, stun);
  leap.EasingType = Util::EasingType::Cubic;
  leap.EasingFlag = Util::EasingFlag::Out;
  leap.KnockbackType = KnockbackMessage::EKnockbackType::QUICKMOVE;
  FieldBattleMessage::KnockbackDirection(&target, &owner, leap);
}
// Whether the owner's ChaseTarget is that near; the hit may have another target.
static bool IsTargetWithin(double range, FieldObject& owner) { return owner.ChaseTarget() && owner.GetDistanceToTarget() < range; }

ABILITY(FullDraw_BackDraw) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // Together with FullDraw_RubberHead this splits the range at 3: nearer, the owner leaps away;
    // from exactly 3 on, the target is pushed.
    if (Serves(m.SkillName) && IsTargetWithin(3, *Owner())) LeapBack(*Owner(), target, 6, 0.25);
  }
};
ABILITY(FullDraw_RubberHead) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // The test for a ChaseTarget is written out because negating IsTargetWithin would also hold
    // without any target.
    if (Serves(m.SkillName) && Owner()->ChaseTarget() && Owner()->GetDistanceToTarget() >= 3) Push(*Owner(), target, 0.1);
  }
};
ABILITY(HighAnchoring_KnockBack) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (Serves(m.SkillName)) Push(*Owner(), target, 0.2);
  }
};
ABILITY(Archer_SwiftStep) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // The time of the last leap is kept as a property of the owner, not in the ability.
    constexpr std::string_view kLast = "Archer_SwiftStep_CoolTime";
    if (m.SkillType != ESkillType::NormalAttack || !IsTargetWithin(2, *Owner())) return;
    // After a leap at 100 the next one must wait until the time is past 110; exactly 110 is still
    // refused.
    if (Owner()->GetOrDefault(kLast) + 10 >= Now()) return;
    LeapBack(*Owner(), target, 7, 0.3);
    // Reached only after a leap, so attacks turned away above do not lengthen the wait.
    Owner()->Set(kLast, Now());
  }
};

// Cooldowns.

ABILITY(IceBolt_CooldownReset) {
  ON(Attack)(HitMessage& m) {
    // The comparison is strict: level 3 sets the limit at 35, so rolls from 1 to 34 succeed.
    // INFINITY then asks for a cut larger than any remaining cooldown.
    if (Serves(m.SkillName) && m.SkillObjectName == "IceBolt" && Util::RAND::RangeInt(1, 100) < 10 * lvl() + 5)
      CutCooldown(m.SkillName, INFINITY, 0.1);
  }
};
ABILITY(KazetonNoJutsu_Vortex) {
  ON(Attack_IsCritical)(HitMessage& m) {
    // Both objects of the skill can trigger the reset, but only on a critical hit. The limit is 15
    // at level 5.
    if (Serves(m.SkillName) && (m.SkillObjectName == "KazetonNoJutsu" || m.SkillObjectName == "KazetonNoJutsuSecond") &&
        Below(2 * lvl() + 5))
      CutCooldown("KazetonNoJutsu", INFINITY, 0.1);
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
