// Requests to move, jump and look around.
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Movement.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using PathFinder::NavigationPoint;

// Shared guard of the move handlers: the result is null until ZoneLoadFinish is set, and also
// without a player or its Mobility, so one test in the caller covers all three cases.
Ptr<FocFieldCharMove> ClientPacketDispatcher::LoadedPlayersMove() const {
  const auto player = m_client.ZoneLoadFinish ? Player() : nullptr;
  return player ? player->Mobility() : nullptr;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_MOVEDEST& request) {
  if (!m_client.ZoneLoadFinish) {
    // A client that is still loading gets a cancel with its own reqHandle, so that it can match
    // the answer to its move. A missing move component further down ends the request without an
    // answer.
    PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL cancel;
    cancel.reqHandle = request.reqHandle;
    return SendPacket(cancel);
  }
  auto move = LoadedPlayersMove();
  if (!move) return;
  // During a movie no path is followed: the player is put at x and z at once, and destY and
  // destPolyId go unused. A non-null move implies a player, so Player() needs no test here.
  if (Player()->IsWatchingMovie()) return move->WarpToDest({request.destX, request.destZ}, Player()->LookDirection());
  const NavigationPoint dest({request.destX, request.destY, request.destZ}, request.destPolyId);
  move->OnReceiveMoveDestMsg({dest, request.useRoundabout}, request.reqHandle);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_STOP_MOVEDEST&) {
  if (auto move = LoadedPlayersMove()) move->OnStopMoveDest();
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_LOOKDIR& request) {
  const auto player = m_client.ZoneLoadFinish ? Player() : nullptr;
  const auto map = player ? player->CurrentMap() : nullptr;
  const Vec2 direction(request.lx, request.ly);
  // Turns are dropped without an answer while no map is set and on maps with IsAutoField.
  if (map && !map->IsAutoField && player->IsAbleToChangeLookdir(direction)) player->LookDirection(direction);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_MOVEDIR& request) {
  if (auto move = LoadedPlayersMove()) move->OnReceiveMoveDirMsg({{request.dx, request.dy}});
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_MOVEDIR_START& request) {
  auto move = LoadedPlayersMove();
  if (!move) return;
  const Vec2 position(request.x, request.y);
  // Only a difference above the limit is refused; one exactly equal to it still passes.
  if (const double difference = move->Position().DistanceTo(position); difference > kMaxPositionDifference) {
    Logger::Log::Warn("MOVEDIR_START", "pos diff is {0}. this request is skipped.", difference);
    // Sends the client the player's real place; otherwise the next request would be too far off, too.
    return move->WarpToDest(move->Position(), Player()->LookDirection());
  }
  // Within the limit the client's position is taken over first, so that the new direction starts
  // from where the client sees the player.
  move->SetPosition({position, 0});
  move->OnReceiveMoveDirMsg({{request.dx, request.dy}});
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_JUMP_REQUEST&) {
  if (auto battle = Player() ? Player()->Battle() : nullptr) battle->OnReceiveJump();
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
