// Passives for no single skill: stats, hate, ailments, and reactions to hits.
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/GameNames.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Abilities/AbilityBase.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// For rows whose abilities have no script of their own.
ABILITY(Dummy) {};

// Stats.

ABILITY(MulStatus) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // RecalcCP takes what SetStatus returns, so the status has to be set first.
    Owner()->IES()->RecalcCP(SetStatus("Mul"));
  }
};
ABILITY(AddStatus) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    SetStatus("Add");
    // The stats are worked out again only after the new value is in place; in the other order they
    // would still hold the old one.
    Recalc(ScriptMsg::recalcStat);
  }
};

// For players who have the job.
struct StatusByJobLevel : AbilityBase {
  struct Row {
    std::string_view Name, Kind;
  };
  // The entry of the table below that belongs to this ability; OnChanged reads it without a test,
  // so it must be set by then.
  const Row* row = nullptr;

  void OnChanged() override {
    AbilityBase::OnChanged();
    const IMessageTarget& self = *Self();
    const int32_t level = PlayerJobLevel(self.GetStringOrDefault("BaseStatusByJobName"));
    // Without the job no status is set at all, not even one of 0.
    if (!level) return;
    // Kind is used three times: as the start of the status name and to find the two properties.
    // With a base of 5, 2 per level and job level 10, the value is 25.
    SetStatus(Format("{0}{1}", row->Kind, self.GetString(Format("{0}StatusName", row->Kind))),
              self.GetOrDefault("BaseStatusValue") + self.GetOrDefault(Format("{0}StatusValuePerLevel", row->Kind)) * level);
  }
};
SCRIPT_ROWS(StatusByJobLevel, {"MulStatusByJobLevel", "Mul"}, {"AddStatusByJobLevel", "Add"});

ABILITY(MulSkillCooldownTime) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Negative, because the row states how much shorter the cooldown gets: a base of 5 and 3 per
    // level make -11 at level 2.
    SetStatus("MulSkillCooldownTime",
              -Self()->GetIntOrDefault("BaseStatusValue") - lvl() * Self()->GetIntOrDefault("MulStatusValuePerLevel"));
  }
};

ABILITY(ElementalDropDown) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Only leaves the level on the owner for others to read; 0 means switched off.
    Owner()->Set("ElementalDropDown", IsActivated() ? lvl() : 0);
  }
};

ABILITY(ElementAbsorption) {
  // Updates since the last heal; it stands still while the ability is inactive.
  int32_t ticks = 0;
  void OnUpdate(double) override {
    // Level 3 heals on every seventh update. From level 9 on the limit is 1 or less, so each
    // update heals.
    if (!IsActivated() || ++ticks < 10 - lvl()) return;
    ticks = 0;
    FieldBattleMessage::MpHeal(Owner(), 10, false);
  }
};

// Hate.

struct HatePassive : AbilityBase {
  double Ratio() const {
    // Whole percent from the row: a base of 10 and 5 per level make 0.2 at level 2.
    return (Self()->GetIntOrDefault("BaseStatusValue") + lvl() * Self()->GetIntOrDefault("MulStatusValuePerLevel")) * 0.01;
  }
};
ABILITY(MulHateRatio, HatePassive) {
  ON(Attack)(DamageMessage& m) { m.HateRatio += Ratio(); }
};
ABILITY(ReduceHateRatio, HatePassive) {
  // Multiplied, unlike the sum in MulHateRatio: a ratio of 0.2 leaves 80 percent.
  ON(Attack)(DamageMessage& m) { m.ReduceHateRatio *= 1 - Ratio(); }
};
ABILITY(Threat) {
  // Level 1 adds 0.6, level 3 adds 1.
  ON(Attack)(DamageMessage& m) { m.HateRatio += (20 * lvl() + 40) * 0.01; }
};

// Ailments.

ABILITY(StunResistance) {
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (BuffHelper::IsTagged(m.buffName, "Stun")) m.applyResist *= 0.7;
  }
};
ABILITY(Restrain) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    // A hit that already carries a stun gets a better rate, at most 100, instead of a second,
    // separate try. At level 3 a rate of 95 ends at 100, not 107.
    if (m.buffName == "Stun") {
      m.buffRate = std::min(m.buffRate + 4 * lvl(), 100);
    } else {
      TryBuff(target, "Stun", 4 * lvl());
    }
  }
};
ABILITY(Dominate) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    if (target.HasBuffTag("Stumble")) m.IsCritical = true;
  }
};
ABILITY(Fatality) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // All three must hold: the grade, the Stumble tag and low HP. At level 5 the limit is 10
    // percent of the maximum, that value included.
    if (ServiceCommon::IESNames::NpcGrade::IsEliteOrCommon(target.GetStringOrDefault("MonsterGrade")) && target.HasBuffTag("Stumble") &&
        target.HP() <= target.MaxHP() * (lvl() + 5) * 0.01)
      m.Death = true;
  }
};

// Elements.

ABILITY(Evaporation) {
  ON(Attack)(DamageMessage& m, FieldObject& target) {
    if (target.GetStringOrDefault("DefenderAttribute") == "Ice") m.DamageBoost_Ability += 0.05 * lvl();
  }
};
ABILITY(ElementAssimilate) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    // Relies on the order of the enum: whatever stands between Fire and Earth counts as an
    // element. Level 3 leaves 70 percent of the cost.
    if (m.SkillAttribute >= ESkillAttribute::Fire && m.SkillAttribute <= ESkillAttribute::Earth) m.ConsumeMP *= 1 - 0.1 * lvl();
  }
};

// The element is one flag among possibly several in the hit's mask, so it is tested as a flag and
// not by equality.
static bool IsFrozenBy(HitType element, const DamageMessage& m, FieldObject& target) {
  return HitMaskUtil::HasFlag(m.hitType, element) && target.HasBuffTag("Freeze");
}
ABILITY(FreezeShock) {
  ON_CHARACTER(Attack)(DamageMessage& m, FieldObject& target) {
    if (IsFrozenBy(HitType::ELECTRO, m, target)) m.DamageBoost_Ability += 0.1 * lvl();
  }
  ON_CHARACTER(Attack_AfterCalc)(DamageMessage& m, FieldObject& target) {
    const auto freeze = IsFrozenBy(HitType::ELECTRO, m, target) ? target.FindBuff("Freeze") : nullptr;
    // Known only after the calculation. The buff keeps the value: at level 1 it is 20 percent, so
    // a hit for 500 leaves 100.
    if (freeze) freeze->Set("ShockDamage", m.damage * (15 * lvl() + 5) * 0.01);
  }
};
ABILITY(SteamExplosion) {
  ON_CHARACTER(Attack_AfterCalc)(DamageMessage& m, FieldObject& target) {
    if (!IsFrozenBy(HitType::FIRE, m, target)) return;
    // Thawed before the explosion, so that the explosion's own hit no longer finds this target
    // frozen and can't set off another one.
    BuffHelper::TryRemoveBuffTag(&target, "Freeze");
    // Level 1 gives a multiplier of 1.24.
    UseAt(target.Position(), "SteamExplosion", "SteamExplosion", {.MulAttackPower = (100 * lvl() + 24) * 0.01});
  }
};

// Losing and winning fights.

// The less HP the owner has, the less it loses.
ABILITY(Guts) {
  ON(TakeDamage)(DamageMessage& m) {
    const double percent = Owner()->HP() / Owner()->MaxHP() * 100;
    // The lower band must come first, since 70 percent also satisfies the second test.
    if (percent <= 70) {
      m.DamageReduce_Ability *= 1 - (3 * lvl() + 15) * 0.01;
    } else if (percent <= 90) {
      // One step for each 10 percent lost: at level 2, 80 percent HP gives 7 * 2 = 14 percent less
      // damage. The band above is this formula's third step, 21 percent at level 2, and it stays
      // there however low HP falls.
      m.DamageReduce_Ability *= 1 - (lvl() + 5) * ToInt((100 - percent) / 10) * 0.01;
    }
  }
};
// Leaves a decoy when it is hit in melee, one at a time.
ABILITY(Hallucination) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    const auto owner = Owner();
    const auto map = owner->CurrentMap();
    if (m.damageType != EDamageType::Melee || !map || owner->HasBuff("Hallucination_Active")) return;
    ScriptLib::Util::CreateNPC(*owner, *map, "hallucination", owner->Position(), 0, owner->Level(),
                               {{Sym("DurationTime"), 5 * lvl()},
                                {Sym("HallucinationOwnerHandle"), owner->Handle()},
                                {Sym("HateValue"), owner->Get("AttackPower")}});
    // While this buff lasts, the test above refuses further decoys.
    BuffOwner("Hallucination_Active", lvl() + 5);
  }
};
ABILITY(SearchNDestroy) {
  ON(Attack_Kill)() {
    if (Every(30)) BuffHelper::AddWithApply(Owner(), "SearchNDestroy_Ability", {.buffLevel = lvl()});
  }
};
// Shots hurt less; each block makes the owner's fellow stronger.
ABILITY(Guardian) {
  ON(TakeDamage)(HitMessage& m) {
    if (m.damageType == EDamageType::Shoot) m.DamageReduce_Ability *= 1 - 0.05 * lvl();
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    constexpr std::string_view kBuff = "Guardian_FellowAttackBuff";
    const auto fellow = m.IsBlocking ? Fellow() : nullptr;
    // Every is asked last, so hits that weren't blocked, or that find no fellow, don't reach it.
    if (!fellow || !Every(1)) return;
    const auto buff = fellow->FindBuff(kBuff);
    // Each block raises the buff by one level, starting from 1. At ability level 2 it stops at 7.
    BuffHelper::AddWithApply(Owner(), fellow, kBuff,
                             {.buffLevel = buff ? std::min(buff->Level() + 1, 3 * lvl() + 1) : 1, .applyType = "Force"});
  }
};

// Raises a stat after the owner has kept to one behaviour for some updates; any other behaviour ends it.
struct Steadiness : AbilityBase {
  struct Row {
    std::string_view Name, Stat;
    double Value, PerLevel;
    int32_t Updates;
    // A plain function pointer, so the lambdas in the table can't capture anything and get the
    // owner as an argument.
    bool (*Holds)(FieldObject& owner);
  };
  const Row* row = nullptr;
  // Updates in a row for which the behaviour has held.
  int32_t applyCount = 0;

  void OnChanged() override {
    AbilityBase::OnChanged();
    applyCount = 0;
    // A change of level drops the bonus, and it has to be earned again.
    SetStatus(row->Stat, 0);
  }
  void OnUpdate(double) override {
    if (!IsActivated()) return;
    if (row->Holds(*Owner())) {
      // Equality, not at least: the status is set once when the count is reached, and the count
      // simply runs on afterwards.
      if (++applyCount == row->Updates) SetStatus(row->Stat, row->Value + row->PerLevel * lvl());
    } else if (std::exchange(applyCount, 0) >= row->Updates) {
      SetStatus(row->Stat, 0);
    }
  }
};
// The numbers are value, value per level and updates. Archer_SteadyAim gives 10 at any level on
// the third update, while Scout_SecureEscapeRoute gives 4 at level 4 on the first.
SCRIPT_ROWS(Steadiness,  //
            {"Archer_SteadyAim", "AddCriticalHit", 10, 0, 3,
             [](FieldObject& owner) {
               // Read once, as both halves of the test need the same action. Attacking counts as
               // steady unless the owner shoots while walking.
               const ACTIONFSMSTATE action = owner.CurrentAction();
               return action == ACTIONFSMSTATE::IDLE || (action == ACTIONFSMSTATE::ATTACK && owner.CasterState() != CasterState::Walkshot);
             }},
            {"Scout_SecureEscapeRoute", "MulMoveSpeed", 0, 1, 1, [](FieldObject& owner) { return !owner.IsInCombat(); }},
            {"Shinobi_SoJutsu", "MulMoveSpeed", 20, 0, 3, [](FieldObject& owner) { return owner.CurrentAction() == ACTIONFSMSTATE::MOVE; }});

}  // namespace ZoneServerLib::Scripting::Abilities
