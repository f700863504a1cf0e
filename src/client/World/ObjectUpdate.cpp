#include "client/World/ObjectUpdate.h"

#include "behavior/BehaviorTree/BTObject.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/Acting.h"
#include "client/Control/Destination.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/ActionStates.h"
#include "client/World/FieldObject_Client.h"
#include "foundation/Logger/Log.h"
#include "navigation/PathFinder/PathAgent.h"

namespace ClientLib {

using Util::Vec2;

namespace {

template <class Object, class Step>
void Guarded(const Ref<Object>& object, Step step) {
  try {
    step(*object);
  } catch (const std::exception& error) {
    Logger::Log::ErrorN("FieldObject", 100, "{0} - {1}", object->ToString(), error.what());
  }
}

// Objects may come and go meanwhile.
template <class Objects, class Step>
void ForEachGuarded(const Objects& objects, Step step) {
  for (const auto& [handle, object] : objects) {
    const auto held = object;
    Guarded(held, step);
  }
}

}  // namespace

void UpdateFieldObjects(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetFieldObjectList(), [=](FieldObject& fo) { fo.Update(elapsedTime); });
}
void UpdateFieldObjects_Client(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetClientFieldObjects(), [=](FieldObject_Client& fo) { fo.Update(elapsedTime); });
}
void PostUpdateFieldObjects(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetFieldObjectList(), [=](FieldObject& fo) { fo.PostUpdate(elapsedTime); });
}

void UpdateCollider(Client& client) {
  const Ref<FieldObject> player = client.Player;
  if (!player) return;
  Vec2 push;
  for (FieldObject* collider : client.ActiveColliderList) {
    Guarded(Ref<FieldObject>(collider), [&](FieldObject& object) {
      const bool isReversal = object.Collider().IsReversal;
      const auto [depth, isHit] = player->Test(object, isReversal);
      if (!isHit) return;
      if (!isReversal) {
        push = push + depth;
      } else if (depth.sqrMagnitude() <= player->Collider().Radius) {
        push = push - depth;
      }
    });
  }
  if (push == Vec2::zero) return;
  if (player->IsInKnockback()) player->ActionFSM->ChangeState(GameCommon::ACTIONFSMSTATE::IDLE);
  player->Position(player->Position() + push);
  if (player->PathAgent) player->PathAgent->SetPosition({player->Position(), 0});
}

void UpdateMyObject(Client& client, double elapsedTime) {
  const auto update = [&] {
    PlayModeAutoTargeting(client);
    AutoModeTargetReset(client);
    client.SkillManager->Update(client.Timestamp, client.Player, CurrentJob(client));
    AutoCancelChargeSkill(client);
    AutoCancelChannelingSkill(client);
    SyncMyObjectPosition(client);
    client.AutoProgressManager->Update(elapsedTime);
    if (const Ref<FieldObject> player = client.Player; player && player->BT) {
      const auto tree = player->BT;
      tree->ResetState();
      tree->Behave(player.get(), elapsedTime);
    }
    UpdateActionBtn(client, elapsedTime);
  };
  try {
    update();
  } catch (const std::exception& error) {
    Logger::Log::ErrorN("FieldObject", 100, "UpdateMyObject - {0}", error.what());
  }
}

// The player's moves.

namespace {

// Where the player goes now: to the next corner of its path, or straight to the end.
PathFinder::NavigationPoint NextPoint(const Client& client, const Client::DestRequest& request) {
  return client.DestPaths.size() < 2 ? request.DestPos : client.DestPaths.front();
}

// Goes on to the next corner, or ends at the last. Whether a move that the zone knows of is to be stopped.
bool UpdateDest(Client& client, FieldObject& player, Client::SyncInfo& sync) {
  const auto forget = [&] {
    DestToRequest(client, std::nullopt);
    sync.m_lastSyncDestRequest.reset();
  };
  const std::optional<Client::DestRequest> request = client.m_destToRequest;
  if (!request) return sync.m_lastSyncDestRequest.has_value();
  if (!player.IsAbleToMove()) {
    forget();
    return true;
  }
  if (NextPoint(client, *request).Point2D().SqrDistanceTo(player.Position()) >= 0.01) return false;
  if (client.DestPaths.size() < 2) {
    forget();
  } else {
    client.DestPaths.erase(client.DestPaths.begin());
    player.PredictMoveDest(client.DestPaths.front());
  }
  return false;
}

}  // namespace

void SyncMyObjectPosition(Client& client) {
  if (!client.Player || client.LastSyncZoneIdOfPlayer != client.ZoneId()) return;
  const Ref<FieldObject> player = client.Player;
  Client::SyncInfo& sync = client.m_syncInfo[player->Handle];
  client.IsPlayerInputDestMoving = client.m_destToRequest && IsPlayerInputMode(client);

  const bool isLookNew = player->LookDir() != sync.m_lastSyncLookDirection;
  const bool isDirNew = client.InputDir != sync.m_lastSyncMoveDirection;
  const bool isDestOver = UpdateDest(client, *player, sync);
  if (!isLookNew && !isDirNew && !isDestOver && !client.reqDest && !client.reqDir) return;

  const bool isTurning = sync.m_lastSyncMoveDirection != Vec2::zero && client.InputDir != Vec2::zero;
  sync = {player->LookDir(), client.InputDir, client.m_destToRequest};
  if (isDestOver || client.reqDest) {
    client.reqDest = false;
    if (const auto request = client.m_destToRequest) {
      ReqZoneCharacterMoveDest(client, *request);
      player->PredictMoveDest(NextPoint(client, *request));
    } else {
      ReqZoneCharacterStopMoveDest(client);
      player->PredictMoveDestStop();
    }
  } else if (isDirNew || client.reqDir) {
    client.reqDir = false;
    if (isTurning) {
      ReqZoneCharacterMoveDir(client, client.InputDir);
    } else {
      ReqZoneCharacterMoveDirStart(client, client.InputDir, player->Position());
    }
    player->PredictMoveDir(client.InputDir);
  }
}

int32_t GetSyncInfoHandle(const Client& client, int32_t handle) {
  const Client::SyncInfo* sync = client.m_syncInfo.Find(handle);
  if (!sync) return 0;
  return sync->m_lastSyncDestRequest ? sync->m_lastSyncDestRequest->ReqHandle : -9999;
}

}  // namespace ClientLib
