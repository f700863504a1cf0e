// Effects of the scene, by the names of their presets. They come from a pool, and go back to it when they have ended:
//
//   const auto fire = EffectSystem::Create("fire_hit", {.Position = agent.Position()});
//
// None is given while its preset loads: ask again in the next frame, until its State is NotFound.
#pragma once

#include "base/Str.h"
#include "engine/Scene.h"
#include "frontend/assets/Loads.h"

class EffectLifeManager;

namespace EffectSystem {

// An effect that somebody has taken. Once it was given back, or serves another user, `go` is null, and nothing done with this changes it.
struct EffectInstance : Counted {
  engine::Live<engine::GameObject> go;
  engine::Live<EffectLifeManager> lifeManager;
  bool reusable = true;  // false: it stays his also while it doesn't play
  bool immediateStop = true;
  Str handle;  // of the event that has made it

  bool IsPlaying() const { return go && go->IsActiveInTree(); }
};

struct Placed {
  engine::Vector3 Position, Rotation, Scale{1, 1, 1};  // degrees; in relation to the target, if there is one
  Ptr<engine::GameObject> Target = nullptr;
  bool IsAttached = false;      // goes along with the target
  bool HasOwnRotation = false;  // but doesn't turn with it
  bool Is2D = false;
  int32_t Layer = 8;
};

// Null for an empty name, "None", and as long as the preset isn't there.
Ref<EffectInstance> Create(const Str& name, const Placed& place);
// Another place, as after its target's figure was built anew.
void AttachToTarget(EffectInstance& effect, const Placed& place);
// Null and what is no longer his change nothing. It fades, unless that's `immediate`.
void Return(const Ref<EffectInstance>& effect, bool immediate = false);

// Loads the preset, so that it is there when it's wanted.
void Reserve(const Str& name, int32_t priority = 0);
bool IsReserveLoading();
// Whether it's worth asking again. An effect that nobody has asked for is in the state Nothing.
LoadState StateOf(const Str& name);
void Clear(int32_t priority = 0);

}  // namespace EffectSystem
