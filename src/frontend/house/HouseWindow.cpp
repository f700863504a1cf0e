// The window of the family's house: it furnishes the room that is shown, puts the heroes and their partners into it, and stands between
// the screens over it and the room, which know nothing of each other.
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/Format.h"
#include "client/Account/BarrackPartner.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "engine/Drawing/Camera.h"
#include "engine/Wait.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/actors/Actor.h"
#include "frontend/assets/Icons.h"
#include "frontend/dots/BarrackDots.h"
#include "frontend/house/RoomFigures.h"
#include "frontend/house/RoomLoad.h"
#include "frontend/kit/Client.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/rules/Names.h"
#include "frontend/rules/Voices.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"

using ClientLib::Family::CharacterInventory, ClientLib::Family::Furniture;
using engine::Vector3, engine::Wait, RoomProxy::AddRoomMessage;

namespace {

// Fills the family's house and passes messages between the screens and the room. Opening the
// window, or asking for another room, leads to Enter, which starts the Load routine: it darkens
// the view, sends the furniture to the room, waits for its answer, puts in heroes and partners,
// and fades in with a greeting. The room's replies arrive as FromRoomMessage events and fill the
// maps of handles and places, from which later messages are worked out. room_ tells which room is
// furnished, and -1 there forces the next Load to furnish anew.
constexpr char kJukebox[] = "BarrackJukeBox";
// kFade is both the length of the fade and the time Load waits after starting it, so the room is
// changed once the view is dark. The two limits let Load go on if the room or the figures never
// report that they are ready.
constexpr float kFade = .3f, kRoomLimit = 15, kActorLimit = 10;  // seconds

// Settings of the account; the jukebox screen reads its choice from the same place.
Stowlet::Kv7InternalStorage& Kept() { return ClientLib::Globals::Stowlet(); }

// Plays the music that the player has chosen in the jukebox, "name:volume", else that of the house.
void PlayMusic() {
  using Stowlet::EKeyType;
  // kJukebox is the key of the stored choice as well as the name of the music group below. The
  // jukebox screen spells the same key out for itself, so the two must change together.
  const Str chosen = Kept().GetString(EKeyType::Account, kJukebox);
  if (chosen.empty()) {
    // Without a stored setting the fade is 1.
    const int32_t fade = Kept().GetInt(EKeyType::Account, "BarrackMusicParameter", 1);
    return SOUND::PlayPelbrinMusicGroup(0, "barrack_login", "fade", static_cast<float>(fade));
  }
  const std::string_view text = chosen;
  const size_t colon = text.find(':');
  // Text without a colon, or with nothing before it, starts no music at all, not even that of the
  // house.
  if (colon == text.npos || colon == 0) return;
  // The chosen track becomes a group with a single entry, which the next call then plays.
  // "abc:0.900" gives the name "abc" and the volume 0.9.
  SOUND::SetPelbrinMusicGroup(kJukebox, {{text.substr(0, colon), std::strtof(Str(text.substr(colon + 1)).c_str(), nullptr)}}, false);
  SOUND::PlayPelbrinMusicGroup(0, kJukebox);
}

// Screens over which furniture is moved about.
bool IsFurnishing(const UIElement& screen) {
  // These names must match those under which the two screens are registered, since opening and
  // hiding them switches the room's home mode.
  return screen.Object().Name == "BarrackFurnitureInventory" || screen.Object().Name == "BarrackShop";
}

// The HearsAll list and the On overloads belong together: a message to be handled here needs its
// type in the list and an overload below.
struct UIWindow_BarrackMain final
    : UIWindow,
      HearsAll<UIEvent_RoomChanged, UIEvent_RoomChangedSlot, UIEvent_CreateCharacter, UIEvent_SelectChar_Room, UIEvent_SelectChar_Slot,
               UIEvent_BarrackTiltCamera, UIEvent_EnterZone, UIEvent_ChangeWeaponStand, UIEvent_ChangeArmorStand, UIEvent_DeployFurniture,
               UIEvent_UpdateFurniturePosition, UIEvent_CollectSelectedItem, UIEvent_PlayMusic, UIEvent_BarrackMode, FromRoomMessage_Load,
               FromRoomMessage_ChangeCamera, FromRoomMessage_FadeIn, FromRoomMessage_FadeOut, FromRoomMessage_AddActor,
               FromRoomMessage_SelectActor, FromRoomMessage_MoveActor, FromRoomMessage_StopInteraction, FromRoomMessage_InteractActor,
               FromRoomMessage_InteractItem, FromRoomMessage_PlayVoice, FromRoomMessage_SelectItem, FromRoomMessage_AddItem,
               FromRoomMessage_AddItemList, FromRoomMessage_ChangeItemTransform, FromRoomMessage_ChangeItemDragMode> {
  BarrackNewDotTree NewDotTree;
  Use<engine::Panel> OverRoom;  // what belongs to heroes and furniture: below all screens, wherever they stand
  FIELDS(OverRoom)

  // Messages from the screens.
  void On(const UIEvent_RoomChanged& event) override { Enter(event.IsInDoor ? indoorRoom_ : ToRoomMessage_Load::kYard); }
  // A RoomId of -1 names no room, and the room that is furnished already isn't entered again.
  void On(const UIEvent_RoomChangedSlot& event) override {
    if (event.RoomId != -1 && event.RoomId != room_) Enter(event.RoomId);
  }
  void On(const UIEvent_CreateCharacter& event) override;
  void On(const UIEvent_SelectChar_Room& event) override { Select(event.Slot); }
  void On(const UIEvent_SelectChar_Slot& event) override { Select(event.Slot); }
  void On(const UIEvent_BarrackTiltCamera& event) override { AddRoomMessage(ToRoomMessage_TiltCamera{event.Tilt}); }
  void On(const UIEvent_EnterZone& event) override;
  void On(const UIEvent_ChangeWeaponStand&) override { UpdateWeaponStand(); }
  void On(const UIEvent_ChangeArmorStand&) override { UpdateArmorStand(); }
  void On(const UIEvent_DeployFurniture& event) override;
  // Moved furniture needs what a moved camera needs: the places on the screen are told again.
  void On(const UIEvent_UpdateFurniturePosition&) override { On(FromRoomMessage_ChangeCamera()); }
  void On(const UIEvent_CollectSelectedItem& event) override;
  void On(const UIEvent_PlayMusic& event) override;
  void On(const UIEvent_BarrackMode& event) override;

  // Messages from the room.
  void On(const FromRoomMessage_Load&) override { isLoadingRoom_ = false; }
  void On(const FromRoomMessage_ChangeCamera&) override;
  void On(const FromRoomMessage_FadeIn&) override { FadeIn(0, kFade); }
  void On(const FromRoomMessage_FadeOut&) override { FadeOut(0, kFade); }
  void On(const FromRoomMessage_AddActor& message) override { figures_.On(message); }
  void On(const FromRoomMessage_SelectActor& message) override;
  void On(const FromRoomMessage_MoveActor& message) override { figures_.On(message); }
  void On(const FromRoomMessage_StopInteraction& message) override { figures_.StopActorVoice(message.Handle); }
  void On(const FromRoomMessage_InteractActor& message) override { figures_.On(message); }
  void On(const FromRoomMessage_InteractItem& message) override { figures_.On(message); }
  void On(const FromRoomMessage_PlayVoice& message) override;
  void On(const FromRoomMessage_SelectItem& message) override;
  void On(const FromRoomMessage_AddItem& message) override;
  void On(const FromRoomMessage_AddItemList& message) override;
  void On(const FromRoomMessage_ChangeItemTransform& message) override;
  void On(const FromRoomMessage_ChangeItemDragMode& message) override { Tell(UIEvent_ChangeItemDragMode{message.IsDragMode}); }

 private:
  static CharacterInventory& Heroes() { return *client().FamilyData->Chars; }
  void Tell(const AnyEvent& event) { UIElement::Tell(this, event); }

  void Awake() override { NewDotTree.Init(); }
  void OnShowWindow() override;
  void OnShown() override;
  void Update() override {
    figures_.Step(engine::Time::deltaTime());
    NewDotTree.Update();
    // OverRoom belongs to the lobby's own screen, and is hidden with it.
    const auto lobby = UIGlobal::FindElement("BarrackMain_New");
    // Worked out anew in each update; a lobby screen that can't be found counts as hidden.
    OverRoom->Alpha = lobby && lobby->Object().Active() ? 1 : 0;
  }
  void OnOpenChildElement(UIElement& screen) override;
  void OnHideChildElement(UIElement& screen) override;
  // With no screen left over the room, the selection goes back to the hero who was played last.
  void OnHideAllChildElements() override { SelectActor(); }

  void Enter(int32_t room);
  static Routine<Wait> Load(engine::Live<UIWindow_BarrackMain> self, int32_t room);
  void Furnish(int32_t room);
  OrderedMap<int32_t, engine::Live<GameObject>> PutHeroes();
  int32_t PutPartners();
  void Greet();
  void Select(int32_t slot);
  void SelectActor();

  // The piece of furniture that is selected. Guid 0 and handle -1 mean that there is none; a piece
  // that is placed on trial has a guid but keeps the handle -1. IsDeployable starts as true
  // because selecting a piece leaves it out.
  struct Selected {
    uint64_t Guid = 0;
    int32_t Handle = -1;
    Vector3 Position;
    bool IsDeployable = true;
  };
  // Turns a place in the room into shares of the view. Until the camera has arrived, the answer is
  // the middle, .5 and .5.
  Vector3 ToViewport(Vector3 place) const { return camera_ ? camera_->ToShares(place) : Vector3{.5f, .5f, 0}; }
  uint64_t GuidOf(int32_t handle) const;
  void TellPlace(uint64_t guid, bool isDeployable, Vector3 place) {
    Tell(UIEvent_ChangeItemTransform{guid, isDeployable, ToViewport(place)});
  }
  int32_t FindStand(std::string_view type) const;
  void UpdateWeaponStand();
  void UpdateArmorStand();

  RoomFigures figures_;
  // Handed over by the room through the callback in OnShowWindow, so it may still be empty when
  // the first messages come.
  engine::Live<engine::Camera> camera_;
  engine::RoutineHandle loading_;
  // room_ is the furnished room, or -1 if the next Load must furnish whatever room it is given.
  // indoorRoom_ remembers the last room below kYard, to which one returns from the yard.
  int32_t room_ = -1, indoorRoom_ = 0;
  int32_t left_ = 0;                                // the one to come home to
  bool isLoading_ = false, isLoadingRoom_ = false;  // the first one stays true if closing the window cuts it off

  // Keys are the guids of the family's inventory, values the handles by which the room knows the
  // same pieces. Both maps are emptied whenever a room is furnished, since the handles belong to
  // the furniture that was sent before.
  OrderedMap<uint64_t, int32_t> handles_;  // of the room's furniture
  OrderedMap<int32_t, Vector3> places_;    // by handle
  Selected furniture_;
  uint32_t armours_ = 0;  // that were asked for: the newest one is shown
};
WINDOW(UIWindow_BarrackMain, BarrackUI);

void UIWindow_BarrackMain::OnShowWindow() {
  // The room answers through a callback, which may run after the window is gone; hence the live
  // reference and the check instead of a bare this.
  AddRoomMessage(ToRoomMessage_Init{[self = engine::Live<UIWindow_BarrackMain>(this)](Ptr<engine::Camera> camera) {
    if (self) self->camera_ = camera;
  }});
  ShowLobbyBanner();
}

void UIWindow_BarrackMain::OnShown() {
  UIGlobal::CloseWindow("UIWindow_ZoneLoading");
  kit::Open("BarrackMain_New", {.HidesPrevious = false});
  // TellTo picks the On overload that fits the message. This must be in place before Enter below,
  // as Load waits for answers that come this way.
  Listen(RoomProxy::FromRoomEvent, [this](const AnyEvent& message) { message.TellTo(*this); });
  Listen(Heroes().RemoveEvent, [this](const CharacterInventory::Info& hero) {
    PlayHeroVoice(*hero, "barrack_select_delete");
    figures_.Remove(EActorType::PC, hero->Slot);
  });
  Listen(Heroes().AddOrUpdateEvent, [this](const CharacterInventory::Info& hero, bool isNew) {
    // A new hero has no figure yet and is left to UIEvent_CreateCharacter. For a known one, the
    // mark for deletion is shown on the figure: it is locked and turned to 45, and set back to 0
    // when the mark is taken away.
    const auto figure = isNew ? nullptr : figures_.Find(EActorType::PC, hero->Slot);
    if (!figure) return;
    if (!hero->Deleted) PlayHeroVoice(*hero, "barrack_select_deletecancel");
    AddRoomMessage(ToRoomMessage_LockActor{figure->Handle, hero->Deleted});
    AddRoomMessage(ToRoomMessage_RotateActor{figure->Handle, hero->Deleted ? 45.f : 0.f});
  });
  Listen(client().FamilyData->BarrackPartner->OnChanged, [this] {
    // PutPartners gives 0 if no fellow is new, and then nobody speaks.
    if (const int32_t newcomer = PutPartners()) PlayFellowVoice(newcomer, "barrack_select_login_fellow");
  });
  // If the hero comes home from the field, the list of furniture arrives while the room is shown already.
  Listen(client().FamilyData->FurnitureInven->OnFurnituresChanged, [this](ClientLib::Family::FurnitureInventory::EChange what, uint64_t) {
    // Enter gets the old number while room_ becomes -1, so Load finds a difference and furnishes
    // the same room again. With room_ at 2 it compares -1 with 2; without the exchange it would
    // skip the new list. At -1 nothing has been furnished yet, and Load will read the list itself.
    if (what == ClientLib::Family::FurnitureInventory::EChange::Load && room_ != -1) Enter(std::exchange(room_, -1));
  });
  // A load that was cut off may have left the room half furnished, so it is treated as not
  // furnished at all.
  if (std::exchange(isLoading_, false)) room_ = -1;
  // If the room is still in place, its music isn't started again.
  if (room_ == -1) PlayMusic();
  if (Heroes().All().empty()) return FadeIn(0, kFade);  // there is nobody to come home yet
  // After a reset of room_, left_ still holds the room that was entered last.
  Enter(room_ == -1 ? left_ : room_);
}

// Rooms, and the partners in them.

void UIWindow_BarrackMain::Enter(int32_t room) {
  left_ = room;
  // The earlier load must end before the next begins, or two routines would furnish the room and
  // fade the view against each other.
  loading_.Stop();
  isLoading_ = true;
  Tell(UIEvent_SelectChar_Room{LastPlayCharcaterSlot()});  // he may set out at once
  loading_ = StartRoutine(Load(this, room));
}

// Brings the room up in the dark. Furniture comes first, then what is on the stands, then heroes
// and partners, and the screens hear of it once the figures are ready or their time is up. If the
// room is furnished already, the middle part is skipped and there is just the fade and the
// greeting.
Routine<Wait> UIWindow_BarrackMain::Load(engine::Live<UIWindow_BarrackMain> self, int32_t room) {
  FadeOut(0, kFade);
  auto dark = Wait::Seconds(kFade);
  co_yield dark;
  self->figures_.StopAllActorsVoice();
  AddRoomMessage(ToRoomMessage_StopAllActors{});
  // Furnish changes room_, so this is true once per change of room and again after room_ was set
  // to -1.
  if (self->room_ != room) {
    self->Furnish(room);
    // The wait ends with the room's Load message or after kRoomLimit seconds, whichever is first;
    // in both cases the routine goes on.
    double end = engine::Time::time() + kRoomLimit;
    auto furnished = Wait::While([self, end] { return self->isLoadingRoom_ && engine::Time::time() < end; });
    co_yield furnished;
    // The stands are looked up among the handles that the room has reported, so this has to follow
    // the wait for the furniture.
    self->UpdateWeaponStand();
    self->UpdateArmorStand();
    // Heroes go before partners, because PutHeroes begins by clearing the figures.
    const auto heroes = self->PutHeroes();
    self->PutPartners();
    end = engine::Time::time() + kActorLimit;
    auto there = Wait::While([self, end] { return self->figures_.IsLoading() && engine::Time::time() < end; });
    co_yield there;
    self->Tell(UIEvent_LoadBarrackComplete{LastPlayCharcaterSlot(), heroes, true});
    self->Tell(UIEvent_RoomLoadComplete{room});
  }
  // Reached only if nothing stopped the routine. Until then the selected hero's voice is held
  // back, and a stop leaves the flag set for OnShown to find.
  self->isLoading_ = false;
  FadeIn(0, kFade);
  self->Greet();
}

void UIWindow_BarrackMain::Furnish(int32_t room) {
  // From room 1 to the yard, this keeps 1, and the way back indoors leads to room 1 again. The
  // yard itself is not recorded.
  if (room < ToRoomMessage_Load::kYard) indoorRoom_ = room;
  room_ = room;
  handles_.clear(), places_.clear(), furniture_ = {};
  // Set before the message goes out: if the answer came at once, setting it afterwards would undo
  // the answer, and Load would wait for the whole limit.
  isLoadingRoom_ = true;
  AddRoomMessage(MakeRoomLoad(client().FamilyData->FurnitureInven->GetListToBarrack(), room));
}

// Replaces the figures by those of the family's heroes and returns their objects by slot, for the
// screens to use. A hero whose figure can't be found is left out of the map.
OrderedMap<int32_t, engine::Live<GameObject>> UIWindow_BarrackMain::PutHeroes() {
  OrderedMap<int32_t, engine::Live<GameObject>> all;
  const int32_t selected = LastPlayCharcaterSlot();
  figures_.Clear();
  for (const auto& [slot, hero] : Heroes().All()) {
    figures_.PutHero(*hero, slot == selected);
    if (const auto figure = figures_.Find(EActorType::PC, slot)) all[slot] = &figure->Shown->Object();
  }
  return all;
}

// New partners come, those who have moved out go. Returns a fellow who is new, or 0.
int32_t UIWindow_BarrackMain::PutPartners() {
  int32_t newcomer = 0;
  // Partners are asked for by a number that is one higher than the room's: room 0 asks for 1. With
  // no entry for it, both lists count as empty and the partners in the room go.
  const auto placed = client().FamilyData->BarrackPartner->Get(room_ + 1);
  using Ids = std::vector<int32_t>;
  const auto put = [&](EActorType type, const Ids& ids) {
    // Gathered first and removed afterwards, so that figures_ doesn't change while it is being
    // walked through.
    Ids gone;
    for (const auto& figure : figures_.All())
      if (figure.Type == type && std::ranges::find(ids, figure.Key) == ids.end()) gone.push_back(figure.Key);
    for (const int32_t id : gone) figures_.Remove(type, id);
    // Those who are there already stay untouched. With fellow 3 in the room and the list 3, 5,
    // only 5 is put in and returned. Of several new fellows the last one is returned; a new Vidaru
    // doesn't count.
    for (const int32_t id : ids)
      if (!figures_.Find(type, id) && figures_.PutPartner(type, id) && type == EActorType::Fellow) newcomer = id;
  };
  put(EActorType::Fellow, placed ? placed->Fellows : Ids());
  put(EActorType::Vidaru, placed ? placed->Vidarus : Ids());
  return newcomer;
}

// One voice welcomes the player: that of a random fellow in this room, or else that of the hero
// played last. The hero also steps in if the fellow's voice can't be played, which shows as -1.
void UIWindow_BarrackMain::Greet() {
  const auto placed = client().FamilyData->BarrackPartner->Get(room_ + 1);
  if (!placed) return;
  if (!placed->Fellows.empty()) {
    const int32_t fellow = placed->Fellows[static_cast<size_t>(Util::RAND::RangeInt(0, static_cast<int32_t>(placed->Fellows.size())))];
    if (PlayFellowVoice(fellow, "barrack_select_login_fellow") != -1) return;
  }
  if (const auto hero = Heroes().GetOrDefault(LastPlayCharcaterSlot())) PlayHeroVoice(*hero, "barrack_select_login_pc");
}

void UIWindow_BarrackMain::On(const UIEvent_CreateCharacter& event) {
  const auto hero = Heroes().GetOrDefault(event.Slot);
  if (!hero) return;
  // Put in as the selected hero, without loading the room again. The screens hear of this one
  // figure alone, in the same event that ends a load.
  figures_.PutHero(*hero, true);
  if (const auto figure = figures_.Find(EActorType::PC, hero->Slot))
    Tell(UIEvent_LoadBarrackComplete{hero->Slot, {{hero->Slot, &figure->Shown->Object()}}});
}

// The slot is stored first, because SelectActor reads it from there. A slot without a hero changes
// nothing.
void UIWindow_BarrackMain::Select(int32_t slot) {
  if (!Heroes().GetOrDefault(slot)) return;
  LastPlayCharcaterSlot(slot);
  SelectActor();
}
void UIWindow_BarrackMain::SelectActor() {
  const auto figure = figures_.Find(EActorType::PC, LastPlayCharcaterSlot());
  // A figure without a handle can't be named to the room yet, so no message is sent for it.
  if (figure && figure->Handle != -1) AddRoomMessage(ToRoomMessage_SelectActor{figure->Handle});
}

void UIWindow_BarrackMain::On(const FromRoomMessage_SelectActor& message) {
  // Keeps pose and voice from starting again for the one who is selected already.
  if (message.AlreadySelected) return;
  const auto figure = figures_.Find(message.Handle);
  // Partners are figures too, but only a hero can become the one to play; anything else ends in
  // the error below.
  const auto hero = figure && figure->Type == EActorType::PC ? Heroes().GetOrDefault(figure->Key) : nullptr;
  if (!hero) return Logger::Log::Error("UIWindow_BarrackMain", "OnSelectActor Error. not found select handle _ {0}", message.Handle);
  // Poses change only for those who stand idle: whoever walks, interacts or is locked keeps the
  // present animation. The same holds below for the one selected before, who goes back to
  // standing.
  if (!message.IsMoving && !message.IsInteracting && !message.IsLocked) figures_.ChangeActorPose(message.Handle, "select");
  // Silent during a load, where Greet speaks at the end. The voice is kept in the figure.
  if (!isLoading_ && !message.IsLocked) figure->Voice = PlayHeroVoice(*hero, "barrack_select_select");
  if (!message.IsMovingPrev && !message.IsInteractingPrev && !message.IsLockedPrev) figures_.ChangeActorPose(message.PrevHandle, "stand");
  LastPlayCharcaterSlot(hero->Slot);
  Tell(UIEvent_SelectChar_Room{hero->Slot});
}

void UIWindow_BarrackMain::On(const FromRoomMessage_PlayVoice& message) {
  const int32_t slot = LastPlayCharcaterSlot();
  const auto figure = figures_.Find(EActorType::PC, slot);
  const auto hero = Heroes().GetOrDefault(slot);
  // Only the selected hero speaks here; a message that names another handle is dropped.
  if (figure && hero && figure->Handle == message.Handle) figure->Voice = PlayHeroVoice(*hero, message.VoiceName, message.Volume);
}

void UIWindow_BarrackMain::On(const UIEvent_EnterZone& event) {
  // The routine must not fade in or greet any more once the hero sets out. If it was still
  // running, isLoading_ stays true and the next OnShown furnishes the room again.
  loading_.Stop();
  if (const auto hero = Heroes().GetOrDefault(event.Slot)) {
    if (const auto figure = figures_.Find(EActorType::PC, hero->Slot); figure && figure->Shown) figure->Shown->priority = 100;
    PlayHeroVoice(*hero, "barrack_select_startgame");
  }
  Tell(UIEvent_BarrackActivateUI{.Activate = false, .All = true});
}

// While one visits others, the room is theirs.
void UIWindow_BarrackMain::On(const UIEvent_BarrackMode& event) {
  if (event.Mode == UIEvent_BarrackMode::EMode::Mine) {
    UIGlobal::OpenWindow("UIWindow_BarrackMain");
    return;
  }
  loading_.Stop();
  figures_.StopAllActorsVoice();
  figures_.Clear();
  // Pictures still under way for the armour stand become outdated by this and are dropped when
  // they arrive.
  ++armours_;
  // The next visit to one's own room must furnish it from the start; left_ still knows which one
  // it was.
  room_ = -1;
  UIGlobal::CloseWindow("UIWindow_BarrackMain", {.WithHooks = false, .IsForced = true});
}

// Furniture.

uint64_t UIWindow_BarrackMain::GuidOf(int32_t handle) const {
  for (const auto& [guid, each] : handles_)
    if (each == handle) return guid;
  // 0 stands for no guid, as in Selected.
  return 0;
}

void UIWindow_BarrackMain::On(const FromRoomMessage_AddItemList& message) {
  // Adds to what is known and replaces entries with the same key; Furnish is what empties the
  // maps.
  for (const auto& [guid, handle] : message.MappingDic) handles_[guid] = handle;
  for (const auto& [handle, place] : message.PositionDic) places_[handle] = place;
}
void UIWindow_BarrackMain::On(const FromRoomMessage_AddItem& message) {
  // A piece on trial is selected without a handle and stays out of both maps, so the stands and
  // the messages about all furniture pass it over.
  furniture_ = {message.Guid, message.Temp ? -1 : message.Handle, message.Position, message.Deployable};
  if (!message.Temp) {
    handles_[message.Guid] = message.Handle;
    places_[message.Handle] = message.Position;
    // The new piece may itself be a stand, which has to show its item at once.
    UpdateWeaponStand();
    UpdateArmorStand();
  }
  TellPlace(message.Guid, message.Deployable, message.Position);
}
void UIWindow_BarrackMain::On(const FromRoomMessage_ChangeItemTransform& message) {
  const uint64_t guid = GuidOf(message.Handle);
  // The stored place must follow the piece, as the next movement of the camera tells places from
  // this map.
  if (guid) places_[message.Handle] = message.Position;
  if (guid == furniture_.Guid) furniture_ = {guid, message.Handle, message.Position, message.Deployable};
  TellPlace(guid, message.Deployable, message.Position);
}
// Places are told as shares of the view, so they are outdated as soon as the camera moves, even if
// no furniture does. The selected piece goes first with its own IsDeployable.
void UIWindow_BarrackMain::On(const FromRoomMessage_ChangeCamera&) {
  if (furniture_.Handle != -1) TellPlace(furniture_.Guid, furniture_.IsDeployable, furniture_.Position);
  const auto& inventory = *client().FamilyData->FurnitureInven;
  for (const auto& [guid, handle] : handles_) {
    const auto* place = places_.Find(handle);
    const auto piece = inventory.GetByGuid(guid);
    // Nothing floats over what can't be improved.
    if (place && handle != furniture_.Handle && piece && piece->AsLeveled()) TellPlace(guid, true, *place);
  }
}

void UIWindow_BarrackMain::On(const FromRoomMessage_SelectItem& message) {
  // Cleared before the checks, so that an unknown handle leaves nothing selected.
  furniture_ = {};
  if (!message.IsSelected) return Tell(UIEvent_DeselectItem{});
  const uint64_t guid = GuidOf(message.Handle);
  if (!guid) return;
  furniture_ = {guid, message.Handle, message.Position};
  const auto inventory = UIGlobal::FindElement("BarrackFurnitureInventory");
  // Asked before the ring command is opened, which hides all other screens. While furniture is
  // being stored, the piece is offered without interaction.
  const bool isStoring = inventory && Holds(*inventory);
  kit::Open("BarrackRingCommand", {.HidesAll = true});
  Tell(UIEvent_SelectItem{guid, ToViewport(message.Position), message.Interactable && !isStoring, !message.MovableInteractionPoint});
}

void UIWindow_BarrackMain::On(const UIEvent_CollectSelectedItem& event) {
  ToRoomMessage_RemoveItem gone;
  for (const uint64_t guid : event.GuidList) {
    const auto* handle = handles_.Find(guid);
    if (!handle) continue;
    gone.Handles.push_back(*handle);
    // The handle points into handles_, so the entry there has to be removed last. Guids that
    // aren't in the room are passed over.
    places_.Remove(*handle);
    handles_.Remove(guid);
  }
  AddRoomMessage(gone);
}
void UIWindow_BarrackMain::On(const UIEvent_DeployFurniture&) {
  UpdateWeaponStand();
  UpdateArmorStand();
}

void UIWindow_BarrackMain::OnOpenChildElement(UIElement& screen) {
  if (IsFurnishing(screen)) AddRoomMessage(ToRoomMessage_HomeMode{true});
}
void UIWindow_BarrackMain::OnHideChildElement(UIElement& screen) {
  const bool isStillFurnishing = Peek() && IsFurnishing(*Peek());
  // Home mode ends when a furnishing screen is hidden, or when the ring command is hidden and no
  // furnishing screen is on top. Closing the ring command over the furniture inventory thus
  // changes nothing.
  if (!IsFurnishing(screen) && (screen.Object().Name != "BarrackRingCommand" || isStillFurnishing)) return;
  AddRoomMessage(ToRoomMessage_HomeMode{false});
  SelectActor();
}

// Stands show an item of the family's storage each.

// Its handle in the room, or -1.
int32_t UIWindow_BarrackMain::FindStand(std::string_view type) const {
  // The first match wins, so with two stands of one type only one gets the item.
  for (const auto& [guid, handle] : handles_) {
    const auto piece = client().FamilyData->FurnitureInven->GetByGuid(guid);
    if (piece && piece->IES->Category() == "Stand" && piece->IES->GetStringOrDefault("StandType") == type) return handle;
  }
  return -1;
}

namespace {
constexpr int32_t kWeapon = 0, kArmour = 1;
// The item on a stand: its row and how it hangs there; null if there is nothing.
std::pair<Ptr<IES::IESClass>, Ptr<IES::IESClass>> Displayed(int32_t slot) {
  const auto item = client().FamilyData->Storage->FindDisplaySlot(slot);
  const auto row = item ? IES::IESTableManager::GetClass("Item", item->ClassId()) : nullptr;
  const auto how = row ? IES::IESTableManager::GetClass("ItemSubExtend", row->GetStringOrDefault("SubCategory")) : nullptr;
  // Either both are there or neither is: a row without its entry in "ItemSubExtend" counts as
  // nothing. Callers can therefore check the row alone and use both.
  return {how ? row : nullptr, how};
}
}  // namespace

void UIWindow_BarrackMain::UpdateWeaponStand() {
  const int32_t stand = FindStand("Weapon");
  if (stand == -1) return;
  // Taken off before the new item is known, so that an empty slot leaves an empty stand.
  AddRoomMessage(ToRoomMessage_DetachObjectFromItem{stand, "attach_weapon"});
  const auto [row, how] = Displayed(kWeapon);
  if (!row) return;
  // The model for the town comes first, and the usual one stands in where the row names none.
  const Str inTown = row->GetStringOrDefault("ModelPresetTown");
  AddRoomMessage(ToRoomMessage_AttachObjectToItem{stand, inTown.empty() ? row->GetStringOrDefault("ModelPreset") : inTown, "attach_weapon",
                                                  static_cast<float>(row->GetOrDefault("ModelScale", 1)),
                                                  how->GetBoolOrDefault("BarrackStandInvert")});
}
void UIWindow_BarrackMain::UpdateArmorStand() {
  const int32_t stand = FindStand("Armor");
  // Counted even if there is no stand any more, so that a picture asked for earlier can't be put
  // on it.
  ++armours_;
  if (stand == -1) return;
  // Without a picture this clears the billboard, which stays so until the new one has arrived, or
  // for good if the slot is empty.
  AddRoomMessage(ToRoomMessage_ChangeItemBillboardTexture{stand, "billboard"});
  const auto [row, how] = Displayed(kArmour);
  if (!row) return;
  const Str icon = row->GetStringOrDefault("Icon");
  const auto scale = static_cast<float>(how->GetOrDefault("BarrackStandScale", 1));
  const auto show = IfAlive([this, stand, scale, call = armours_](const Ref<engine::Picture>& picture) {
    // Pictures may arrive in another order than they were asked for. If call 4 comes after call 5
    // was made, 4 no longer equals armours_ and the picture is dropped.
    if (call == armours_) AddRoomMessage(ToRoomMessage_ChangeItemBillboardTexture{stand, "billboard", picture, scale});
  });
  UI::RequestTexture4(Format("{0}{1}", row->GetStringOrDefault("TexturePath"), icon), icon, show);
}

void UIWindow_BarrackMain::On(const UIEvent_PlayMusic& event) {
  using Stowlet::EKeyType;
  // An empty name is the wish for the usual music: without the stored key, PlayMusic turns to that
  // of the house. Otherwise "abc" at .9 is stored as "abc:0.900", the form that PlayMusic takes
  // apart.
  if (event.MusicName.empty())
    Kept().Delete(EKeyType::Account, kJukebox);
  else
    Kept().Set(EKeyType::Account, kJukebox, Str(Format("{0}:{1:F3}", event.MusicName, event.Volume)));
  PlayMusic();
}

}  // namespace
