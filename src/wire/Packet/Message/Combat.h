// Use of skills, damage, and the objects that skills create.
#pragma once

#include <optional>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// Uses a skill. Its active condition decides whether the direction, the target or the ground position counts.
struct PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY : PKS_BASE {
  float dx{}, dy{};
  int32_t mainTargetHandle{}, skillHandle{};
  float skillPosX{}, skillPosY{}, PlayerPosX{}, PlayerPosY{};
  FIELDS(dx, dy, mainTargetHandle, skillHandle, skillPosX, skillPosY, PlayerPosX, PlayerPosY)
};

struct PKS_CZ_FIELDOBJECT_CANCEL_SKILL : PKS_BASE {
  int32_t handleOfSkillToCancel{};
  FIELDS(handleOfSkillToCancel)
};

struct PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED : PKS_BASE {
  int32_t handleOfChaseTarget{};
  FIELDS(handleOfChaseTarget)
};

struct PKS_CZ_FIELDOBJECT_CHEER_REQUEST : PKS_BASE {
  int32_t TargetHandle{}, CheerClassId{};
  FIELDS(TargetHandle, CheerClassId)
};

struct PKS_ZC_FIELDOBJECT_CHEER_RESULT : PKS_BASE {
  ENUM(ResultCode, int32_t, Success, Invalid_Target, Failed);
  ResultCode Result{};
  FIELDS(Result)
};

// Of an object in the state ATTACK. skillLength: seconds of the current animation event; targetHandle: the object that it chases.
struct PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK : PKS_BASE {
  int32_t skillId{}, skillAnimId{};
  float skillLength{}, skillPosX{}, skillPosY{};
  int32_t skillTargetHandle{}, targetHandle{}, casterState{};
  bool isCurrSkillNull{};
  float LookDirX{}, LookDirY{};
  FIELDS(skillId, skillAnimId, skillLength, skillPosX, skillPosY, skillTargetHandle, targetHandle, casterState, isCurrSkillNull, LookDirX,
         LookDirY)
};

struct PKS_ZC_FIELDOBJECT_BATTLE_ACTIVE : PKS_BASE {
  bool IsBattle{};
  FIELDS(IsBattle)
};

// For debugging: the object's enemies, each with its aggro.
struct PKS_ZC_FIELDOBJECT_AGGRO_TABLE : PKS_BASE {
  int32_t Handle{};
  Dict<int32_t, double> AggroTable;
  FIELDS(Handle, AggroTable)
};

// One damage, heal or change of mana. hitType: HitType flags. The object loses damage and the sum of ExtraDamages.
struct PKS_ZC_FIELDOBJECT_DAMAGE : PKS_BASE {
  int32_t attackerHandle{}, mainTargetHandle{};
  double timestamp{};
  int32_t damage{}, subdamage{}, hitType{};
  double damageBoost{};
  int32_t SkillobjectEventClassId{};
  bool BoostConditionActive{};
  Seq<int32_t> ExtraDamages;
  FIELDS(attackerHandle, mainTargetHandle, timestamp, damage, subdamage, hitType, damageBoost, SkillobjectEventClassId,
         BoostConditionActive, ExtraDamages)
  Ref<PKS_BASE> Clone() override;
};

struct PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILURE, INVALID, FAILED_NO_INSTANCE, FAILED_NOT_CANCELABLE, FAILED_REST_COOLDOWN, FAILED_NOT_CHANGEABLE,
       FAILED_NOT_TARGETED, FAILED_NOT_SLOT);
  int32_t skillHandle{};
  RESULT result{};
  int32_t SkillClassId{};
  FIELDS(skillHandle, result, SkillClassId)
};

// The skill object hit somebody: the caster's animation shows its hit delay.
struct PKS_ZC_FIELDOBJECT_ATTACK_HIT : PKS_BASE {
  int32_t handle{}, createIndex{}, CasterState{};
  FIELDS(handle, createIndex, CasterState)
};

// sx, sy: start; gx, gy: aimed at on the ground; firedAngle: radians from the +x axis, anticlockwise.
struct PKS_ZC_SKILLOBJECT_SPAWNED : PKS_BASE {
  int32_t handle{}, ownerHandle{}, targetHandle{};
  float sx{}, sy{};
  std::optional<float> gx, gy;
  float firedAngle{};
  int32_t classId{};
  double timestamp{}, remainLifeTime{};
  int32_t SkillDataClassId{};
  FIELDS(handle, ownerHandle, targetHandle, sx, sy, gx, gy, firedAngle, classId, timestamp, remainLifeTime, SkillDataClassId)
};

struct PKS_ZC_SKILLOBJECT_DESPAWNED : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

// Shows where a skill object will hit in HitTime seconds. SkillObjKey: "{skill handle}_{CreateIndex}".
struct PKS_CC_SKILL_AREA_SHOW : PKS_BASE {
  int32_t OwnerHandle{};
  Str AreaShape;
  float AreaMin{}, AreaMax{}, AreaOffset{}, AreaWidth{}, AreaAngle{}, HitTime{};
  double AreaPosX{}, AreaPosY{};
  Str SkillObjKey;
  int32_t CreateIndex{};
  FIELDS(OwnerHandle, AreaShape, AreaMin, AreaMax, AreaOffset, AreaWidth, AreaAngle, HitTime, AreaPosX, AreaPosY, SkillObjKey, CreateIndex)
};

struct PKS_CC_SKILL_RANGE_SHOW : PKS_BASE {
  int32_t SkillClassId{};
  FIELDS(SkillClassId)
};

struct PKS_CC_SKILL_RANGE_HIDE : PKS_BASE {
  int32_t SkillClassId{};
  FIELDS(SkillClassId)
};

}  // namespace Packet::Message
