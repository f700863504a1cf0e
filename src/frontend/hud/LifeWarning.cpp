// Red edges of the window, the stronger the less life the hero has left of its lower half.
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Tween.h"
#include "frontend/kit/Client.h"
#include "frontend/windows/Window.h"

namespace {

struct UIElement_HPWarning final : UIElement {
  Use<engine::Texture> texture;
  FIELDS(texture)

 private:
  void Awake() override {
    texture->Tint.a = 0;
    auto& pulse = engine::Tween::Begin(texture->Object(), engine::Tween::What::Alpha, {0.5f}, 0.6f);
    pulse.Repeats = engine::Tween::Repeat::PingPong;
  }
  void Update() override {
    const auto& player = client().Player;
    const float maxHp = player ? player->MaxHP() : 0;
    const float strength = maxHp > 0 ? std::max(1 - 2 * player->HP() / maxHp, 0.f) : 0;
    texture->Tint.a = strength;
    SetActive(texture, strength > 0);
  }
};

struct UIWindow_HPWarning final : UIWindow {
  Use<UIElement_HPWarning> element;
  FIELDS(element)
};
WINDOW(UIWindow_HPWarning, MainUI);

}  // namespace
