#include "frontend/actors/Actor.h"

void Actor::OnChangeCamera(Ptr<engine::Camera>) {}
void Actor::UICamera(Ptr<engine::Camera>) {}
void Actor::Is2D(bool value) {
  look_.UpdatesLooks |= is2D_ != value;
  is2D_ = value;
}
void Actor::ChangeScale(float scale) {
  DefaultScale = scale;
  Object().LocalScale = {scale, scale, scale};
}
void Actor::ChangeLocalPosition(engine::Vector3) {}
void Actor::SetOffset(engine::Vector3, engine::Vector3) {}
void Actor::ResetOffset() {}
bool Actor::GetBounds(engine::Vector3&, engine::Vector3&) const { return false; }
engine::Vector3 Actor::Get2DPosition(engine::Vector3 point) const { return point; }
bool Actor::Update2DMatrix() { return false; }
void Actor::Turn() {}
