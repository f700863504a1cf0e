// The body of an object that others bump into: a circle, or a box that turns with it.
#pragma once

#include <optional>

#include "base/Event.h"
#include "foundation/Util/Shapes.h"
#include "zone/Contracts/ICollider.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCollider : public FOComponent, public ICollider {
 public:
  // The object moved or turned since the box was made.
  bool ObbOutdated = true;

  float Height();

  bool CollideHostileOnly() override;
  void CollideHostileOnly(bool value) override;
  bool Passive() override;
  void Passive(bool value) override;
  bool ResponseEnabled() override;
  void ResponseEnabled(bool value) override;
  bool IsReversal() override;
  Vec2 Position() override;
  float Radius() override;
  float Width() override;
  Str Type() override;
  CollisionData Test(Ptr<ICollider> other, bool reversal) override;
  void OnAdded() override;
  void OnRemoved() override;

 private:
  Subscription propertyChanges_;
  bool collideHostileOnly_ = false, passive_ = true, responseEnabled_ = true;
  // Read once.
  std::optional<bool> reversal_;
  Str type_;
  std::optional<float> radius_, width_, height_;
  std::optional<Util::Convex> obb_;
};

}  // namespace ZoneServerLib::Components::Basic
