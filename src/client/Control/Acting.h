// Acting on a target over many frames: walk there, then fight, gather, talk or open. Each call is one step.
#pragma once

#include "behavior/BehaviorTree/BehaviorContext.h"
#include "client/Session/Client.h"

namespace ClientLib {

using BehaviorTree::ReturnCode;

// Enemies are fought with the player's running skill, else with the given one; 0 for none.
ReturnCode DoActionWithTarget(Client& client, int32_t targetHandle, int32_t skillClassId, double deltaTime);

// The action button: ends the dialogue that is shown, else acts on whom or what it best fits nearby.
void ActionWithNearestObject(Client& client);
// The player has come to whom he wants to talk to, or to what he wants to use.
void TriggerAfterArrived(Client& client, FieldObject& target);
// If the target lives. Out of reach, the player walks there first, and the zone's answer calls it again.
void KillTargetByActionBtn(Client& client, int32_t targetHandle, int32_t skillClassId);
// In each frame: a charge that the action button holds ends when the player does something else.
void UpdateActionBtn(Client& client, double elapsedTime);
void CancelActionBtnSkillCharging(Client& client);

}  // namespace ClientLib
