#include "frontend/windows/GameView.h"

#include <algorithm>

#include "engine/Drawing/Camera.h"
#include "engine/Ui/Pictures.h"

using namespace engine;

namespace {

constexpr Color kWhite{1, 1, 1, 1};
Color above = kWhite, below = kWhite, filter = kWhite;

// Laid over a picture, it does what a tint does to the picture's middle tones.
Color Cover(Color edge) {
  constexpr float kMiddle = .45f;
  const Color tint{edge.r * filter.r, edge.g * filter.g, edge.b * filter.b};
  const float darkest = std::min({tint.r, tint.g, tint.b}), cover = 1 - darkest;
  if (cover <= 0) return {0, 0, 0, 0};
  const auto part = [&](float channel) { return kMiddle * (channel - darkest) / cover; };
  return {part(tint.r), part(tint.g), part(tint.b), cover};
}

// Over the field, under all windows.
void Show() {
  static Live<Sprite> cover;
  const Color top = Cover(above), bottom = Cover(below);
  const bool isSeen = top.a > 0 || bottom.a > 0;
  if (!cover && isSeen) {
    GameObject& object = GameObject::Create("GameView", &Root::Window());
    object.AddComponent<Panel>().Depth = -100'000;
    cover = &object.AddComponent<Sprite>();
    cover->Name = "line";
    cover->AnchorTo(Root::Window());
  }
  if (!cover) return;
  cover->Top = top, cover->Bottom = bottom;
  cover->Object().Active(isSeen);
}

}  // namespace

namespace GameView {

float Grayscale() { return Camera::Main() ? Camera::Main()->Grey : 0; }
void SetGrayscale(float value) {
  if (const auto camera = Camera::Main()) camera->Grey = std::clamp(value, 0.f, 1.f);
}
void SetColor(Color top, Color bottom) {
  above = top, below = bottom;
  Show();
}
void SetFilter(Color color) {
  filter = color;
  Show();
}

}  // namespace GameView
