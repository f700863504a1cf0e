// Panels that lie over the rest of their screen.
#pragma once

#include "frontend/kit/View.h"

namespace kit {

// Of the panels over a screen, the first that is open closes: the back key leaves that, not the screen. False if there is none.
template <class... Parts>
bool CloseOne(const Parts&... parts) {
  const auto close = [](const auto& part) {
    if (!part) return false;
    GameObject* object = nullptr;
    if constexpr (requires { part->Object(); }) {
      object = &part->Object();
    } else {
      object = &*part;
    }
    if (!object->Active()) return false;
    object->Active(false);
    return true;
  };
  return (close(parts) || ...);
}

}  // namespace kit
