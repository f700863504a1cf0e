// What hovers over the heads of the field's people and beasts. Nothing happens while there is no field.
#pragma once

#include "base/Str.h"

class Agent;
class Agent_Client;

namespace Hud {

void OnAgentAdded(Agent& agent);
void OnAgentAdded(Agent_Client& agent);
void OnAgentRemoved(int32_t handle);
bool UsedAgentHandle(int32_t handle);  // it has a plate
void HudActive(int32_t handle, bool isActive);
void ActiveFieldObjectHud();    // of all
void OpenMenu(int32_t handle);  // of what one can do with that player

void AgentUseSkill(int32_t handle, int32_t skillClassId);
// The player's target, also in the picture; 0: none.
void SwapChaseTargetOfPlayer(int32_t handle);
void SetActiveDamageTextRoot(bool isActive);

// Buttons to greet that person.
void OpenGreeting(int32_t handle);
// The stick moves to where that way of steering wants it.
void OnChangeTouchInputMode();

}  // namespace Hud
