// How many of an item to sell, or to take apart.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/kit/CountPicker.h"

namespace ViewModel {

class ItemSellPopupViewModel final : public ViewModelBase {
 public:
  ENUM(Purpose, int32_t, None, Sell, Recycle);
  PROP(Purpose, PopupType, Always)
  PROP(Str, Text, Always)  // the question
  PROP(int32_t, MaxCount, IfChanged)
  PROP(int64_t, Price, Always)
  PROP(int64_t, TotalPrice, Always)
  // The item that one piece becomes when it is recycled; null for none.
  Ptr<IES::IESClass> RecycleItemIes;
  PROP(int32_t, RecycleItemCount, Always)
  PROP(int64_t, RecycleItemTotalCount, Always)

  const Ref<IconViewModel> IconVm = Ref<IconViewModel>::New();
  const Ref<ClientLib::ItemInstance>& TargetItemInstance() const { return IconVm->ItemInstance; }
  void SetTarget(const Ref<ClientLib::ItemInstance>& item, Purpose purpose);
  void SetCount(int32_t count);
  void Update();  // the bag has changed

  void Sell();
  void Recycle();
  // What the buttons do. Set by the screen that shows the popup.
  Func<void()> SellAction, RecycleAction, CloseAction;

 private:
  int32_t GetItemStackCount() const;
  int32_t count_ = 1;
};

}  // namespace ViewModel

class UIElement_ItemSellPopupView final : public Follows<Slot, ViewModel::ItemSellPopupViewModel> {
 public:
  Use<GameObject> Obj_Price, Obj_TotlaPrice, Obj_DisassembleCount, Obj_DisassembleTotalCount, Obj_SellButton, Obj_DisassembleButton;
  Use<Label> UILabel_Title, UILabel_Text, UILabel_ItemPrice, UILabel_ItemTotalPrice, UILabel_DisassembleCount,
      UILabel_DisassembleTotalCount;
  Use<engine::Texture> Texture_DisassembleCount, Texture_DisassembleTotalCount;
  Use<UISlot_ItemView> TargetIcon;
  Use<CountPicker> Count;
  FIELDS(Obj_Price, Obj_TotlaPrice, Obj_DisassembleCount, Obj_DisassembleTotalCount, Obj_SellButton, Obj_DisassembleButton, UILabel_Title,
         UILabel_Text, UILabel_ItemPrice, UILabel_ItemTotalPrice, UILabel_DisassembleCount, UILabel_DisassembleTotalCount,
         Texture_DisassembleCount, Texture_DisassembleTotalCount, TargetIcon, Count)

  CHANGES;
  void OnClick_Tooltip();
  void OnClick_Sell() { vm->SellAction(); }
  void OnClick_Disassemble() { vm->RecycleAction(); }
  void OnClick_Close() { vm->CloseAction(); }
  ACTIONS(OnClick_Tooltip, OnClick_Sell, OnClick_Disassemble, OnClick_Close)
};
