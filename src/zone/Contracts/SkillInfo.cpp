// The changes of both skill records.
#include "base/Text.h"
#include "zone/Contracts/ISkillData.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"

namespace ZoneServerLib::Contracts {

namespace {

template <class T>
bool HasValue(const T&) {
  return true;
}
template <class T>
bool HasValue(const std::optional<T>& value) {
  return value.has_value();
}
bool HasValue(const Str& value) { return !value.IsNull(); }
template <class T>
bool HasValue(const Seq<T>& value) {
  return !value.IsNull();
}

template <class T>
void TakeOver(Tracked<T>& to, const Tracked<T>& from) {
  const T& value = from;
  if (from.IsChanged() && HasValue(value)) to = value;
}

template <class Record>
void OverrideBy(Record& record, const Record& changes) {
  auto read = [&](const char*, auto&... from) {
    auto write = [&](const char*, auto&... to) { (TakeOver(to, from), ...); };
    record.fields(write);
  };
  const_cast<Record&>(changes).fields(read);
}

template <class Record>
void ForgetChanges(Record& record) {
  auto forget = [](const char*, auto&... field) { (field.ForgetChange(), ...); };
  record.fields(forget);
}

template <class Record>
Dict<Str, bool> ListChanges(const Record& record) {
  Dict<Str, bool> list{empty};
  auto add = [&](const char* names, auto&... field) {
    const auto each = Split(names, ",");
    size_t i = 0;
    auto one = [&](const auto& f) {
      if (f.WasEverChanged()) list.Set(Trim(each[i]), f.IsChanged());
      ++i;
    };
    (one(field), ...);
  };
  const_cast<Record&>(record).fields(add);
  return list;
}

}  // namespace

SkillPropertyInfo::SkillPropertyInfo(ISkillData& skill, bool ignoreChange) {
  Level = 1;
  MulAttackPower = skill.MulAttackPower();
  MulHealPower = skill.MulHealPower();
  MulHateValue = skill.MulHateValue();
  EnhanceDebuffRatio = skill.EnhanceDebuffRatio();
  SkillAttribute = skill.SkillAttribute();
  GreatHitRate = skill.GreatHitRate();
  SplashCount = skill.SplashCount();
  ConsumeMP = skill.ConsumeMP();
  MaxTargetRange = skill.MaxTargetRange();
  AutoUseTargetRange = skill.AutoUseTargetRange();
  AddAreaMax = skill.AddAreaMax();
  AddAreaMin = skill.AddAreaMin();
  AddAreaOffset = skill.AddAreaOffset();
  BuffName = skill.BuffName();
  BuffType = skill.BuffType();
  BuffLevel = skill.BuffLevel();
  BuffRate = skill.BuffRate();
  IgnoreBuffWhenAlready = skill.IgnoreBuffWhenAlready();
  AttachBuffName = skill.AttachBuffName();
  TargetAttachedBuffName = skill.TargetAttachedBuffName();
  HealPower = skill.HealPower();
  LoopInterval = skill.LoopInterval();
  ChannelingDurationTime = skill.ChannelingDurationTime();
  ChannelingLoopCount = skill.ChannelingLoopCount();
  MaxAttachCount = skill.MaxAttachCount();
  CastingDuration = skill.CastingDuration();
  RicochetMaxCount = skill.RicochetMaxCount();
  RicochetDamageReduceRatio = skill.RicochetDamageReduceRatio();
  if (ignoreChange) ForgetChanges(*this);
}

SkillPropertyInfo::SkillPropertyInfo(const SkillPropertyInfo& info, bool ignoreChange) : SkillPropertyInfo(info) {
  if (ignoreChange) ForgetChanges(*this);
}

Dict<Str, bool> SkillPropertyInfo::ChangedList() const { return ListChanges(*this); }
void SkillPropertyInfo::Override(const SkillPropertyInfo& changes) { OverrideBy(*this, changes); }

SkillUseInfo::SkillUseInfo(const SkillUseInfo& info, bool ignoreChange) : SkillUseInfo(info) {
  if (ignoreChange) ForgetChanges(*this);
}

Dict<Str, bool> SkillUseInfo::ChangedList() const { return ListChanges(*this); }
void SkillUseInfo::Override(const SkillUseInfo& changes) { OverrideBy(*this, changes); }

}  // namespace ZoneServerLib::Contracts
