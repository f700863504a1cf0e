// Random numbers for the blackboard, forced speeds, and talks with players.
#include "foundation/Util/RAND.h"
#include "zone/Ai/BehaviorLibrary.h"

namespace BehaviorLib::BehaviorLibrary {

NPC_TASK(SetRandomNumber, ACTION("IES.Number"), .Arguments = {{kReal, "Destination"}, {kReal, "Min"}, {kReal, "Max"}}) {
  if (args.size() < 3) return Failure;
  args[0].Set(Util::RAND::Range(args[1].Get(), args[2].Get()));
  return Success;
}

// Speed.

NPC_TASK(SetMoveSpeedAs, ACTION("파악"), .Arguments = {{kReal, "MoveSpeed"}, {kReal, "NumToMultiply"}}) {
  if (args.size() != 2) return Failure;
  SetMoveSpeedAs(npc, args[0].Get(), args[1].Get());
  return Success;
}
NPC_TASK(SetMoveSpeedTo, ACTION("파악"), .Arguments = {{kReal, "MoveSpeed"}}) {
  if (args.size() != 1) return Failure;
  SetMoveSpeedTo(npc, args[0].Get());
  return Success;
}
NPC_TASK(SetMoveSpeedByTarget, ACTION("파악"), .Arguments = {{kReal, "TargetHandle"}}) {
  if (args.size() != 1) return Failure;
  SetMoveSpeedByTarget(npc, args[0].GetInt());
  return Success;
}
NPC_TASK(BackToOriginalMoveSpeed, ACTION("움직임")) {
  BackToOriginalMoveSpeed(npc);
  return Success;
}

// Talks: trees may use these tasks, but talking never keeps an NPC from anything.

NPC_TASK(IsInInteraction, CONDITION("상호작용")) { return When(false); }
NPC_TASK(IsTalkingWithPc, CONDITION("상호작용")) { return When(false); }
NPC_TASK(FinishInteraction, ACTION("상호작용")) { return Failure; }

}  // namespace BehaviorLib::BehaviorLibrary
