// The effects that an actor's animations, or a cutscene, have made.
#pragma once

#include "data/IES/Fwd.h"
#include "frontend/effects/EffectSystem.h"

// What an event says of its effect.
struct EffectInfo {
  Str handle, effectName, attachNode;
  bool isAttached = false, is2D = false;
  bool ignoreEffectForMovie = false;  // it is seen outside of the cutscene, too
  bool immediateStop = true;
  engine::Vector3 position, rotation, scale{1, 1, 1};
};

class EffectEvent final : public engine::Component {
 public:
  // `late`: how many seconds ago it should have begun.
  void Create(const EffectInfo& info, float late, int32_t layer);
  Ref<EffectSystem::EffectInstance> CreateNonActorEffect(const EffectInfo& info, Ptr<engine::GameObject> parent, float lifeTime = 5);
  bool Delete(const IES::IESClass& event);  // the first one with its handle; false if there is none
  void OnUpdate(float seconds);
  void Clear();  // each as it was meant
  void Clear(bool immediateStop);
};
