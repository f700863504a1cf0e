#include "engine/Drawing/Light.h"

#include <algorithm>

namespace engine {
namespace {
std::vector<Light*> lights;
}

Surroundings Surroundings::Now;

const std::vector<Light*>& Light::All() { return lights; }
float Light::Shines() const { return IsForNight ? Strength * std::max(0.f, 1.2f - Surroundings::Now.Sun.g) : Strength; }
void Light::OnEnable() { lights.push_back(this); }
void Light::OnDisable() { std::erase(lights, this); }

}  // namespace engine
