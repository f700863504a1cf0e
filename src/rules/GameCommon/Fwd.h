// Declares this folder's enumerations and types.
#pragma once

#include <cstdint>

namespace GameCommon {

// These declarations let headers use the enumerations without their member lists. Each underlying
// type must be the same as in the ENUM in Idspace.h or Enums.h, or the code doesn't compile where
// both are included. Whoever needs a member by name has to include the defining header.
enum class EIdspace : uint8_t;
enum class EPropId : uint16_t;
enum class ACTIONFSMSTATE : int32_t;
enum class HitType : int32_t;
enum class Relation : int32_t;
enum class ButtonType : int32_t;
enum class ESkillType : int32_t;
enum class CasterState : int32_t;
enum class UseSkillResult : int32_t;
enum class SkillUsageMessageType : int32_t;
enum class ECooldownActivateType : int32_t;
enum class EAnimEventType : int32_t;
enum class AreaShape : int32_t;
enum class HitCheckCondition : int32_t;
enum class DIR : int32_t;
enum class EBuffType : int32_t;
enum class BuffHidingType : int32_t;
enum class ERace : int32_t;
enum class EMonGrade : int32_t;
enum class MongenType : int32_t;
enum class FieldMapType : int32_t;
enum class DialogSelectType : int32_t;
enum class EquipResponse : int32_t;
enum class ItemUseResponse : int32_t;
enum class EasingFunc : int32_t;
enum class CurrentServerMode : int32_t;
enum class EDamageType : int32_t;
enum class ESkillAttribute : int32_t;
enum class EWeaponAttribute : int32_t;
enum class EdefenderAttribute : int32_t;

}  // namespace GameCommon
