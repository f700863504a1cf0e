// Parts of the screens that tutorials and tips point at.
#pragma once

#include "base/Text.h"
#include "engine/Scene.h"

// "UIWindow_MainUI/Btn_Menu": each below the one before; after one that is missing, the next is looked for everywhere. Null if the last one
// isn't there.
inline Ptr<engine::GameObject> FindTarget(std::string_view path) {
  Ptr<engine::GameObject> found;
  for (const std::string_view name : Split(path, '/')) found = found ? found->At(name) : engine::Scene::Find(name);
  return found;
}
