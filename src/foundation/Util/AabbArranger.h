// Packs boxes into a window, each a step of 1 from its neighbours.
#pragma once

#include "foundation/Util/Shapes.h"

namespace Util {

class AabbArranger {
 public:
  // Only the sizes of the boxes count.
  AabbArranger(Aabb window, std::vector<Aabb> boxes) : window_(window), boxes_(static_cast<std::vector<Aabb>&&>(boxes)) {}

  // In the order given; boxes without room are left out.
  std::vector<Aabb> Arrange() const;

 private:
  Aabb window_;
  std::vector<Aabb> boxes_;
};

}  // namespace Util
