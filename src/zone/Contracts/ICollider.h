// A circle or an oriented box that others bump into.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/CollisionData.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ICollider {
 public:
  virtual bool CollideHostileOnly() { return {}; }
  virtual void CollideHostileOnly(bool value) {}
  // Others bump into it, but it pushes nobody.
  virtual bool Passive() { return {}; }
  virtual void Passive(bool value) {}
  virtual bool ResponseEnabled() { return {}; }
  virtual void ResponseEnabled(bool value) {}
  // Keeps objects inside instead of outside.
  virtual bool IsReversal() { return {}; }
  virtual Vec2 Position() { return {}; }
  virtual float Radius() { return {}; }
  virtual float Width() { return {}; }
  // The name of the shape.
  virtual Str Type() { return {}; }

  // How far this one must move to come free of the other.
  virtual CollisionData Test(Ptr<ICollider> other, bool reversal) { return {}; }

 protected:
  ~ICollider() = default;
};

}  // namespace ZoneServerLib::Contracts
