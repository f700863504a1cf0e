// Whatever a player can reach from the field by buttons: each is pressed once, on the shortest way there, and the back key leads home.
#include <algorithm>
#include <set>

#include "client/World/FieldObject.h"
#include "engine/Ui/Controls.h"
#include "frontend/kit/Popups.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Start.h"

using engine::GameObject;

namespace {

struct EveryButtonTest : Tests::Start, testing::WithParamInterface<size_t> {
  static constexpr size_t kParts = 3;
  using Way = std::vector<std::string>;  // of buttons, by where they stand

  EveryButtonTest() { Download(), Login(), Found(), MakeHero(), Run(2); }

  // Those that can be touched now. Rows of a list are alike.
  static std::vector<std::pair<std::string, GameObject*>> Buttons() {
    std::vector<std::pair<std::string, GameObject*>> buttons;
    std::vector<std::pair<GameObject*, engine::Vector2>> places;
    for (const engine::Shown& each : engine::WhatIsShown())
      if (each.Touched && each.Object->GetComponent<engine::Button>())
        places.emplace_back(each.Object, each.ToWindow(each.Touched->Bounds().Center()));
    for (const auto& [button, place] : places) {
      if (engine::Touches::Under(place).get() != button) continue;
      std::string name;
      for (const GameObject* at = button; at; at = at->Parent().get())
        name = (std::isdigit(at->Name.view()[0]) ? std::string("#") : std::string(at->Name)) + (name.empty() ? "" : "/") + name;
      if (std::ranges::find(buttons, name, &std::pair<std::string, GameObject*>::first) == buttons.end()) buttons.emplace_back(name, button);
    }
    return buttons;
  }
  bool Press(const std::string& name) {
    for (const auto& [each, button] : Buttons()) {
      if (each != name) continue;
      const bool isPressed = engine::Touches::Click(*button).empty();
      Run(0.3);
      return isPressed;
    }
    return false;
  }

  // Popups that wait for the player.
  static std::string Left() {
    std::string names;
    for (const SystemPopup* popup : engine::Scene::FindAll<SystemPopup>())
      if (popup->IsActive() && popup->OnBack != SystemPopup::Back::Ignore) names += std::string(popup->Object().Name) + ' ';
    return names;
  }
  bool IsInField() const { return client.Player && Shown("UIWindow_MainUI") && !GameManager::IsZoneChanging(); }
  static bool IsCovered() {
    const auto map = UIGlobal::FindElement("ZoneMap");  // it is one of the field's own
    return UIGlobal::IsSomethingOpen() || !Left().empty() || (map && map->IsActive());
  }
  // Whoever talks wants to be heard, who asks to be answered, the first time with no, and who sleeps is woken by a touch.
  bool ReadOn() {
    for (const auto& [name, button] : Buttons())
      if ((name.find("/UIWindow_Dialog/") != name.npos || name.find("/Hibernate/") != name.npos || name.ends_with("/Btn_Press")) && engine::Touches::Click(*button).empty()) return Run(0.5), true;
    return false;
  }
  // From wherever the buttons have led. False if the player can't get out of something.
  bool Return() {
    for (int32_t tries = 0; tries < 25; tries += client.Player ? 1 : 0) {
      if (IsInField() && !IsCovered()) return Shown("collider_map") || (Click("Btn_Tab", "slot_Tabs"), true);
      if (Shown("UIWindow_Login"))
        Click("Btn_Start");
      else if (Shown("UIWindow_BarrackMain"))
        Click("Btn_GameStart");
      else if (GameManager::IsZoneChanging() || !client.Player)
        Run(0.5);
      else if (!ReadOn())
        Back();
    }
    return false;
  }
};

// A part of them each, by what begins in the field.
TEST_P(EveryButtonTest, LeadsBackToTheField) {
  constexpr size_t kFarthest = 3;
  std::set<std::string> known;
  std::vector<Way> ways{{}};
  for (size_t i = 0; i < ways.size(); ++i) {
    const Way way = ways[i];
    bool isThere = true;
    for (const std::string& button : way) isThere = isThere && Press(button);
    if (isThere && way.size() < kFarthest)
      for (size_t number = 0; const auto& [button, object] : Buttons()) {
        if (!known.insert(button).second || (way.empty() && number++ % kParts != GetParam())) continue;
        ways.push_back(way);
        ways.back().push_back(button);
      }
    const std::string open = Left();
    const bool isBack = Return();
    EXPECT_TRUE(isBack) << testing::PrintToString(way) << " " << open;
    EXPECT_EQ(Errors(), "") << testing::PrintToString(way);
    errors.clear();
    if (!isBack) break;
  }
  EXPECT_GT(ways.size(), 50u);
}
INSTANTIATE_TEST_SUITE_P(Each, EveryButtonTest, testing::Range<size_t>(0, EveryButtonTest::kParts));

}  // namespace
