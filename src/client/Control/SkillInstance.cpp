/*
 * Turns rows of the table "Skill" into usable skills and keeps what changes while one is used:
 * cooldown stamp, current animation and hit delay. SkillFactory looks a row up and builds an
 * instance, whose fixed part is copied from SkillData::Of, which parses a row once and remembers
 * the result. Values that may change are instead read from the properties at each call. Animation
 * names and events are both chosen by the event kind that belongs to a casting state.
 */
#include "client/Control/SkillInstance.h"

#include <unordered_map>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/AnimEvents.h"
#include "rules/GameCommon/Battle.h"

namespace ClientLib {

using GameCommon::AnimEvent;
using GameCommon::CasterState;
using GameCommon::EAnimEventType;
using GameCommon::ECooldownActivateType;
using GameCommon::ESkillType;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

bool SkillUsage::IsAimingAtGroundSkill = false;

// Reading a skill's row.

namespace {

// A missing column gives an empty list, so that optional columns need no check by the caller.
Seq<Str> List(const IESClass& row, Key key) { return row.ContainsKey(key) ? IES::GetStringArray(row, key) : Seq<Str>(); }

}  // namespace

SkillData::SkillData(const IESClass& row)
    : SkillType(row.GetEnumOrDefault("SkillType", ESkillType::None)),
      ActiveType(row.GetEnum<CasterState>("ActiveType", true)),
      CooldownActivateType(row.GetEnumOrDefault("CooldownActivateType", ECooldownActivateType::Start, true)),
      ActiveCondition(row.GetString("ActiveCondition")),
      SkillTargetRelation(row.GetStringOrDefault("SkillTargetRelation")),
      BoostByBuffTag(Util::StringParserNew::ToStringString(row.GetStringOrDefault("BoostByBuffTag"))),  // a list to the zone
      UsableStance(List(row, "UsableStance")),
      AnimNameAtCast(List(row, "AnimNameAtCast")),
      AnimNameAtLoop(List(row, "AnimNameAtLoop")),
      AnimNameAtShot(List(row, "AnimNameAtShot")),
      AnimNameAtChanneling(List(row, "AnimNameAtChanneling")),
      IsAnimCast(row.ContainsKey("AnimNameAtCast")),
      AllowMoveOnCast(row.GetBoolOrDefault("AllowMoveOnCast")),
      LookAt(row.GetBoolOrDefault("LookAt")) {
  if (row.ContainsKey("AutoUseTargetRange")) AutoUseTargetRange = IES::GetDoubleRange(row, "AutoUseTargetRange");
  if (row.GetBoolOrDefault("IsMovement")) MovementData = Ref<GameCommon::MovementData>::New(row);
  // ChannelingData and ChargeData are set only for their own active type, so other code can test
  // them for null to tell the kind of skill.
  if (ActiveType == CasterState::Channeling) ChannelingData = Ref<GameCommon::ChannelingData>::New(row);
  if (ActiveType == CasterState::Charge) {
    ChargeData = Ref<GameCommon::ChargeData>::New(row);
    UICasterState = CasterState::Charge;
  }
  // Comes after the charge case and overrides it: a charge skill with a casting time of 0.5 shows
  // the casting gauge. If "CastingDuration" exists, it decides even when it is 0; the base value
  // isn't consulted then.
  if (row.GetOrDefault(row.ContainsKey("CastingDuration") ? "CastingDuration" : "BaseCastingDuration") > 0)
    UICasterState = CasterState::Casting;
}

// The result stays valid for good: entries are never erased, and an unordered_map doesn't move its
// elements when it grows. The held row can't be freed, so its address can't come to stand for
// another row. If parsing throws, nothing is stored and the next call tries again.
const SkillData& SkillData::Of(IESClass& row) {
  struct Known {
    Ref<IESClass> row;  // keeps the address taken
    SkillData data;
  };
  static std::unordered_map<const IESClass*, Known> known;
  const auto found = known.find(&row);
  if (found != known.end()) return found->second.data;
  return known.emplace(&row, Known{&row, SkillData(row)}).first->second.data;
}

Seq<int32_t> SkillInstance::SkillObjectAngles() const { return IES::GetIntArrayOrDefault(*this, "CreateSkillObjectAngle"); }
Seq<int32_t> SkillInstance::SkillObjectDirections() const { return IES::GetIntArrayOrDefault(*this, "CreateSkillObjectDirection"); }
Seq<double> SkillInstance::SkillObjectDists() const { return IES::GetDoubleArrayOrDefault(*this, "CreateSkillObjectDist"); }

// Cooldown.

double SkillInstance::GetRestCooldown(double curTime) const {
  // A skill that belongs to no cooldown group manager is always ready.
  return CooldownGroupMgr ? CooldownGroupMgr->GetRestCooldown(*this, curTime) : 0;
}
void SkillInstance::SetCooldownStamp(double curTime) {
  // Set before the manager is called, since that gets this skill and can read the time from it.
  lastUsageTime_ = curTime;
  if (CooldownGroupMgr) CooldownGroupMgr->SetCooldownStamp(this, curTime);
}

// Animations.

EAnimEventType SkillInstance::KindOf(CasterState state) { return GameCommon::AnimEventOf(state); }

// States whose kind is none of the three named here use the shot animations. An index out of range
// returns an empty name and leaves CurrentAnimIndex as it was.
Str SkillInstance::GetAnimName(CasterState state, int32_t index) {
  const EAnimEventType kind = KindOf(state);
  const Seq<Str>& names = kind == EAnimEventType::Cast         ? AnimNameAtCast
                          : kind == EAnimEventType::Loop       ? AnimNameAtLoop
                          : kind == EAnimEventType::Channeling ? AnimNameAtChanneling
                                                               : AnimNameAtShot;
  if (index < 0 || index >= static_cast<int32_t>(names.size())) return {};
  CurrentAnimIndex = index;
  return names[static_cast<size_t>(index)];
}

AnimEvent SkillInstance::GetAnimEvent(EAnimEventType key) const {
  // The kind serves as index into the four stored events; None has no place there, so reading it
  // gives a default event and writing it does nothing.
  return key == EAnimEventType::None ? AnimEvent() : animEvents_[static_cast<size_t>(key)];
}
void SkillInstance::SetAnimEvent(EAnimEventType key, const AnimEvent& animEvent) {
  if (key != EAnimEventType::None) animEvents_[static_cast<size_t>(key)] = animEvent;
}

// Works on a copy, so the caller's event keeps its times. With hit times 0.3 and 0.6, delays 0 and
// 0.1 and createIndex 1, the pause runs from 0.6 to 0.7, the hit times become 0.4 and 0.7, and
// both holds and the length grow by 0.1. Without a delay the copy is returned unchanged, and an
// earlier pause stays recorded until ResetHitDelayTime.
AnimEvent SkillInstance::ApplyHitDelay(const AnimEvent& animEvent, int32_t createIndex) {
  AnimEvent delayed = animEvent;
  // A negative index becomes a huge one here and so counts as having no delay.
  const auto index = static_cast<size_t>(createIndex);
  const double delay = index < delayed.HitDelayArray.size() ? delayed.HitDelayArray[index] : 0;
  if (!(delay > 0)) return delayed;
  // The start must be taken before the loop below shifts the hit times.
  AnimHitTime = hitDelayStart_ = delayed.HitTimeArray[index];
  hitDelayEnd_ = hitDelayStart_ + delay;
  for (double& time : delayed.HitTimeArray.Edit()) time += delay;
  delayed.AttackHoldDuration += delay;
  delayed.MoveHoldDuration += delay;
  delayed.SkillLength += delay;
  return delayed;
}

bool SkillInstance::IsInAreaOfSkill(GameCommon::Battle::HitInfo area, Util::Vec2 targetPos, double targetRadius) {
  std::string_view shape = area.areaType;
  // The rules get the shape without its ending, so "circledir" is tested as "circle". The area is
  // passed by value, which leaves the caller's untouched.
  if (shape.ends_with("dir")) shape.remove_suffix(3);
  area.areaType = shape;
  return GameCommon::Battle::IsInAreaOfSkill(area, targetPos, targetRadius);
}

bool SkillUsage::IsSkillCancelable(Ptr<SkillInstance> skill) {
  if (!skill) {
    Error("IsSkillCancelable", "param is null");
    return false;
  }
  if (skill->ChannelingData) {
    using enum GameCommon::ChannelingData::EChannelingActiveType;
    // LoopInterval is multiplied by Interval, which starts at 0, so a channelled skill isn't
    // cancelable until Interval has been set.
    return skill->ChannelingData->ChannelingActiveType != repeatwait && skill->LoopInterval() > 0;
  }
  return skill->ChargeData && !skill->ChargeData->StartTimesByLevelOfCharge.empty();
}

Ref<SkillInstance> SkillFactory::CreateInstance(int32_t skillId, int32_t handle) {
  if (const auto row = GetClass("Skill", skillId)) return Ref<SkillInstance>::New(row, handle);
  Error("SkillFactory", "not found skill : {0}", skillId);
  return nullptr;
}
Ref<SkillInstance> SkillFactory::CreateInstance(const Str& name, int32_t handle) {
  if (const auto row = GetClass("Skill", name)) return Ref<SkillInstance>::New(row, handle);
  Error("SkillFactory", "not found skill : {0}", name);
  return nullptr;
}

}  // namespace ClientLib
