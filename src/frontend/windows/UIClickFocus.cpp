#include "frontend/windows/UIClickFocus.h"

#include <utility>

#include "frontend/windows/UIGlobal.h"

using namespace engine;

namespace {

Live<UIElement> registered;

// Stands on the screen while it has the focus. Any click reaches its own object, and in the next frame the screen closes.
struct Watcher final : Component {
  bool IsReserved = false;
  const Subscription Clicks = Touches::OnClick.Subscribe([this](GameObject& clicked) { IsReserved |= !UIClickFocus::NotExist(clicked); });

 private:
  void LateUpdate() override {
    for (const Touch& touch : Touches::All()) IsReserved |= touch.Phase == Touch::Is::Ended && !touch.Began && !touch.IsMoved;
  }
  void Update() override {
    if (IsReserved) UIClickFocus::CloseRegisteredElement();
  }
  void OnDisable() override {
    if (registered && &registered->Object() == &Object()) registered = nullptr;
    IsReserved = false;
  }
};

}  // namespace

void UIClickFocus::Register(UIElement& target) {
  const auto watcher = target.Object().GetComponent<Watcher>();
  if (registered.get() == &target && watcher && watcher->IsReserved) return;
  if (registered && registered.get() != &target) CloseRegisteredElement();
  if (!watcher) target.Object().AddComponent<Watcher>();
  registered = &target;
}

bool UIClickFocus::NotExist(GameObject& clicked) {
  if (!registered) return true;
  for (Ptr<GameObject> at = &clicked; at; at = at->Parent()) {
    if (at == &registered->Object() || at->GetComponent<SystemPopup>()) return true;
    const auto window = at->GetComponent<UIWindow>();
    if (window) return window->windowCategory == WindowCategory::SystemPopupUI || window->windowCategory == WindowCategory::HibernateUI;
  }
  return false;
}

void UIClickFocus::CloseRegisteredElement() {
  if (const Live<UIElement> screen = std::exchange(registered, nullptr)) UIGlobal::CloseElement(*screen);
}
