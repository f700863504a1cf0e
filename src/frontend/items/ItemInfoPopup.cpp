// An item that is pressed somewhere, with all that there is to say of it; beside it, if the player wants, what the hero wears in its place.
#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemInfoView.h"
#include "frontend/kit/SharedPopups.h"

namespace {

using ClientLib::ItemInstance;

struct UIElement_ItemInfoPopupView final : SystemPopup {
  static constexpr Place kPlace{.Name = "ItemInfoPopup", .Depth = 2310};

  Use<UIElement_ItemInfoView> ItemInfoView_MainItem, ItemInfoView_EquipItem;
  Use<GameObject> Obj_BtnShowEquip, Obj_BtnCloseEquip;
  FIELDS(ItemInfoView_MainItem, ItemInfoView_EquipItem, Obj_BtnShowEquip, Obj_BtnCloseEquip)

  void Popup(const Ref<ItemInstance>& item) {
    ItemInfoView_MainItem->vm->SetItemInfo(item);
    Show();
    ShowEquip(false);
  }

  void OnClick_ShowEquipItem() {
    const auto& range = ItemInfoView_MainItem->vm->TargetItemInstance()->EquipSlotRange;
    for (int32_t slot = range.min; slot <= range.max; ++slot) {
      const int32_t* handle = client().Character->EquipSlots().Find(slot);
      const auto worn = handle ? client().ItemInventory->FindByHandle(*handle) : nullptr;
      if (!worn) continue;
      ItemInfoView_EquipItem->vm->SetItemInfo(worn);
      return ShowEquip(true);
    }
    Warn(Text(2157));
  }
  void OnClick_HideEquipItem() { ShowEquip(false); }
  void OnClick_ClosePopup() { Close(); }
  ACTIONS(OnClick_ShowEquipItem, OnClick_HideEquipItem, OnClick_ClosePopup)

 private:
  void Awake() override {
    for (const auto& view : {ItemInfoView_MainItem, ItemInfoView_EquipItem}) {
      view->vm->Actions.Close = IfAlive([this] { Close(); });
      view->vm->OnTargetItemDisappear = IfAlive([this] { Close(); });
    }
  }
  void ShowEquip(bool isShown) {
    SetActive(ItemInfoView_EquipItem, isShown);
    ShowOnly(isShown, Obj_BtnShowEquip, Obj_BtnCloseEquip);
  }
};

}  // namespace

void kit::ItemInfoPopup(const Ref<ItemInstance>& item) {
  if (item && item->Handle != 0 && item->CanEquip()) return Popup<UIElement_ItemInfoPopupView>().Popup(item);
  Logger::Log::Warn("UIElement_ItemInfoPopupView", "Only EquipAble Item can be popup");
}
