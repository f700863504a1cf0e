#include "frontend/windows/GameView.h"

#include <algorithm>

#include "engine/Drawing/Camera.h"
#include "engine/Ui/Pictures.h"

using namespace engine;

namespace {

// Over the field, under all windows.
Sprite& Tint() {
  static Live<Sprite> tint;
  if (!tint) {
    GameObject& object = GameObject::Create("GameView", &Root::Window());
    object.AddComponent<Panel>().Depth = -100'000;
    tint = &object.AddComponent<Sprite>();
    tint->Name = "line";
    tint->AnchorTo(Root::Window());
  }
  return *tint;
}
// Laid over a picture, it comes close to a tint.
Color Cover(Color tint) { return {tint.r, tint.g, tint.b, (1 - std::min({tint.r, tint.g, tint.b})) / 2}; }

}  // namespace

namespace GameView {

float Grayscale() { return Camera::Main() ? Camera::Main()->Grey : 0; }
void SetGrayscale(float value) {
  if (const auto camera = Camera::Main()) camera->Grey = std::clamp(value, 0.f, 1.f);
}
void SetColor(Color top, Color bottom) {
  Tint().Top = Cover(top);
  Tint().Bottom = Cover(bottom);
}

}  // namespace GameView
