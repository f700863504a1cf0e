#include "frontend/items/Sale.h"

#include <algorithm>
#include <utility>

#include "client/Account/ItemInventory.h"
#include "client/Session/ZoneRequests.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "rules/PureFormula/ItemUtil.h"
#include "wire/Packet/Message/Item.h"

namespace ViewModel {

using ClientLib::ItemInstance, Packet::Message::PKS_ZC_ITEMS_SELL_RESULT;

namespace {

int64_t PriceOf(const IconViewModel& icon) { return int64_t{icon.ItemInstance->GetIntOrDefault("SellPrice")} * icon.StackCount(); }

// As the filter names it.
Str GroupOf(const ItemInstance& item) {
  using namespace PureFormula::ItemUtil;
  if (IsWeapon(item)) return "Weapon";
  if (IsArmor(item)) return "Armor";
  if (IsAccessories(item)) return "Accessory";
  if (IsConsumable(item)) return "Consume";
  return item.GetStringOrDefault("Group");
}

}  // namespace

bool ItemBundleSellFilter::Takes(const ItemInstance& item) const {
  const bool isImproved = item.GetIntOrDefault("Reinforce") > 0 || item.Level() > 1 || item.GetIntOrDefault("EnchantCount") > 1 ||
                          item.GetIntOrDefault("TranscendenceValue") > 1;
  if (isImproved && !TakesImproved) return false;
  if (Groups.empty() && Grades.empty()) return false;
  const Str group = GroupOf(item);
  if (!Groups.empty()) {
    if (std::ranges::find(Groups, group.view()) == Groups.end()) return false;
    const Str kind = item.GetStringOrDefault("SubCategory");
    if (group == "Manufactured") return kind == "Manufactured" || kind == "Manufactured_Rare";
  }
  return Grades.empty() || std::ranges::find(Grades, item.GetIntOrDefault("Grade", 1)) != Grades.end();
}

int64_t ItemBundleSellViewModel::TotalPrice() const {
  int64_t total = 0;
  for (const auto& icon : Items()) total += PriceOf(*icon);
  return total;
}
bool ItemBundleSellViewModel::IsPrecious() const {
  return std::ranges::any_of(Items(), [](const auto& icon) {
    return icon->CardCount > 0 || icon->ItemInstance->Level() > 1 || icon->Reinforce() > 1 || icon->TranscendenceValue() > 1 ||
           icon->Grade() >= 4;
  });
}

Ref<IconViewModel> ItemBundleSellViewModel::Find(int32_t handle) const {
  const auto found = std::ranges::find(Items(), handle, [](const auto& icon) { return icon->ItemInstanceHandle(); });
  return found == Items().end() ? nullptr : *found;
}
bool ItemBundleSellViewModel::SelectAble() const {
  if (Items().size() < kMaxItems) return true;
  Toast(Text(2062, kMaxItems));
  return false;
}

bool ItemBundleSellViewModel::Add(IconViewModel& listed, int32_t count) {
  const auto item = client().ItemInventory->FindByHandle(listed.ItemInstanceHandle());
  if (!item) return false;
  if (item->StackCount() < count) {
    Warn(Text(2101));
    return false;
  }
  auto icon = Find(item->Handle);
  if (!icon) {
    if (!SelectAble()) return false;
    icon = listed.Clone();
    icon->OnlySelected(false);
    icon->CardCount = listed.CardCount;
    icon->ClickCommand = ClickCommand{[this](IconViewModel& clicked) {
                                        Remove(clicked);
                                        return false;
                                      },
                                      {}};
    Items_.Add(icon);
  }
  icon->StackCount(count);
  Inventory.SelectMaterialItem(listed);
  Items(Items());
  return true;
}

void ItemBundleSellViewModel::Remove(const IconViewModel& icon) {
  const auto sold = Find(icon.ItemInstanceHandle());
  if (!sold) return;
  Inventory.RemoveMaterial(*sold);
  Items_.Remove(sold);
  Items(Items());
}

void ItemBundleSellViewModel::EndCount() {
  const auto icon = CountedIcon();
  if (!icon) return;
  if (!Find(icon->ItemInstanceHandle())) icon->OnlySelected(false);
  CountedIcon(nullptr);
}

void ItemBundleSellViewModel::ApplyByFiltering(const ItemBundleSellFilter& filter) {
  for (const auto& icon : Inventory.ItemInfos()) {
    if (icon->Warning() || !filter.Takes(*icon->ItemInstance)) continue;
    if (!Add(*icon, icon->StackCount())) return;
    icon->OnlySelected(true);
  }
}

void ItemBundleSellViewModel::CleanUp() {
  EndCount();
  Inventory.ClearSelectedItems();
  Items(Seq<Ref<IconViewModel>>{empty});
}

void ItemBundleSellViewModel::Sell() {
  Dict<int32_t, int32_t> counts{empty};
  for (const auto& icon : Items()) counts.Set(icon->ItemInstanceHandle(), icon->StackCount());
  if (counts.empty()) return Warn(Text(409));
  Busy([&] { return AskZone<PKS_ZC_ITEMS_SELL_RESULT>(ClientLib::ReqZoneItemsSell, counts); });
  CleanUp();
}

void ItemBundleSellViewModel::OnSelectedItemChanged_Update(int32_t handle) {
  const auto item = client().ItemInventory->FindByHandle(handle);
  const auto icon = Find(handle);
  if (!item || !icon || item->StackCount() >= icon->StackCount()) return;
  icon->StackCount(item->StackCount());
  Items(Items());
}
void ItemBundleSellViewModel::OnSelectedItemChanged_Remove(int32_t handle) {
  if (CountedIcon() && CountedIcon()->ItemInstanceHandle() == handle) EndCount();
  if (const auto icon = Find(handle)) Remove(*icon);
}

ClickCommand ItemBundleSellCommand(InventoryViewModel& inventory) {
  return {[&inventory](IconViewModel& clicked) {
            ItemBundleSellViewModel& sale = *inventory.ItemBundleSellVM;
            if (!clicked.ItemInstance) return false;
            if (!ItemValidCheck::AbleToSell(*clicked.ItemInstance)) {
              Toast(Text(1710));
              return false;
            }
            if (!sale.SelectAble()) return false;
            if (clicked.ItemInstance->MaxStackCount() <= 1) return sale.Add(clicked, 1);
            sale.EndCount();
            sale.CountedIcon(&clicked);
            return true;
          },
          [&inventory](IconViewModel& clicked) {
            ItemBundleSellViewModel& sale = *inventory.ItemBundleSellVM;
            if (sale.CountedIcon() == &clicked) sale.EndCount();
            sale.Remove(clicked);
            return true;
          }};
}

}  // namespace ViewModel
