// The numbers of a skill that one use may override. An unset one overrides nothing.
#pragma once

#include "base/Dict.h"
#include "base/Fields.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Contracts/Fwd.h"
#include "zone/Contracts/Tracked.h"

namespace ZoneServerLib::Contracts {

class SkillPropertyInfo {
 public:
  Tracked<std::optional<int32_t>> Level;
  Tracked<std::optional<double>> MulAttackPower, MulHealPower, MulHateValue, EnhanceDebuffRatio;
  Tracked<GameCommon::ESkillAttribute> SkillAttribute;
  Tracked<std::optional<int32_t>> GreatHitRate, SplashCount;
  Tracked<std::optional<double>> ConsumeMP, MaxTargetRange;
  Tracked<Util::Range<double>> AutoUseTargetRange;
  Tracked<std::optional<double>> AddAreaMax, AddAreaMin, AddAreaOffset;
  Tracked<Str> BuffName, BuffType;
  Tracked<std::optional<int32_t>> BuffLevel;
  Tracked<std::optional<double>> BuffRate;
  Tracked<bool> IgnoreBuffWhenAlready;
  Tracked<Str> AttachBuffName, TargetAttachedBuffName;
  Tracked<std::optional<double>> HealPower;
  Tracked<bool> AbilitySkillObject;  // an ability created the skill object
  Tracked<std::optional<double>> LoopInterval, ChannelingDurationTime;
  Tracked<std::optional<int32_t>> ChannelingLoopCount, MaxAttachCount;
  Tracked<double> CastingDuration;
  Tracked<std::optional<int32_t>> RicochetMaxCount, RicochetDamageReduceRatio;
  FIELDS(Level, MulAttackPower, MulHealPower, MulHateValue, EnhanceDebuffRatio, SkillAttribute, GreatHitRate, SplashCount, ConsumeMP,
         MaxTargetRange, AutoUseTargetRange, AddAreaMax, AddAreaMin, AddAreaOffset, BuffName, BuffType, BuffLevel, BuffRate,
         IgnoreBuffWhenAlready, AttachBuffName, TargetAttachedBuffName, HealPower, AbilitySkillObject, LoopInterval, ChannelingDurationTime,
         ChannelingLoopCount, MaxAttachCount, CastingDuration, RicochetMaxCount, RicochetDamageReduceRatio)

  SkillPropertyInfo() = default;
  SkillPropertyInfo(const SkillPropertyInfo& info) = default;
  // A copy whose values don't count as changes if these are to be ignored.
  SkillPropertyInfo(const SkillPropertyInfo& info, bool ignoreChange);
  // The skill's own numbers, at level 1. They count as changes unless these are to be ignored.
  explicit SkillPropertyInfo(ISkillData& skill, bool ignoreChange = false);

  // By name, whether it is still a change.
  Dict<Str, bool> ChangedList() const;
  // Takes over what was changed there and has a value.
  void Override(const SkillPropertyInfo& changes);
};

}  // namespace ZoneServerLib::Contracts
