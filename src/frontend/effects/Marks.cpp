// Nothing is shown yet.
#include "frontend/effects/AreaIndicatorLoader.h"
#include "frontend/effects/IndicatorManager.h"
#include "frontend/effects/ZelkorSkillObjectManager.h"

using engine::Vector3;

void IndicatorManager::UpdateGroundIndicator(Vector3) {}
void IndicatorManager::UpdateGroundIndicatorOnMovie(Vector3) {}
void IndicatorManager::UpdateTargetIndicator(Agent&) {}
void IndicatorManager::TurnOff(bool) {}


void AreaIndicatorLoader::Show(const ClientLib::Events::SkillAreaDrawEventArgs&) {}

void ZelkorSkillObjectManager::SpawnedSkillObject(Vector3, Vector3, int32_t) {}
void ZelkorSkillObjectManager::RemoveByHandle(int32_t) {}
void ZelkorSkillObjectManager::DisableSkillObjects() {}
