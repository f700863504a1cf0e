// The small enumerations of the contracts.
#pragma once

#include "base/Enum.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

// The kinds of objects on a map. An object can be several at once.
ENUM(EFOTag, int32_t, PC = 1, FieldChar, Npc, Resource, StaticNpc, Warp, FieldItem, FieldSkill, Fellow, FollowNpc);

// The progress of a client's entry into the zone.
ENUM(ClientState, uint16_t, Incomplete, Loading, Completed, NotifyLeave, Closing, Closed);

// How a player enters a zone.
ENUM(EnterZoneType, int32_t, Barrack, ReEnter, Instance, Move, Cheat, Warp, WarpStatue, Direct, Undefine);

// Ready takes requests; Closing still does, with a warning; Closed only finishes those that it has.
ENUM(PersistencyStatus, int32_t, Ready, Closing, Closed);

ENUM(MovementRequestType, int32_t, None, Dir, Dest);
ENUM(MoveRequestResult, int32_t, RequestInvalid = -1, NoNeedToMove, CannotMove, Moving);

// Compares a ratio of HP or MP in an NPC's conditions for a skill. A misspelt sign in the data is read as none.
ENUM(ConditionSign, int32_t, none, lt, gt, le, ge, eq, ne);

// How a monster generator picks the next anchor: in turn or at random.
ENUM(AnchorSelection, int32_t, Rotate, Randomize);

}  // namespace ZoneServerLib::Contracts

namespace ZoneServerLib::Messages {
ENUM(ReferenceFieldObjectType, int32_t, Skill, SummonFieldObject);
}

namespace ZoneServerLib::Scripting {
ENUM(DungeonClearReason, int32_t, TimeOver, PlayerDead, BossKill, Normal);
}
