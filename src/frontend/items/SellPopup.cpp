/*
 * Works out what selling or recycling a chosen number of one item brings, and sends the request
 * for it. SetTarget starts a new item at a count of one, and Update reads stack, price and yield
 * from it; both end up in SetCount, which keeps the count in range and derives the totals. The
 * view redraws from these properties and feeds the picker's number back into SetCount. Sell and
 * Recycle then use the count kept last.
 */
#include "frontend/items/SellPopup.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

void ItemSellPopupViewModel::SetTarget(const Ref<ClientLib::ItemInstance>& item, Purpose purpose) {
  IconVm->ItemInstance = item;
  IconVm->SetByItemInstance();
  count_ = 1;
  PopupType_ = purpose;  // which the question depends on
  Update();
  // Told only after Update, because the view restarts its picker on this change and needs the new
  // item's MaxCount. The property is Always, so a second item with the same purpose restarts it
  // too.
  PopupType(purpose);
}

// Family items are counted by their class in the family's inventory, others by the instance's own
// stack. The item must not be null; Update checks that first.
int32_t ItemSellPopupViewModel::GetItemStackCount() const {
  const auto& item = TargetItemInstance();
  if (item->IdSpace() == "FamilyItem") return client().FamilyData->FamilyItems->GetCount(item->ClassId());
  return item->StackCount();
}
void ItemSellPopupViewModel::SetCount(int32_t count) {
  // The inner max keeps the upper bound from falling below the lower one, which std::clamp
  // requires. With a MaxCount of 5, a count of 9 becomes 5 and 0 becomes 1.
  count_ = std::clamp(count, 1, std::max(MaxCount(), 1));
  TotalPrice(Price() * count_);
  // Widened before multiplying, so that a large yield times a large count doesn't overflow 32
  // bits.
  RecycleItemTotalCount(int64_t{RecycleItemCount()} * count_);
}

void ItemSellPopupViewModel::Update() {
  const auto& item = TargetItemInstance();
  if (!item) return;
  MaxCount(std::max(GetItemStackCount(), 1));
  IconVm->StackCount(MaxCount());
  Price(item->GetIntOrDefault("SellPrice"));
  RecycleItemIes = nullptr;
  int32_t each = 0;
  // The first column that leads to a known row wins; the family column is tried only if the first
  // is absent or names no row.
  for (const auto& [column, table] : {std::pair("RecycleItem", "Item"), {"RecycleFamilyItem", "FamilyItem"}}) {
    if (RecycleItemIes || !item->ContainsKey(column)) continue;
    const auto [name, count] = Util::StringParserNew::ToStringInt(item->GetStringOrDefault(column));
    RecycleItemIes = FindRow(table, name);
    each = RecycleItemIes ? count : 0;
  }
  // RecycleItemIes is a plain field that tells nobody of its change. The view draws its icons
  // along with this count, so the field has to be set before.
  RecycleItemCount(each);
  // Comes after the new maximum, price and yield, since it clamps to the one and multiplies the
  // others. If 8 were chosen and 5 are left at a price of 30, the count becomes 5 and the total
  // 150.
  SetCount(count_);
  Text(kit::Text(PopupType() == Purpose::Sell ? 433 : 434, item->Name()));
}

void ItemSellPopupViewModel::Sell() {
  const auto& item = TargetItemInstance();
  if (!item) return;
  // Family items are named to the server by class, others by the handle of the one stack.
  if (item->IdSpace() == "FamilyItem") return ReqZoneFamilyItemSell(client(), item->ClassId(), count_);
  ReqZoneItemSell(client(), item->Handle, count_);
}
void ItemSellPopupViewModel::Recycle() {
  const auto& item = TargetItemInstance();
  if (!item) return;
  if (item->IdSpace() == "FamilyItem") return ReqZoneFamilyItemRecycle(client(), item->ClassId(), count_);
  ReqZoneItemRecycle(client(), {{item->Handle, count_}});
}

}  // namespace ViewModel

void UIElement_ItemSellPopupView::Changed(const Change& change) {
  using enum ViewModel::ItemSellPopupViewModel::Purpose;
  TargetIcon->Bind(vm->IconVm);
  DRAW(PopupType) {
    const bool isSale = vm->PopupType() == Sell;
    SetLabelText(UILabel_Title, Text(isSale ? 1248 : 1740));
    for (const auto& part : {Obj_Price, Obj_TotlaPrice, Obj_SellButton}) SetActive(part, isSale);
    for (const auto& part : {Obj_DisassembleCount, Obj_DisassembleTotalCount, Obj_DisassembleButton}) SetActive(part, !isSale);
  }
  TEXT(Text, UILabel_Text);
  const auto number = [](int64_t value) { return Grouped(value); };
  DRAW(Price) SetLabelText(UILabel_ItemPrice, number(vm->Price()));
  DRAW(TotalPrice) SetLabelText(UILabel_ItemTotalPrice, number(vm->TotalPrice()));
  DRAW(RecycleItemCount) {
    SetLabelText(UILabel_DisassembleCount, number(vm->RecycleItemCount()));
    for (const auto& texture : {Texture_DisassembleCount, Texture_DisassembleTotalCount}) {
      SetActive(texture, !!vm->RecycleItemIes);
      if (vm->RecycleItemIes) SetItemIcon(*vm->RecycleItemIes, texture.get());
    }
  }
  DRAW(RecycleItemTotalCount) SetLabelText(UILabel_DisassembleTotalCount, number(vm->RecycleItemTotalCount()));
  // Another item, or less of it than before.
  if (change.Draws("PopupType") || change.Tells("MaxCount"))
    Count->Start(vm->MaxCount(), IfAlive([this](int32_t count) { vm->SetCount(count); }));
}
void UIElement_ItemSellPopupView::OnClick_Tooltip() {
  if (vm->RecycleItemIes) ItemInfoPopup(vm->RecycleItemIes, Texture_DisassembleCount->Object().Position());
}
