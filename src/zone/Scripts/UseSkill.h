// Skill objects that buffs and abilities make for a character, with the numbers that the
// rows of the skill and of the object say.
#pragma once

#include "base/Ref.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

// Values that replace those of the rows; null for no change.
struct Changes {
  const SkillPropertyInfo* Numbers = nullptr;
  const SkillUseInfo* Use = nullptr;
};

// Uses the skill object on a target, from one object towards another, or at a place.
void UseSkillExistTarget(Ptr<FieldObject> user, Ptr<FieldObject> mainTarget, std::string_view skillName, std::string_view skillObjectName,
                         const Changes& changes = {});
void UseProjectileSkillOnTarget(Ptr<FieldObject> user, Ptr<FieldObject> startObject, Ptr<FieldObject> target, std::string_view skillName,
                                std::string_view skillObjectName, const Changes& changes = {});
void UseSkillGroundPos(Ptr<FieldObject> user, Vec2 position, std::string_view skillName, std::string_view skillObjectName,
                       const Changes& changes = {});

// Null if the owner isn't on a map.
Ptr<FieldObject> AddFieldSkill(Ptr<FieldObject> owner, std::string_view skillName, const Ref<SkillPropertyInfo>& numbers,
                                std::string_view skillObjectName, const Ref<SkillUseInfo>& use);

}  // namespace ZoneServerLib::Scripting
