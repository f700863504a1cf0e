/*
 * Puts NPCs, minions, fellows and items on a map for scripts, and moves players within a map or
 * between zones. The creators turn a class name into a table row and a position into a place on
 * the map, then pass both to the map, often with properties that must be there from the start. A
 * player's warp goes straight to its client, through the skill "Warp_Start", or through a paid
 * request whose answer comes later. While that request runs, a flag on the player keeps out a
 * second one, and failures go back to the player through WarpMessage.
 */
#include "zone/Scripting/ScriptUtil.h"

#include <cmath>

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "services/WebGameService/Commands.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Requests/Trade.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ScriptLib::Util {

using namespace ZoneServerLib;
using FieldMapExtensions::AddFieldObject;
using IES::PropertyDictionaryView;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using Logger::Log::Warn;
using PathFinder::NavigationPoint;
using WarpResult = Packet::Message::PKS_ZC_FIELDOBJECT_WARP::RESULT;

static constexpr std::string_view kLogger = "ZonServerLib";
// The last flag is true from the sending of a statue warp's request until its answer is handled,
// so it marks a payment under way and not one that is made.
static const Sym kHandleOfSummoner{"HandleOfSummoner"}, kOwnerHandle{"OwnerHandle"}, kOwnerFaction{"OwnerFaction"},
    kIsWarpPaid{"IsStatueWarpUnderWay"};

// New objects.

Ptr<FieldObject> CreateNPC(FieldMap& currentMap, std::string_view monsterName, Vec2 position, double genAngle, double level,
                           const Properties& additionalProps) {
  // A point that is found but has no valid polygon is refused as well, since the polygon's id
  // becomes a property of the NPC below.
  NavigationPoint place;
  if (!currentMap.CalcNearNavPoint({position, 0}, place) || place.HasInvalidPolyId()) {
    Warn(kLogger, "Invalid position when CreateNPC()");
    return nullptr;
  }
  const auto row = GetClass("Npc", monsterName);
  if (!row) {
    Error(kLogger, "Not Found Npc when CreateNPC() {0}", monsterName);
    return nullptr;
  }
  PropertyDictionaryView early{{"Level", level},
                               {"GenPos3dX", place.Point.X},
                               {"GenPos3dY", place.Point.Y},
                               {"GenPos3dZ", place.Point.Z},
                               {"GenPosPolyId", place.PolyId}};
  for (const auto& [name, value] : additionalProps) early.Add(name, value);
  FOCreationSettings settings;
  // The settings hold a pointer to the local `early`, so the dictionary must be complete and still
  // alive when AddFieldObject runs.
  settings.OverridingPropertiesEarly = &early;
  // The summoner may come from the caller's own properties or from the overload with a master. A
  // handle of 0 means that there is none, and the owner stays unset.
  if (const int32_t summoner = early.GetIntOrDefault(kHandleOfSummoner)) settings.Owner = currentMap.GetFieldObject(summoner);
  return AddFieldObject(currentMap, "Npc", row, {place, genAngle}, &settings);
}

Ptr<FieldObject> CreateNPC(FieldObject& master, FieldMap& currentMap, std::string_view monsterName, Vec2 position, double genAngle,
                           double level, Properties additionalProps) {
  // A caller that names a summoner keeps both its handle and its faction settings, and the master
  // is then not used at all. The dictionary is a copy, so the additions don't reach the caller's
  // own.
  if (!additionalProps.contains(kHandleOfSummoner)) {
    additionalProps.Add(kHandleOfSummoner, master.Handle());
    additionalProps.Set(kOwnerFaction, master.Faction());
  }
  return CreateNPC(currentMap, monsterName, position, genAngle, level, additionalProps);
}

Ptr<FieldObject> CreateStaticNPC(FieldMap& currentMap, std::string_view npcClassName, Vec2 position, double genAngle) {
  NavigationPoint place;
  currentMap.CalcNearNavPoint({position, 0}, place);
  return AddFieldObject(currentMap, "StaticNpc", GetClass("StaticNpc", npcClassName), {place, genAngle});
}

Ptr<FieldObject> CreateEventFellowNpc(FieldObject& pc, std::string_view className, int32_t level, int32_t rank, Vec2 position,
                                      int32_t baseResurrectionCoolDown) {
  constexpr double kRadius = 2.5;
  FieldMap& map = *pc.CurrentMap();
  const Vec2 look = pc.LookDirection();
  PosInfo place;
  // The fellow looks the same way as the player: a look direction of (0, 1) gives 90 degrees.
  place.angle = ToInt(::Util::MATH::RadianToAngle(std::atan2(look.Y, look.X)));
  // If no free point turns up within the radius, the fellow is put on the exact position, so a
  // crowded place doesn't stop its creation.
  if (!map.FindRandomPointAroundCircle({position, 0}, kRadius, place.pos)) place.pos = {position, 0};
  PropertyDictionaryView early{
      {"Level", level}, {"Rank", rank}, {"HandleOfEmployer", pc.Handle()}, {"BaseResurrectionCoolDown", baseResurrectionCoolDown}};
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &early;
  return AddFieldObject(map, "Npc", GetClass("Npc", className), place, &settings);
}

void CreateMinionNPC(FieldObject& summoner, std::string_view className, Vec2 position, double angle, double level) {
  const auto minion = CreateNPC(summoner, *summoner.CurrentMap(), className, position, angle, level);
  if (!minion) return;
  // OwnerHandle names the head of the chain, while HandleOfSummoner names the direct summoner. If
  // player 7 summons minion 12 and that one summons 15, then 15 gets OwnerHandle 7 but keeps
  // HandleOfSummoner 12. The tag set at the end is what makes a minion's own summons take this
  // first branch.
  if (summoner.HasTag("Minion")) {
    for (const Sym name : {kOwnerHandle, kOwnerFaction}) minion->Set(name, summoner.GetStringOrDefault(name));
  } else {
    minion->Set(kOwnerHandle, summoner.Handle());
    minion->Set(kOwnerFaction, summoner.Faction());
  }
  minion->AddTag("Minion");
}

Ptr<FieldObject> CreateFieldItem(Ptr<FieldMap> currentMap, std::string_view itemClassName, Vec2 position) {
  const auto row = GetClass("Item", itemClassName);
  return row && currentMap ? FieldMapExtensions::AddFieldItem(*currentMap, row->ClassId(), position) : nullptr;
}

// Warps.

void WarpDest(Ptr<FieldObject> fo, Vec2 position, Vec2 lookDir) {
  if (!fo) return;
  WarpDestMessage message;
  message.x = position.X;
  message.y = position.Y;
  message.lookX = lookDir.X;
  message.lookY = lookDir.Y;
  fo->Warp(&message);
}

void Warp(FieldObject& pc, std::string_view zoneName, Vec2 destPos, Vec2 lookDir, WarpOptions options) {
  const auto zone = GetClass("Zone", zoneName);
  const auto client = pc.Client();
  if (!zone || !client) return;
  const auto map = pc.CurrentMap();
  // WarpZone also serves a warp to the zone where the player already is; MoveZone is left for
  // another zone without animation. The option stopAuto has an effect only in the first case.
  if (options.playAni || (map && map->ClassName() == zoneName))
    client->WarpZone(zone->ClassId(), destPos, lookDir, options.stopAuto, options.playAni, {}, EnterZoneType::Warp);
  else
    client->MoveZone(zone->ClassId(), destPos, lookDir, false, {}, EnterZoneType::Warp);
}

void WarpDestPlayAni(FieldObject& pc, Vec2 destPos, Vec2 lookDir, bool useAni, bool costMoney, bool isStatue, std::string_view destZone) {
  // Without the animation, the price is asked only if costMoney and isStatue are both set. With
  // just one of them the player takes the plain warp.
  if (!useAni) {
    if (costMoney && isStatue) return WarpStatueByWeb(&pc, destZone, destPos, lookDir, false);
    return Warp(pc, destZone, destPos, lookDir);
  }
  const auto skill = pc.FindSkill("Warp_Start");
  // The result is sent with playAni false because "Warp_Start" has not begun in either case that
  // leads here. An unknown zone is reported as 0.
  const auto fail = [&] {
    const auto zone = GetClass("Zone", destZone);
    WarpMessage(&pc, WarpResult::FAIL_INTERRUPTED, false, zone ? zone->ClassId() : 0);
  };
  if (!skill) return fail();
  const auto text = [](Vec2 value) { return Format("({0}, {1})", value.X, value.Y); };
  // Nothing moves the player here: the destination is left on the skill as properties, so all of
  // them must be set before TryUseSkill. Vectors are written as text, such as "(12, 30)".
  skill->Set("CostGameMoney", costMoney);
  skill->Set("DestPos", text(destPos));
  skill->Set("DestZone", destZone);
  skill->Set("LookDirVec2", text(lookDir));
  skill->Set("isStatue", isStatue);
  if (!pc.TryUseSkill(skill->ClassId())) fail();
}

void WarpStatueByWeb(Ptr<FieldObject> pc, std::string_view zoneName, Vec2 destPos, Vec2 lookDir, bool playAni) {
  if (const auto zone = GetClass("Zone", zoneName)) WarpStatueByWeb(pc, zone->ClassId(), destPos, lookDir, playAni);
}

void WarpStatueByWeb(Ptr<FieldObject> pc, int32_t zoneId, Vec2 destPos, Vec2 lookDir, bool playAni) {
  using Answer = Web::QueryStatueWarp::Response;
  const auto client = pc ? pc->Client() : nullptr;
  if (!client) return;
  // A repeated request gets a line in the log but no message to the player. The flag is set before
  // the request is sent, so that no second one can slip in while the first is waiting.
  if (pc->GetBoolOrDefault(kIsWarpPaid)) return Warn("Warp", "dup request - {0}", zoneId);
  pc->Set(kIsWarpPaid, true);
  const auto answer = ClientPacketDispatchers::Spend(static_cast<Client&>(*client),
                                                     [zoneId](IPersistencyClient& to) { return to.Send(Web::QueryStatueWarp{zoneId}); });

  // Null, with a line in the log, if the player has gone.
  const auto later = [held = pc->weak_from_this()] {
    auto player = held.lock();
    if (!player || !player->Client()) {
      Error("ScriptLib", "Client Disposed");
      return std::shared_ptr<FieldObject>();
    }
    player->Set(kIsWarpPaid, false);
    return player;
  };
  answer
      .Then([=](const Answer& answer) {
        const auto player = later();
        if (!player) return;
        if (answer.Result != Answer::ResultCode::Success) {
          const bool isPoor = answer.Result == Answer::ResultCode::NotEnoughGameMoney;
          return WarpMessage(player.get(), isPoor ? WarpResult::FAIL_NOT_ENOUGH_BONUS_TP : WarpResult::FAIL_INTERRUPTED, playAni, zoneId);
        }
        player->Client()->WarpZone(zoneId, destPos, lookDir, true, playAni, answer.ActionId, EnterZoneType::WarpStatue);
        // The balance is taken from the answer and not worked out here: with 1000 held and 950 in
        // the answer, the player is set to 950.
        if (player->GameMoney() != answer.CurrentGameMoney) player->SetGameMoney(answer.CurrentGameMoney, false, true);
      })
      .Catch([=](const std::exception& error) {
        Error("Warp", "UseSkillMsg error - {0}", error.what());
        // An exception gives no answer to read, so the player is told only that the warp was
        // interrupted.
        if (const auto player = later()) WarpMessage(player.get(), WarpResult::FAIL_INTERRUPTED, playAni, zoneId);
      });
}

void WarpMessage(Ptr<FieldObject> pc, WarpResult result, bool playAni, int32_t destZone) {
  const auto client = pc ? pc->Client() : nullptr;
  if (!client) return;
  if (playAni) pc->ForcedUseSkill("Warp_End");
  Packet::Message::PKS_ZC_FIELDOBJECT_WARP message;
  message.result = result;
  message.destZone = destZone;
  client->SendPacket(message);
}

}  // namespace ScriptLib::Util
