// Over furniture that makes something, has tasks or is being improved: what there is to take, or how long it still takes.
#include "frontend/house/FurnitureHud.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "engine/Device/Screen.h"
#include "engine/Ui/Widget.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/FurniturePanels.h"
#include "frontend/house/RoomLoad.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Times.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using WebGameService::Contracts::ProductComplete;

// The room last loaded, kept outside the view so that RoomInSight can answer other screens. It is
// 0 until the first room has loaded.
static int32_t roomInSight = 0;
int32_t RoomInSight() { return roomInSight; }

// Viewport shares run from 0 to 1, while the result is measured from the middle of the window, so
// half is taken off first. In a window of 1920x1080 units, (0.75, 0.5) becomes (480, 0). The depth
// is dropped.
engine::Vector3 ToUi(engine::Vector3 viewport) {
  const engine::Vector2 window = engine::Screen::InUnits();
  return {(viewport.x - .5f) * window.x, (viewport.y - .5f) * window.y, 0};
}

namespace {

// Shows one piece. Bind must get furniture with levels, since Update and the click use AsLeveled
// without a check; Fill leaves out the rest.
struct UISlot_BarrackFurnitureHud final : Slot {
  Use<GameObject> GO_Button, Sprite_Background, ProgressBar;
  Use<engine::Texture> Texture_Product;
  Use<Label> Label_Count, Label_RemainTime;
  Use<engine::Bar> Bar{"ProgressBar/Bar"};
  FIELDS(GO_Button, Sprite_Background, ProgressBar, Texture_Product, Label_Count, Label_RemainTime, Bar)

  void Bind(const Ref<Furniture>& piece) {
    piece_ = piece;
    const auto product = piece->AsProduct();
    // A product shows the item it makes at its current level. A facility, or a product whose level
    // or item row is not found, falls back to the icon of the furniture itself.
    const auto level = product ? product->GetCurrentLevelTable() : nullptr;
    const auto made = level ? FindRow("FamilyItem", level->RewardFamilyItem) : nullptr;
    SetItemIcon(made ? *made : *piece->IES, Texture_Product);
    Update();
  }
  // Improvement is asked about first, so a product or facility on its way to the next level opens
  // that popup instead of giving its yield or showing its tasks.
  void OnClick_RewardRequest() {
    if (piece_->AsLeveled()->IsLevelUp) return ShowImprovement(piece_);
    if (piece_->AsFacility()) return void(Open("BarrackTask", Format("{0}", piece_->Guid), {.HidesAll = true}));
    if (piece_->AsProduct()) Take();
  }
  ACTIONS(OnClick_RewardRequest)

 private:
  // The products that wait, and whether no more can come.
  struct Yield {
    int32_t Count = 0;
    bool IsAll = false;
  };
  // A product that holds 10 of at most 10 gives {10, true}. A facility with 2 of 3 tasks completed
  // gives {2, false}.
  Yield WhatWaits() const {
    if (const auto product = piece_->AsProduct()) {
      product->Update();
      const auto level = product->GetCurrentLevelTable();
      return {product->ReceivedProductEA, level && product->ReceivedProductEA == level->MaxReward};
    }
    const auto facility = piece_->AsFacility();
    if (!facility) return {};
    const auto& tasks = facility->ProgressList();
    const auto done = std::ranges::count_if(tasks, [](const auto& task) { return task.second->Completed(); });
    // Without the check for an empty list, 0 done of 0 tasks would count as all.
    return {static_cast<int32_t>(done), !tasks.empty() && done == static_cast<int32_t>(tasks.size())};
  }

  void Update() override {
    if (!piece_) return;
    const auto leveled = piece_->AsLeveled();
    const bool isImproved = leveled->IsLevelUp;
    // An improving piece reports no yield, which hides the count and the picture below and leaves
    // the button with the bar and the time.
    const Yield yield = isImproved ? Yield{} : WhatWaits();
    const bool hasYield = yield.Count > 0;
    SetActive(GO_Button, (isImproved || hasYield) && (piece_->AsFacility() || piece_->AsProduct()));
    SetActive(Sprite_Background, hasYield);
    SetActive(Texture_Product, hasYield);
    SetLabelText(Label_Count, !hasYield ? Str("") : yield.IsAll ? Str("MAX") : Grouped(yield.Count));
    SetActive(ProgressBar, isImproved);
    SetActive(Label_RemainTime, isImproved);
    if (!isImproved) return;
    const TimeSpan left = leveled->LevelUpEndTime - DateTime::UtcNow();
    const auto level = leveled->GetCurrentLevelTable();
    // The level gives minutes and the bar counts in seconds. A missing level row makes the
    // duration 0.
    const double duration = level ? level->DurationMin * 60 : 0;
    SetLabelText(Label_RemainTime, left <= TimeSpan() ? Text(140) : ParseToLeftTime(left));
    // The bar fills with the time that has passed: for a level of 10 minutes with 150 seconds
    // left, that is 450 of 600.
    Bar->Fill = Share(duration - left.TotalSeconds(), duration);
  }

  void Take() {
    // The answer's handler captures nothing of the slot, because Fill may destroy the slot when
    // the family's furniture changes before the answer is there.
    Busy([this] { return WebReqBarrackProductComplete(client(), piece_->Guid); },
         [](const ProductComplete::Response& answer) {
           using enum ProductComplete::Response::ErrorCode;
           if (answer.Error == Ok) {
             Rewards rewards;
             rewards.Add(RewardType::FamilyItem, Dict<int32_t, int32_t>{{answer.RewardFamilyItem, answer.RewardFamilyItemCount}});
             return ShowRewards(rewards, Text(1688));
           }
           Toast(Text(answer.Error == NotFoundObject ? 951 : answer.Error == BeOnLevelUp ? 940 : answer.Error == NotYetTime ? 963 : 1130));
         });
  }

  Ref<Furniture> piece_;
};

}  // namespace

struct UIElement_BarrackFurnitureHudView final : UIElement, Hears<UIEvent_RoomLoadComplete>, Hears<UIEvent_ChangeItemTransform> {
  void On(const UIEvent_RoomLoadComplete& event) override {
    // The room has to be set before Fill, which picks the pieces by it.
    roomInSight = event.RoomId;
    Fill();
  }
  void On(const UIEvent_ChangeItemTransform& event) override {
    const auto* slot = slots_.Find(event.Guid);
    // The slot may be unknown or already destroyed, so both are checked. The .05 is added in
    // viewport shares and lifts the slot by a twentieth of the window's height, 54 units of 1080.
    if (slot && *slot) (*slot)->Object().LocalPosition = ToUi(event.ViewportPoint + engine::Vector3{0, .05f, 0});
  }

 private:
  void OnShown() override {
    // Any change of the furniture rebuilds all slots, so no slot keeps a piece that has left the
    // list.
    Listen(client().FamilyData->FurnitureInven->OnFurnituresChanged, [this](const auto&...) { Fill(); });
  }
  // The window then tells where they are.
  void Fill() {
    // The objects are destroyed before the map is cleared, as the map holds the handles to them. A
    // handle whose object is already gone tests false and is skipped.
    for (const auto& [guid, slot] : slots_)
      if (slot) slot->Object().Destroy();
    slots_.clear();
    for (const auto& [guid, piece] : client().FamilyData->FurnitureInven->GetListToBarrack()) {
      if (!IsInRoom(*piece, roomInSight) || !piece->AsLeveled()) continue;
      auto& slot = engine::Make<UISlot_BarrackFurnitureHud>(Object());
      slot.Bind(piece);
      slots_[guid] = &slot;
    }
    SendTo("UIWindow_BarrackMain", UIEvent_UpdateFurniturePosition{});
  }

  OrderedMap<uint64_t, engine::Live<UISlot_BarrackFurnitureHud>> slots_;  // by the furniture's guid
};
LAYOUT_CLASS(UIElement_BarrackFurnitureHudView);
