#include "frontend/actors/Actor.h"

void Actor::Freeze(bool) {}
void Actor::ShowWeapon(bool, bool) {}
void Actor::HideWeapon(bool, bool) {}
void Actor::EnableSilhouette(bool) {}
void Actor::ColorizeBody(Colorize::Type, int32_t, const engine::Color&, float, float, bool) {}
void Actor::DecolorizeBody(Colorize::Type, int32_t) {}
void Actor::ColorizeWeapon(int32_t) {}
void Actor::ClearColoring(bool, bool, bool, bool) {}
void Actor::MakeTranslucent(bool) {}
void Actor::ColorizeTargetIndicator() {}
void Actor::DecolorizeTargetIndicator() {}
void Actor::ApplyShaderKeyword(const std::vector<engine::Renderer*>&) const {}
void Actor::ApplyShaderProperties(const std::vector<engine::Renderer*>&) const {}
void Actor::CastShadow(bool) {}
void Actor::EnableShadow(bool) {}
