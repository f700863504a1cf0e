// The panel of the family's storage. An item that is clicked there or in the inventory goes to the other side.
#include "client/Session/Client.h"
#include "frontend/items/CountPopup.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/items/SidePanels.h"
#include "frontend/items/SlotExtend.h"
#include "frontend/items/Storage.h"
#include "frontend/kit/Client.h"

using ViewModel::InventoryElement, ViewModel::InventoryViewModel;

struct UIElement_FamilyStorageView final : PanelView<&InventoryViewModel::FamilyStorageVm> {
  Use<Label> UILabel_Count;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_ItemView> Grid;
  Use<ItemCountPopup> Popup;
  FIELDS(UILabel_Count, ScrollView, Grid, Popup)

  UIElement_FamilyStorageView() { UIContentName = ViewModel::UIContentName::FamilyStorage; }

  CHANGES {
    if (change.Draws("Count") || change.Draws("MaxCount")) SetLabelText(UILabel_Count, Format("{0} / {1}", vm->Count(), vm->MaxCount()));
    if (change.Draws("FamilyItemList") || change.Tells("MaxCount")) DrawItems();
    DRAW(TargetIconView) {
      SetActive(Popup, !!vm->TargetIconView());
      if (vm->TargetIconView())
        Popup->Start(*vm->TargetIconView(), IfAlive([this](int32_t count) {
          vm->RequestAction(count);
          vm->TargetIconView(nullptr);
        }),
                     IfAlive([this] { vm->TargetIconView(nullptr); }));
    }
  }
  void OnShown() override {
    Inventory->RefreshLeftElement(InventoryElement::FamilyStorage);
    vm->Init();
    Listen(client().OnChangeFamilyStorage, [this] { vm->Init(); });
    Listen(client().OnChangeFamilyProperty, [this] { vm->UpdateCount(); });
  }
  void OnHidden() override { vm->TargetIconView(nullptr); }
  bool CloseCheck() override {
    if (!vm->TargetIconView()) return true;
    vm->TargetIconView(nullptr);
    return false;
  }

  void ExtendFamilyStorage() { ExtendPopup(ExtendType::FamilyStorage); }
  ACTIONS(ExtendFamilyStorage)

 private:
  void DrawItems() {
    Grid.Fill(ViewModel::WithFreePlaces(vm->FamilyItemList(), vm->MaxCount()),
              [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
                slot.Has.HasTooltip = false;
                slot.Has.EmptyColor = "49787e";
                slot.Bind(icon);
              });
    if (ScrollView->Share() > 0) ScrollView->ToStart();
  }
};
SCREEN(UIElement_FamilyStorageView, "FamilyStorage");

static const ViewModel::SidePanel kFamilyStorage{
    {.Element = InventoryElement::FamilyStorage,
     .Command = ViewModel::FamilyStorageCommandByInventory,
     .Hides = [](const InventoryViewModel&, const ClientLib::ItemInstance& item) { return !ItemValidCheck::AbleToStorage(item); },
     .Shown = {.Extension = true, .FamilyTab = false}}};
