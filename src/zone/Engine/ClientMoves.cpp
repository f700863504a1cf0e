// Client's moves to other places and zones.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Channel.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/StringNames.h"
#include "services/WebGameService/Character.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Engine/ClientInternals.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectTravel.h"

namespace ZoneServerLib {

using namespace Packet::Message;
using ServiceCommon::StringNames::ChannelType;
namespace Prop = ServiceCommon::IESNames::PropNames;

// Gives an empty name when the player is on no map, so callers can log it or compare it without a
// check of their own.
static Str MapNameOf(FieldObject& player) {
  const auto map = player.CurrentMap();
  return map ? map->ClassName() : Str();
}

// Answers the client first, then decides how to travel. If the player's map has the class id
// zoneClassId, he is only warped on it; with another id, or on no map, MoveZone takes over. On map
// 1001, a call with 1001 warps and one with 1002 changes the zone.
void Client::WarpZone(int32_t zoneClassId, Vec2 destPos, Vec2 lookDir, bool stopAuto, bool playAni, const Str& actionId,
                      EnterZoneType type) {
  using RESULT = PKS_ZC_FIELDOBJECT_WARP::RESULT;
  PKS_ZC_FIELDOBJECT_WARP reply;
  reply.destZone = zoneClassId;
  reply.result = stopAuto ? RESULT::SUCCESS_STOP_AUTO : RESULT::SUCCESS;
  SendPacket(reply);
  if (playAni && player_) player_->ForcedUseSkill("Warp_End");
  const auto map = player_ ? player_->CurrentMap() : nullptr;
  // Without a player the map is null too, so this line also keeps the code below from using a null
  // player. MoveZone logs that case.
  if (!map || map->ClassId() != zoneClassId) return MoveZone(zoneClassId, destPos, lookDir, false, actionId, type);
  WarpDestMessage warp;
  warp.x = destPos.X;
  warp.y = destPos.Y;
  warp.lookX = lookDir.X;
  warp.lookY = lookDir.Y;
  player_->Warp(&warp);
}

void Client::MoveSafeSectorFadeInOut(FieldMap& zone, float inDuration, float outDuration, float waitTime) {
  const auto begin = zone.BeginPos();
  // The map's begin position is offered only if it is walkable. Otherwise null leaves the choice
  // of a place to FindPlace.
  const Vec2 place = FindPlace(zone, zone.IsWalkableAt(begin.Point) ? &begin : nullptr);
  PKS_ZC_FADE_IN_OUT fade;
  fade.inDuration = inDuration;
  fade.outDuration = outDuration;
  fade.waitTime = waitTime;
  SendPacket(fade);
  WarpDestMessage warp;
  warp.x = place.X;
  warp.y = place.Y;
  Player()->Warp(&warp);
}

// To another zone.

void Client::MoveZone(int32_t zoneId, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId, EnterZoneType type) {
  // Chooses among three ways. From the gateway map of a local engine, a zone that isn't private
  // goes through MoveZoneLocalToPublic. Other moves of a local engine, and moves of a server to a
  // zone that isn't private, stay within this engine. What remains is a server's player bound for
  // a private zone, who is sent to his local channel.
  constexpr std::string_view kCaller = "MoveZone";
  if (!player_) return Logger::Log::Warn(kCaller, "Player is null. {0} - {1}", AccountName, zoneId);
  // Marked sets this flag before the move starts and clears it when the promise settles, whether
  // it succeeded or not. A request that arrives in between is dropped, not queued.
  if (isRunning_MoveZone_) return Logger::Log::Warn(kCaller, "dup req {0} - {1}", AccountName, zoneId);
  // Already saved, the player is about to be told where to connect next: a map entered now would be in the way of that.
  if (player_->AlreadySaved) return Logger::Log::Warn(kCaller, "the player is leaving {0} - {1}", AccountName, zoneId);
  const auto zone = IES::IESTableManager::GetClass("Zone", zoneId);
  if (!zone) return Logger::Log::Fatal(kCaller, "not found zone : {0}", zoneId);
  // A zone whose row gives no channel type counts as BothAvailable, so it isn't private.
  const bool isPrivate = zone->GetEnumOrDefault(Prop::ChannelType, ChannelType::BothAvailable) == ChannelType::PrivateOnly;
  const auto report = [](const std::exception& error) { Logger::Log::Error(kCaller, "{0}", error.what()); };

  // The only zone in the player's own program from which ways lead to other servers.
  constexpr std::string_view kGateway = "zarododu";
  if (engine_.IsLocal() && !isPrivate && MapNameOf(*player_) == kGateway) {
    // Capturing by reference works because Marked runs the operation before it returns. Whatever
    // runs later, in a Then or Catch, has to hold its own copies.
    Marked(&Client::isRunning_MoveZone_, [&] { return MoveZoneLocalToPublic(zoneId, startPoint, lookDir); }).Catch(report);
    return;
  }

  PKS_ZC_LEAVE_CHANNEL reply;
  reply.ReadyToMove = true;
  if (engine_.IsLocal() || !isPrivate) {
    reply.MoveType = PKS_ZC_LEAVE_CHANNEL::EType::ToSameDaemon;
    FieldObjectTravel::OnLeaveChannel(*player_, reply, false);
    // The flag must still be clear here: this overload refuses a request while it is set, and sets
    // it itself.
    return MoveZone(zoneId, 0, startPoint, lookDir, resetStateWhenEnter, actionId, type);
  }
  reply.MoveType = PKS_ZC_LEAVE_CHANNEL::EType::ToLocal;
  reply.ChannelCode = ServiceCommon::ChannelCodeParser::ParseLocal(zoneId);
  Marked(&Client::isRunning_MoveZone_, [&] {
    // The save may finish much later. The captured self keeps the client alive until then, but the
    // player may be gone, so he is looked up again.
    return FieldObjectTravel::SaveDest(*player_, zoneId, startPoint, lookDir).Then([self = shared_from_this(), reply] {
      return self->player_ ? FieldObjectTravel::OnLeaveChannel(*self->player_, reply, true) : Promise<>::Resolved();
    });
  }).Catch(report);
}

// Saves the destination first, because the request that follows names no zone or position. The
// address in the answer is then passed on to the client, which is told to connect there.
Promise<> Client::MoveZoneLocalToPublic(int32_t zoneId, Vec2 startPoint, Vec2 lookDir) {
  using Answer = Web::EnterZoneByLastId::Response;
  const auto self = shared_from_this();
  const auto player = player_;
  // Tells the Catch below whether the service said no or something else failed. It is shared
  // through a Ref because each closure copies its captures.
  const auto refused = Ref<bool>::New(false);
  return FieldObjectTravel::SaveDest(*player, zoneId, startPoint, lookDir)
      .Then([self] { return self->persistency_->Send(Web::EnterZoneByLastId{}); })
      .Then([=](const Answer& answer) {
        *refused = answer.Error != Answer::ErrorCode::Ok;
        if (*refused) throw Error(Format("MoveZoneLocalToPublic - {0}", answer.Error));
        PKS_ZC_LEAVE_CHANNEL reply;
        reply.MoveType = PKS_ZC_LEAVE_CHANNEL::EType::ToZone;
        reply.Ip = answer.Ip;
        reply.Port = answer.Port;
        reply.ReadyToMove = true;
        reply.LookX = static_cast<float>(lookDir.X);
        reply.LookY = static_cast<float>(lookDir.Y);
        // A failed save is logged there, and doesn't stop the player.
        return FieldObjectTravel::OnLeaveChannel(*player, reply, true).Catch([] {});
      })
      .Catch([=, from = MapNameOf(*player)](const std::exception& error) {
        // Runs after either kind of failure, so that the saved destination isn't left behind. A
        // refusal is then passed on as it is; other errors send the client a default
        // PKS_ZC_LEAVE_CHANNEL and are wrapped with both places' names.
        FieldObjectTravel::ForgetDest(*player);
        if (*refused) throw;
        self->SendPacket(PKS_ZC_LEAVE_CHANNEL());
        throw Error(
            Format("[MAP] 개인 채널[{0}] -> 공갠 채널[{1}] 이동 실패 : {2}. The player stays where he is.", from, zoneId, error.what()));
      });
}

// Within this server.

void Client::MoveZone(int32_t zoneId, int32_t channel, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId,
                      EnterZoneType type) {
  MoveWithinServer("MoveZone", "존", zoneId, channel, resetStateWhenEnter,
                   [&] { return EnterZone(zoneId, channel, startPoint, lookDir, actionId, type); });
}

void Client::MoveInstanceZone(int32_t zoneId, int32_t channel, int32_t dungeonId, Vec2 lookDir, bool resetStateWhenEnter) {
  MoveWithinServer("MoveInstanceZone", "던전", zoneId, channel, resetStateWhenEnter,
                   [&] { return EnterInstanceZone(lookDir, zoneId, channel, true, dungeonId); });
}

// The common path of both moves: leave the old map, enter Loading, then let the callback enter the
// new one. An exception thrown in any of these steps becomes a rejected promise in Marked, so it
// ends in the Catch below just like a later failure, and the flag is cleared either way.
// ResetState runs only once the new map has been entered.
void Client::MoveWithinServer(std::string_view caller, std::string_view kind, int32_t zoneId, int32_t channel, bool resetStateWhenEnter,
                              const Func<Promise<PlayerPtr>()>& enter) {
  if (!player_) return Logger::Log::Warn(caller, "Player is null. {0} - {1}:{2}", AccountName, zoneId, channel);
  if (isRunning_MoveZone_) return Logger::Log::Warn(caller, "dup req {0} - {1}:{2}", AccountName, zoneId, channel);
  Marked(&Client::isRunning_MoveZone_,
         [&] {
           // Logged before LeaveMap, while the player still has a map whose name can be shown.
           ClientSeqLog::Info(this, Format("[MAP] 같은 데몬 {0} 이동 - [{1}] -> [{2}]", kind, MapNameOf(*player_), zoneId));
           // After a failed move the player is on no map.
           if (const auto map = player_->CurrentMap()) LeaveMap(*map, *player_, false);
           EnterState(ClientState::Loading);
           return enter();
         })
      .Then([resetStateWhenEnter](const PlayerPtr& player) {
        if (resetStateWhenEnter) player->ResetState();
      })
      .Catch([caller](const std::exception& error) { Logger::Log::Error(caller, "{0}", error.what()); });
}

}  // namespace ZoneServerLib
