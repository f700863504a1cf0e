// Moves, charges and channelling of skills, from their rows, and records about their use.
#pragma once

#include "base/Enum.h"
#include "base/Ptr.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "foundation/Util/Easing.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"

namespace GameCommon {

// How the skill moves its user. Times are in seconds.
struct MovementData {
  ENUM(MovementType, int32_t, None, Start, Update);

  double MoveAfterDelay, MoveDistDuration;
  Util::Vec3 MoveDistVector;
  Util::EasingType EasingType;
  Util::EasingFlag EasingFlag;

  explicit MovementData(const IES::IPropertyView& skill);
};

struct ChargeData {
  Seq<double> StartTimesByLevelOfCharge;
  double ChargeCountOnShot;

  explicit ChargeData(const IES::IPropertyView& skill);
};

struct ChannelingData {
  ENUM(EChannelingType, int32_t, none, moving, direction, autotarget);
  ENUM(EChannelingActiveType, int32_t, repeat, repeatwait, repeatnopressed, hold, holdnopressed);

  double AutoAlignLimitAngle;
  EChannelingType ChannelingType;
  EChannelingActiveType ChannelingActiveType;

  explicit ChannelingData(const IES::IPropertyView& skill);
};

// The times of one action's animation, in seconds.
struct AnimEvent {
  EAnimEventType AnimEventType = EAnimEventType::None;
  Str AnimIdspace = "";  // the table that the animation's row is from
  // How long no new attack, move or jump breaks the action off.
  double AttackHoldDuration = 0, MoveHoldDuration = 0, JumpHoldDuration = 0;
  double AnimLength = 0, SkillLength = 0;
  Seq<double> HitTimeArray{empty}, HitDelayArray{empty};
};

// A row of the table SkillSlot: the skill for a button, from which job level on and when.
struct SkillActivateInfo {
  ENUM(Status, int32_t, Locked, Activated, Deactivated);

  SkillActivateInfo() = default;
  // Without a SkillClass if there is no such skill.
  explicit SkillActivateInfo(const IES::IESClass& slot);

  ButtonType KeyBinding{};
  Ptr<IES::IESClass> SkillClass;
  int32_t UnlockJobLevel = 0;
  Status Activated{};
  std::pair<Str, double> PreActionCondition, HpPercentageCondition, MpPercentageCondition;
  Str HasBuff;
  std::pair<Str, int32_t> HasStackBuff;
  Str TargetHasBuff;
  std::pair<Str, int32_t> ViewStackBuffName;
};

// How a skill object is displaced at a part of its way, 0 to 1. The names are those of EasingFunc; 0 for any other.
namespace SkillObjectHelper {
double CalcDisp(double t, std::string_view funcName);
}

// Linear for what is unknown.
namespace EasingFuncConvert {
EasingFunc Convert(std::string_view text);
Str Convert(EasingFunc value);
}  // namespace EasingFuncConvert

// How a character looks.
struct EquippedItemInfo {
  int32_t ClassId = 0, Slot = 0;
};
struct FieldObjectModelInfo {
  Str Customize;
  int32_t Gender = 0, JobClassId = 0, StanceClassId = 0;
  Seq<EquippedItemInfo> EquippedItems;
};

}  // namespace GameCommon
