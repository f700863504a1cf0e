// Abilities that sharpen their owner's hits: more accurate, more critical, harder to block, more hated.
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/GameNames.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Changes one field of the hit message for the listed skills.

enum Change { Plus, Times };

struct SkillHit : AbilityBase {
  struct Row {
    std::string_view Name;
    // A pointer to the field lets a single handler serve the whole table, whichever number a row
    // changes.
    double HitMessage::*Field;
    Change By;
    // For Plus the sum of both parts is added, for Times it is the factor, so a value without
    // effect is 0 in one case and 1 in the other. PerLevel may be negative, as for the defence
    // ratios.
    double Base, PerLevel = 0;
    // Only against targets with a buff of this tag.
    std::string_view BuffTag = {};
  };
  // Must point to the table entry before the first hit; the handler does not check it for null.
  const Row* row = nullptr;

  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // A row without a BuffTag works against any target.
    if (!Serves(m.SkillName) || (!row->BuffTag.empty() && !target.HasBuffTag(row->BuffTag))) return;
    // A reference, so that the assignment below changes the message itself and not a copy.
    double& field = m.*row->Field;
    // Smite_ReduceDefence at level 3 gives 0.9 - 0.15 = 0.75 as a factor; Mutilate_WoundAttack
    // gives 0.05 + 0.45 = 0.5 to add.
    const double value = row->Base + row->PerLevel * lvl();
    field = row->By == Times ? field * value : field + value;
  }
};
// A Times row scales what the field holds when its handler runs, so amounts added later are not
// multiplied. Rows without a PerLevel have the same effect at all levels.
SCRIPT_ROWS(SkillHit,  //
            {"SkillAbility_Reinforce", &HitMessage::DamageBoost_Ability, Plus, 0, 0.1},
            {"Mutilate_WoundAttack", &HitMessage::DamageBoost_Ability, Plus, 0.05, 0.15, "Bleeding"},
            {"RaitonNoJutsu_ElectricShock", &HitMessage::DamageBoost_Ability, Plus, 0.05, 0.15, "Shock"},
            {"Smite_ReduceDefence", &HitMessage::ReduceDefenseRatio, Times, 0.9, -0.05},
            {"FullDraw_ReduceDefense", &HitMessage::ReduceDefenseRatio, Times, 0.95, -0.05},
            {"SurpriseAttack_WatchForChance", &HitMessage::BlockingIgnore, Times, 1.5},
            {"InstantaneousAcceleration_Quicker", &HitMessage::Accuracy, Times, 2},
            {"KatonNoJutsu_Burn", &HitMessage::Accuracy, Times, 1.5}, {"DaggerFinish_FineSight", &HitMessage::Accuracy, Times, 2},
            {"DownFall_PredictedShot", &HitMessage::CriticalHit, Plus, 10}, {"FullDraw_AccurateAim", &HitMessage::CriticalHit, Plus, 0, 2},
            {"HomingArrow_PerfectChase", &HitMessage::CriticalHit, Plus, 0, 2},
            {"SuitonNoJutsu_ColdWater", &HitMessage::AddCriticalRate, Plus, 0, 5},
            {"ImpaleDagger_VitalPoint", &HitMessage::AddCriticalRate, Plus, 0, 5},
            {"CriticalShot_HoleAttack", &HitMessage::AddCriticalRate, Plus, 0, 5},
            {"Mutilate_SkillfulKnife", &HitMessage::AddCriticalRate, Plus, 0, 15},
            {"RaitonNoJutsu_LivingLightning", &HitMessage::AddCriticalRate, Plus, 0, 5},
            {"FullDraw_SharpAim", &HitMessage::CriticalTrueDamageRatio, Plus, 0.05, 0.15},
            {"KazetonNoJutsu_BitingWind", &HitMessage::CriticalTrueDamageRatio, Plus, 0.05, 0.15},
            {"DaggerFinish_DeadlyBlow", &HitMessage::CriticalTrueDamageRatio, Plus, 0.05, 0.15},
            {"FlameGround_Burning", &HitMessage::BoostBurningStackValue, Plus, 20},
            {"FrostPillar_Freezing", &HitMessage::BoostFreezeStackValue, Plus, 20},
            {"IcePike_Freezing", &HitMessage::BoostFreezeStackValue, Plus, 20}, {"Highkick_Threat", &HitMessage::HateRatio, Plus, 1},
            {"Provoke_Reinforce", &HitMessage::HateRatio, Plus, 0, 0.1});

// Raises the chance of the skill's own debuff.
ABILITY(ShieldBash_Stun) {
  ON(Attack)(HitMessage& m) {
    // Adds 25 at level 3, on top of what the hit already brings.
    if (Serves(m.SkillName)) m.buffRate += 5 * lvl() + 10;
  }
};
ABILITY(CriticalShot_Stun) {
  ON(Attack)(HitMessage& m) {
    if (Serves(m.SkillName)) m.buffRate += 10 * lvl();
  }
};
ABILITY(FreezingSphere_FreezingReinforce) {
  ON(Attack)(HitMessage& m) {
    if (m.SkillName == "FreezingSphere") m.buffRate += 10 * lvl();
  }
};
ABILITY(ShieldMastery_Combo) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Doubling and the addition in ShieldBash_Stun give different results depending on which runs
    // first: from a rate of 20 at level 3, adding first leads to 90, doubling first to 65.
    if ((m.SkillName == "ShieldBash" || m.SkillName == "TargeSmash" || m.SkillName == "ScutumHit") && target.HasBuffTag("Taunt"))
      m.buffRate *= 2;
  }
};
ABILITY(Barrage_HuntingInstinct) {
  ON(Attack)(HitMessage& m) {
    // One point per hit, whatever the level.
    if (Serves(m.SkillName)) ++m.RegenSPPerHit;
  }
};

// Effects of the equipped shield.

struct ShieldAbility : AbilityBase {
  // 0 without a shield.
  double ShieldPower() const {
    // Only objects tagged as PC are asked for equipment. For all others the shield is null and the
    // power 0, so the abilities below add nothing.
    const auto shield = Owner()->HasTag(EFOTag::PC) ? Owner()->EquippedItem(1) : nullptr;
    return shield ? shield->GetOrDefault("AttackPower") : 0;
  }
};
ABILITY(ShieldMastery_BlockingIgnore, ShieldAbility) {
  ON(Attack)(HitMessage& m) {
    // The percentage starts at 110 and grows by 30 per level: level 3 gives 200, so a shield power
    // of 50 adds 100.
    if (m.SkillType == ESkillType::ActiveSkillAttack) m.BlockingIgnore += ShieldPower() * (30 * lvl() + 110) * 0.01;
  }
};
ABILITY(ShieldReinforce, ShieldAbility) {
  ON(Attack)(HitMessage& m) {
    // Has no fixed part, unlike the ability above: a shield power of 50 adds 60 at level 3.
    if (m.SkillType == ESkillType::ActiveSkillAttack) m.addDamage += ShieldPower() * 40 * lvl() * 0.01;
  }
};
ABILITY(ShieldMastery_Threat, ShieldAbility) {
  ON(Attack_End)(HitMessage& m) {
    // Taunts count here as well as attacking skills. The amount is added outright, not as a ratio:
    // a shield power of 50 gives 450 at level 3.
    if (m.SkillType == ESkillType::ActiveTaunt || m.SkillType == ESkillType::ActiveSkillAttack)
      m.hateValue += ShieldPower() * 300 * lvl() * 0.01;
  }
};

// Hits of one element, by any skill; the first two abilities also change ticks.

struct ElementAbility : AbilityBase {
  struct Row {
    std::string_view Name;
    HitType Element;
  };
  // Fits depends on this, so it must be set before any hit or tick is handled.
  const Row* row = nullptr;

  // The hit type is a mask, so a hit that carries several elements fits an ability for each of
  // them. Taking the DamageMessage makes the test usable for the handlers of both message types
  // below.
  bool Fits(const DamageMessage& m) const { return HitMaskUtil::HasFlag(m.hitType, row->Element); }
};
struct ElementImpale : ElementAbility {
  ON(Attack)(DamageMessage& m) {
    // The divisor shrinks with the level, from 13 at level 1 to 5 at level 5, where 100
    // BlockingIgnore adds 20. From level 7 on it is 1; the max keeps it from reaching zero or
    // turning negative.
    if (Fits(m)) m.addDamage += Owner()->GetOrDefault("BlockingIgnore") / std::max(15 - 2 * lvl(), 1);
  }
};
SCRIPT_ROWS(ElementImpale, {"Sorcery_FireImpale", HitType::FIRE}, {"Cryomancer_IceImpale", HitType::ICE});
struct ElementReinforce : ElementAbility {
  ON(Attack)(DamageMessage& m) {
    // Level 5 adds 0.15.
    if (Fits(m)) m.DamageBoost_Ability += (2 * lvl() + 5) * 0.01;
  }
};
SCRIPT_ROWS(ElementReinforce, {"Sorcery_FireReinforce", HitType::FIRE}, {"Cryomancer_IceReinforce", HitType::ICE});
struct ElementBoost : ElementAbility {
  ON(Attack_AfterCalc)(HitMessage& m) {
    // Ticks are kept out by the IsDOT test, and the roll comes last, so only fitting hits make
    // one. When it succeeds, a hit of 500 gains 100.
    if (m.SkillType == ESkillType::ActiveSkillAttack && Fits(m) && !m.IsDOT && UpTo(2 * lvl()))
      DamageMessageExtensions::AddExtraDamage(m, ToInt(m.damage * 0.2));
  }
};
SCRIPT_ROWS(ElementBoost, {"Sorcery_FireBoost", HitType::FIRE}, {"Cryomancer_IceBoost", HitType::ICE});

// Against certain targets.

struct BackAttack : AbilityBase {
  ON(Attack)(HitMessage& m) {
    if (Serves(m.SkillName) && m.IsBackAttack) m.AddCriticalRate += 15;
  }
};
// This ability and the next share all their behaviour; they differ in the name, and with it in the
// skills they serve.
ABILITY(ImpaleDagger_BackAttack, BackAttack) {};
ABILITY(DaggerSlash_BackAttack, BackAttack) {};

ABILITY(Flare_Advance) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Looks up the buff by name because its times and strength are needed, which a tag test could
    // not give. Null covers both a skill that is not served and a target that is not burning.
    const auto burning = Serves(m.SkillName) ? target.FindBuff("Burning") : nullptr;
    if (!burning) return;
    // A started second counts in full: with 2.3 left, the result is 3.
    const double seconds = std::ceil(burning->LifeTime() - burning->ElapsedTime());
    // Stands for the burning still to come, scaled by 100 percent at level 3: damage of 100, 3
    // seconds and a DOTMulAtkPower of 0.2 add 60. The buff itself is not ended here.
    m.addDamage += m.damage * seconds * burning->GetOrDefault("DOTMulAtkPower") * (30 * lvl() + 10) * 0.01;
  }
};
ABILITY(Martyrium_Exorcismus) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (Serves(m.SkillName) && (IsUnholy(target) || target.HasTag("Pagan"))) m.DamageReduce_Ability += 10 * lvl() * 0.01;
  }
};
ABILITY(Meteor_Accuracy) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // With 200 Accuracy, level 3 adds 30.
    if (Serves(m.SkillName) && target.HasBuffTag("Burning")) m.addDamage += Owner()->GetOrDefault("Accuracy") * 0.05 * lvl();
  }
};
ABILITY(VerticalSlash_Slayer) {
  ON(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    // The grade is read only for targets tagged as Npc. Against a boss the hit gains half its
    // calculated damage, which is why this waits for the event after the calculation.
    if (Serves(m.SkillName) && target.HasTag(EFOTag::Npc) &&
        ServiceCommon::IESNames::NpcGrade::IsBoss(target.GetStringOrDefault("MonsterGrade")))
      DamageMessageExtensions::AddExtraDamage(m, ToInt(m.damage * 0.5));
  }
};
ABILITY(GodSmash_Implication) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // Null for skills that are not served and for an owner without a map, so that both leave
    // through one check.
    const auto map = Serves(m.SkillName) ? Owner()->CurrentMap() : nullptr;
    if (!map) return;
    // The circle lies around the target, not the owner, and nothing here leaves the target itself
    // out of the count.
    const auto near = map->EnumerateNPC(target.Position(), 2);
    const auto demons = std::count_if(near.begin(), near.end(), [&](const Ptr<FieldObject>& npc) {
      return Owner()->IsEffectiveByRelation(npc, "Enemy") && npc->GetStringOrDefault("Race") == "Demon";
    });
    // At most five demons count: at level 3 each is worth 0.14, so the bonus ends at 0.7. The
    // decltype gives the 5 the type of the count, since std::min needs both arguments alike.
    m.DamageBoost_Ability += (0.03 * lvl() + 0.05) * static_cast<double>(std::min(demons, decltype(demons){5}));
  }
};

// At certain moments.

ABILITY(SpiralArrow_Spin) {
  ON(Attack)(HitMessage& m) {
    // Rounded down after the multiplication: 333 AttackPower at level 3 gives 49.95 and adds 49.
    if (Serves(m.SkillName)) m.addDamage += std::floor(lvl() * 0.05 * Owner()->GetIntOrDefault("AttackPower"));
  }
};
ABILITY(DoubleSlash_CriticalHit) {
  ON(Attack)(HitMessage& m) {
    // More than two means that at least three must be targeting the owner.
    if (Serves(m.SkillName) && Owner()->GetWhoAreTargetingMe().size() > 2) m.AddCriticalRate += 15;
  }
};
ABILITY(KnifeThrowing_UnexpectedTrajectory) {
  ON(Attack)(HitMessage& m) {
    // The ability's own data lists the objects that count as ricochets; hits of the skill's other
    // objects gain nothing.
    if (Serves(m.SkillName) && GetStringArray(*Self(), "RicochetSkillObjectName").Contains(m.SkillObjectName))
      m.AddCriticalRate += lvl() + 5;
  }
};
// Below level 14 the value is negative and weakens the hits.
ABILITY(Flare_FlameIncarnation) {
  ON(Attack)(HitMessage& m) {
    // Level 20 adds 0.3, level 14 adds nothing, and level 10 takes away 0.2.
    if (Serves(m.SkillName) && Owner()->HasBuff("FlameIncarnation")) m.DamageBoost_Ability += (5 * lvl() - 70) * 0.01;
  }
  ON(AddBuff)(AddBuffMessage& m) {
    // Marks the buff while it is being added. The handler above does not read this mark; it looks
    // for the buff itself.
    if (m.buffName == "FlameIncarnation") m.overrideProps.Set("Flare_FlameIncarnation", true);
  }
};

// Each hit of a chain is stronger than the one before. The fourth update without a hit ends the chain.
ABILITY(HelmButt_Broken) {
  // Kept for the ability as a whole, not per target, so a chain goes on when the owner hits
  // someone else.
  int32_t applyCount = 0, coolDown = 0;

  ON(Attack)(HitMessage& m) {
    if (!Serves(m.SkillName)) return;
    // The count is raised only afterwards, so the first hit gains nothing. At level 5 the hits add
    // 0, 0.15, 0.3 and so on, until the cap of 1 is reached with the eighth.
    m.DamageBoost_Ability += std::min(applyCount * (2 * lvl() + 5), 100) * 0.01;
    // Each hit restores the full wait, however much of it had already passed.
    coolDown = 3;
    ++applyCount;
  }
  void OnUpdate(double) override {
    if (coolDown > 0) {
      --coolDown;
    } else {
      applyCount = 0;
    }
  }
};

ABILITY(EarthQuake_UltraQuake) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Only the first listed skill counts, where Serves would be the usual test. The check for an
    // empty list must come before front(), which needs an element.
    if (lvl() <= 0 || SkillNames().empty() || m.SkillName != SkillNames().front()) return;
    // Only ever turns a critical hit on; a target that is not slowed keeps whatever the message
    // already says.
    if (target.HasBuffTag("Slow")) m.IsCritical = true;
    // Level 1 multiplies by 1.2, level 3 by 2.4.
    m.mulAtkPower *= (lvl() + 1) * 0.6;
    // The level is appended to the class name, so each level asks for an event of its own, at
    // level 3 one ending in 3.
    UseEvent(m, Format("{0}{1}", Self()->ClassName(), lvl()));
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
