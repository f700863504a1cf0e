// Questions about the field objects in view. Where one of several is asked for, it is the one that came first.
#pragma once

#include <vector>

#include "client/Session/Client.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

// All that live but the player's own, warps and dropped items.
std::vector<Ptr<FieldObject>> GetAvailableFieldObjects(const Client& client);
// Living ones that reach into the circle and whose relation to the player a row of "RelationGroup" allows.
Ptr<FieldObject> GetAliveFieldObjByRelation(const Client& client, Util::Vec2 center, const Str& relation, double range);
std::vector<Ptr<FieldObject>> GetAliveFieldObjsByRelation(const Client& client, Util::Vec2 center, const Str& relation, double range);
// An object that has the target as its aggro target.
Ptr<FieldObject> GetFieldObjectHavingAggro(const Client& client, int32_t aggroTargetHandle);
Ptr<FieldObject> FindStaticNpc(const Client& client, int32_t classId);

}  // namespace ClientLib
