/*
 * Runs the steps of a frame for the field objects, the followers and the player. The loops over
 * lists go through Guarded, which logs an error and lets the next object have its turn.
 * UpdateCollider gathers the pushes of the active colliders and moves the player once, while
 * UpdateMyObject runs the player's own steps in a fixed order.
 */
#include "client/World/ObjectUpdate.h"

#include "behavior/BehaviorTree/BTObject.h"
#include "client/Account/Character.h"
#include "client/Control/Acting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Session/WorldClock.h"
#include "client/World/ActionStates.h"
#include "client/World/Follower.h"
#include "foundation/Logger/Log.h"
#include "navigation/PathFinder/PathAgent.h"

namespace ClientLib {

using Util::Vec2;

namespace {

// Catches what derives from std::exception; anything else thrown still leaves the frame's loop.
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
    // The copied reference keeps the object alive through its own step, even if that step takes it
    // out of the list.
    const auto held = object;
    Guarded(held, step);
  }
}

}  // namespace

void UpdateFieldObjects(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetFieldObjectList(), [=](FieldObject& fo) { fo.Update(elapsedTime); });
}
void UpdateFollowers(Client& client, double elapsedTime) {
  ForEachGuarded(client.Followers(), [=](Follower& fo) { fo.Update(elapsedTime); });
}
void PostUpdateFieldObjects(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetFieldObjectList(), [=](FieldObject& fo) { fo.PostUpdate(elapsedTime); });
}

void UpdateCollider(Client& client) {
  const Ref<FieldObject> player = client.Player;
  if (!player) return;
  // The pushes are summed and applied after the loop, so each collider is tested against the same
  // player position. Two plain colliders that push by (1, 0) and (-1, 0) cancel out, and the
  // player stays.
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
  // The knockback state is left before the position changes.
  if (player->IsInKnockback()) player->ActionFSM->ChangeState(GameCommon::ACTIONFSMSTATE::IDLE);
  player->Position(player->Position() + push);
  // Without a path agent only the position has to change; otherwise the agent must follow it, or
  // the two would disagree about where the player is.
  if (!player->PathAgent) return;
  // By the stick it slides along, as in the zone; a walk to a place ends there.
  if (client.Movement->Stick() != Vec2::zero) {
    player->PathAgent->MoveBy(push);
  } else {
    player->PathAgent->SetPosition({player->Position(), 0});
  }
}

void UpdateMyObject(Client& client, double elapsedTime) {
  // All steps share one try block: an error in one skips those after it for this frame, and the
  // next frame starts again from the top.
  const auto update = [&] {
    PlayModeAutoTargeting(client);
    client.AutoPlay->DropTarget();
    client.SkillManager->Update(client.Clock->Now(), client.Player, client.Character->Job());
    AutoCancelChargeSkill(client);
    AutoCancelChannelingSkill(client);
    client.Movement->Synchronise();
    client.AutoProgressManager->Update(elapsedTime);
    if (const Ref<FieldObject> player = client.Player; player && player->BT) {
      // The local copy makes sure that the tree which is reset is also the one that runs, even if
      // the player's BT is replaced in between.
      const auto tree = player->BT;
      tree->ResetState();
      tree->Behave(player.get(), elapsedTime);
    }
    client.Acting->Update(elapsedTime);
  };
  try {
    update();
  } catch (const std::exception& error) {
    Logger::Log::ErrorN("FieldObject", 100, "UpdateMyObject - {0}", error.what());
  }
}

}  // namespace ClientLib
