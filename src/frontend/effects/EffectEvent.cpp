#include "frontend/effects/EffectEvent.h"

void EffectEvent::Create(const EffectInfo&, float, int32_t) {}
Ref<EffectSystem::EffectInstance> EffectEvent::CreateNonActorEffect(const EffectInfo&, Ptr<engine::GameObject>, float) { return {}; }
bool EffectEvent::Delete(const IES::IESClass&) { return false; }
void EffectEvent::OnUpdate(float) {}
void EffectEvent::Clear() {}
void EffectEvent::Clear(bool) {}
