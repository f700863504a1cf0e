// Adds objects of every kind to maps, and counts the phases that lead to a map's field boss.
#pragma once

#include <optional>

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::FieldMapExtensions {

// One of a few random places in the circle: the first with enough room around it, else the one with the most. Room is the distance to
// whoever is alive and `counts`. None if the mesh has no such place.
std::optional<PathFinder::NavigationPoint> FindFreePoint(FieldMap& map, const PathFinder::NavigationPoint& center, double radius,
                                                         double enoughRoom, const Func<bool(FieldObject&)>& counts = {});
// For one who comes up there: not in another monster, as long as there is room.
std::optional<PathFinder::NavigationPoint> FindMonsterPlace(FieldMap& map, Vec2 center, double radius);

// Where a follower comes to rest: at the wanted place, or beside its leader where it is in nobody's way. The follower may not exist yet,
// and the leader may be on his way to another place.
PathFinder::NavigationPoint FindRestPlace(FieldObject& leader, Ptr<FieldObject> follower, Vec2 wanted,
                                          std::optional<Vec2> leaderPlace = {});
bool IsInTheWay(FieldObject& leader, FieldObject& follower);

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
