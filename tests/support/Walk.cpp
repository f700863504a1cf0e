#include "tests/support/Walk.h"

#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "engine/Application.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Touch.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/house/RoomManager.h"
#include "frontend/kit/Popups.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/UIGlobal.h"

using Util::Vec2;

namespace Tests {

void Walk::SetOut() {
  Download(), Login(), Found();
  Click("Warrior"), Click("Next");
  Click("Long"), Click("Next");
  Write("input_Name", "Anna");
  Click("Begin");
  Until("field", [this] { return client.Player && !!Shown("MainCam"); });
}

void Walk::Click(std::string_view button, std::string_view beside) {
  Until(button, [&] {
    if (Sees("Touch to look")) TryClick("Btn_Close", "Touch to look");  // after a long rest, the first touch only wakes the window
    return TryClick(button, beside) || (Sees("Touch to go on") && TryClick("Skip"), false);
  });
  Run(0.1);
}

bool Walk::IsThere(int32_t zone) const { return client.ZoneId() == zone && client.Player && !GameManager::IsZoneChanging(); }
int32_t Walk::Held(const char* item) const { return client.ItemInventory->GetStackCountByClassName(item); }

bool Walk::TapGround(Vec2 place) {
  const auto camera = engine::Camera::Main();
  const engine::Vector3 point = ClientUtil::GetGroundPosition(place);
  const bool isSaving = Sees("Touch to look");
  if (!camera || !camera->Sees(point) || (!isSaving && engine::Touches::Under(camera->ToUi(point)))) return false;
  engine::Touches::Begin(camera->ToUi(point));
  Run(0.05);
  engine::Touches::End();
  Run(0.1);
  return true;
}
void Walk::WalkTo(Vec2 place) {
  const double end = engine::Time::realtime() + patience;
  for (Vec2 here = client.Player->Position(); here.DistanceTo(place) > 1; here = client.Player->Position()) {
    if (engine::Time::realtime() > end) Until("way there", [] { return false; });
    const double far = here.DistanceTo(place);
    // Whatever lies over the ground, lies over one part of it.
    for (const double step : {6.0, 4.0, 2.0})
      if (TapGround(far <= step ? place : here + (place - here) * (step / far))) break;
    Run(0.5);
    if (Reads("The stone grows warm")) Click("All right", "The stone grows warm");  // a statue stood where he tapped
    // So may somebody else, or a quest that goes on by itself has led him there: who talks takes the taps until he has been heard.
    if (const auto talk = Shown("UIWindow_Dialog"))
      for (const engine::Button* each : talk->GetComponentsBelow<engine::Button>())
        if (each->IsActive() && engine::Touches::Click(each->Object()).empty()) break;
  }
}

void Walk::BackToField() {
  for (int32_t tries = 0; UIGlobal::IsSomethingOpen() && tries < 9; ++tries) {
    Until("answer", [] { return !kit::IsBusy(); });  // before it is in, the key does nothing
    Back();
  }
  EXPECT_FALSE(UIGlobal::IsSomethingOpen());
}
void Walk::BackToRoom() {
  Until("room", [this] { return Shown("Btn_GameStart") || (Back(), false); });
}
void Walk::OpenMenu(const char* content) { BackToField(), Click("Btn_Menu"), Click(content, "obj_menu"); }
void Walk::BuyFurniture(const char* tab, const char* piece) {
  Click("Btn_Tab", tab);
  Click(piece);
  Click("Buy and place");
  // It begins in the middle, where something may stand already.
  Until("free place", [this] {
    if (Shown("OK_Buy")) return true;
    const auto house = engine::Scene::Find("House");
    const auto item = house ? house->GetComponent<RoomManager>()->Items.Current() : nullptr;
    if (!item || !item->child || !Shown("BarrackRingCommand")) return false;
    const auto seen = [](engine::Vector3 place) { return engine::Camera::Find("RoomCamera")->ToUi(place); };
    engine::Touches::Begin(seen(item->go->Position() + engine::Vector3{0, .5f, 0}));
    Run(.1);
    engine::Touches::Move(seen({2.5f, 0, -2}));
    Run(.15);
    engine::Touches::End();
    Run(.1);
    return false;
  });
  Click("Buy", "BarrackRingCommand");
  Click("Btn_Yes");
  Click("Btn_Close", "ShopResultPopup");
}
void Walk::PlayAgain(Func<void()> meanwhile) {
  engine::Application::OnQuit();
  Run(0.1);  // what the zone had still to say comes now
  program = nullptr;
  meanwhile();
  Begin();
  Until("title", [] { return !!Shown("UIWindow_Login"); });
  Click("Btn_Start");
  Click("Play");
  Until("field", [this] { return client.Player && !!Shown("MainCam"); });
}

}  // namespace Tests
