// What flies or lies where skills strike.
#pragma once

#include <cstdint>

#include "engine/Math.h"

namespace ZelkorSkillObjectManager {

// By the client's skill object. One that is shown already stays as it is.
void SpawnedSkillObject(engine::Vector3 start, engine::Vector3 ground, int32_t handle);
void RemoveByHandle(int32_t handle);
void DisableSkillObjects();

}  // namespace ZelkorSkillObjectManager
