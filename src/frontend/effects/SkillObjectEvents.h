// What is seen of the objects of skills: the table "SkillObjectEvent" has a category for each event name of theirs.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/Str.h"
#include "engine/Math.h"

namespace ovkSkillObject {

struct EffectInfo {
  float time = 0, lifeTime = 0;  // seconds
  Str effectType, effectName, dummyName;
  engine::Vector3 position, rotation, scale{1, 1, 1};
};

struct EventList : Counted {
  std::vector<EffectInfo> effects, endEffects;
  std::vector<EffectInfo> hits;  // of the types "HitTime" and "HitFail"
  bool IsExistedEffect() const;  // there is something to see
};

namespace EventManager {

// Null if there is none.
Ref<const EventList> GetEventList(const Str& name);
// Reads the table; with the flag, all effects are loaded ahead of need.
void Reserve(bool reserveEffect);
// Reads it anew.
void Load();

}  // namespace EventManager
}  // namespace ovkSkillObject
