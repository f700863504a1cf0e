#include "frontend/widgets/Gestures.h"

#include <algorithm>
#include <cmath>

#include "engine/Device/Screen.h"
#include "engine/Drawing/Camera.h"

using namespace engine;

namespace {

float PixelsOfAUnit() { return Screen::Size().y / Screen::InUnits().y; }
void NeedCollider(GameObject& object) {
  if (!object.GetComponent<Collider>()) object.AddComponent<Collider>();
}

}  // namespace

void UITouchDragAndZoom::Awake() { NeedCollider(Object()); }
bool UITouchDragAndZoom::Dragged(Vector2 step) {
  if (!UseDrag || !targetDragTs || Touches::All().size() != 1) return UseDrag;
  targetDragTs->Position(targetDragTs->Position() + Vector3{step.x, step.y, 0});
  return true;
}
void UITouchDragAndZoom::Update() {
  const float apart = Touches::Spread() * PixelsOfAUnit();
  if (!UseZoom || !targetZoomTs || apart == 0) return;
  const float grown = apart * zoomSpeed;
  Vector3 scale = targetZoomTs->LocalScale + Vector3{grown, grown, grown};
  if (scale.x > 3) scale = {3, 3, 3};
  if (scale.x < 0.5f) scale = {0.5f, 0.5f, 0.5f};
  targetZoomTs->LocalScale = scale;
}

void UITouchRotate::Awake() {
  NeedCollider(Object());
  if (!target) target = Object().Parent();
  if (!widget && target) widget = target->GetComponent<Widget>();
}
bool UITouchRotate::Dragged(Vector2) {
  const auto touch = Touches::Current();
  if (!target || !touch) return true;
  const Vector3 window = Root::Window().ToWorld({touch->Place.x, touch->Place.y, 0}), middle = target->Position(),
                own = Object().Position();
  const Vector2 way{window.x - middle.x, window.y - middle.y};
  const float before = Vector2{own.x - middle.x, own.y - middle.y}.Length();
  target->Rotation(Quaternion::Euler(0, 0, std::atan2(way.y, way.x) * 57.29578f + 45));
  if (!widget || before <= 0) return true;
  // The handle stays under the finger.
  const Vector2 size = widget->Size();
  const float least = minScale / std::min(size.x, size.y), most = maxScale / std::max(size.x, size.y);
  const float grown = std::min(std::max(way.Length() / before, least), most);
  widget->Size(size * grown);
  if (OnResized) OnResized();
  return true;
}

Vector2 PushStick(Vector2& push, Vector2 offset, const StickReach& reach) {
  const float length = offset.Length();
  if (length < reach.Dead) return push = {};
  if (length <= reach.Least) return offset;
  offset = offset * (std::min(length, reach.Most) / length);
  push = offset * (1 / reach.Most);
  return offset;
}

namespace {
Live<UIDragEvent> telling;
}
Ptr<UIDragEvent> UIDragEvent::current() { return telling.get(); }
bool UIDragEvent::Dragged(Vector2 step) {
  if (!isPress_ || std::fabs(step.x * PixelsOfAUnit()) <= minValue) return true;
  isPress_ = false;
  telling = this;
  (step.x < 0 ? onDragUp : onDragDown)();
  telling = nullptr;
  return true;
}

void UICharacterCamera::LateUpdate() {
  if (!target) return;
  const bool isShown = hero && topLeft && bottomRight && topLeft->IsActiveInTree();
  if (target->Enabled() != isShown) target->Enabled(isShown);
  if (!isShown) return;
  Object().Position(hero->Position() + offset);
  const Vector2 window = Screen::InUnits();
  const auto share = [&](const GameObject& marker) {
    const Vector3 place = Root::Window().ToLocal(marker.Position());
    return Vector2{0.5f + place.x / window.x, 0.5f + place.y / window.y};
  };
  const Vector2 upper = share(*topLeft), lower = share(*bottomRight);
  target->Part = {upper.x, lower.y, lower.x, upper.y};
  target->FlatSize = size * target->Part.Height();

  const float axis = Touches::Spread() != 0 ? -Touches::Spread() : Touches::Wheel();
  if (axis == 0 || ZoomSize.empty()) return;
  currentZoom_ = std::clamp(currentZoom_ + (axis > 0 ? 1 : -1), 0, static_cast<int32_t>(ZoomSize.size()) - 1);
  const auto zoom = static_cast<size_t>(currentZoom_);
  const float ease = std::min(1.f, Time::deltaTime() * 15);
  size += (ZoomSize[zoom] - size) * ease;
  if (zoom < zoomOffset.size()) offset = {0, offset.y + (zoomOffset[zoom] - offset.y) * ease, 0};
}

// Layouts name them.
LAYOUT_CLASS(Cover);
LAYOUT_CLASS(UITouchDragAndZoom);
LAYOUT_CLASS(UITouchRotate);
LAYOUT_CLASS(UIDragEvent);
