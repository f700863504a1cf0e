#include "tests/support/Ways.h"

#include <algorithm>
#include <cctype>

#include "client/World/FieldObject.h"
#include "engine/Ui/Controls.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Screen.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/UIGlobal.h"

using engine::GameObject;

namespace Tests {

namespace {

bool IsCovered() {
  const auto map = UIGlobal::FindElement("ZoneMap");  // it is one of the field's own
  return UIGlobal::IsSomethingOpen() || !Ways::Left().empty() || (map && map->IsActive());
}

}  // namespace

Ways::Ways() { Download(), Login(), Found(), MakeHero(), Run(2); }

std::vector<std::pair<std::string, GameObject*>> Ways::Buttons() {
  std::vector<std::pair<GameObject*, engine::Vector2>> places;
  for (const engine::Shown& each : engine::WhatIsShown())
    if (each.Touched && each.Object->GetComponent<engine::Button>())
      places.emplace_back(each.Object, each.ToWindow(each.Touched->Bounds().Center()));
  std::vector<std::pair<std::string, GameObject*>> buttons;
  for (const auto& [button, place] : places) {
    if (engine::Touches::Under(place).get() != button) continue;
    std::string name;
    for (const GameObject* at = button; at; at = at->Parent().get())
      name = (std::isdigit(at->Name.view()[0]) ? std::string("#") : std::string(at->Name)) + (name.empty() ? "" : "/") + name;
    if (std::ranges::find(buttons, name, &std::pair<std::string, GameObject*>::first) == buttons.end()) buttons.emplace_back(name, button);
  }
  return buttons;
}

bool Ways::Press(const std::string& name) {
  for (const auto& [each, button] : Buttons()) {
    if (each != name) continue;
    const bool isPressed = engine::Touches::Click(*button).empty();
    Run(0.2);
    return isPressed;
  }
  return false;
}

std::string Ways::Left() {
  std::string names;
  for (const SystemPopup* popup : engine::Scene::FindAll<SystemPopup>())
    if (popup->IsActive() && popup->OnBack != SystemPopup::Back::Ignore) names += std::string(popup->Object().Name) + ' ';
  return names;
}

bool Ways::IsInField() const { return client.Player && Shown("UIWindow_MainUI") && !GameManager::IsZoneChanging(); }

// Dialogues are read on, questions answered, with no if that is possible, photographs ended, and the screen of hibernation is woken by a
// touch. From the title it goes on as the last time.
bool Ways::ReadOn() {
  for (const auto& [name, button] : Buttons())
    for (const std::string_view asking :
         {"/UIWindow_Dialog/", "/Hibernate/", "/ErrorPopup/_window/button", "/SelectPopup/_window/_btnGrid/", "/PurchasePopup/Btn_No",
          "/element_login/Btn_Start", "/Btn_GameStart", "/Obj_CaptureNonTouch/Cover", "/transformParent/Corner/Btn_Close"})
      if (name.find(asking) != name.npos && engine::Touches::Click(*button).empty()) return Run(0.2), true;
  return false;
}

bool Ways::Return() {
  for (int32_t tries = 0, waits = 0; tries < 25; tries += client.Player ? 1 : 0) {
    if (++waits > 400) Until("way back", [] { return false; });  // tells what one sees instead
    // Whatever waits for an answer can't be left before it is in, however often one tries.
    Until("answer", [this] { return !IsAwaited() && !kit::IsBusy(); });
    if (IsInField() && !IsCovered()) return Shown("collider_map") || (Click("Btn_Tab", "slot_Tabs"), true);
    if (ReadOn()) continue;
    // At home a list may lie over what leads on, or he has hidden all buttons.
    if (client.Player ? !GameManager::IsZoneChanging() : Shown("UIWindow_BarrackMain") != nullptr)
      Back();
    else
      Run(0.5);
  }
  return false;
}

}  // namespace Tests
