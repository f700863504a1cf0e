/*
 * Turns rows of skill tables into plain records, and names of curves into values. The constructors
 * read their columns once, so later use needs no row except the skill's own, which
 * SkillActivateInfo keeps. CalcDisp and the two Convert functions are independent of the records
 * and hold no state.
 */
#include "rules/GameCommon/SkillData.h"

#include <cmath>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/StringParserNew.h"

namespace GameCommon {

MovementData::MovementData(const IES::IPropertyView& skill)
    : MoveAfterDelay(skill.GetOrDefault("MoveAfterDelay")),
      MoveDistDuration(skill.GetOrDefault("MoveDistDuration")),
      MoveDistVector(GetVec3(skill, "MoveDistVector")),
      EasingType(skill.GetEnumOrDefault("EasingType", Util::EasingType::Linear)),
      EasingFlag(skill.GetEnumOrDefault("EasingFlag", Util::EasingFlag::In)) {}

ChargeData::ChargeData(const IES::IPropertyView& skill)
    : StartTimesByLevelOfCharge(GetDoubleArray(skill, "StartTimesByLevelOfCharge")), ChargeCountOnShot(skill.GetInt("ChargeCountOnShot")) {}

ChannelingData::ChannelingData(const IES::IPropertyView& skill)
    : AutoAlignLimitAngle(skill.GetOrDefault("AutoAlignLimitAngle")),
      ChannelingType(skill.GetEnumOrDefault("ChannelingType", EChannelingType::none, true)),
      ChannelingActiveType(skill.GetEnumOrDefault("ChannelingActiveType", EChannelingActiveType::repeat, true)) {}

// SkillName is looked up in the table "Skill" at once. Conditions that pair a text with a number
// are parsed here, so that later checks needn't read the column again. Activated isn't in the row:
// it keeps its initial value until SkillSlots::Update sets it.
SkillActivateInfo::SkillActivateInfo(const IES::IESClass& slot)
    : KeyBinding(slot.GetEnumOrDefault("KeyBinding", ButtonType::None)),
      SkillClass(IES::IESTableManager::GetClass("Skill", slot.GetStringOrDefault("SkillName"))),
      UnlockJobLevel(slot.GetIntOrDefault("UnlockJobLv")),
      PreActionCondition(Util::StringParserNew::ToStringDouble(slot.GetStringOrDefault("ActivateCondition_PreAction"))),
      HpPercentageCondition(Util::StringParserNew::ToStringDouble(slot.GetStringOrDefault("ActivateCondition_HP"))),
      MpPercentageCondition(Util::StringParserNew::ToStringDouble(slot.GetStringOrDefault("ActivateCondition_MP"))),
      HasBuff(slot.GetStringOrDefault("ActivateCondition_HasBuff")),
      HasStackBuff(Util::StringParserNew::ToStringInt(slot.GetStringOrDefault("ActivateCondition_HasStackBuff"))),
      TargetHasBuff(slot.GetStringOrDefault("ActivateCondition_TargetHasBuff")),
      ViewStackBuffName(Util::StringParserNew::ToStringInt(slot.GetStringOrDefault("ViewStackBuffName"))) {}

// Names must match exactly, case included. Sin runs a whole wave and SinHalf half of one: at t =
// 0.5 they give about 0 and 1. The cosines begin at 1 rather than 0, so the object starts out
// displaced.
double SkillObjectHelper::CalcDisp(double t, std::string_view funcName) {
  if (funcName == "Linear") return t;
  if (funcName == "Sin") return std::sin(2 * M_PI * t);
  if (funcName == "SinHalf") return std::sin(M_PI * t);
  if (funcName == "Cos") return std::cos(2 * M_PI * t);
  if (funcName == "CosHalf") return std::cos(M_PI * t);
  return 0;
}

EasingFunc EasingFuncConvert::Convert(std::string_view text) {
  const auto* member = EnumInfoOf<EasingFunc>().Find(text);
  return member ? static_cast<EasingFunc>(member->Value) : EasingFunc::Linear;
}

Str EasingFuncConvert::Convert(EasingFunc value) {
  const auto* member = EnumInfoOf<EasingFunc>().Find(static_cast<int64_t>(value));
  return member ? member->Name : "Linear";
}

}  // namespace GameCommon
