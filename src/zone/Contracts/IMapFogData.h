// A part of a map that is hidden until it is visited.
#pragma once

#include "foundation/Util/Shapes.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IMapFogData {
 public:
  virtual int32_t GroupId() { return {}; }
  virtual double Radius() { return {}; }
  virtual Vec2 CenterPos() { return {}; }
  virtual Util::OvkRect Rect() { return {}; }

 protected:
  ~IMapFogData() = default;
};

}  // namespace ZoneServerLib::Contracts
