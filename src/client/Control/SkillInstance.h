// A skill that an object has learned, or one attack with it.
#pragma once

#include "client/World/IESProxy.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/SkillData.h"

namespace GameCommon::Battle {
struct HitInfo;
}

namespace ClientLib {

// A row of the table "Skill"; read once for each row.
struct SkillData {
  GameCommon::ESkillType SkillType;
  GameCommon::CasterState ActiveType, UICasterState{};  // the latter is what the casting gauge shows
  GameCommon::ECooldownActivateType CooldownActivateType;
  Str ActiveCondition, SkillTargetRelation;
  std::pair<Str, Str> BoostByBuffTag;  // relation group, tag
  IES::DoubleRange AutoUseTargetRange{};
  Seq<Str> UsableStance;  // absent: any
  Seq<Str> AnimNameAtCast, AnimNameAtLoop, AnimNameAtShot, AnimNameAtChanneling;
  bool IsAnimCast, AllowMoveOnCast, LookAt;
  Ref<GameCommon::MovementData> MovementData;
  Ref<GameCommon::ChargeData> ChargeData;
  Ref<GameCommon::ChannelingData> ChannelingData;

  // Throws the errors of the table's reads if "ActiveCondition" or "ActiveType" is missing or wrong.
  explicit SkillData(const IESClass& row);
  static const SkillData& Of(IESClass& row);
};

class SkillInstance final : public IESProxy, public SkillData, public GameCommon::ICooldownInstance {
 public:
  using AnimEvent = GameCommon::AnimEvent;
  using EAnimEventType = GameCommon::EAnimEventType;

  SkillInstance(Ptr<IESClass> row, int32_t handle) : IESProxy(row, handle), SkillData(SkillData::Of(*row)) {}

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
  Seq<Str> UsableEquipmentsCondition() const { return GetStringArray("UsableEquipmentsCondition"); }
  // The objects that it puts into the zone, and where around its user. A shorter list's last entry holds for the rest.
  Seq<Str> SkillObjects() const { return GetStringArray("SkillObject"); }
  Seq<int32_t> SkillObjectAngles() const;  // in degrees, as the directions
  Seq<int32_t> SkillObjectDirections() const;
  Seq<double> SkillObjectDists() const;

  // Times are the client's, in seconds.
  double LastUsageTime() const override { return lastUsageTime_; }
  double CooldownTime() const override { return GetOrDefault("CooldownTime"); }
  GameCommon::ECooldownActivateType CooldownActivateType() const override { return SkillData::CooldownActivateType; }
  const IES::IPropertyView& CooldownProperties() const override { return *this; }
  const IES::IIESEntity& CooldownEntity() const override { return *this; }
  double GetRestCooldown(double curTime) const;
  void SetCooldownStamp(double curTime);
  void Reset() { Set("SkillUseCount", 0); }

  // The animation of a casting state, and its times. A name that isn't there is absent; one that is becomes the current.
  Str GetAnimName(GameCommon::CasterState state, int32_t index);
  AnimEvent GetAnimEvent(GameCommon::CasterState key) const { return GetAnimEvent(KindOf(key)); }
  AnimEvent GetAnimEvent(EAnimEventType key) const;
  void SetAnimEvent(GameCommon::CasterState key, const AnimEvent& animEvent) { SetAnimEvent(KindOf(key), animEvent); }
  void SetAnimEvent(EAnimEventType key, const AnimEvent& animEvent);

  // A hit may stop the animation for a moment: the rest of the event comes later.
  AnimEvent ApplyHitDelay(const AnimEvent& animEvent, int32_t createIndex);
  double HitDelayTime() const { return hitDelayEnd_ - hitDelayStart_; }
  void ResetHitDelayTime() { hitDelayStart_ = hitDelayEnd_ = AnimHitTime = 0; }
  bool IsInHitDelay(double curTime) const {
    return hitDelayStart_ > 0 && hitDelayStart_ <= curTime - AnimTime && curTime - AnimTime <= hitDelayEnd_;
  }

  // Also knows the shapes "circledir", "fandir" and "rectangledir". Without a shape it is everywhere.
  static bool IsInAreaOfSkill(GameCommon::Battle::HitInfo area, Util::Vec2 targetPos, double targetRadius);

 private:
  static EAnimEventType KindOf(GameCommon::CasterState state);

  AnimEvent animEvents_[4] = {{EAnimEventType::Shot}, {EAnimEventType::Channeling}, {EAnimEventType::Cast}, {EAnimEventType::Loop}};
  double lastUsageTime_ = -99999;
  double hitDelayStart_ = 0, hitDelayEnd_ = 0;  // seconds after AnimTime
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
// Whether a second press ends it.
bool IsSkillCancelable(Ptr<SkillInstance> skill);
}  // namespace SkillUsage

}  // namespace ClientLib
