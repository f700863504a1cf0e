// Tasks of automatic play besides fighting and questing.
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/Destination.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESObject.h"

namespace BehaviorLib {

using ClientLib::Client;

namespace {

const Sym kWaitEnd{"btWait"};

// The potion that the slot's name stands for on the blackboard.
ReturnCode UsePotion(Client& client, const BehaviorContext& ctx, const Str& slot) {
  // The slot is a key, and the table holds the class name of the potion under it. An empty slot,
  // an empty name or an item that isn't in the inventory makes the task fail.
  const Str name = slot.empty() ? Str() : ctx.Table()->GetStringOrDefault(slot);
  const auto item = name.empty() ? nullptr : client.ItemInventory->FindByClassName(name);
  return When(item && item->StackCount() != 0 && client.ItemInventory->UseConsumeItem(item));
}

}  // namespace

CLIENT_TASK(FieldObject, WaitForSeconds) {
  if (args.empty()) return Failure;
  const double now = owner.Client().Clock->Now();
  // The end is set only on the first run, as setting it again on resuming would put it off
  // forever. An argument of 3 at time 20 succeeds once the clock is past 23.
  if (!resuming) ctx.Table()->Set(kWaitEnd, args[0].Get() + now);
  return now > ctx.Table()->GetOrDefault(kWaitEnd) ? Success : Running;
}

CLIENT_TASK(FieldObject, IsOwnerDead) { return When(!owner.IsAlive()); }
CLIENT_TASK(FieldObject, IsInAutoCombatMode) { return When(owner.Client().AutoPlay->IsFighting()); }
CLIENT_TASK(FieldObject, IsInAutoProgressMode) { return When(owner.Client().AutoPlay->IsFollowing()); }

CLIENT_TASK(FieldObject, SetAutoCombatCenterPosition) {
  Client& client = owner.Client();
  // The centre follows the player until fighting starts and then stays, so the fight keeps its
  // place.
  if (!client.AutoPlay->IsFighting()) client.AutoPlay->Center(owner.Position());
  return Success;
}

// Succeeds while the player plays by hand.
CLIENT_TASK(FieldObject, CheckPlayerInput) {
  Client& client = owner.Client();
  if (!client.AutoPlay->IsOn()) return Success;
  // Once the input time is over, only a walk still marked as chosen by hand counts. Movement
  // renews that mark at each synchronisation, so it soon lapses.
  if (!IsPlayerInputMode(client)) return When(client.Movement->IsDestinationByHand());
  const auto& destination = client.Movement->Destination();
  // The centre moves to where the player is heading, or stands, so automatic play goes on from
  // there.
  client.AutoPlay->Center(destination ? destination->DestPos.Point2D() : owner.Position());
  return Success;
}

CLIENT_TASK(FieldObject, UseHealingPotion) {
  const float ratio = static_cast<float>(owner.Client().PlayerAutoCombatSetting->HpPotionUsageCondition_HpRatio);
  // With a maximum of 1000 and a ratio of 50, 500 drinks and 501 doesn't. The test for full health
  // matters at a ratio of 100, which would otherwise drink at the maximum.
  if (!owner.IsAlive() || owner.HP() == owner.MaxHP() || owner.MaxHP() * ratio / 100 < owner.HP()) return Failure;
  return UsePotion(owner.Client(), ctx, owner.HealingPotionSlotName());
}
CLIENT_TASK(FieldObject, UseManaPotion) {
  const int32_t ratio = owner.Client().PlayerAutoCombatSetting->MpPotionUsageCondition_MpRatio;
  // Unlike healing, this needs an attack under way. With a maximum of 200 and a ratio of 30, 60
  // drinks and 61 doesn't.
  if (!owner.IsAlive() || !owner.IsInAttack() || owner.MP() == owner.MaxMP() || owner.MaxMP() * ratio / 100 < owner.MP()) return Failure;
  return UsePotion(owner.Client(), ctx, owner.ManaPotionSlotName());
}

}  // namespace BehaviorLib
