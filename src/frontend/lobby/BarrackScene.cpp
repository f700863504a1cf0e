// The lobby's scene: the family's house.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Light.h"
#include "engine/Ui/Layout.h"
#include "frontend/house/RoomCustomizer.h"
#include "frontend/kit/Client.h"
#include "frontend/movies/MovieWindows.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"

using ClientLib::Family::CharacterInventory;

namespace {

// A family without a hero sees how it all began, and then makes one.
struct BarrackScene final : engine::Component {
 private:
  static constexpr int32_t kWalls = 5;  // tiles
  // The field's scene stays for the next time, but nobody is in it.
  static void ShowField(bool isShown) {
    if (const auto field = engine::Scenes::Find("Field")) field->Active(isShown);
  }
  static const CharacterInventory& Heroes() { return *client().FamilyData->Chars; }

  void Start() override {
    ShowField(false);
    house_ = &GameObject::Create("House", &Object());
    house_->AddComponent<RoomManager>().Grid.heightCount = kWalls;
    house_->AddComponent<RoomCustomizer>();
    UIGlobal::FindOrCreateWindow("UIWindow_BarrackVisit");  // it is to hear where one wants to go
    UIGlobal::OpenWindow("UIWindow_BarrackMain");
    if (Heroes().All().empty()) PlayOpening();
  }
  static void PlayOpening();
  void Update() override {
    client().FamilyData->Chars->DeleteCounting();
    // Not while a hero is made.
    house_->Active(UIGlobal::IsOpen("UIWindow_BarrackMain") || UIGlobal::IsOpen("UIWindow_BarrackVisit"));
  }
  void OnDestroy() override {
    for (const char* name : {"UIWindow_CreateCharacter", "UIWindow_BarrackVisit", "UIWindow_BarrackMain"}) {
      const auto window = UIGlobal::FindWindow(name);
      if (!window) continue;
      UIGlobal::CloseWindow(name, {.WithHooks = false, .IsForced = true});
      window->Object().Destroy();
    }
    engine::Surroundings::Now = {};
    ShowField(true);
  }

  engine::Live<GameObject> house_;
};
LAYOUT_CLASS(BarrackScene);

void BarrackScene::PlayOpening() {
  DrubekEventTracking("22_IntroTutorial");
  PlayVideo(
      "QEV_Opening",
      [] {
        SOUND::StopPelbrinMusicGroup(0, false);
        FunnelLog("OpeningStart");
        DrubekEventTracking("16_OpeningStart");
      },
      [] {
        if (!UIGlobal::FindWindow("UIWindow_BarrackMain")) return;  // he has logged out meanwhile
        UIGlobal::OpenWindow("UIWindow_CreateCharacter");
        SOUND::PlayPelbrinMusicGroup(0, "barrack_login");
        FunnelLog("OpeningComplete");
        DrubekEventTracking("17_OpeningComplete");
      });
}

}  // namespace
