// A chain of upright marks in the scene, joined by lines if that is wanted.
#pragma once

#include <vector>

#include "engine/Drawing/Lines.h"
#include "foundation/Util/Vec2.h"

namespace Overlays {

class Trail final : public engine::Component {
 public:
  struct Look {
    const char* Name;
    engine::Color Color;
    bool Joins = true;
    float HalfHeight = 2;
  };
  explicit Trail(const Look& look) : look_(look) {}

  // The marks' middles are at `height`. Marks are used again; those that are too many are hidden.
  void Show(const std::vector<Util::Vec2>& points, float height);

 private:
  engine::Line& Get(std::vector<engine::Live<engine::Line>>& lines, size_t index, const char* kind, float width);

  const Look look_;
  std::vector<engine::Live<engine::Line>> marks_, segments_;
};

}  // namespace Overlays
