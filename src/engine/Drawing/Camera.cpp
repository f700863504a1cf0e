#include "engine/Drawing/Camera.h"

#include <algorithm>
#include <cmath>

#include "engine/Device/Screen.h"
#include "engine/Ui/Widget.h"

namespace engine {
namespace {

std::vector<Camera*> cameras, switchedOn;

}  // namespace

Ptr<Camera> Camera::Main() {
  for (size_t i = switchedOn.size(); i-- > 0;)
    if (switchedOn[i]->IsMain) return switchedOn[i];
  return nullptr;
}
Ptr<Camera> Camera::Find(std::string_view name) {
  for (Camera* camera : All())
    if (camera->Object().Name == name) return camera;
  return nullptr;
}
const std::vector<Camera*>& Camera::All() {
  cameras = switchedOn;
  std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) { return a->Order < b->Order; });
  return cameras;
}
void Camera::OnEnable() { switchedOn.push_back(this); }
void Camera::OnDisable() { std::erase(switchedOn, this); }

Vector3 Camera::Eye() const { return Object().Position() + Object().Rotation() * Shake; }
float Camera::Shape() const {
  if (Aspect > 0) return Aspect;
  const Vector2 size = Target ? Vector2{static_cast<float>(Target->Width()), static_cast<float>(Target->Height())} : Screen::Size();
  const float width = size.x * Part.Width(), height = size.y * Part.Height();
  return width > 0 && height > 0 ? width / height : 1;
}

Matrix4 Camera::View() const { return Matrix4::View(Eye(), Object().Rotation()); }
Matrix4 Camera::Projection() const {
  if (!IsFlat) return Matrix4::Perspective(Degrees, Shape(), Near, Far);
  return Matrix4::Orthographic(-FlatSize * Shape(), FlatSize * Shape(), -FlatSize, FlatSize, Near, Far);
}

Vector3 Camera::ToShares(Vector3 world) const {
  const Vector3 seen = View().Point(world);
  const float height = IsFlat ? FlatSize : std::tan(Degrees * 3.14159265f / 360) * (seen.z ? seen.z : 1e-6f);
  return {.5f + seen.x / height / Shape() / 2, .5f + seen.y / height / 2, seen.z};
}
Vector3 Camera::FromShares(Vector3 shares) const {
  const float height = IsFlat ? FlatSize : std::tan(Degrees * 3.14159265f / 360) * shares.z;
  const Vector3 seen{(shares.x - .5f) * 2 * height * Shape(), (shares.y - .5f) * 2 * height, shares.z};
  return Eye() + Object().Rotation() * seen;
}
bool Camera::Sees(Vector3 world) const {
  const Vector3 at = ToShares(world);
  return at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1 && (IsFlat || at.z > 0);
}

Vector2 Camera::ToUi(Vector3 world) const {
  const Vector3 at = ToShares(world);
  const Vector2 window = Screen::InUnits();
  const float x = Part.left + at.x * Part.Width(), y = Part.bottom + at.y * Part.Height();
  return {(x - .5f) * window.x, (y - .5f) * window.y};
}
Ray Camera::RayAt(Vector2 ui) const {
  const Vector2 window = Screen::InUnits();
  const float x = ui.x / window.x + .5f, y = ui.y / window.y + .5f;
  const float shareX = (x - Part.left) / Part.Width(), shareY = (y - Part.bottom) / Part.Height();
  const Vector3 from = FromShares({shareX, shareY, Near}), way = FromShares({shareX, shareY, Near + 1}) - from;
  return {from, way * (1 / way.Length())};
}

}  // namespace engine
