// The effects that an actor's animations, or a cutscene, have made.
#pragma once

#include <vector>

#include "data/IES/Fwd.h"
#include "frontend/effects/EffectSystem.h"

class Actor;
namespace engine {
class Animator;
}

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
  EffectEvent();

  // `late`: how many seconds ago it should have begun.
  void Create(const EffectInfo& info, float late, int32_t layer);
  // At a place of the world, also with a parent.
  Ref<EffectSystem::EffectInstance> CreateNonActorEffect(const EffectInfo& info, Ptr<engine::GameObject> parent, float lifeTime = 5);
  bool Delete(const IES::IESClass& event);  // the first one with its handle; false if there is none
  void OnUpdate(float seconds);             // of the animation
  void Clear();                             // each as it was meant
  void Clear(bool immediateStop);

 private:
  void OnDestroy() override { Clear(); }
  void Update() override;
  void LateUpdate() override;

  struct Shown {
    Ref<EffectSystem::EffectInstance> Effect;
    bool Is2D;
    std::vector<engine::Live<engine::Animator>> Animators;
  };
  void Add(const Ref<EffectSystem::EffectInstance>& effect, const EffectInfo& info, bool is2D, float late);

  std::vector<Shown> shown_;
  engine::Live<Actor> actor_;
};

// Shows effects of cutscenes while they are made.
class DummyEffectEvent final : public engine::Component {
 public:
  struct Given {
    Str effectName;
    engine::Vector3 position, rotation;
    engine::Live<engine::GameObject> parent = nullptr;
    float lifeTime = 5, scale = 1;
    bool isAttach = false;
  };
  void CreateKv7Effect(const Given& given);
  void RemoveAllDummyEffect();
};
