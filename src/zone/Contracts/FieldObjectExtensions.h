// Who did how much damage to an NPC, and warps.
#pragma once

#include <utility>

#include "base/Seq.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts::FieldObjectExtensions {

// Only NPCs keep count. What a fellow does counts for its employer.
void AddContribution(Ptr<FieldObject> self, Ptr<FieldObject> fo, double damage);
// Forgets those who are no longer on the map.
void RemoveContribution(FieldObject& self);
// Handles with their damage, the largest first.
Seq<std::pair<int32_t, int32_t>> GetContributionOrderByDescending(FieldObject& self);

// Off the mesh, behind a faded screen, past the target that the message names.
void Warp(FieldObject& fo, bool offmesh, Vec2 dest, Vec2 look, const WarpDestMessage& message);

}  // namespace ZoneServerLib::Contracts::FieldObjectExtensions
