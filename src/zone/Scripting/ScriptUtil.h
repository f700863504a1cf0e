// Helpers of scripts: new objects for a map, and warps of players.
#pragma once

#include "base/Dict.h"
#include "base/Str.h"
#include "base/Sym.h"
#include "data/IES/IESProperty.h"
#include "foundation/Util/Vec2.h"
#include "wire/Packet/Message/World.h"
#include "zone/Fwd.h"

namespace ScriptLib::Util {

using ZoneServerLib::FieldMap;
using ZoneServerLib::FieldObject;
using ZoneServerLib::Vec2;
using Properties = Dict<Sym, IES::IESProperty>;

// New objects, as near to the position as the mesh allows. Null, and a line in the log, if there is no such row or place.
// Angles are in degrees.

// The properties are set before the NPC's script begins. ArgumentError for a property that CreateNPC itself sets.
Ptr<FieldObject> CreateNPC(FieldMap& currentMap, std::string_view monsterName, Vec2 position, double genAngle, double level,
                           const Properties& additionalProps = {});
// The NPC's owner is the master, unless the properties name another one.
Ptr<FieldObject> CreateNPC(FieldObject& master, FieldMap& currentMap, std::string_view monsterName, Vec2 position, double genAngle,
                           double level, Properties additionalProps = {});
// InvalidOperationError if there is no such row.
Ptr<FieldObject> CreateStaticNPC(FieldMap& currentMap, std::string_view npcClassName, Vec2 position, double genAngle);
// A fellow that the player has for the time of an event.
Ptr<FieldObject> CreateEventFellowNpc(FieldObject& pc, std::string_view className, int32_t level, int32_t rank, Vec2 position,
                                      int32_t baseResurrectionCoolDown);
// The minions of a minion get its own master.
void CreateMinionNPC(FieldObject& summoner, std::string_view className, Vec2 position, double angle, double level);
Ptr<FieldObject> CreateFieldItem(Ptr<FieldMap> currentMap, std::string_view itemClassName, Vec2 position);

// Moves the object within its map.
void WarpDest(Ptr<FieldObject> fo, Vec2 position, Vec2 lookDir);
struct WarpOptions {
  bool stopAuto = true;  // ends the player's automatic play
  bool playAni = false;
};
// Moves the player to a place in a zone. Does nothing if there is no such zone, or for a player without a client.
void Warp(FieldObject& pc, std::string_view zoneName, Vec2 destPos, Vec2 lookDir, WarpOptions options = {});
// With `useAni` the player uses the skill "Warp_Start", which leads to the warp.
void WarpDestPlayAni(FieldObject& pc, Vec2 destPos, Vec2 lookDir, bool useAni, bool costMoney, bool isStatue, std::string_view destZone);
// Warps once the service has taken the price. Another request is refused until then.
void WarpStatueByWeb(Ptr<FieldObject> pc, std::string_view zoneName, Vec2 destPos, Vec2 lookDir, bool playAni);
void WarpStatueByWeb(Ptr<FieldObject> pc, int32_t zoneId, Vec2 destPos, Vec2 lookDir, bool playAni);
// Sends the player the result of its warp.
void WarpMessage(Ptr<FieldObject> pc, Packet::Message::PKS_ZC_FIELDOBJECT_WARP::RESULT result, bool playAni, int32_t destZone);

}  // namespace ScriptLib::Util
