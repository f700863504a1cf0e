// The lobby's scene and its window: a room in which the family's heroes wait, and what happens to them there.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Light.h"
#include "engine/Ui/Layout.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/actors/Actor.h"
#include "frontend/dots/BarrackDots.h"
#include "frontend/kit/Wait.h"
#include "frontend/lobby/HeroRoom.h"
#include "frontend/movies/MovieWindows.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/rules/Names.h"
#include "frontend/rules/Voices.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"
#include "services/WebGameService/StoredCharacter.h"

using ClientLib::Family::CharacterInventory;
using engine::Live;

namespace {

void Say(const CharacterInventory::Info& hero, const Str& voice) {
  const auto job = hero ? IES::IESTableManager::GetClass("Job", hero->JobId) : nullptr;
  if (job) PlayPCVoice(voice, job->Category(), job->ClassName(), hero->Gender);
}

void PlayMusic() {
  const int32_t fade = ClientLib::Globals::Stowlet().GetInt(Stowlet::EKeyType::Account, "BarrackMusicParameter", 1);
  SOUND::PlayPelbrinMusicGroup(0, "barrack_login", "fade", static_cast<float>(fade));
}

struct UIWindow_BarrackMain final : UIWindow,
                                    Hears<UIEvent_CreateCharacter>,
                                    Hears<UIEvent_SelectChar_Room>,
                                    Hears<UIEvent_SelectChar_Slot>,
                                    Hears<UIEvent_BarrackTiltCamera>,
                                    Hears<UIEvent_EnterZone> {
  BarrackNewDotTree NewDotTree;
  Live<HeroRoom> Room;

  void On(const UIEvent_CreateCharacter& created) override {
    const auto hero = Hero(created.Slot);
    if (!hero || !Room) return;
    Room->Put(*hero);
    UIElement::Tell(this, UIEvent_LoadBarrackComplete{hero->Slot, {{hero->Slot, Room->Figures().at(hero->Slot)}}});
  }
  void On(const UIEvent_SelectChar_Room& event) override { Select(event.Slot); }
  void On(const UIEvent_SelectChar_Slot& event) override { Select(event.Slot); }
  void On(const UIEvent_BarrackTiltCamera& event) override { Room->Tilt(event.Tilt); }
  void On(const UIEvent_EnterZone& event) override;

 private:
  static CharacterInventory::Info Hero(int32_t slot) { return client().FamilyData->Chars->GetOrDefault(slot); }
  void Awake() override { NewDotTree.Init(); }
  void OnShown() override;
  void OnHidden() override {
    if (Room) Room->Object().Active(false);
  }
  void Update() override { NewDotTree.Update(); }
  void Load();
  void Select(int32_t slot) {
    const auto hero = Hero(slot);
    if (!hero || !Room || slot == selected_) return;
    selected_ = slot;
    Room->Select(slot);
    Say(hero, "barrack_select_select");
    LastPlayCharcaterSlot(slot);
  }

  int32_t selected_ = -1;
  bool isLoaded_ = false;
};
WINDOW(UIWindow_BarrackMain, BarrackUI);

void UIWindow_BarrackMain::OnShown() {
  if (!Room) return;
  Room->Object().Active(true);
  UIGlobal::CloseWindow("UIWindow_ZoneLoading");
  kit::Open("BarrackMain_New", {.HidesPrevious = false});
  CharacterInventory& heroes = *client().FamilyData->Chars;
  Listen(heroes.RemoveEvent, [this](const CharacterInventory::Info& hero) {
    Say(hero, "barrack_select_delete");
    Room->Remove(hero->Slot);
  });
  Listen(heroes.AddOrUpdateEvent, [](const CharacterInventory::Info& hero, bool isNew) {
    if (!isNew && !hero->Deleted) Say(hero, "barrack_select_deletecancel");
  });
  if (!std::exchange(isLoaded_, true)) Load();
  ShowLobbyBanner();
}

void UIWindow_BarrackMain::Load() {
  for (const auto& [slot, hero] : client().FamilyData->Chars->All()) Room->Put(*hero);
  selected_ = LastPlayCharcaterSlot();
  Room->Select(selected_);
  Room->OnTouched = [](int32_t slot) { SendTo("UIWindow_BarrackMain", UIEvent_SelectChar_Room{slot}); };
  UIElement::Tell(this, UIEvent_LoadBarrackComplete{selected_, Room->Figures(), true});
  UIElement::Tell(this, UIEvent_RoomLoadComplete{0});
  WaitUntil([room = Room] { return !room || !room->IsLoading(); }, 10).Catch([] {}).Then(IfAlive([this] {
    FadeIn(0, 0.3f);
    Say(Hero(selected_), "barrack_select_login_pc");
  }));
}

void UIWindow_BarrackMain::On(const UIEvent_EnterZone& event) {
  if (const auto actor = Room->Find(event.Slot)) actor->priority = 100;
  Say(Hero(event.Slot), "barrack_select_startgame");
  UIElement::Tell(this, UIEvent_BarrackActivateUI{.Activate = false, .All = true});
}

// A family without a hero sees how it all began, and then makes one.
struct BarrackScene final : engine::Component {
 private:
  // The field's scene stays for the next time, but nobody is in it.
  static void ShowField(bool isShown) { SetActive(engine::Scenes::Find("Field"), isShown); }
  static const CharacterInventory& Heroes() { return *ClientLib::Globals::Client().FamilyData->Chars; }

  void Start() override {
    ShowField(false);
    PlayMusic();
    GameObject& room = GameObject::Create("HeroRoom", &Object());
    const auto window = static_cast<UIWindow_BarrackMain*>(UIGlobal::FindOrCreateWindow("UIWindow_BarrackMain").get());
    window->Room = &room.AddComponent<HeroRoom>();
    UIGlobal::OpenWindow("UIWindow_BarrackMain");
    if (Heroes().All().empty()) PlayOpening();
  }
  static void PlayOpening();
  void Update() override { ClientLib::Globals::Client().FamilyData->Chars->DeleteCounting(); }
  void OnDestroy() override {
    for (const char* name : {"UIWindow_CreateCharacter", "UIWindow_BarrackMain"}) {
      const auto window = UIGlobal::FindWindow(name);
      if (!window) continue;
      UIGlobal::CloseWindow(name, {.WithHooks = false, .IsForced = true});
      window->Object().Destroy();
    }
    engine::Surroundings::Now = {};
    ShowField(true);
  }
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
        PlayMusic();
        FunnelLog("OpeningComplete");
        DrubekEventTracking("17_OpeningComplete");
      });
}

}  // namespace
