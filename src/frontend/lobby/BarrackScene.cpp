// The family's house, as long as nobody has built it: one can go into the field from here.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneConnections.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Light.h"
#include "engine/Ui/Layout.h"
#include "frontend/kit/Text.h"
#include "frontend/lobby/CreateCharacter.h"
#include "frontend/system/Vista.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIGlobal.h"

using namespace ClientLib;

namespace {

struct UIWindow_BarrackStart final : UIWindow, Hears<UIEvent_CreateCharacter> {
  Use<Button> Btn_Start;
  FIELDS(Btn_Start)

  void On(const UIEvent_CreateCharacter& created) override {
    if (created.StartGame) Enter();
  }
  void OnClick_Start() { client().FamilyData->Chars->All().empty() ? (void)UIGlobal::OpenWindow("UIWindow_CreateCharacter") : Enter(); }
  ACTIONS(OnClick_Start)

 private:
  void Enter() {
    Busy([] {
      const auto& heroes = client().FamilyData->Chars->All();
      return BarrackToLocal(client(), heroes.begin()->second->Name);
    }).Catch([](const std::exception& error) { Warn(error.what()); });
  }
};
WINDOW(UIWindow_BarrackStart, Normal);

struct BarrackScene final : engine::Component {
 private:
  // The field's scene stays for the next time, but nobody is in it.
  static void ShowField(bool isShown) { SetActive(engine::Scenes::Find("Field"), isShown); }

  void Start() override {
    ShowField(false);
    if (const auto camera = BuildVista(Object(), "fire")) camera->IsMain = true;
    UIGlobal::OpenWindow<UIWindow_BarrackStart>();
    UIGlobal::CloseWindow("UIWindow_ZoneLoading");
    FadeIn(0, 0.5f);
  }
  void OnDestroy() override {
    UIGlobal::CloseWindow("UIWindow_CreateCharacter", {.IsForced = true});
    UIGlobal::CloseWindow("UIWindow_BarrackStart", {.IsForced = true});
    engine::Surroundings::Now = {};
    ShowField(true);
  }
};
LAYOUT_CLASS(BarrackScene);

}  // namespace
