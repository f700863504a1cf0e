// Nothing is shown yet.
#include "frontend/effects/AreaIndicatorLoader.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/IndicatorManager.h"
#include "frontend/effects/ZelkorSkillObjectManager.h"

using engine::Vector3;

void IndicatorManager::UpdateGroundIndicator(Vector3) {}
void IndicatorManager::UpdateGroundIndicatorOnMovie(Vector3) {}
void IndicatorManager::UpdateTargetIndicator(Agent&) {}
void IndicatorManager::TurnOff(bool) {}

Vector3 CameraShakeManager::ShakeOffset() { return {}; }
void CameraShakeManager::ShakeDialog() {}
void CameraShakeManager::ShakeLevelup() {}
void CameraShakeManager::ShakeCritical() {}
void CameraShakeManager::ShakePowerFul() {}
void CameraShakeManager::ShakeOne(bool) {}
void CameraShakeManager::ShakePower(bool) {}
void CameraShakeManager::ShakeVibration(bool) {}
void CameraShakeManager::ShakeZoomIn(bool) {}
void CameraShakeManager::Stop() {}

void AreaIndicatorLoader::Show(const ClientLib::Events::SkillAreaDrawEventArgs&) {}

void ZelkorSkillObjectManager::SpawnedSkillObject(Vector3, Vector3, int32_t) {}
void ZelkorSkillObjectManager::RemoveByHandle(int32_t) {}
void ZelkorSkillObjectManager::DisableSkillObjects() {}
