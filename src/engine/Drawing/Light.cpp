#include "engine/Drawing/Light.h"

namespace engine {
namespace {
std::vector<Light*> lights;
}

Surroundings Surroundings::Now;

const std::vector<Light*>& Light::All() { return lights; }
void Light::OnEnable() { lights.push_back(this); }
void Light::OnDisable() { std::erase(lights, this); }

}  // namespace engine
