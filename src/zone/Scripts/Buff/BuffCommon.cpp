#include "zone/Scripts/Buff/BuffCommon.h"

#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Contracts/IFieldMap.h"

namespace ZoneServerLib::Scripting::Buff {

void BuffCommon::OnInitialize(double level) {
  if (!keepsLifeTime_) SetBuffDurationTime();
  for (const Stat& stat : stats_) Self()->Set(stat.name, stat.base + stat.perLevel * level);
}

// A buff without a duration gets none.
void BuffCommon::SetBuffDurationTime() {
  IBuff& buff = *Self();
  if (buff.LifeTime() == 0) return;
  buff.LifeTime((buff.GetOrDefault("MulLifeTime") * 0.01 + 1) * buff.LifeTime() + buff.GetOrDefault("AddDurationTime"));
}

Ptr<IFieldObject> BuffCommon::Caster() const {
  const auto owner = Owner();
  const auto map = owner ? owner->CurrentMap() : nullptr;
  return map ? map->GetFieldObject(Self()->CasterHandle()) : nullptr;
}

void BuffCommon::DamageOverTime(double DOTDamage, double mulDotPower, double mulDotPowerFix, bool isTrueDamage) {
  IBuff& buff = *Self();
  if (buff.GetString("BuffType") != "DOT") return;
  DOTMessage tick;
  tick.SkillAttribute = BattleFunc::GetSkillAttributeToString(buff.GetString("DOTAttribute"));
  tick.damageType = BattleFunc::GetDamageTypeToString(buff.GetString("DOTDamageType"));
  const auto caster = Caster();
  if (!caster) return;

  if (DOTDamage == 0) DOTDamage = buff.GetOrDefault("CasterAttackPower");
  (isTrueDamage ? tick.TrueDamage : tick.damage) = DOTDamage;
  tick.AttackerHandle = buff.CasterHandle();
  tick.AttackerLevel = buff.CasterLevel();
  tick.DOTBuffHandle = buff.Handle();
  tick.mulAtkPower = mulDotPower * mulDotPowerFix;
  tick.SkillType = GameCommon::ESkillType::None;
  tick.ReduceDefenseRatio = 1;
  tick.installSkillBoostDamage = 1;
  tick.IsDOT = true;
  tick.IgnoreDefense = buff.GetBoolOrDefault("IsIgnoreDefenseDOT");
  tick.IgnoreDebuffStack = isTrueDamage || tick.IgnoreDefense;
  DOTHelper::SendMessage(caster, Owner(), tick);
}

}  // namespace ZoneServerLib::Scripting::Buff
