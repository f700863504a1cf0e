// The furniture of the inventory, below the room in which it is to stand.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/FurniturePanels.h"
#include "frontend/house/FurnitureStore.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/windows/UIEvents.h"

using ViewModel::FurnitureStoreViewModel;

namespace {

struct UISlot_BarrackInventoryFilterView final : Follows<Slot, ViewModel::Filter> {
  Use<Label> Label_Off, Label_On;
  Use<GameObject> On{"On"};
  FIELDS(Label_Off, Label_On, On)

  CHANGES {
    for (const auto* label : {&Label_Off, &Label_On}) SetLabelText(*label, vm->LabelName);
    SHOW(State, On);
  }
  void OnClick_Select() { vm->ClickAction(*vm); }
  ACTIONS(OnClick_Select)
};

struct UISlot_BarrackInventoryPlaceFilter final : Follows<Slot, ViewModel::Filter> {
  Use<engine::Texture> Sprite_Icon;
  Use<GameObject> On;
  FIELDS(Sprite_Icon, On)

  CHANGES {
    if (const auto row = FindRow("Furniture_Filter", vm->Value)) SetItemIcon(*row, Sprite_Icon);
    SHOW(State, On);
  }
  void OnClick_Select() { vm->ClickAction(*vm); }
  ACTIONS(OnClick_Select)
};

struct UISlot_BarrackInventoryThemeFilter final : Follows<Slot, ViewModel::Filter> {
  Use<Label> Label_Name;
  Use<GameObject> On{"On"};
  FIELDS(Label_Name, On)

  CHANGES {
    SetLabelText(Label_Name, vm->LabelName);
    SHOW(State, On);
  }
  void OnClick_Select() { vm->ClickAction(*vm); }
  ACTIONS(OnClick_Select)
};

struct UISlot_BarrackInventoryView final : Slot {
  Use<engine::Texture> Texture_Icon;
  Use<Label> Label_Count;
  FIELDS(Texture_Icon, Label_Count)

  void Bind(const ViewModel::StoredFurniture& kind) {
    piece_ = kind.Pieces[0];
    SetItemIcon(*kind.Row, Texture_Icon);
    SetLabelText(Label_Count, Str(Format("x{0}", kind.Pieces.size())));
  }
  void OnClick_OpenRingCommand() { PlaceFurniture({piece_}); }
  void OnClick_ShowInfo() { ShowFurniture(piece_); }
  ACTIONS(OnClick_OpenRingCommand, OnClick_ShowInfo)

 private:
  Ref<Furniture> piece_;
};

}  // namespace

struct UIElement_BarrackInventoryView final : Follows<UIElement, FurnitureStoreViewModel>,
                                              Hears<RoomToFurnish>,
                                              Hears<UIEvent_RoomChanged> {
  // Beside it the player touches the room's furniture.
  UIElement_BarrackInventoryView() { TakesTouches = false; }
  Rows<UISlot_BarrackInventoryFilterView> CategoryFilterTable;
  Rows<UISlot_BarrackInventoryPlaceFilter> PlaceFilterTable;
  Rows<UISlot_BarrackInventoryThemeFilter> ThemeGrid;
  Rows<UISlot_BarrackInventoryView> Grid;
  Use<engine::ScrollView> ScrollView, ThemeScrollView;
  Use<GameObject> ThemeFilterPopup, Btn_Expand, Btn_Collapse, FilterArea, Empty;
  FIELDS(CategoryFilterTable, PlaceFilterTable, ThemeGrid, Grid, ScrollView, ThemeScrollView, ThemeFilterPopup, Btn_Expand, Btn_Collapse,
         FilterArea, Empty)

  void On(const RoomToFurnish& message) override {
    room_ = message.Room;
    vm->SetSide(message.IsIndoor);
  }
  void On(const UIEvent_RoomChanged& event) override { vm->SetSide(event.IsInDoor); }

  CHANGES {
    DRAW(Categories) CategoryFilterTable.Fill(vm->Categories());
    DRAW(Groups) PlaceFilterTable.Fill(vm->Groups());
    DRAW(Themes) ThemeGrid.Fill(vm->Themes());
    DRAW(Shown) {
      Grid.Fill(vm->Shown());
      SetActive(Empty, vm->Shown().empty());
    }
    WHEN(Shown) ScrollView->ToStart();
  }
  void OnShown() override {
    vm->Show();
    Listen(client().FamilyData->FurnitureInven->OnFurnituresChanged, [this](const auto&...) { vm->Show(); });
  }

  void OnClick_OpenThemeFiltering() {
    SetActive(ThemeFilterPopup, !ThemeFilterPopup->Active());
    ThemeScrollView->ToStart();
  }
  void OnClick_OnDown() { ShowFilters(false); }
  void OnClick_OnUp() { ShowFilters(true); }
  void OnClick_OpenWithDrawPopup() {
    const auto& family = *client().FamilyData;
    for (const auto& [slot, handle] : family.Storage->DisplaySlots())
      if (family.Storage->Find(handle)) return Toast(Text(1916));
    for (const auto& product : family.FurnitureInven->Products())
      if (product->IsReceivedProduct()) return Toast(Text(1991));
    AskToClearRoom(room_);
  }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_OpenThemeFiltering, OnClick_OnDown, OnClick_OnUp, OnClick_OpenWithDrawPopup, OnClick_CloseSelf)

 private:
  bool CloseCheck() override {
    const bool isOpen = ThemeFilterPopup->Active();
    SetActive(ThemeFilterPopup, false);
    return !isOpen;
  }
  void ShowFilters(bool areShown) {
    ShowOnly(areShown, Btn_Expand, Btn_Collapse);
    SetActive(FilterArea, areShown);
    if (!areShown) SetActive(ThemeFilterPopup, false);
  }

  int32_t room_ = 0;
};
SCREEN(UIElement_BarrackInventoryView, "BarrackFurnitureInventory", "UIWindow_BarrackMain");
