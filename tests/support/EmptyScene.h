// An empty scene, whatever earlier tests have left: also what survives a change of scenes, such as pictures that nobody has drawn. Their
// files would be loaded before those of the next test.
#pragma once

#include <vector>

#include "engine/Scene.h"

namespace Tests {

inline void EmptyScene() {
  for (const auto& root : std::vector(engine::Scene::Roots())) root->Destroy();
}

}  // namespace Tests
