#include "frontend/actors/Actor.h"

void Actor::BuildActorViaCustomize(const Str&, const Str&, int32_t, bool, bool, const Str&, const Str&) {}
void Actor::BuildActorViaEquipItem(const Equipment&, const Str&, const Str&, int32_t) {}
Str Actor::GetControllerName(const Str&, int32_t, bool) { return {}; }
void Actor::ChangeCustomize(const Str&) {}
void Actor::ChangeHair(const Str&) {}
void Actor::ChangeHairColor(const Str&) {}
void Actor::ChangeEyebrow(const Str&) {}
void Actor::ChangeFaceTatoo(const Str&) {}
void Actor::ChangeSkinColor(float) {}
void Actor::ChangeSkinColor(engine::Vector3) {}
void Actor::ChangeFace3D(const Str&, int32_t, int32_t, int32_t, int32_t) {}
engine::Vector3 Actor::CalcSkinColorize(float) { return {}; }
