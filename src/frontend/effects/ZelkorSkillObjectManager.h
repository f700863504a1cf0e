// What flies or lies where skills strike: 16 at most, more aren't shown.
#pragma once

#include <cstdint>

#include "base/Ptr.h"
#include "data/IES/Fwd.h"
#include "engine/Math.h"

class Actor;

namespace ZelkorSkillObjectManager {

// By the client's skill object. An object that is shown already stays as it is.
void SpawnedSkillObject(engine::Vector3 start, engine::Vector3 ground, int32_t handle);
// By a row of "SkillObject", for the developers' tool.
void SpawnedSkillObject(const IES::IESClass& row, Ptr<Actor> caster, Ptr<Actor> target, engine::Vector3 start, engine::Vector3 ground);
// But for what flies to a target: that always arrives.
void RemoveByHandle(int32_t handle);
void DisableSkillObjects();

}  // namespace ZelkorSkillObjectManager
