// The picture of whoever uses a great skill, over the field for a moment.
#pragma once

#include "base/Str.h"
#include "engine/Scene.h"

class SkillCutIn final : public engine::Component {
 public:
  static void Play(const Str& skill, const Str& quorra, float seconds);
  static void Stop();
};
