// Chooses what the stands in the house show.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Session/Client.h"
#include "frontend/items/ItemView.h"
#include "frontend/items/StorageDisplay.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using ViewModel::IconViewModel, ViewModel::StorageDisplayItemViewModel;
using TabCategory = StorageDisplayItemViewModel::TabCategory;

namespace {

struct UIElement_StorageDisplayItemView final : Follows<SystemPopup, StorageDisplayItemViewModel> {
  static constexpr Place kPlace{.Name = "StorageDisplayItem", .Depth = 2000};
  Use<GameObject> On_Weapon, On_Armor, Obj_WeaponStand, Obj_NoWeaponStand, Obj_ArmorStand, Obj_NoArmorStand, Obj_Info, Obj_NothingExist,
      Btn_Equip, Btn_UnEquip, Obj_AllStatusTip;
  Use<UISlot_ItemView> WeaponStandIcon, ArmorStandIcon;
  Use<Label> UILabel_WeaponStand, UILabel_ArmorStand, UILabel_Desc, UILabel_Warning, UILabel_AllStatusTip;
  Rows<UISlot_ItemView> Grid_Item;
  Use<engine::ScrollView> ScrollView_Item, ScrollView_AllStatus;
  FIELDS(On_Weapon, On_Armor, Obj_WeaponStand, Obj_NoWeaponStand, Obj_ArmorStand, Obj_NoArmorStand, Obj_Info, Obj_NothingExist, Btn_Equip,
         Btn_UnEquip, Obj_AllStatusTip, WeaponStandIcon, ArmorStandIcon, UILabel_WeaponStand, UILabel_ArmorStand, UILabel_Desc,
         UILabel_Warning, UILabel_AllStatusTip, Grid_Item, ScrollView_Item, ScrollView_AllStatus)

  UIElement_StorageDisplayItemView() { tutorialType = Tutorial::BarrackStorageDisplay; }
  void Open() {
    Show();
    PlayTutorial(true);
  }

  CHANGES {
    TEXT(Desc, UILabel_Desc);
    TEXT(AllStatusTip, UILabel_AllStatusTip);
    WHEN(TargetItemVm) vm->UpdateDesc();
    DRAW(ItemInfos) {
      for (const auto& icon : vm->ItemInfos()) Prepare(*icon);
      Grid_Item.Fill(vm->ItemInfos(), [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
        slot.Has.HasTooltip = false;  // the panel tells
        slot.Bind(icon);
      });
      SetActive(Obj_NothingExist, vm->ItemInfos().empty());
      ScrollView_Item->ToStart();
    }
    DrawStand();
  }
  void OnShown() override { Refresh(); }
  void OnHidden() override {
    vm->ClearViewModel();
    SetActive(Obj_AllStatusTip, false);
  }

  void OnClick_TabWeapon() { ShowTab(TabCategory::Weapon); }
  void OnClick_TabArmor() { ShowTab(TabCategory::Armor); }
  void OnClick_Equip() { vm->Equip(); }
  void OnClick_UnEquip() { vm->UnEquip(); }
  void OnClick_ShowAllStatusTip() {
    vm->CheckAllStatusTip();
    SetActive(Obj_AllStatusTip, true);
    ScrollView_AllStatus->ToStart();
  }
  void OnClick_CloseAllStatusTip() { SetActive(Obj_AllStatusTip, false); }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_TabWeapon, OnClick_TabArmor, OnClick_Equip, OnClick_UnEquip, OnClick_ShowAllStatusTip, OnClick_CloseAllStatusTip,
          OnClick_Close)

 private:
  static const ClientLib::Family::FamilyStorage& Storage() { return *client().FamilyData->Storage; }
  static bool IsOnStand(int32_t handle) {
    return std::ranges::any_of(Storage().DisplaySlots(), [&](const auto& slot) { return slot.second == handle; });
  }
  int32_t Stand() const { return static_cast<int32_t>(vm->CurTabCategory()); }
  int32_t ShownNow() const {
    const auto* handle = Storage().DisplaySlots().Find(Stand());
    return handle ? *handle : 0;
  }

  void ShowTab(TabCategory tab) {
    vm->ClearViewModel();
    vm->CurTabCategory(tab);
    Refresh();
  }
  void Refresh() {
    shown_ = ShownNow();
    vm->CheckDisplayFurnitureLocationInBarrack();
    vm->UpdateViewModel();
    vm->RefreshInventory();
    // The item on the stand is chosen first, so that it can be taken off.
    if (!vm->IsFurnitureLocationed()) return;
    const int32_t wanted = vm->TargetItemVm() ? vm->TargetItemVm()->ItemInstanceHandle() : shown_;
    for (const auto& icon : vm->ItemInfos()) {
      if (icon->ItemInstanceHandle() != wanted) continue;
      icon->OnlySelected(true);
      vm->TargetItemVm(icon);
    }
  }
  // The service has put another one there.
  void Update() override {
    if (ShownNow() == shown_) return;
    Refresh();
    vm->CurTabCategory() == TabCategory::Weapon ? Broadcast(UIEvent_ChangeWeaponStand{}) : Broadcast(UIEvent_ChangeArmorStand{});
  }

  void Prepare(IconViewModel& icon) {
    icon.IsEquip(IsOnStand(icon.ItemInstanceHandle()));
    icon.ClickCommand = {[this](IconViewModel& clicked) {
                           if (!vm->IsFurnitureLocationed()) return Toast(Text(1912 + Stand())), false;
                           for (const auto& other : vm->ItemInfos())
                             if (other.get() != &clicked) other->OnlySelected(false);
                           vm->TargetItemVm(Ref<IconViewModel>(&clicked));
                           return true;
                         },
                         [this](IconViewModel&) { return vm->TargetItemVm(nullptr), true; }};
  }
  void DrawStand() {
    const bool isWeapon = vm->CurTabCategory() == TabCategory::Weapon, hasStand = vm->IsFurnitureLocationed();
    const auto chosen = vm->TargetItemVm();
    const auto shown = chosen ? chosen->ItemInstance : hasStand ? Storage().Find(ShownNow()) : nullptr;
    ShowOnly(isWeapon ? 0 : 1, On_Weapon, On_Armor);
    ShowOnly((isWeapon ? 0 : 2) + (hasStand ? 0 : 1), Obj_WeaponStand, Obj_NoWeaponStand, Obj_ArmorStand, Obj_NoArmorStand);
    const auto& icon = isWeapon ? WeaponStandIcon : ArmorStandIcon;
    SetActive(icon, !!shown);
    icon->Has.IsClickable = false;
    icon->Bind(shown ? IconOf(shown) : nullptr);
    SetLabelText(isWeapon ? UILabel_WeaponStand : UILabel_ArmorStand, shown ? shown->Name() : Str(""));
    SetLabelText(UILabel_Warning, Text((hasStand ? 1910 : 1912) + Stand()));
    SetActive(Obj_Info, !!chosen);
    const bool isThere = chosen && IsOnStand(chosen->ItemInstanceHandle());
    SetActive(Btn_Equip, chosen && !isThere);
    SetActive(Btn_UnEquip, isThere);
  }

  int32_t shown_ = 0;
};

}  // namespace

void kit::StorageDisPlayPopup() { Popup<UIElement_StorageDisplayItemView>().Open(); }
