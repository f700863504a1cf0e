// The house of another family: one looks at what stands in it, meets who lives there, and writes into its guest book.
#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IESTableManager.h"
#include "engine/Wait.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/RoomFigures.h"
#include "frontend/house/RoomLoad.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/rules/Levels.h"
#include "frontend/shell/TextDictionary.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Furniture.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"

using engine::Wait, RoomProxy::AddRoomMessage;
using WebGameService::Contracts::BarrackVisit, WebGameService::Contracts::BarrackPartnerBatch;
using EMode = UIEvent_BarrackMode::EMode;

namespace {

constexpr char kLogger[] = "BarrackVisitViewModel", kWindow[] = "UIWindow_BarrackVisit";
// The two limits bound the waits in Load. Once they have passed, loading goes on even if the room
// has not answered or a figure is still on its way, so the screen does not stay dark for good.
constexpr float kFade = .3f, kRoomLimit = 15, kActorLimit = 10;  // seconds
constexpr int32_t kVisitor = 0, kOwner = 1;                      // their slots among the figures

// Sent to the window by Enter to have the view redrawn. It carries nothing, because the view reads
// the window's fields itself.
struct VisitChanged {};

// It keeps the room, which lives on while a screen covers that of the visit.
struct UIWindow_BarrackVisit final : UIWindow,
                                     HearsAll<UIEvent_BarrackVisit, UIEvent_BarrackMode, FromRoomMessage_Load, FromRoomMessage_AddActor,
                                              FromRoomMessage_MoveActor, FromRoomMessage_InteractActor, FromRoomMessage_InteractItem> {
  Str FamilyName;
  int32_t FamilyLevel = 0;
  bool IsIndoor = true;
  // Taken in Arrive from the first character marked as representative, and reset to null when the
  // next visit begins.
  Ref<RoomFigures::Hero> Owner;  // who represents the family; null if nobody does

  // Loads the other place from the furniture and partners already held; the server is not asked
  // again.
  void ChangePlace() { Enter(!IsIndoor); }

  void On(const UIEvent_BarrackVisit& event) override;
  void On(const UIEvent_BarrackMode& event) override {
    // The window broadcasts Visit itself when a visit begins, and that must not close it. Any
    // other mode ends the visit.
    if (event.Mode == EMode::Visit || !IsOpen()) return;
    // The routine goes first: left running, it could still put figures into a room that the
    // visitor has left.
    loading_.Stop();
    figures_.Clear();
    UIGlobal::CloseWindow(kWindow, {.WithHooks = false, .IsForced = true});
  }
  // Ends the first wait in Load, which looks at this flag until its time limit.
  void On(const FromRoomMessage_Load&) override { isLoadingRoom_ = false; }
  void On(const FromRoomMessage_AddActor& message) override { figures_.On(message); }
  void On(const FromRoomMessage_MoveActor& message) override { figures_.On(message); }
  void On(const FromRoomMessage_InteractActor& message) override { figures_.On(message); }
  void On(const FromRoomMessage_InteractItem& message) override { figures_.On(message); }

 private:
  void OnShown() override {
    // Room messages reach the On overloads above through this, so both the end of the room's
    // loading and what the figures hear depend on it.
    Listen(RoomProxy::FromRoomEvent, [this](const AnyEvent& message) { message.TellTo(*this); });
  }
  void Update() override { figures_.Step(engine::Time::deltaTime()); }

  void Arrive(const BarrackVisit::Response& house);
  void Enter(bool isIndoor);
  static Routine<Wait> Load(engine::Live<UIWindow_BarrackVisit> self);
  void PutFigures();

  // The keys are running numbers from 1, given in Arrive, and not ids from the server. The pieces
  // are kept so that Enter can load either place from them.
  ClientLib::Family::FurnitureInventory::PiecesByGuid pieces_;
  std::vector<BarrackPartnerBatch> partners_;
  RoomFigures figures_;
  // At most one loading runs: Enter and both event handlers stop the old one before they go on.
  engine::RoutineHandle loading_;
  bool isLoadingRoom_ = false;
};
WINDOW(UIWindow_BarrackVisit, BarrackUI);

// Clears away the last visit, opens the window and its screen, and then asks for the house. The
// answer goes on to Arrive; a failure leads back home by way of the Mine mode.
void UIWindow_BarrackVisit::On(const UIEvent_BarrackVisit& event) {
  loading_.Stop();
  figures_.Clear();
  PopAll(false);  // one may set out from a friend's house to the next one
  UIGlobal::OpenWindow(kWindow);
  Broadcast(UIEvent_BarrackMode{EMode::Visit});
  AddRoomMessage(ToRoomMessage_Visit{});
  AddRoomMessage(ToRoomMessage_ClearItem{});
  AddRoomMessage(ToRoomMessage_ClearActor{});
  // Set before the screen opens, since it draws from these fields. Until the answer comes it has
  // the name asked for, no level and no owner.
  FamilyName = event.FamilyName, FamilyLevel = 0, Owner = nullptr;
  kit::Open("BarrackVisit");
  const auto ask = [&] {
    if (event.FamilyName.empty()) throw std::invalid_argument("visitFamilyName");
    return ClientLib::BarrackRequests::WebReqBarrackVisit(client(), event.FamilyName);
  };
  Busy(ask, [this](const BarrackVisit::Response& house) {
    // An error code in the answer is thrown, so that it is logged and reported by the same handler
    // as a failed request.
    if (house.Error != BarrackVisit::Response::ErrorCode::Ok) throw std::runtime_error(std::string(EnumName(house.Error)));
    // The visitor may have gone home while the request was under way; then the answer is dropped.
    if (IsOpen()) Arrive(house);
  }).Catch(IfAlive([this](const std::exception& error) {
    Logger::Log::Error(kLogger, "visit - {0}", error.what());
    if (!IsOpen()) return;
    // This window hears the broadcast too, and closes itself in its own mode handler.
    Broadcast(UIEvent_BarrackMode{EMode::Mine});
    Toast(Text(1121));
  }));
}

void UIWindow_BarrackVisit::Arrive(const BarrackVisit::Response& house) {
  FamilyName = house.FamilyName;
  // A negative value counts as 0. Cast directly, -1 would become the largest 64-bit number and
  // give an absurd level.
  FamilyLevel = GetFamilyLevel(static_cast<uint64_t>(std::max(house.FamilyExp, 0)));
  for (const auto& hero : house.Characters) {
    // The first representative wins. This relies on Owner having been set to null when the visit
    // began.
    if (!hero.IsRepresent || Owner) continue;
    Owner = Ref<RoomFigures::Hero>::New();
    Owner->ClassId = hero.ClassId, Owner->JobId = hero.JobId, Owner->Gender = hero.Gender, Owner->Exp = hero.Exp;
    Owner->Name = hero.Name, Owner->Customize = hero.Customize;
    Owner->IsRepresent = true;
    Owner->EquippedItemInventory = hero.EquippedItemInventory;
    Owner->Slot = kOwner;
  }
  partners_.assign(house.PartnerBatch.begin(), house.PartnerBatch.end());
  pieces_.clear();
  // Pieces whose class is not in the table are left out, and the numbering has no gaps: of three
  // pieces with an unknown second one, the first gets 1 and the third gets 2.
  for (const auto& piece : house.PlacementFurnitures)
    if (const auto row = IES::IESTableManager::GetClass("Furniture", piece.ClassId))
      pieces_[pieces_.size() + 1] = Ref<ClientLib::Family::Furniture>::New(piece, row);
  Enter(true);
}

void UIWindow_BarrackVisit::Enter(bool isIndoor) {
  IsIndoor = isIndoor;
  // Sent before the loading starts, so that labels and button change at once and do not wait for
  // the room.
  SendTo(kWindow, VisitChanged{});
  loading_.Stop();
  loading_ = StartRoutine(Load(this));
}

// Darkens the screen, swaps the room, waits for it, puts the figures in and waits for those, then
// brings the light back. With both limits used up, that takes .3 + 15 + 10 = 25.3 seconds before
// the fade in begins.
Routine<Wait> UIWindow_BarrackVisit::Load(engine::Live<UIWindow_BarrackVisit> self) {
  FadeOut(0, kFade);
  auto dark = Wait::Seconds(kFade);
  co_yield dark;
  // Cleared after the fade, so that nobody is seen vanishing.
  self->figures_.Clear();
  // Set before the request goes out. Set afterwards, it could overwrite an answer that had already
  // come, and the wait would run to its limit.
  self->isLoadingRoom_ = true;
  AddRoomMessage(MakeRoomLoad(self->pieces_, self->IsIndoor ? 0 : ToRoomMessage_Load::kYard));
  double end = engine::Time::time() + kRoomLimit;
  auto furnished = Wait::While([self, end] { return self->isLoadingRoom_ && engine::Time::time() < end; });
  co_yield furnished;
  self->PutFigures();
  // The first wait holds its own copy of the old value, so the variable can be used again.
  end = engine::Time::time() + kActorLimit;
  auto there = Wait::While([self, end] { return self->figures_.IsLoading() && engine::Time::time() < end; });
  co_yield there;
  FadeIn(0, kFade);
}

// The two who represent their families, and the partners of the first room.
void UIWindow_BarrackVisit::PutFigures() {
  const auto& family = *client().FamilyData;
  // Null if the player's family has no representative or he is not among its characters; then no
  // visitor is put in.
  const auto mine = family.RepresentCharacter ? family.Chars->GetOrDefault(family.RepresentCharacter->Name.view()) : nullptr;
  if (mine) {
    // A copy, because the slot is changed for this room and the player's own character must keep
    // his.
    RoomFigures::Hero visitor = *mine;
    visitor.Slot = kVisitor;
    figures_.PutHero(visitor, true);
  }
  if (Owner) figures_.PutHero(*Owner, false);
  // Fellows are all put in, but of the other partners just the first. Fellow, Vidaru, Vidaru in
  // slot 1 gives two figures. The test for a fellow comes first, so a fellow does not use up the
  // one place.
  bool hasVidaru = false;
  for (const BarrackPartnerBatch& partner : partners_) {
    if (partner.Slot != 1) continue;
    const bool isFellow = partner.Type == BarrackPartnerBatch::EType::Fellow;
    if (isFellow || !std::exchange(hasVidaru, true))
      figures_.PutPartner(isFellow ? EActorType::Fellow : EActorType::Vidaru, partner.ClassId);
  }
}

// Keeps no state of the visit: each drawing and each button goes to the window for it.
struct UIElement_BarrackVisitView final : UIElement, Hears<VisitChanged> {
  UIElement_BarrackVisitView() { TakesTouches = false; }
  Use<GameObject> Panel, Sprite_UIOn, Sprite_UIOff, Obj_Indoor, Obj_Outdoor;
  Use<Label> UILabel_FamilyLevel, UILabel_FamilyName, UILabel_CharName, UILabel_CharLevel, UILabel_InOutdoor;
  Use<engine::Texture> UITexture_Job;
  FIELDS(Panel, Sprite_UIOn, Sprite_UIOff, Obj_Indoor, Obj_Outdoor, UILabel_FamilyLevel, UILabel_FamilyName, UILabel_CharName,
         UILabel_CharLevel, UILabel_InOutdoor, UITexture_Job)

  void On(const VisitChanged&) override { Draw(); }

  void OnClick_ActiveUI() { ShowPanel(!Panel->Active()); }
  void OnClick_CharacterInfo() {
    if (House().Owner) ShowInfo(*House().Owner);
  }
  void OnClick_Outdoor() { House().ChangePlace(); }
  void OnClick_WallBoard() { kit::Open("BarrackFriendWallboard", House().FamilyName); }
  void OnClick_Close() { Broadcast(UIEvent_BarrackMode{EMode::Mine}); }
  ACTIONS(OnClick_ActiveUI, OnClick_CharacterInfo, OnClick_Outdoor, OnClick_WallBoard, OnClick_Close)

 private:
  // The cast holds because the screen is registered below for this very window.
  UIWindow_BarrackVisit& House() const { return static_cast<UIWindow_BarrackVisit&>(*ParentWindow()); }
  void OnShown() override {
    ShowPanel(true);
    Draw();
  }
  // On the way home the window closes, and this screen with it.
  bool CloseCheck() override {
    // Answering false keeps the screen from closing by itself; the broadcast makes the window
    // close.
    OnClick_Close();
    return false;
  }
  // As of any other family: how well he has improved what he wears is his own affair.
  static void ShowInfo(const RoomFigures::Hero& hero) {
    using namespace WebGameService::Contracts::Models::Persistency;
    OtherCharacterLoadInfo shown{.ClassId = hero.ClassId, .Name = hero.Name, .Customize = hero.Customize, .Gender = hero.Gender};
    shown.Exp = hero.Exp, shown.IsRepresent = true;
    shown.JobInfo = Ref<OtherCharacterJobInfo>::New();
    shown.JobInfo->JobId = hero.JobId;
    // Places without an item are skipped, and of the others just class and position are passed on.
    for (const DbEquippedItem& worn : hero.EquippedItemInventory)
      if (worn.EquippedItem) shown.EquipItemsInfo.Add({.ClassId = worn.EquippedItem->ClassId, .EquipPos = worn.EquipPos});
    CharInfoPopup(shown);
  }
  void ShowPanel(bool isShown) {
    SetActive(Panel, isShown);
    SetActive(Sprite_UIOn, isShown);
    SetActive(Sprite_UIOff, !isShown);
  }
  void Draw() {
    const UIWindow_BarrackVisit& house = House();
    SetLabelText(UILabel_FamilyName, house.FamilyName);
    // Level 0 stands for a house that has not answered yet, and is left blank.
    SetLabelText(UILabel_FamilyLevel, house.FamilyLevel ? Format("Lv   {0}", house.FamilyLevel) : Str(""));
    const auto& owner = house.Owner;
    SetLabelText(UILabel_CharName, owner ? owner->Name : Str(""));
    SetLabelText(UILabel_CharLevel, owner ? Format("Lv.{0}", GetLevel(owner->Exp, "CharExp")) : Str(""));
    SetActive(UITexture_Job, !!owner);
    if (owner) UI::SetJobIcon(UITexture_Job, owner->JobId);
    // Where the button leads.
    SetLabelText(UILabel_InOutdoor, Text(house.IsIndoor ? 1211 : 1210));
    SetActive(Obj_Indoor, house.IsIndoor);
    SetActive(Obj_Outdoor, !house.IsIndoor);
  }
};
SCREEN(UIElement_BarrackVisitView, "BarrackVisit", "UIWindow_BarrackVisit");

}  // namespace
