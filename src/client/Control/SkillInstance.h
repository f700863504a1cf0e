// A skill that somebody has learned, or one attack with it.
#pragma once

#include <vector>

#include "client/World/IESProxy.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/SkillData.h"

namespace ClientLib {

class SkillInstance final : public IESProxy, public GameCommon::ICooldownInstance {
 public:
  SkillInstance(Ptr<IESClass> row, int32_t handle) : IESProxy(row, handle) {}

  // What the row says, read once.
  GameCommon::ESkillType SkillType{};
  GameCommon::CasterState ActiveType{}, UICasterState{};
  Str ActiveCondition, SkillTargetRelation = "";
  std::pair<Str, Str> BoostByBuffTag;  // relation group, tag
  IES::DoubleRange AutoUseTargetRange{};
  Seq<Str> UsableStance;  // absent: any
  Seq<Str> AnimNameAtCast, AnimNameAtLoop, AnimNameAtShot, AnimNameAtChanneling;
  bool IsAnimCast = false, AllowMoveOnCast = false, LookAt = false;
  Ref<GameCommon::MovementData> MovementData;
  Ref<GameCommon::ChargeData> ChargeData;
  Ref<GameCommon::ChannelingData> ChannelingData;

  // The current use.
  GameCommon::ButtonType ButtonType = GameCommon::ButtonType::None;
  double ServeLastUsageTime = 0;
  double AnimTime = 0, SpeedRate = 0, Interval = 0, AnimHitTime = 0;
  bool NeedToRefreshSkillSlot = false;
  int32_t CurrentAnimIndex = 0;
  Util::Vec2 Position, Velocity;
  int32_t TargetHandle = 0;

  // Read at each call: the zone changes them.
  double CastingDuration() const { return GetOrDefault(ContainsKey("CastingDuration") ? "CastingDuration" : "BaseCastingDuration"); }
  Str AreaShape() const { return GetStringOrDefault("AreaShape"); }
  double MaxTargetRange() const { return GetOrDefault("MaxTargetRange"); }
  int32_t Priority() const { return GetIntOrDefault(ContainsKey("Priority") ? "Priority" : "Layer"); }
  int32_t ConsumeMP() const { return GetIntOrDefault("ConsumeMP"); }
  double ChargeIntervalRatio() const { return GetOrDefault("ChargeIntervalRatio", 1); }
  int32_t SplashCount() const { return GetIntOrDefault("SplashCount"); }
  double AddAreaMax() const { return GetOrDefault("AddAreaMax"); }
  double AddAreaMin() const { return GetOrDefault("AddAreaMin"); }
  double AddAreaOffset() const { return GetOrDefault("AddAreaOffset"); }
  double LoopInterval() const { return GetOrDefault("LoopInterval") * Interval; }
  double ChannelingDurationTime() const { return GetOrDefault("ChannelingDurationTime"); }
  double ChannelingLoopCount() const { return GetOrDefault("ChannelingLoopCount"); }
  double MaxAttachCount() const { return GetOrDefault("MaxAttachCount"); }
  double BoostSkillSpeed() const { return GetOrDefault("BoostSkillSpeed"); }
  int32_t SkillUseCount() const { return GetIntOrDefault("SkillUseCount"); }
  Seq<Str> SkillObjects() const { return GetStringArray("SkillObject"); }

  double LastUsageTime() const override { return lastUsageTime_; }
  void LastUsageTime(double value) { lastUsageTime_ = value; }
  double CooldownTime() const override { return GetOrDefault("CooldownTime"); }
  GameCommon::ECooldownActivateType CooldownActivateType() const override { return cooldownActivateType_; }
  const IES::IPropertyView& CooldownProperties() const override { return *this; }
  const IES::IIESEntity& CooldownEntity() const override { return *this; }
  // Seconds left, by the client's clock.
  double GetRestCooldown(double curTime) const { return 0; }
  void SetCooldownStamp(double curTime) {}
  void Reset() { Set("SkillUseCount", 0); }
  const GameCommon::AnimEvent& GetAnimEvent(GameCommon::CasterState key) const;
  void SetAnimEvent(GameCommon::CasterState key, const GameCommon::AnimEvent& animEvent) {}
  GameCommon::AnimEvent ApplyHitDelay(const GameCommon::AnimEvent& animEvent, int32_t createIndex) { return animEvent; }
  void ResetHitDelayTime() {}
  bool IsInHitDelay(double curTime) const { return false; }

 private:
  double lastUsageTime_ = -99999;
  GameCommon::ECooldownActivateType cooldownActivateType_{};
};

namespace SkillFactory {
// Null without such a row.
Ref<SkillInstance> CreateInstance(int32_t skillId, int32_t handle);
Ref<SkillInstance> CreateInstance(const Str& name, int32_t handle);
}  // namespace SkillFactory

namespace SkillUsage {
// While the player aims a skill at the ground.
extern bool IsAimingAtGroundSkill;
inline void ResetAiming() { IsAimingAtGroundSkill = false; }
}  // namespace SkillUsage

}  // namespace ClientLib
