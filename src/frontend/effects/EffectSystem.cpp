#include "frontend/effects/EffectSystem.h"

namespace EffectSystem {

Ref<EffectInstance> Create(const Str&, const Placed&) { return {}; }
void AttachToTarget(EffectInstance&, const Placed&) {}
void Return(const Ref<EffectInstance>&, bool) {}
void Reserve(const Str&, int32_t) {}
bool IsReserveLoading() { return false; }
LoadState StateOf(const Str&) { return LoadState::NotFound; }
void Clear(int32_t) {}

}  // namespace EffectSystem
