// Abilities of fellows that fight beside a player.
#include <cmath>

#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Adjusts a fellow's fights by rewriting the messages that pass through them. Handlers on Attack
// and TakeDamage change ratios in the message, where bonuses are mostly added and reductions
// multiplied, while the _AfterCalc handlers read the finished damage. The buff handlers rename a
// buff, add properties to it or change its resistance. Abilities that need a memory keep it in
// their own fields, or in a buff on the owner. Attackers and targets alike are judged by the same
// DefenderAttribute property, which this helper reads.
static Str AttributeOf(FieldObject& fo) { return fo.GetStringOrDefault("DefenderAttribute"); }

ABILITY(Fellow_MulStatus) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Rows without a MulStatusName set no status and act only through the two handlers below,
    // which look at MulApplyName instead.
    if (!Self()->GetStringOrDefault("MulStatusName").empty()) Owner()->IES()->RecalcCP(SetStatus("Mul"));
  }
  // The row holds whole percent: a BaseApplyValue of 20 gives 0.2.
  double Value() const { return Self()->GetIntOrDefault("BaseApplyValue") * 0.01; }
  ON(Attack)(DamageMessage& m) {
    // The boost is a sum, so 0.2 here and 0.5 from another ability add up to 0.7.
    if (Self()->GetStringOrDefault("MulApplyName") == "BoostDamage") m.DamageBoost_Ability += Value();
  }
  ON(TakeDamage)(DamageMessage& m) {
    // Reductions multiply instead: 20 percent leaves a factor of 0.8, and two such abilities leave
    // 0.64, so together they can't reach zero by mere addition.
    if (Self()->GetStringOrDefault("MulApplyName") == "ReduceDamage") m.DamageReduce_Ability *= 1 - Value();
  }
};

// Attacks.

ABILITY(Fellow_Threat) {
  ON(Attack)(DamageMessage& m) { m.HateRatio += 1; }
};
ABILITY(Fellow_ShadowAssassination) {
  ON(Attack)(DamageMessage& m) { m.ReduceHateRatio *= 0.5; }
};
ABILITY(Fellow_Opportunist) {
  ON(Attack)(DamageMessage& m, FieldObject& target) {
    // The limit itself is excluded: a target at exactly 20 percent HP brings no bonus.
    if (BattleFunc::GetHPRatio(target) < 0.2) m.DamageBoost_Ability += 0.5;
  }
};
ABILITY(Fellow_ShortDistanceArchery) {
  ON(Attack)(HitMessage& m) {
    if (m.AttackerDistance <= 5) m.DamageBoost_Ability += 0.1;
  }
};
ABILITY(Fellow_Fencer_EpeeGarde) {
  ON(Attack)(DamageMessage& m) { m.ReduceDefenseRatio *= 0.9; }
};
ABILITY(Fellow_DeepStab) {
  ON(Attack)(HitMessage& m) {
    // Only raises the rate of a debuff that the hit already carries; a hit without it gains none.
    if (m.buffName == "RogueNormalAttack_Debuff") m.buffRate += 30;
  }
};
ABILITY(Fellow_FlameShock) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (m.SkillType == ESkillType::NormalAttack && AttributeOf(target) == "Earth") TryBuff(target, "Stun", 5, lvl());
  }
};
ABILITY(Fellow_RapidCooling) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (m.SkillType == ESkillType::NormalAttack && AttributeOf(target) == "Fire") TryBuff(target, "Freeze", 5, lvl());
  }
};
ABILITY(Fellow_FencerSeptEtoiles_Battement) {
  ON(Attack)(HitMessage& m) {
    if (!Serves(m.SkillName)) return;
    m.AddCriticalRate += 30;
    UseEvent(m, "Fellow_FencerSeptEtoiles_Battement");
  }
};
ABILITY(Fellow_Backstab_MultiHit) {
  // Has to wait for the calculation, because the extra is a share of the finished damage: 200
  // damage brings 60 more.
  ON(Attack_AfterCalc)(HitMessage& m) { DamageMessageExtensions::AddExtraDamage(m, ToInt(m.damage * 0.3)); }
};
// Strengthens every fifth normal attack; damage to the fellow restarts the count.
ABILITY(Fellow_EvasiveFiring) {
  // Normal attacks since the last strong one or the last damage taken.
  int32_t attacks = 0;

  ON(Attack)(HitMessage& m) {
    // The skill type is tested first, so that other skills don't move the count. Attacks one to
    // four return here; the fifth goes on and starts the count anew.
    if (m.SkillType != ESkillType::NormalAttack || ++attacks < 5) return;
    m.DamageBoost_Ability += 2;
    attacks = 0;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Dodged hits, damage over time and hits for 0 leave the count as it is.
    if (m.damage > 0 && !m.IsDodge && !m.IsDOT) attacks = 0;
  }
};
ABILITY(Fellow_TargetFixation, TargetFixation) {};

// Also hits others around the target.
ABILITY(Fellow_AnkleSlingShot_WireRing) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // The follow-up carries the same skill name, but its object name differs, so its own hits
    // don't pass this test. The target is excluded because it has just been hit.
    if (m.SkillObjectName == "Fellow_AnkleSlingShot")
      UseAt(target.Position(), m.SkillName, "Fellow_AnkleSlingShot_WireRing", {.SplashCount = 4, .HitExclusionList = {target.Handle()}});
  }
};
ABILITY(Fellow_ElementalBolt_DropDown) {
  // Attributes other than these four share the plain object.
  static std::string_view ObjectOf(ESkillAttribute attribute) {
    switch (attribute) {
      case ESkillAttribute::Fire:
        return "Fellow_ElementalBolt_DropDown_Fire";
      case ESkillAttribute::Ice:
        return "Fellow_ElementalBolt_DropDown_Ice";
      case ESkillAttribute::Electro:
        return "Fellow_ElementalBolt_DropDown_Electro";
      case ESkillAttribute::Earth:
        return "Fellow_ElementalBolt_DropDown_Earth";
      default:
        return "Fellow_ElementalBolt_DropDown";
    }
  }
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // The new bolt gets CreateIndex 1 and so can't bring another. Its power is 30 percent of the
    // hit's: a multiplier of 2 becomes 0.6.
    if (Serves(m.SkillName) && m.CreateIndex == 0)
      UseOn(target, "Fellow_UR_ElementalBolt", ObjectOf(m.SkillAttribute), {.MulAttackPower = m.mulAtkPower * 0.3, .CreateIndex = 1});
  }
};
// A second after the skill's last hit, strikes at each target again, once for each hit.
ABILITY(Fellow_SwashBucking_MassProvocation) {
  // Handles, not pointers, since a target may be gone before the strike. A target hit twice stands
  // here twice and is struck twice.
  Seq<int32_t> targets;
  // Time left before the strikes; a further hit sets it back to 1.
  double wait = 0;

  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (!Serves(m.SkillName) || m.CreateIndex != 0) return;
    targets.Add(target.Handle());
    wait = 1;
  }
  void OnUpdate(double) override {
    if (targets.empty()) return;
    // Zero still counts as waiting. With an UpdateInterval of 0.5 the value goes 1, 0.5, 0, -0.5,
    // and the fourth update strikes.
    if (wait >= 0) {
      wait -= Self()->Get("UpdateInterval");
      return;
    }
    const auto map = Owner()->CurrentMap();
    // The list is emptied before the first strike, so that hits arriving during the loop go into a
    // new list and not into the one being walked.
    for (const int32_t handle : std::exchange(targets, {})) {
      // Without a map, or when the handle no longer leads to a living object, the entry is
      // dropped.
      const auto target = map ? map->GetFieldObject(handle) : nullptr;
      if (target && target->IsAlive())
        UseAt(target->Position(), SkillNames().front(), "Fellow_SwashBucking_MassProvocation", {.CreateIndex = 1});
    }
  }
};

// Defence.

ABILITY(Fellow_Guts) {
  ON(TakeDamage)(DamageMessage& m) {
    // At exactly half HP the reduction already applies.
    if (BattleFunc::GetHPRatio(*Owner()) <= 0.5) m.DamageReduce_Ability *= 0.5;
  }
};
ABILITY(Fellow_ElementTolerance) {
  ON(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    const Str attribute = AttributeOf(attacker);
    if (attribute == "Fire" || attribute == "Ice" || attribute == "Earth" || attribute == "Electro") m.DamageReduce_Ability *= 0.7;
  }
};
ABILITY(Fellow_Miko_SacredBody) {
  ON(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    if (AttributeOf(attacker) == "Dark") m.DamageReduce_Ability *= 0.7;
  }
};
ABILITY(Fellow_Beatificatio) {
  ON(TakeDamage)(DamageMessage& m) {
    if (m.AttackerRace == ERace::Demon) m.DamageBoost_Ability *= 1 - Owner()->Level() * 0.01;
  }
};
ABILITY(Fellow_ShieldOfGoddess) {
  ON(TakeDamage)(HitMessage& m) {
    if (m.AttackerRace == ERace::Demon) m.BlockingRatio += 30;
  }
};
ABILITY(Fellow_GodPunishment, GodPunishment) {
  ON(TakeDamage)(HitMessage& m, FieldObject& attacker) {
    if (m.damageType == EDamageType::Melee) StrikeBack(attacker, 0.3);
  }
};
// Leaves a decoy where it is struck, one at a time.
ABILITY(Fellow_Hallucination) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    // Built once and shared by all fellows with this ability.
    static const Sym time{"DurationTime"}, maker{"HallucinationOwnerHandle"}, hate{"HateValue"};
    const auto owner = Owner();
    const auto map = owner->CurrentMap();
    // The buff set at the end is what limits the owner to one decoy.
    if (m.damageType != EDamageType::Melee || !map || owner->HasBuff("Hallucination_Active")) return;
    // The decoy's script reads these properties when it begins.
    const auto decoy = ScriptLib::Util::CreateNPC(*owner, *map, "hallucination", owner->Position(), 0, owner->Level(),
                                                  {{time, 5}, {maker, owner->Handle()}, {hate, owner->Get("AttackPower")}});
    // If no decoy came about, the buff isn't set either, and the next melee hit may try again.
    if (!decoy) return;
    decoy->Set("OwnerHandle", owner->Handle());
    BuffOwner("Hallucination_Active", lvl() + 5);
  }
};

// Buffs.

// Stuns only come if they are forced, or by an attacker whose own chance is high enough.
ABILITY(Fellow_StunResistance) {
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (BuffHelper::IsTagged(m.buffName, "Stun")) m.applyResist = 0;
  }
};
ABILITY(Fellow_HolyShieldAddDuration) {
  ON(AddBuff)(AddBuffMessage& m) {
    // The name is swapped while the buff is still being added, so a later check for the old name
    // no longer finds it.
    if (m.buffName == "Fellow_HolyShield_Buff") m.buffName = "Fellow_HolyShield_AddDuration_Buff";
  }
};
ABILITY(Fellow_PlagueExpert) {
  ON(AddBuff)(AddBuffMessage& m) {
    // The flag only travels with the buff and changes nothing here.
    if (m.buffName == "PlagueNormalAttack_Debuff") m.overrideProps.Set("Fellow_PlagueExpert", true);
  }
};
ABILITY(Fellow_ProficientProvocation) {
  ON(AddBuff)(AddBuffMessage& m) {
    // Matches the word anywhere in the buff's name. The ability's class name serves as the key
    // under which the 20 is passed on.
    if (std::string_view(m.buffName).find("SwashBuckling") != std::string_view::npos) m.overrideProps.Set(Self()->ClassName(), 20);
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
