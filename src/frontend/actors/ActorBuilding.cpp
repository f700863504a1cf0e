#include "frontend/actors/Actor.h"

void Actor::BuildActorViaPresetName(const Str&, bool, bool) {}
void Actor::ApplyScaleViaPresetName(const Str&) {}
void Actor::ReservePreset(const Str&) {}
