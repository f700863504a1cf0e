// Small tasks by which an NPC looks around and reacts.
#include "behavior/BehaviorTree/Task.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace BehaviorLib::BehaviorLibrary {

namespace ScriptMsg = ZoneServerLib::ScriptMsg;

// Turns to one side after a second, and to the other after two.
NPC_TASK(LookAround, ACTION("움직임"), .Arguments = {{kReal, "time"}}) {
  static const Sym turns{"LookStack"};
  if (args.empty() || !ctx.Caller) return Failure;
  if (!resuming) npc.Set(turns, 0);
  const double time = ctx.Caller->RunningTime();
  if (args[0].Get() <= time) return Success;
  const int32_t count = npc.GetIntOrDefault(turns);
  if (time > 1 && count <= 0) {
    npc.Set(turns, 1);
    npc.LookDirection(npc.LookDirection().RotateAngle(25));
  } else if (time > 2 && count == 1) {
    npc.Set(turns, 2);
    npc.LookDirection(npc.LookDirection().RotateAngle(-40));
  }
  return Running;
}

NPC_TASK(IsTherePCNearBy, .IsConditional = true, .Arguments = {{kReal, "distance"}}) {
  if (args.empty() || !npc.CurrentMap()) return Failure;
  const double distance = args[0].Get();
  for (const auto player : npc.CurrentMap()->GetFieldPlayer())
    if (player->Position().SqrDistanceTo(npc.Position()) < distance * distance) return Success;
  return Failure;
}
NPC_TASK(IsThereHostileNearBy, .IsConditional = true, .Arguments = {{kReal, "distance"}}) {
  return When(!args.empty() && npc.CurrentMap() && npc.FindNearestAliveFieldCharByRelation(args[0].Get(), "Enemy"));
}
NPC_TASK(IsThereObjectNearBy, .IsConditional = true, .Arguments = {{kReal, "distance"}, {kText, "tag name"}}) {
  if (args.size() < 2 || !npc.CurrentMap()) return Failure;
  const Str tag = args[1].GetString();
  const auto hasTag = [&](FieldObject& fo) { return fo.HasTag(tag); };
  return When(!npc.CurrentMap()->GetAliveFieldObjects(npc.Position(), args[0].Get(), hasTag).empty());
}

NPC_TASK(HandleMsg, .Arguments = {{kText, "msgId"}}) {
  if (args.empty()) return Failure;
  const Str id = args[0].GetString();
  if (id == ScriptMsg::playerFaraway || id == ScriptMsg::monsterNearBy) {
    npc.OnReceiveScriptMsg(id);
  } else {
    npc.HandleMsg(id);
  }
  return Success;
}

NPC_TASK(Revive, ACTION("Reboot")) {
  if (npc.IsAlive()) return Failure;
  npc.HP(npc.MaxHP());
  npc.ResetState();
  return Success;
}

}  // namespace BehaviorLib::BehaviorLibrary
