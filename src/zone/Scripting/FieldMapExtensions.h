// Adds objects of every kind to maps, and counts the phases that lead to a map's field boss.
#pragma once

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::FieldMapExtensions {

// These queue the object for the end of the map's frame. A closing map refuses it, and logs that; the caller
// gets the object in any case. Without a row or an engine they throw InvalidOperationError.

// Null, and an error in the log, for a place off the mesh.
Ptr<FieldObject> AddFieldObject(FieldMap& map, std::string_view typeName, Ptr<IESClass> baseClass, const PosInfo& startPos,
                                Ptr<FOCreationSettings> settings = {});
// An item on the ground.
Ptr<FieldObject> AddFieldItem(FieldMap& map, int32_t itemClassId, Vec2 position);
// Null, and an error in the log, if there is no such skill object.
Ptr<FieldObject> AddFieldSkill(FieldMap& map, Ptr<FieldObject> owner, const SkillData& skillData, std::string_view skillObjectClassName,
                               const Ref<SkillUseInfo>& sui);

// Special monsters (SPK): enough of them killed, or resources collected, begin the next phase. All this stands in the
// map's FieldBossInfo and, for the clients, in properties of the same names.
void AddSPKPacketProperty(FieldMap& map);
// `notice` tells all players on the map, unless it is the last phase.
void SetSPKPhase(FieldMap& map, int32_t phase, bool notice);
void ResetSPKPhase(FieldMap& map);
// Starts the next phase if the count is reached.
void NextSPKPhase(FieldMap& map);
void SetSPKCount(FieldMap& map, int32_t count);
void SetSPKMaxCount(FieldMap& map, int32_t maxCount);
void SetSPKLastGenTime(FieldMap& map);
// Sets the time of the last kill to `reduce` seconds ago.
void SetSPKLastKillTime(FieldMap& map, double reduce);
// Counts a killed NPC or a collected resource. False if the map doesn't count such objects; always false in the client.
bool SetSPKCount(FieldMap& map, FieldObject& fo);

}  // namespace ZoneServerLib::FieldMapExtensions
