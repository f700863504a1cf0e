// The panels beside the inventory's list. Beside the class of each panel's screen stands a row, which tells what the list does meanwhile:
//
//   struct UIElement_ItemBundleSellView final : PanelView<&InventoryViewModel::ItemBundleSellVM> { ... };
//   SCREEN(UIElement_ItemBundleSellView, "ItemBundleSell");
//   static const SidePanel kSale{{.Element = InventoryElement::ItemBundleSell, .Command = ItemBundleSellCommand, .Hides = ...}};
//
// The screen is named as the element.
#pragma once

#include "frontend/items/Inventory.h"
#include "frontend/kit/Screen.h"

namespace ViewModel {

struct PanelRow {
  InventoryElement Element{};
  // What a click on an icon of the list does.
  ClickCommand (*Command)(InventoryViewModel&) = nullptr;
  // Which items the list leaves out; without it, none.
  bool (*Hides)(const InventoryViewModel&, const ClientLib::ItemInstance&) = nullptr;
  // The item's popup, or an InventoryOpenMessage, chose the item that the panel is to work on.
  void (*SetTarget)(InventoryViewModel&, IconViewModel& chosen) = nullptr;
  // The list has been made anew: puts back the icon's mark, and what is left of its stack.
  void (*Mark)(InventoryViewModel&, IconViewModel& listed) = nullptr;

  // Buttons below the list, and tabs above it.
  struct Parts {
    bool Sorting = true, Recommend = false, BundleSell = false, SellFilter = false, MaterialSell = false, Extension = false;
    bool CostumeTab = true, FamilyTab = true;
  } Shown;
};

class SidePanel {
 public:
  explicit SidePanel(const PanelRow& row);

 private:
  const PanelRow row_;
};
// Null for a panel that isn't there.
Ptr<const PanelRow> FindPanel(InventoryElement element);

}  // namespace ViewModel

// With this, a panel's screen is opened.
struct InventoryPanelMessage {
  Ref<ViewModel::InventoryViewModel> Inventory;
};

// The screen of a panel, bound to the inventory's own model of it before it is shown.
struct PanelScreen : UIElement, Hears<InventoryPanelMessage> {
  static constexpr bool kMakesItsModel = false;
  Ref<ViewModel::InventoryViewModel> Inventory;
};
template <auto Member>
using PanelModel = std::remove_reference_t<decltype(*(std::declval<ViewModel::InventoryViewModel&>().*Member))>;
template <auto Member, class Base = PanelScreen>
struct PanelView : Follows<Base, PanelModel<Member>> {
  void On(const InventoryPanelMessage& message) override {
    this->Bind((*message.Inventory).*Member);
    this->Inventory = message.Inventory;  // which owns it
  }

 private:
  // Opened by itself, without the list beside it.
  void Awake() override {
    if (!this->Inventory) On({Ref<ViewModel::InventoryViewModel>::New()});
  }
};
