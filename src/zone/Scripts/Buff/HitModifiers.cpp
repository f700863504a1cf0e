// Buffs that change the hits of their owner, and the hits that it takes:
// resistances, parries and their rewards.
#include <algorithm>
#include <cmath>
#include <vector>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;
using namespace ScriptLib;

namespace {

// 0.01 rounded to 32 bits, which rows with two values are reckoned with.
constexpr double kPercent = 0.009999999776482582;

bool IsNormal(const HitMessage& m) { return m.SkillType == ESkillType::NormalAttack; }
bool IsActive(const HitMessage& m) { return m.SkillType == ESkillType::ActiveSkillAttack; }
bool IsUnhurt(const FieldObject& fo) { return BattleFunc::GetHPRatio(fo) >= 0.99; }

}  // namespace

// Lasts for a hundred hits of the listed elements between the owner and others of at most the buff's level.
class AttributeMatch : public BuffCommon {
 public:
  bool OnUpdate(double) override { return attackCount < MAX_COUNT; }

 protected:
  static constexpr int32_t MAX_COUNT = 100;
  int32_t attackCount = 0;

  // FormatError at an unknown element; the elements before it count.
  void Read(const char* column) {
    for (const Str& name : GetStringArray(*Self(), column)) {
      const auto* member = EnumInfoOf<EWeaponAttribute>().Find(name, false);
      if (!member) throw FormatError(Format("{0}: {1} names no attribute", column, name));
      attributes_.push_back(static_cast<int32_t>(member->Value));
    }
  }
  // ESkillAttribute and EWeaponAttribute have the same numbers.
  bool Matches(const HitMessage& m, FieldObject& other) {
    if (other.Level() > lvl()) return false;
    const auto is = [&](int32_t each) {
      return each == static_cast<int32_t>(m.WeaponAttribute) || each == static_cast<int32_t>(m.SkillAttribute);
    };
    const bool matches = std::any_of(attributes_.begin(), attributes_.end(), is);
    attackCount += matches;
    return matches;
  }

 private:
  std::vector<int32_t> attributes_;
};

// Hits of the owner.

BUFF(DamageType) {
  ON(Attack)(HitMessage& m) {
    if (IsNormal(m)) m.damageType = BattleFunc::GetDamageTypeToString(Self()->GetStringOrDefault("DamageTypeOnAttack"));
  }
};
BUFF(AddBuff_Debuff) {
  ON(Attack)(HitMessage& m) {
    if (!IsNormal(m) || !Self()->ContainsKey("DebuffOnAttack")) return;
    m.buffName = Self()->GetString("DebuffOnAttack");
    m.buffLevel = 1;
    m.buffRate = 100;
    m.buffType = "Force";
    m.buffActivate = true;
  }
};
BUFF(IncAtkPowerByDamageType, AttributeMatch) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Read("IncreaseAttributeType");
  }
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (Matches(m, target)) m.DamageBoost_Buff += 0.15;
  }
};
BUFF(AttributeCritical) {
  ON(Attack)(HitMessage& m) {
    if (static_cast<int32_t>(m.WeaponAttribute) == static_cast<int32_t>(m.SkillAttribute)) m.CriticalTrueDamageRatio += lvl() * 0.01;
  }
};
BUFF(CriticalTrueDamageNormalAttack) {
  ON(Attack)(HitMessage& m) {
    if (IsNormal(m)) m.CriticalTrueDamageRatio += lvl() * 0.01;
  }
};
BUFF(MaxHPBoostDamage) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (IsUnhurt(target)) m.DamageBoost_Item += lvl() * 0.01;
  }
};
BUFF(MaxHPCriticalHit) {
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (IsUnhurt(target)) m.CriticalHit += lvl();
  }
};
BUFF(NextSkillDamageBoost) {
  bool activated = false;
  ON(Attack)(HitMessage& m) {
    if (!IsActive(m)) return;
    m.DamageBoost_Item += lvl() * 0.01;
    activated = true;
  }
  bool OnUpdate(double) override { return !activated; }
};
BUFF(SkillDamageBoost2) {
  ON(Attack)(HitMessage& m) {
    if (!IsActive(m)) return;
    m.damage += Int("BasePropValue");
    m.DamageBoost_Buff += Num("BasePropValue2") * kPercent;
  }
};
BUFF(SkillPenetrate) {
  ON(Attack)(HitMessage& m) {
    if (!IsActive(m)) return;
    m.BlockingIgnoreRatio += lvl();
    m.AccuracyRatio += lvl();
  }
};
BUFF(IsDebuffCountBoost) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    const int32_t count = std::min(target.DebuffCount(), 5);
    if (count < 1) return;
    m.damage += Int("BasePropValue");
    m.DamageBoost_Buff += Num("BasePropValue2") * kPercent * count;
  }
};
BUFF(CriticalStrike) {
  ON(Attack_IsCritical)(HitMessage& m) {
    if (m.CriticalRate * (100 + lvl()) > Util::RAND::RangeInt(0, 100)) m.DamageBoost_Item *= 2;
  }
};
BUFF(CriticalTrueDamageBoost) {
  KEEPS_LIFETIME
  STATS({"MulCriticalTrueDamage", 0, 1})
  ON(Attack_AfterHitCheck)(HitMessage& m) {
    m.DamageBoost_Item += (m.IsCritical ? Int("BasePropValue") : Num("BasePropValue2")) * 0.01;
  }
};
BUFF(CriticalAttackSpeed) {
  ON(Attack_AfterCalc)(HitMessage& m) {
    if (m.IsCritical && IsNormal(m) && !Owner()->HasBuff("EnhanceAttackSpeedLevel")) AddBuff("EnhanceAttackSpeedLevel", lvl());
  }
};

// Against debuffs.

BUFF(DebuffImmune) {
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (m.IsDebuff && Int("DebuffRank") >= m.deBuffRank) m.applyResist = 0;
  }
};
// Also removes the CrowdControl buffs that the owner has already.
BUFF(DebuffImmune_Jurate) {
  Seq<Str> removeList{empty};
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    for (const auto buff : Owner()->BuffList())
      if (buff->BuffGroup() == "CrowdControl") removeList.Add(buff->ClassName());
  }
  bool OnUpdate(double) override {
    for (const Str& name : std::exchange(removeList, {})) BuffHelper::TryRemove(Owner(), name);
    return true;
  }
  ON(ReceiveBuff_AfterException)(AddBuffMessage& m) {
    if (m.buffGroup == "CrowdControl") m.applyResist = 0;
  }
};
BUFF(DebuffResist) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    const double value = std::floor(Owner()->Get("Defense") * 0.01) * level;
    for (const char* name : {"MulBurningResist", "MulFreezeResist", "MulShockResist", "MulSclerosisResist"}) Set(name, value);
  }
};
BUFF(DebuffParring) {
  ON(TakeDamage)(HitMessage& m) {
    for (const char* ailment : {"Burning", "FreezeSlow", "Shock", "Sclerosis"})
      if (Owner()->HasBuff(ailment)) m.DodgeRatio = m.BlockingRatio = lvl();
  }
};
// While the owner has the tag "CheckDebuffTag".
BUFF(DebuffActiveBoostDefense) {
  bool OnUpdate(double) override {
    const auto owner = Owner();
    const bool activated = owner->HasTag(Self()->GetStringOrDefault("CheckDebuffTag"));
    if (activated == owner->HasBuff("DefensePerLevel")) return true;
    if (activated) {
      AddBuff("DefensePerLevel", lvl());
    } else {
      BuffHelper::TryRemove(owner, "DefensePerLevel");
    }
    return true;
  }
};

// Against hits.

BUFF(OverWhelming) {
  ON(TakeDamage)(HitMessage& m) { m.IsDodge |= m.AttackerDistance > 3; }
};
BUFF(DamageReduceAttribute) {
  // Only for players whose weapon has the attacker's element.
  ON(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    if (!attacker.ContainsKey("DefenderAttribute") || !Kv7ScriptHelper::IsPC(*Owner())) return;
    const auto weapon = Owner()->EquippedItem(0);
    if (weapon && BattleFunc::GetSkillAttributeToString(weapon->GetStringOrDefault("WeaponAttribute")) ==
                      BattleFunc::GetSkillAttributeToString(attacker.GetString("DefenderAttribute")))
      m.DamageReduce_Item *= Less(lvl());
  }
};
BUFF(ReduceDamageByDamageType, AttributeMatch) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    Read("ResistAttributeType");
  }
  ON(TakeDamage)(HitMessage& m, FieldObject& attacker) {
    if (Matches(m, attacker)) m.DamageReduce_Buff *= 0.8;
  }
};
BUFF(SkillParring) {
  ON(TakeDamage)(HitMessage& m) {
    if (!IsActive(m)) return;
    m.BlockingRatio += lvl();
    m.DodgeRatio += lvl();
  }
};

// Reacts to dodged or blocked hits.

struct Parry : BuffCommon {
  // The row says which of the two counts.
  bool IsParried(const HitMessage& m) const { return (m.IsDodge && Is("IsDodgeCheck")) || (m.IsBlocking && Is("IsBlockingCheck")); }
};
BUFF(ParringSkillBoostDamage, Parry) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (IsParried(m)) AddBuff("NextSkillDamageBoost", lvl());
  }
};
BUFF(TargetParringSkillBoostDamage, Parry) {
  ON(Attack_AfterCalc)(HitMessage& m) {
    if (IsParried(m)) AddBuff("NextSkillDamageBoost", lvl());
  }
};
// Within MAX_DURATION ticks of the last time.
BUFF(ParringSkillCriticalHit, Parry) {
  static constexpr double MAX_DURATION = 10;
  double activateDuration = 0;
  bool OnUpdate(double) override {
    ++activateDuration;
    return true;
  }
  ON(TakeDamage_AfterCalc)(HitMessage& m) {
    if (activateDuration >= MAX_DURATION || !IsParried(m)) return;
    activateDuration = 0;
    AddBuff("CriticalHitPerLevel", lvl());
  }
};

// Strengthens the next skill.
struct ParryThenSkill : BuffCommon {
  bool boostDamage = false;
  void Note(const HitMessage& m) { boostDamage |= m.IsBlocking || m.IsDodge; }
  bool Boost(HitMessage& m) {
    if (!boostDamage || !IsActive(m)) return false;
    m.DamageBoost_Item += lvl() * 0.01;
    boostDamage = false;
    return true;
  }
};
BUFF(ParringSkillCritical, ParryThenSkill) {
  ON(TakeDamage_AfterCalc)(HitMessage& m) { Note(m); }
  ON(Attack)(HitMessage& m) {
    if (Boost(m)) m.IsIgnoreDodge = m.IsIgnoreBlocking = true;
  }
};
BUFF(ParringDamage, ParryThenSkill) {
  ON(Attack_AfterCalc)(HitMessage& m) {
    if (IsNormal(m)) Note(m);
  }
  ON(Attack)(HitMessage& m) { Boost(m); }
};

BUFF(AddBuffOnKiller) {
  ON(TakeDamage_Death)(FieldObject& killer) {
    const IMessageTarget& row = *Self();
    if (!row.ContainsKey("AddBuffName") || !row.ContainsKey("AddBuffType") || !row.ContainsKey("AddBuffRate")) return;
    const Str name = row.GetString("AddBuffName"), type = row.GetString("AddBuffType");
    BuffHelper::AddWithApply(Owner(), &killer, name,
                             {.buffLevel = lvl(), .applyType = type, .applyChance = static_cast<double>(row.GetInt("AddBuffRate"))});
  }
};

}  // namespace ZoneServerLib::Scripting::Buff
