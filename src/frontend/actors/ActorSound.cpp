#include "frontend/actors/Actor.h"

void Actor::PlaySound(const IES::IESClass&) {}
void Actor::PlayVoice(const IES::IESClass&) {}
void Actor::CancelSound() {}
void Actor::StopVoice() {}
void Actor::ChangeVoice(const Str&) {}
void Actor::Listener(int32_t) {}
void Actor::SyncListener(bool) {}
int32_t Actor::PlaySound(const Str&, engine::Vector3, float, bool) { return -1; }
int32_t Actor::PlayAttachSound(const Str&) { return -1; }
