#include "frontend/dungeons/WinnersPicture.h"

#include "client/Control/PlayerInput.h"
#include "client/World/FieldObject.h"
#include "frontend/effects/ClientLibEffectManager.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/MovePathManager.h"
#include "frontend/field/TestCamera.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Client.h"
#include "frontend/windows/UIGlobal.h"

void ShowWinner() {
  UIGlobal::CloseWindow("UIWindow_MainUI", {.WithHooks = false, .IsForced = true});
  StopInputMoving(client());  // he was on his way to where the boss lies
  if (TestCamera::inst) TestCamera::inst->SetMissionClear();
  if (MovePathManager::Inst) MovePathManager::Inst->Clear();
  ClientLibEffectManager::Clear();
  Hud::SetActiveDamageTextRoot(false);
  for (const auto& [handle, agent] : FieldObjectGenerator::Agents()) {
    Hud::HudActive(handle, false);
    if (agent && agent->Info->GetStringOrDefault("NpcType") == "Fellow") agent->Object().Active(false);
  }
  for (const auto& [handle, agent] : FieldObjectGenerator::FollowerAgents())
    if (agent) agent->Object().Active(false);
}
