// How objects of every kind come onto maps.
#pragma once

#include "base/Ref.h"
#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::FieldMapExtensions {

// These queue the object for the end of the map's frame. A map that is closing refuses it, which the log says; the caller
// gets it all the same. Without a row or an engine they throw InvalidOperationError.

// Null, and an error in the log, for a place off the mesh.
Ptr<IFieldObject> AddFieldObject(IFieldMap& map, std::string_view typeName, Ptr<IESClass> baseClass, const PosInfo& startPos,
                                 Ptr<FOCreationSettings> settings = {});
// An item on the ground.
Ptr<IFieldObject> AddFieldItem(IFieldMap& map, int32_t itemClassId, Vec2 position);
// Null, and an error in the log, if there is no such skill object.
Ptr<IFieldObject> AddFieldSkill(IFieldMap& map, Ptr<IFieldObject> owner, Ptr<ISkillData> skillData, std::string_view skillObjectClassName,
                                const Ref<SkillUseInfo>& sui);

}  // namespace ZoneServerLib::FieldMapExtensions
