// The panel where many items are put together to be sold, and what chooses them by their kind.
#include "frontend/items/CountPopup.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/items/ItemView.h"
#include "frontend/items/Sale.h"
#include "frontend/items/SidePanels.h"
#include "frontend/windows/UIClickFocus.h"

using ViewModel::InventoryElement, ViewModel::InventoryViewModel;

// The screen keeps no list of its own: it redraws whatever the model's Items hold and asks for a
// number whenever CountedIcon is set. The answer goes back through Add, which changes the model
// and so brings the next redraw.
struct UIElement_ItemBundleSellView final : PanelView<&InventoryViewModel::ItemBundleSellVM> {
  Use<Label> UILabel_TotalPrice;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_ItemView> Grid;
  Use<ItemCountPopup> PopupView;
  FIELDS(UILabel_TotalPrice, ScrollView, Grid, PopupView)

  UIElement_ItemBundleSellView() { UIContentName = ViewModel::UIContentName::ItemBundleSell; }

  CHANGES {
    DRAW(Items) {
      Grid.Fill(vm->Items());
      SetLabelText(UILabel_TotalPrice, Grouped(vm->TotalPrice()));
      // A list that was emptied while scrolled down goes back to its start, so that the next items
      // aren't added out of sight.
      if (vm->Items().empty() && ScrollView->Share() > 0) ScrollView->ToStart();
    }
    DRAW(CountedIcon) {
      // CountedIcon alone decides whether the popup shows; ending the count in the model is what
      // hides it here.
      SetActive(PopupView, !!vm->CountedIcon());
      if (vm->CountedIcon())
        PopupView->Start(*vm->CountedIcon(), IfAlive([this](int32_t count) {
          // Add reads CountedIcon, so it has to run before the count is ended.
          vm->Add(*vm->CountedIcon(), count);
          vm->EndCount();
        }),
                         IfAlive([this] { vm->EndCount(); }));
    }
  }
  void OnShown() override { Inventory->RefreshLeftElement(InventoryElement::ItemBundleSell); }
  void OnHidden() override { vm->CleanUp(); }
  // While a number is being asked, closing ends only the question and the panel stays. A second
  // attempt then closes the panel.
  bool CloseCheck() override {
    if (!vm->CountedIcon()) return true;
    vm->EndCount();
    return false;
  }

  void OnClick_CleanUp() { vm->CleanUp(); }
  void OnClick_SellRequest() {
    if (vm->Items().empty()) return Warn(Text(409));
    // Precious items put two more lines above the usual question.
    Ask({.Message = vm->IsPrecious() ? Str(Format("{0}\n{1}\n{2}", Text(1738), Text(1739), Text(1247))) : Text(1247),
         .Cost = {PriceType::GameMoney, vm->TotalPrice()},
         .Buttons = {{}, {Text(1248), [this] {
                            // Sell needs the list, and OnHidden empties it through CleanUp, so the
                            // sale is requested before the panel closes.
                            vm->Sell();
                            Close();
                          }}}});
  }
  ACTIONS(OnClick_CleanUp, OnClick_SellRequest)
};
SCREEN(UIElement_ItemBundleSellView, "ItemBundleSell");

// Constructing this object enters the row in the panels' table, so nothing needs to refer to it by
// name.
static const ViewModel::SidePanel kItemBundleSell{
    {.Element = InventoryElement::ItemBundleSell,
     .Command = ViewModel::ItemBundleSellCommand,
     .Hides = [](const InventoryViewModel&,
                 const ClientLib::ItemInstance& item) { return item.IdSpace() == "FamilyItem" || !ItemValidCheck::AbleToSell(item); },
     .Mark =
         [](InventoryViewModel& inventory, ViewModel::IconViewModel& icon) {
           if (inventory.Material(icon)) icon.OnlySelected(true);
         },
     .Shown = {.SellFilter = true, .MaterialSell = true, .CostumeTab = false, .FamilyTab = false}}};

// Works on the same model as the sale panel. The toggles are only read when the filter is applied,
// so closing without that leaves the list as it was.
struct UIElement_ItemBundleSellFilterView final : PanelView<&InventoryViewModel::ItemBundleSellVM> {
  engine::Uses<engine::Toggle, 6> Groups;
  engine::Uses<engine::Toggle, 5> Grades;  // from 1 on
  Use<engine::Toggle> Check_ItemReinforce;
  FIELDS(Groups, Grades, Check_ItemReinforce)

  UIElement_ItemBundleSellFilterView() { UIContentName = ViewModel::UIContentName::Ignore; }

  void OnShown() override {
    for (const auto& check : Groups) check->Value = false;
    for (const auto& check : Grades) check->Value = false;
    Check_ItemReinforce->Value = false;
    UIClickFocus::Register(*this);
  }

  void OnClick_ApplyFilter() {
    // A name belongs to a toggle by position alone: the third toggle stands for Armor. The order
    // and number here must match the Groups of the screen.
    constexpr std::string_view kGroups[] = {"Weapon", "SubWeapon", "Armor", "Accessory", "Consume", "Manufactured"};
    ViewModel::ItemBundleSellFilter filter{.TakesImproved = Check_ItemReinforce->Value};
    for (size_t i = 0; i < Groups.size(); ++i)
      if (Groups[i]->Value) filter.Groups.push_back(kGroups[i]);
    // Grades start at 1 and the toggles at 0, so the toggle at index 2 adds grade 3.
    for (size_t i = 0; i < Grades.size(); ++i)
      if (Grades[i]->Value) filter.Grades.push_back(static_cast<int32_t>(i) + 1);
    vm->ApplyByFiltering(filter);
    Close();
  }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_ApplyFilter, OnClick_CloseSelf)
};
SCREEN(UIElement_ItemBundleSellFilterView, "ItemBundleSellFilter");
