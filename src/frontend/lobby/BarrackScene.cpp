// The family's house, as long as nobody has built it: one can go into the field from here.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneConnections.h"
#include "client/Web/FamilyRequests.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Light.h"
#include "engine/Ui/Layout.h"
#include "frontend/kit/Text.h"
#include "frontend/system/Vista.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIGlobal.h"

using namespace ClientLib;

namespace {

struct UIWindow_BarrackStart final : UIWindow {
  Use<Button> Btn_Start;
  FIELDS(Btn_Start)

  void OnClick_Start() {
    Busy([this] { return HasHero() ? Promise<>::Resolved() : MakeHero(); })
        .Then(IfAlive([] {
          const auto& heroes = client().FamilyData->Chars->All();
          return BarrackToLocal(client(), heroes.begin()->second->Name);
        }))
        .Catch([](const std::exception& error) { Warn(error.what()); });
  }
  ACTIONS(OnClick_Start)

 private:
  static bool HasHero() { return !client().FamilyData->Chars->All().empty(); }
  static Promise<> MakeHero() {
    WebGameService::Contracts::CharacterCreate request;
    request.Name = "Hero";
    request.PcId = 1;
    return WebReqCharCreate(client(), request).Then([](const auto& answer) {
      if (!answer.IsCharCreated) throw Error(Format("There was no new character: {0}", answer.Error));
    });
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
    UIGlobal::CloseWindow("UIWindow_BarrackStart", {.IsForced = true});
    engine::Surroundings::Now = {};
    ShowField(true);
  }
};
LAYOUT_CLASS(BarrackScene);

}  // namespace
