// Return and Space go on, for who reads. They count as they are let go: held a moment longer they would begin anew what they have ended.
#pragma once

#include <initializer_list>

#include "engine/Device/Input.h"

namespace kit {

class GoOnKeys {
 public:
  // In each frame: whether one was let go that went down while it counted.
  bool AreLetGo(bool counts) {
    bool isLetGo = false;
    for (const engine::Key key : {engine::Key::Return, engine::Key::Space}) {
      if (counts && engine::Keys::WentDown(key)) pressed_ = key;
      if (engine::Keys::WentUp(key) && pressed_ == key) isLetGo = true, pressed_ = engine::Key::Unknown;
    }
    return isLetGo;
  }

 private:
  engine::Key pressed_{};
};

}  // namespace kit

using namespace kit;
