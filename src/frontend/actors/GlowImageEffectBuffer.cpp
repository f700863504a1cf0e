/*
 * Draws the "Glow" layer through a camera of its own into a smaller picture and sets that as the
 * Shine look. Awake makes camera and picture; LateUpdate then copies the settings of the camera
 * above and switches the look on or off as glowing renderers come and go.
 */
#include "frontend/actors/GlowImageEffectBuffer.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/Device/Screen.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Layers.h"
#include "engine/Ui/Layout.h"

using namespace engine;

LAYOUT_CLASS(GlowImageEffectBuffer);

Vector2 GlowImageEffectBuffer::GetTexutreSize() {
  const Vector2 screen = Screen::Size();
  const int width = screen.x < 1 ? 1080 : static_cast<int>(screen.x), height = screen.y < 1 ? 1920 : static_cast<int>(screen.y);
  static Vector2 ratio;
  // Fixed by the first call. If that saw 1080 x 1920, the ratio stays 9 : 16, and a later height
  // of 1280 gives a width of 720.
  if (ratio.x == 0) {
    const int divisor = std::gcd(width, height);
    ratio = {static_cast<float>(width / divisor), static_cast<float>(height / divisor)};
  }
  // Rounds up, except one past a multiple: 1081 becomes 1080, but 1082 becomes 1084.
  const auto toFour = [](int side) { return side % 4 == 1 ? side - 1 : (side + 3) / 4 * 4; };
  const int fitting = static_cast<int>(ratio.x * (static_cast<float>(height) / ratio.y));
  return {static_cast<float>(toFour(fitting)), static_cast<float>(toFour(height))};
}

void GlowImageEffectBuffer::Awake() {
  const Vector2 size = GetTexutreSize() * std::max(rtSizeRate, .1f);
  Camera& camera = Object().AddComponent<Camera>();
  camera.Order = -10;
  camera.Layers = 1u << LayerOf("Glow");
  camera.HasShadows = false;
  camera.Only = Ref<Material>::New();
  camera.Target = Ref<Picture>::New(static_cast<int>(size.x), static_cast<int>(size.y), Picture::Kind::FewColors);
  camera_ = &camera;
}
void GlowImageEffectBuffer::OnDisable() { ForAll().Remove(Looks::Shine); }

// Its camera follows the one above it, and rests while nothing shines.
void GlowImageEffectBuffer::LateUpdate() {
  const auto seen = Object().Parent() ? Object().Parent()->GetComponentAbove<Camera>() : nullptr;
  const int32_t layer = LayerOf("Glow");
  const bool isUsed = seen && std::ranges::any_of(Renderer::All(), [layer](const Renderer* each) { return each->Object().Layer == layer; });
  // The look is touched only when the need changes, not in each frame.
  if (camera_->Enabled() != isUsed) {
    camera_->Enabled(isUsed);
    isUsed ? ForAll().Set(Looks::Shine, camera_->Target) : ForAll().Remove(Looks::Shine);
  }
  if (!isUsed) return;
  Object().LocalPosition = {}, Object().LocalRotation = {}, Object().LocalScale = {1, 1, 1};
  camera_->Degrees = seen->Degrees, camera_->Near = seen->Near, camera_->Far = seen->Far;
}
