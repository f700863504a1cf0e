#include "zone/Scripts/Buff/BuffCommon.h"

#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace ScriptLib;

SCRIPT(BuffCommon);

void BuffCommon::Self(Ptr<BuffInstance> value) {
  IBuffScript::Self(value);
  self_ = value;
}

Ptr<FieldObject> BuffCommon::Owner() const { return self_ ? IBuffScript::Self()->Owner() : nullptr; }
Ptr<FieldObject> BuffCommon::Caster() const {
  const auto owner = Owner();
  const auto map = owner ? owner->CurrentMap() : nullptr;
  return map ? map->GetFieldObject(CasterHandle()) : nullptr;
}
int32_t BuffCommon::CasterHandle() const { return IBuffScript::Self()->CasterHandle(); }
int32_t BuffCommon::CasterLevel() const { return IBuffScript::Self()->CasterLevel(); }
int32_t BuffCommon::lvl() const { return IBuffScript::Self()->Level(); }
void BuffCommon::Level(int32_t value) const { IBuffScript::Self()->Level(value); }
double BuffCommon::LifeTime() const { return IBuffScript::Self()->LifeTime(); }
void BuffCommon::LifeTime(double value) const { IBuffScript::Self()->LifeTime(value); }
double BuffCommon::ElapsedTime() const { return IBuffScript::Self()->ElapsedTime(); }
double BuffCommon::DurationTime() const { return IBuffScript::Self()->DurationTime(); }
int32_t BuffCommon::StackCount() const { return IBuffScript::Self()->StackCount(); }
void BuffCommon::StackCount(int32_t value) const { IBuffScript::Self()->StackCount(value); }
int32_t BuffCommon::MaxStackCount() const { return IBuffScript::Self()->MaxStackCount(); }

void BuffCommon::OnInitialize(double level) {
  if (!keepsLifeTime_) SetBuffDurationTime();
  for (const Stat& stat : stats_) Self()->Set(stat.name, stat.base + stat.perLevel * level);
}

// A buff without a duration stays without one.
void BuffCommon::SetBuffDurationTime() {
  if (LifeTime() != 0) LifeTime((Num("MulLifeTime") * 0.01 + 1) * LifeTime() + Num("AddDurationTime"));
}

void HoldsHP::OnInitialize(double level) {
  BuffCommon::OnInitialize(level);
  Kv7ScriptHelper::HoldBackHP(*Owner(), 1);
}
void HoldsHP::OnRemove() { Kv7ScriptHelper::HoldBackHP(*Owner(), -1); }
void HoldsMP::OnInitialize(double level) {
  BuffCommon::OnInitialize(level);
  Kv7ScriptHelper::HoldBackMP(*Owner(), 1);
}
void HoldsMP::OnRemove() { Kv7ScriptHelper::HoldBackMP(*Owner(), -1); }

void BuffCommon::SetNamed(IES::Key nameColumn, IES::Key valueColumn, int32_t factor) const {
  const Str name = Self()->GetStringOrDefault(nameColumn);
  if (!name.empty() && Self()->ContainsKey(valueColumn)) Set(name, Int(valueColumn) * factor);
}

void BuffCommon::AddBuff(std::string_view buffName, int32_t level) const {
  BuffHelper::AddWithApply(Owner(), buffName, {.buffLevel = level, .applyType = "Force"});
}
void BuffCommon::BoostAilments(DamageMessage& m) {
  for (const auto stack : {&DamageMessage::BoostBurningStackValue, &DamageMessage::BoostFreezeStackValue,
                           &DamageMessage::BoostShockStackValue, &DamageMessage::BoostSclerosisStackValue})
    m.*stack += 20;
}
void BuffCommon::RemoveSelf() const {
  if (const auto owner = Owner()) owner->Buffs()->RemoveBuff(Self()->Handle());
}

void BuffCommon::DamageOverTime(double DOTDamage, double mulDotPower, double mulDotPowerFix, bool isTrueDamage) {
  BuffInstance& buff = *IBuffScript::Self();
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
