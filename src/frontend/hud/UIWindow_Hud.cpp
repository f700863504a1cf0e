#include "frontend/hud/UIWindow_Hud.h"

#include "frontend/effects/DamageText.h"

namespace Hud {

void OnAgentAdded(Agent_Client&) {}
bool UsedAgentHandle(int32_t) { return false; }
void HudActive(int32_t, bool) {}
void ActiveFieldObjectHud() {}
void OpenMenu(int32_t) {}
void AgentUseSkill(int32_t, int32_t) {}
void SetActiveDamageTextRoot(bool isActive) { ShowNumbers(isActive); }
void OpenGreeting(int32_t) {}

}  // namespace Hud
