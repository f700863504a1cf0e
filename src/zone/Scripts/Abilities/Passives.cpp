// Passives that serve no single skill: stats, hate, ailments, and answers to hits.
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/GameNames.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/IBuff.h"
#include "zone/Contracts/IBuffInventory.h"
#include "zone/Contracts/IEquipFellow.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IJobInstance.h"
#include "zone/Contracts/IJobInventory.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Scripts/Abilities/AbilityBase.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// A name for rows whose abilities have nothing of their own.
ABILITY(Dummy) {};

// Stats.

ABILITY(MulStatus) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    IAbilityInstance& row = *Self();
    const Str stat = row.GetString("MulStatusName");
    row.Set(Format("Mul{0}", stat),
            IsActivated() ? row.GetIntOrDefault("BaseStatusValue") + lvl() * row.GetInt("MulStatusValuePerLevel") : 0);
    Owner()->IES()->RecalcCP(stat);
  }
};

// For players who have the job.
ABILITY(MulStatusByJobLevel) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    IAbilityInstance& row = *Self();
    const auto jobs = Owner()->IES()->IdSpace() == "PC" ? Owner()->JobInventory() : nullptr;
    const auto job = jobs ? jobs->Find(row.GetStringOrDefault("BaseStatusByJobName")) : nullptr;
    if (!job) return;
    row.Set(Format("Mul{0}", row.GetString("MulStatusName")),
            IsActivated() ? row.GetOrDefault("BaseStatusValue") + row.GetOrDefault("MulStatusValuePerLevel") * job->JobLevel() : 0);
    Recalc(ScriptMsg::recalcStat);
  }
};

ABILITY(MulSkillCooldownTime) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    IAbilityInstance& row = *Self();
    row.Set("MulSkillCooldownTime",
            IsActivated() ? -(row.GetIntOrDefault("BaseStatusValue") + lvl() * row.GetInt("MulStatusValuePerLevel")) : 0);
    Recalc(ScriptMsg::recalcStat);
  }
};

ABILITY(ElementalDropDown) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    Owner()->Set("ElementalDropDown", IsActivated() ? lvl() : 0);
  }
};

ABILITY(ElementAbsorption) {
  int32_t ticks = 0;
  void OnUpdate(double) override {
    if (++ticks < 10 - lvl()) return;
    ticks = 0;
    FieldBattleMessage::MpHeal(Owner(), 10, false);
  }
};

// Hate.

struct HatePassive : AbilityBase {
  double Ratio() const {
    return (Self()->GetIntOrDefault("BaseStatusValue") + lvl() * Self()->GetIntOrDefault("MulStatusValuePerLevel")) * 0.01;
  }
};
ABILITY(MulHateRatio, HatePassive) {
  ON(Attack)(DamageMessage& m) { m.HateRatio += Ratio(); }
};
ABILITY(ReduceHateRatio, HatePassive) {
  ON(Attack)(DamageMessage& m) { m.ReduceHateRatio *= 1 - Ratio(); }
};
ABILITY(Threat) {
  ON(Attack)(DamageMessage& m) { m.HateRatio += (20 * lvl() + 40) * 0.01; }
};

// Ailments.

ABILITY(StunResistance) {
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (BuffHelper::IsTagged(m.buffName, "Stun")) m.applyResist *= 0.7;
  }
};
ABILITY(Restrain) {
  ON(Attack)(HitMessage& m, IFieldObject& target) {
    if (m.buffName == "Stun") {
      m.buffRate = std::min(m.buffRate + 4 * lvl(), 100);
    } else {
      BuffHelper::AddWithApply(Owner(), &target, "Stun", {.applyChance = 4.0 * lvl()});
    }
  }
};
ABILITY(Dominate) {
  ON(Attack)(HitMessage& m, IFieldChar& target) {
    if (target.HasBuffTag("Stumble")) m.IsCritical = true;
  }
};
ABILITY(Fatality) {
  ON(Attack)(HitMessage& m, IFieldChar& target) {
    if (ServiceCommon::IESNames::NpcGrade::IsEliteOrCommon(target.GetStringOrDefault("MonsterGrade")) && target.HasBuffTag("Stumble") &&
        target.HP() <= target.MaxHP() * (lvl() + 5) * 0.01)
      m.Death = true;
  }
};

// Elements.

ABILITY(Evaporation) {
  ON(Attack)(DamageMessage& m, IFieldObject& target) {
    if (target.GetStringOrDefault("DefenderAttribute") == "Ice") m.DamageBoost_Ability += 0.05 * lvl();
  }
};
ABILITY(ElementAssimilate) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (m.SkillAttribute >= ESkillAttribute::Fire && m.SkillAttribute <= ESkillAttribute::Earth) m.ConsumeMP *= 1 - 0.1 * lvl();
  }
};

static bool IsFrozenBy(HitType element, const DamageMessage& m, IFieldChar& target) {
  return HitMaskUtil::HasFlag(m.hitType, element) && target.HasBuffTag("Freeze");
}
ABILITY(FreezeShock) {
  ON(Attack)(DamageMessage& m, IFieldChar& target) {
    if (IsFrozenBy(HitType::ELECTRO, m, target)) m.DamageBoost_Ability += 0.1 * lvl();
  }
  ON(Attack_AfterCalc)(DamageMessage& m, IFieldChar& target) {
    const auto freeze = IsFrozenBy(HitType::ELECTRO, m, target) ? target.Buffs()->FindBuffClassName("Freeze") : nullptr;
    if (freeze) freeze->Set("ShockDamage", m.damage * (15 * lvl() + 5) * 0.01);
  }
};
ABILITY(SteamExplosion) {
  ON(Attack_AfterCalc)(DamageMessage& m, IFieldChar& target) {
    if (!IsFrozenBy(HitType::FIRE, m, target)) return;
    BuffHelper::TryRemoveBuffTag(&target, "Freeze");
    SkillPropertyInfo numbers;
    numbers.MulAttackPower = (100 * lvl() + 24) * 0.01;
    UseSkillGroundPos(Owner(), target.Position(), "SteamExplosion", "SteamExplosion", {.Numbers = &numbers});
  }
};

// Fights that go badly, and well.

// The less HP the owner has, the less it loses.
ABILITY(Guts) {
  ON(TakeDamage)(DamageMessage& m) {
    const double percent = Owner()->HP() / Owner()->MaxHP() * 100;
    if (percent <= 70) {
      m.DamageReduce_Ability *= 1 - (3 * lvl() + 15) * 0.01;
    } else if (percent <= 90) {
      m.DamageReduce_Ability *= 1 - (lvl() + 5) * ToInt((100 - percent) / 10) * 0.01;
    }
  }
};
ABILITY(SearchNDestroy) {
  double last = 0;
  ON(Attack_Kill)() {
    if (Now() <= last + 30) return;
    BuffHelper::AddWithApply(Owner(), "SearchNDestroy_Ability", {.buffLevel = lvl()});
    last = Now();
  }
};
// Shots hurt less; each block makes the owner's fellow stronger.
ABILITY(Guardian) {
  double last = 0;
  ON(TakeDamage)(HitMessage& m) {
    if (m.damageType == EDamageType::Shoot) m.DamageReduce_Ability *= 1 - 0.05 * lvl();
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    constexpr std::string_view kBuff = "Guardian_FellowAttackBuff";
    if (!m.IsBlocking || Now() <= last + 1) return;
    const auto fellows = Owner()->FellowInventory();
    const auto map = Owner()->CurrentMap();
    const auto fellow = fellows && map ? map->GetFieldObject(fellows->EquipFellowHandle()) : nullptr;
    if (!fellow) return;
    const auto buff = fellow->Buffs()->FindBuffClassName(kBuff);
    last = Now();
    BuffHelper::AddWithApply(Owner(), fellow, kBuff,
                             {.buffLevel = buff ? std::min(buff->Level() + 1, 3 * lvl() + 1) : 1, .applyType = "Force"});
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
