// Requests to warp: within the map, to a zone, to a point of the table "Warp", to a discovered statue.
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Vec3.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Requests/ClientPacketDispatcher.h"
#include "zone/Scripting/ScriptUtil.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using Logger::Log::Warn;
using ScriptLib::Util::WarpDestPlayAni;

static constexpr char kLogger[] = "ClientPacketDispatcher";

// False in a dungeon, which no warp leaves, nor leads to another place in it.
static bool IsOnField(Ptr<FieldObject> player, std::string_view loggerName = kLogger) {
  // Without a player or a map the result is false too, but silently; only an instance zone is
  // logged. A true result therefore also tells callers that Player() and its map exist.
  const auto map = player ? player->CurrentMap() : nullptr;
  if (map && map->IsInstanceZone()) Error(loggerName, "Can't warp in Instance Zone");
  return map && !map->IsInstanceZone();
}

// Turns the x axis by the angle, so 0 gives (1, 0). Rotation keeps the length, so the result is a
// unit vector.
static Vec2 LookOf(double degrees) { return Vec2(1, 0).RotateAngle(degrees); }

// Moves the player to a position and look direction that both come from the packet. No zone is
// named, unlike in the handlers below.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_WARPDEST& request) {
  if (!IsOnField(Player(), "Client_Dispatcher")) return;
  WarpDestMessage warp;
  warp.x = request.x;
  warp.y = request.y;
  warp.lookX = request.lookX;
  warp.lookY = request.lookY;
  Player()->Warp(&warp);
}

// Position and direction come from the packet, but the zone must exist in the table and is passed
// on by its class name.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_WARP& request) {
  if (!IsOnField(Player())) return;
  const auto zone = GetClass("Zone", request.ZoneTableClassId);
  if (!zone) return Error(kLogger, "not found zone data : {0}", request.ZoneTableClassId);
  WarpDestPlayAni(*Player(), {request.PosX, request.PosY}, {request.DirX, request.DirY}, request.UseAni, false, false, zone->ClassName());
}

// The client names only a row and the animation; position, direction and zone are read from the
// table.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_POINT_WARP& request) {
  if (!IsOnField(Player())) return;
  const auto warp = GetClass("Warp", request.WarpTableClassId);
  if (!warp) return Error(kLogger, "not found warp data : {0}", request.WarpTableClassId);
  WarpDestPlayAni(*Player(), GetVec2(*warp, "DestPos"), LookOf(warp->GetOrDefault("DestDir")), request.UseAni, false, false,
                  warp->GetStringOrDefault("DestZone"));
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_STATUE_WARP& request) {
  constexpr char kName[] = "OnPacketReceive(PKS_CZ_STATUE_WARP)";
  if (request.StatueClassId == 0) return Error(kName, "statusClassName is null");
  const auto player = Player();
  if (!player) return Warn(kName, "player is null");
  // With player and map both tested by now, IsOnField can fail only for an instance zone, which it
  // logs itself.
  if (!player->CurrentMap()) return Warn(kName, "currentMap is null");
  if (!IsOnField(player)) return;
  const auto statue = GetClass("StaticNpc", request.StatueClassId);
  if (!statue) return Error(kLogger, "PKS_CZ_STATUE_WARP error - not found statue in table : {0}", request.StatueClassId);
  auto wiki = player->PlayWiki();
  // The statue must be in the player's own wiki, which is searched by class name and not by the id
  // from the packet.
  if (!wiki || !wiki->IsFind(PlayWikiMsg::WarpStatueWiki, statue->ClassName()))
    return Error(kLogger, "PKS_CZ_STATUE_WARP error - not found statue in wiki '{0}' ever", request.StatueClassId);
  const Str zoneName = statue->GetStringOrDefault("Zone");
  // The player arrives at the zone's default position, not beside the statue. XZ() keeps the two
  // ground coordinates of the 3D point and drops the height.
  if (const auto zone = GetClass("Zone", zoneName))
    WarpDestPlayAni(*player, GetVec3(*zone, "DefaultPos").XZ(), LookOf(zone->GetOrDefault("DefaultDir")), request.UseAni, true, true,
                    zoneName);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
