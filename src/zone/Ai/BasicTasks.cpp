// Waits, chances, cool times, and small changes of the NPC itself.
#include <cfloat>
#include <cmath>

#include "behavior/BehaviorTree/Task.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Contracts/Messages/BattleMessages.h"

namespace BehaviorLib::BehaviorLibrary {

namespace {

// Running until the task has run longer than `seconds`, then Success.
ReturnCode Wait(const BehaviorContext& ctx, double seconds) {
  // An aborted run or a missing caller fails at once, so the running time is read only from a
  // caller that exists. The comparison below is strict: a wait of 2 seconds is still Running at
  // exactly 2.0.
  if (ctx.Abort || !ctx.Caller) return Failure;
  return ctx.Caller->RunningTime() > seconds ? Success : Running;
}

}  // namespace

NPC_TASK(SuccessNode, ACTION("기본")) { return Success; }
NPC_TASK(FailureNode, ACTION("기본")) { return Failure; }
NPC_TASK(EmptyActionTask) { return Success; }
NPC_TASK(EmptyConditionalTask, .IsConditional = true) { return Success; }
NPC_TASK(MakeSureYouAreAttacked) { return Success; }

NPC_TASK(WaitForSeconds, .Arguments = {{kReal, "waitTime"}}) { return args.empty() ? Failure : Wait(ctx, args[0].Get()); }
NPC_TASK(WaitForCooldown, .Arguments = {{kReal, "waitTime"}}) { return Wait(ctx, npc.GetOrDefault("BaseAttackCoolDown") / 1000); }
NPC_TASK(WaitForSecondsWithoutHit, .Arguments = {{kReal, "waitTime"}}) {
  static const Sym lastHit{"WaitForSecondsWithoutHit_RecentHitTimestamp"};
  if (args.empty() || ctx.Abort || !ctx.Caller) return Failure;
  const double hit = npc.Battle()->RecentHitTimestamp();
  // Stored on the first call only. Renewed on a resumed call, it would equal the hit time again
  // and hide a new hit.
  if (!resuming) npc.Set(lastHit, hit);
  // DBL_MIN is the smallest positive normal double, so in effect any difference between the two
  // times fails the task; while they are equal, Wait goes on counting.
  return std::abs(hit - npc.Get(lastHit)) > DBL_MIN ? Failure : Wait(ctx, args[0].Get());
}

NPC_TASK(SuccessChance, CONDITION("랜덤"), .Arguments = {{kReal, "Ratio", "0.5"}}) {
  // With a ratio of 0.3 a draw of 0.29 succeeds and one of 0.3 fails.
  return When(Util::RAND::Inst().NextDouble() < (args.empty() ? 0.5 : args[0].Get()));
}
NPC_TASK(CheckCoolTime, CONDITION("전투"), .Arguments = {{kText, "Key"}, {kReal, "CoolTime"}}) {
  // The count is tested first, since both arguments are read after it. Success also starts the
  // next cool time, because IsInCoolTime stores the current time when it answers false: with 5
  // seconds, a Success at 100 makes the task fail through 105.
  return When(args.size() >= 2 && !IsInCoolTime(npc, Sym(args[0].GetString()), args[1].Get()));
}

NPC_TASK(ResetState, ACTION("상태")) {
  npc.SetStateTrigger(GameCommon::ACTIONFSMSTATE::IDLE);
  return Success;
}
NPC_TASK(ResetMoveState, ACTION("상태")) {
  npc.SetStateTrigger(GameCommon::ACTIONFSMSTATE::IDLE);
  return Success;
}
NPC_TASK(SetPeaceful, CONDITION("상태변경")) {
  npc.Set("Peaceful", true);
  return Success;
}
NPC_TASK(AddBuffToSelf, CONDITION("버프"), .Arguments = {{kText, "BuffName"}}) {
  if (args.empty()) return Failure;
  const Str name = args[0].GetString();
  // A buff that is already there counts as done, so running the task again doesn't add it a second
  // time.
  if (npc.HasBuff(name)) return Success;
  ZoneServerLib::Messages::AddBuffMessage message;
  message.buffName = name;
  message.buffType = GameCommon::EBuffType::SystemBuff;
  message.applyChance = 100;
  message.buffLevel = 1;
  message.applyType = "Force";
  ZoneServerLib::Scripting::BuffHelper::Add(&npc, &npc, message);
  return Success;
}

}  // namespace BehaviorLib::BehaviorLibrary
