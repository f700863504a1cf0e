// Contributions to the damage that an NPC took, and warps.
#pragma once

#include <utility>

#include "base/Seq.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts::FieldObjectExtensions {

// Only NPCs keep contributions. A fellow's damage counts for its employer.
void AddContribution(Ptr<FieldObject> self, Ptr<FieldObject> fo, double damage);
// Forgets the contributors that are no longer on the map.
void RemoveContribution(FieldObject& self);
// Handles with their damage, the largest first.
Seq<std::pair<int32_t, int32_t>> GetContributionOrderByDescending(FieldObject& self);

// Moves the object off the mesh, behind a faded screen, past the target that the message names.
void Warp(FieldObject& fo, bool offmesh, Vec2 dest, Vec2 look, const WarpDestMessage& message);

}  // namespace ZoneServerLib::Contracts::FieldObjectExtensions
