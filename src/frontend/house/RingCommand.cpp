// A ring of commands around a piece of furniture: to place, move, turn, use, improve it and to take it back.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Screen.h"
#include "foundation/Logger/Log.h"
#include "frontend/house/FurnitureHud.h"
#include "frontend/house/FurniturePanels.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using ClientLib::Family::EFurnitureType, ClientLib::Family::ETaskType;
using RoomProxy::AddRoomMessage;
using namespace WebGameService::Contracts;

namespace {

constexpr char kLogger[] = "UIElement_BarrackRingCommandView";

// A stand counts as in use when the storage has a display slot for its kind: 0 for "Weapon", 1 for
// any other kind that isn't empty. OnClick_Collect refuses to take such a stand back.
bool IsShownOnStand(const IES::IESClass& furniture, const ClientLib::Family::FamilyStorage& storage) {
  const Str kind = furniture.GetStringOrDefault("StandType");
  return furniture.Category() == "Stand" && !kind.empty() && storage.FindDisplaySlot(kind == "Weapon" ? 0 : 1);
}

}  // namespace

// Works in two modes, told apart by isEditing_: commands for a piece that stands, or the buttons
// that confirm or cancel a placement. A piece to place or buy arrives as PieceToPlace, a piece
// chosen in the room as UIEvent_SelectItem. The handlers change the fields and then call Draw,
// which derives the visible buttons from them alone. The room itself is changed through messages,
// and the server is asked before a placement is made final.
struct UIElement_BarrackRingCommandView final : UIElement,
                                                Hears<PieceToPlace>,
                                                Hears<UIEvent_SelectItem>,
                                                Hears<UIEvent_DeselectItem>,
                                                Hears<UIEvent_ChangeItemTransform>,
                                                Hears<UIEvent_ChangeItemDragMode> {
  // The piece that it surrounds is moved by hand.
  UIElement_BarrackRingCommandView() { TakesTouches = false; }
  Use<GameObject> Info, LevelUp, IsMaxLevel, CompleteImmediately, Task_Default, Task_Cook, OK{"OK"}, OK_Buy, Cancel, Collect, Edit, Reverse,
      Interact{"Interact"}, InteractLocked;
  FIELDS(Info, LevelUp, IsMaxLevel, CompleteImmediately, Task_Default, Task_Cook, OK, OK_Buy, Cancel, Collect, Edit, Reverse, Interact,
         InteractLocked)

  void On(const PieceToPlace& message) override;
  void On(const UIEvent_SelectItem& event) override {
    // Both flags are set before Set, because Set draws with them.
    canInteract_ = event.Interactable;
    isInteractionLocked_ = event.IsLockedInteraction;
    Set(client().FamilyData->FurnitureInven->GetByGuid(event.Guid));
    MoveTo(event.ViewportPoint);
  }
  void On(const UIEvent_DeselectItem&) override {
    Set(nullptr);
    Close();
  }
  void On(const UIEvent_ChangeItemTransform& event) override {
    // Guid 0 stands for the piece that is still being bought, the same key under which it was
    // added to the room. Events about other pieces are ignored.
    if (event.Guid != (piece_ ? piece_->Guid : 0)) return;
    isDeployable_ = event.Deployable;
    MoveTo(event.ViewportPoint);
    Draw();
  }
  // Out of the way while it is dragged.
  void On(const UIEvent_ChangeItemDragMode& event) override {
    // Only the transparency changes, so the ring stays open and goes on hearing events during the
    // drag.
    if (const auto panel = Object().GetComponent<engine::Panel>()) panel->Alpha = event.IsDragMode ? 0 : 1;
    isEditing_ = true;
    Draw();
  }

  // While buying there is no piece yet, so the row alone is shown.
  void OnClick_Info() { piece_ ? ShowFurniture(piece_) : ShowFurniture(row_); }
  void OnClick_LevelUp() {
    const auto leveled = piece_ ? piece_->AsLeveled() : nullptr;
    // A piece at its highest level gets a message instead of the next level.
    if (leveled) leveled->Level < leveled->MaxLevel() ? ShowNextLevel(piece_) : Confirm(Text(399));
  }
  void OnClick_TaskCompleteImmediately() {
    if (piece_) ShowImprovement(piece_);
  }
  void OnClick_Task() {
    if (piece_ && piece_->AsFacility()) Open("BarrackTask", Format("{0}", piece_->Guid));
  }
  void OnClick_Edit() {
    AddRoomMessage(ToRoomMessage_BeginDeployment{});
    AddRoomMessage(ToRoomMessage_HomeMode{true});
    isEditing_ = true;
    Draw();
  }
  void OnClick_Reverse() { AddRoomMessage(ToRoomMessage_RotateItem{}); }
  void OnClick_Interact() { AddRoomMessage(ToRoomMessage_InteractItem{}); }
  void OnClick_Cancel() {
    Drop();
    // A surface closes the ring at once. For other pieces the ring stays until the room reports
    // the deselection.
    if (IsSurface()) Close();
  }
  void OnClick_Ok() {
    // The guid is read when the room has answered, not at the click.
    if (piece_) WhereItStands([this](const DeployInfo& place) { Place(piece_->Guid, place, false); });
  }
  void OnClick_Ok_Buy() {
    WhereItStands([this](const DeployInfo& place) { AskToBuyAndPlace(place); });
  }
  void OnClick_Collect();
  ACTIONS(OnClick_Info, OnClick_LevelUp, OnClick_TaskCompleteImmediately, OnClick_Task, OnClick_Edit, OnClick_Reverse, OnClick_Interact,
          OnClick_Cancel, OnClick_Ok, OnClick_Ok_Buy, OnClick_Collect)

 private:
  bool IsSurface() const { return row_ && row_->GetBoolOrDefault("Surface"); }
  // Once the piece is dropped, the room tells of it, and the ring goes.
  bool CloseCheck() override {
    if (!row_) return true;
    Drop();
    return IsSurface();
  }
  void OnShown() override { Draw(); }

  void Set(const Ref<Furniture>& piece, bool isEditing = false) {
    piece_ = piece;
    // With no piece the old row_ is kept. Whoever starts a purchase must therefore set row_ and
    // isBuying_ after this call, as the handler of PieceToPlace does.
    if (piece) row_ = piece->IES;
    isBuying_ = false;
    isEditing_ = isEditing;
    Draw();
  }
  // With all its buttons in the picture.
  void MoveTo(engine::Vector3 viewport) {
    constexpr float kAcross = 180, kUp = 170, kDown = 190;
    // Half the screen, since the position is measured from the middle. On a screen of 1280 by 720
    // units x stays within -460 and 460, and y within -170 and 190. The screen must be at least
    // 360 units each way, or the lower bound would exceed the upper one, which std::clamp doesn't
    // allow.
    const auto [wide, high] = engine::Screen::InUnits() * .5f;
    const engine::Vector3 at = ToUi(viewport);
    Object().LocalPosition = {std::clamp(at.x, kAcross - wide, wide - kAcross), std::clamp(at.y, kDown - high, high - kUp), 0};
  }
  void Draw();

  // It isn't to stand there after all.
  void Drop() {
    if (IsSurface()) return AddRoomMessage(ToRoomMessage_RevertSurface{row_->ClassName()});
    AddRoomMessage(ToRoomMessage_CancelDeployment{});
  }
  // Not called if there is no room for it. Floors and walls are everywhere.
  template <class F>
  void WhereItStands(F then) {
    // A surface has no position, so the default coordinates go on at once, without asking the
    // room.
    if (IsSurface()) return then(DeployInfo{.deployable = true});
    // The answer may come after the ring is gone, hence IfAlive. The continuation is copied into
    // the callback for the same reason.
    AddRoomMessage(ToRoomMessage_TryDeployment{IfAlive([then](bool isSelected, const DeployInfo& place) {
      if (isSelected) then(place);
    })});
  }
  void AskToBuyAndPlace(const DeployInfo& place);
  void Place(uint64_t guid, const DeployInfo& place, bool isBought);
  void Placed(uint64_t guid, const DeployInfo& place, bool isBought);

  Ref<Furniture> piece_;  // none while it is bought
  Ptr<IES::IESClass> row_;
  bool isBuying_ = false, isEditing_ = false, isDeployable_ = false, canInteract_ = false, isInteractionLocked_ = false;
};
SCREEN(UIElement_BarrackRingCommandView, "BarrackRingCommand", "UIWindow_BarrackMain");

void UIElement_BarrackRingCommandView::On(const PieceToPlace& message) {
  // Starts in editing mode. Set also clears isBuying_, so the branch below has to come after it.
  Set(message.Piece, true);
  if (!message.Piece) {
    row_ = FindRow("Furniture", message.ToBuy);
    isBuying_ = true;
    Draw();
    AddRoomMessage(ToRoomMessage_HomeMode{true});
  }
  // If the table has no such furniture, there is nothing to show in the room.
  if (!row_) return;
  // The flag true marks a preview. Placed sends the same message with false once the server has
  // agreed, and Drop reverts it.
  if (IsSurface()) return AddRoomMessage(ToRoomMessage_ChangeSurface{row_->ClassName(), true});
  // The temporary piece carries its own guid, or 0 if it is yet to be bought.
  AddRoomMessage(ToRoomMessage_AddItem{.MappingKey = piece_ ? piece_->Guid : 0, .ItemName = row_->ClassName(), .IsTemporary = true});
  if (isBuying_) AddRoomMessage(ToRoomMessage_BeginDeployment{});
}

void UIElement_BarrackRingCommandView::Draw() {
  const auto leveled = piece_ ? piece_->AsLeveled() : nullptr;
  const auto facility = piece_ ? piece_->AsFacility() : nullptr;
  const auto product = piece_ ? piece_->AsProduct() : nullptr;
  // Without a piece, or while editing, isShown is false and hides the whole first group of buttons
  // below.
  const bool isShown = piece_ && !isEditing_, isWorking = facility && !facility->ProgressList().empty();
  const bool isImproved = isShown && leveled && leveled->IsLevelUp && !isWorking;
  // Only an idle piece can be improved, used, moved or taken back: no improvement or task may be
  // running and no product waiting. An idle piece at level 3 of 5 shows LevelUp, Collect and Edit;
  // at level 5 IsMaxLevel replaces LevelUp.
  const bool isFree = isShown && !isImproved && !isWorking && !(product && product->IsReceivedProduct());
  const bool hasTasks = isShown && facility &&
                        std::ranges::any_of(facility->TaskList(), [](const auto& task) { return task.second->Type == ETaskType::Unlock; });
  // row_ can be read here because hasTasks implies a piece, and Set gives row_ a value along with
  // the piece. Surfaces may stay without the room's consent.
  const bool isCook = hasTasks && row_->GetStringOrDefault("FacilityType") == "Cook", canStay = isDeployable_ || IsSurface();

  SetActive(Info, isShown);
  SetActive(LevelUp, isFree && leveled && leveled->Level < leveled->MaxLevel());
  SetActive(IsMaxLevel, isFree && leveled && leveled->Level >= leveled->MaxLevel());
  SetActive(CompleteImmediately, isImproved);
  SetActive(Task_Default, hasTasks && !isCook);
  SetActive(Task_Cook, isCook);
  SetActive(Collect, isFree);
  SetActive(Edit, isFree);
  SetActive(Interact, isFree && canInteract_ && !isInteractionLocked_);
  SetActive(InteractLocked, isFree && canInteract_ && isInteractionLocked_);

  // OK and OK_Buy exclude each other through isBuying_, so a piece that isn't owned can't be
  // placed without the purchase.
  SetActive(OK, isEditing_ && canStay && !isBuying_);
  SetActive(OK_Buy, isEditing_ && canStay && isBuying_);
  SetActive(Cancel, isEditing_);
  SetActive(Reverse, isEditing_ && row_ && !IsSurface() && !(row_->Group() == "Wallinterior"));
}

// In the house.

void UIElement_BarrackRingCommandView::Place(uint64_t guid, const DeployInfo& place, bool isBought) {
  // Room and wall travel in one number: wall 1 in room 2 is sent as 21, and a surface there as 20.
  // The messages to the room use the plain place.wall instead.
  const int32_t wall = (IsSurface() ? 0 : place.wall) + RoomInSight() * 10;
  Busy([&] { return WebReqFurniturePlacement(client(), guid, place.x, place.y, wall, place.rotation); },
       [this, guid, place, isBought](const FurniturePlacement::Response& answer) {
         // Thrown so that a refusal ends in the same handler as other failures.
         if (answer.Error != FurniturePlacement::Response::ErrorCode::Ok) throw Error(EnumName(answer.Error));
         Placed(guid, place, isBought);
       })
      .Catch(IfAlive([this, isBought](const std::exception& error) {
        Logger::Log::Error(kLogger, "WebReqFurniturePlacement - {0}", error.what());
        // A piece that was owned before keeps the ring open, and the player can try another place.
        if (!isBought) return Toast(Text(2039));
        // It is in the inventory now.
        Drop();
        Close();
      }));
}
void UIElement_BarrackRingCommandView::Placed(uint64_t guid, const DeployInfo& place, bool isBought) {
  const Str name = row_->ClassName();
  if (IsSurface()) {
    AddRoomMessage(ToRoomMessage_ChangeSurface{name, false});
    return Close();
  }
  // The preview of a bought piece was added under key 0. It is removed and the piece added again
  // under its real guid, at the same place. A piece that had its guid from the start only has its
  // deployment completed.
  if (isBought) {
    AddRoomMessage(ToRoomMessage_CancelDeployment{});
    AddRoomMessage(ToRoomMessage_AddItem{guid, name, place.x, place.y, place.wall, place.rotation, false});
    AddRoomMessage(ToRoomMessage_HomeMode{false});
  } else {
    AddRoomMessage(ToRoomMessage_CompleteDeployment{});
  }
  // Takes the piece from the inventory and leaves editing and buying mode, so the ring shows the
  // ordinary commands again.
  Set(client().FamilyData->FurnitureInven->GetByGuid(guid));
  SendTo("UIWindow_BarrackMain", UIEvent_DeployFurniture{guid});
}

void UIElement_BarrackRingCommandView::AskToBuyAndPlace(const DeployInfo& place) {
  // A second click while a request runs must not buy twice.
  if (IsBusy()) return;
  const int32_t price = row_->GetIntOrDefault("CostTP");
  const bool isPaidOnly = row_->GetBoolOrDefault("IsPurchaseCashTP");
  // Runs only after the player has agreed, so the place is captured by value.
  const auto buy = [this, place] {
    Busy([this] { return WebReqFurnitureBuy(client(), row_->ClassId(), 1); },
         [this, place](const FurnitureShopBuy::Response& answer) {
           using enum FurnitureShopBuy::Response::ErrorCode;
           if (answer.Error != Ok) {
             const Str why = TextOf(answer.Error, {{CanNotBuy, 540}, {SHORTAGE_TP, 26}, {NotFoundObject, 1790}}, 1791);
             // Surfaces and other pieces report a failed purchase through different popups.
             return IsSurface() ? Confirm(why) : Warn(why);
           }
           // The purchase and the placement are separate requests. If the second fails, the piece
           // is still owned, which is why Place is told that it was bought.
           for (const BarrackFurniture& piece : answer.CreateFurnitures) Place(piece.Guid, place, true);
           if (!IsSurface()) return FurnitureItemShopResultPopup(row_->ClassName(), 0);
           Rewards rewards;
           rewards.Add(RewardType::Furniture, row_->ClassName(), 1);
           ShowRewards(rewards, Text(1055, IES::GetName(*row_)));
         });
  };
  // The whole price goes to one of the two kinds: a price of 50 is either 50 PaidTp and 0 Tp, or
  // the reverse.
  AskToBuy({.PaidTp = isPaidOnly ? price : 0, .Tp = isPaidOnly ? 0 : price, .ItemName = IES::GetName(*row_), .Buy = buy});
}

// And back.
void UIElement_BarrackRingCommandView::OnClick_Collect() {
  if (!piece_) return;
  if (IsShownOnStand(*piece_->IES, *client().FamilyData->Storage)) return Toast(Text(1915));
  const Seq<uint64_t> guids{piece_->Guid};
  Busy([&] { return WebReqFurnitureWithdraw(client(), guids); },
       [this, guids](const BarrackInteriorPlacementOrWithdrawResponse& answer) {
         if (answer.result == BarrackInteriorPlacementOrWithdrawResponse::ResultCode::Ok)
           return SendTo("UIWindow_BarrackMain", UIEvent_CollectSelectedItem{guids});
         throw Error(EnumName(answer.result));
       })
      .Catch(IfAlive([](const std::exception& error) {
        Logger::Log::Error(kLogger, "WebReqFurnitureWithdraw - {0}", error.what());
        Toast(Text(1130));
      }));
}
