// Acting on a target over many frames: walk there, then fight, gather, talk or open. Each call is one step.
#pragma once

#include "behavior/BehaviorTree/BehaviorContext.h"
#include "client/Session/Client.h"

namespace ClientLib {

using BehaviorTree::ReturnCode;

// The skill is chosen once it is needed. An end goes through the matching callback if there is one.
inline ReturnCode DoActionWithTarget(Client& client, int32_t targetHandle, const Func<int32_t()>& skillSelector,
                                     const Func<ReturnCode()>& onSucceed, const Func<ReturnCode()>& onFailed, double deltaTime) {
  return {};
}
inline ReturnCode ArriveToTarget(Client& client, Ptr<FieldObject> target, const Func<bool(FieldObject&)>& arrived,
                                 const Func<std::optional<PathFinder::NavigationPoint>(FieldObject&)>& calcArrivePos, double deltaTime) {
  return {};
}
inline ReturnCode KillTarget(Client& client, int32_t targetHandle, SkillInstance& skill, double deltaTime) { return {}; }
inline ReturnCode KillTarget_MoveDuringAttack(Client& client, int32_t targetHandle, SkillInstance& skill, double deltaTime) { return {}; }
inline ReturnCode KillTarget_AdditionalInputDuringAttack(Client& client, int32_t targetHandle, SkillInstance& skill, double deltaTime) {
  return {};
}

// The action button.
inline void ActionWithNearestObject(Client& client) {}
// If the target lives.
inline void KillTargetByActionBtn(Client& client, int32_t targetHandle, int32_t skillClassId) {}
inline void UpdateActionBtn(Client& client, double elapsedTime) {}
inline void CancelActionBtnSkillCharging(Client& client) {}

}  // namespace ClientLib
