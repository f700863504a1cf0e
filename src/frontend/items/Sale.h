// Sells many items at once, in the panel beside the inventory. One alone: SellPopup.h.
#pragma once

#include <vector>

#include "frontend/items/Inventory.h"

namespace ViewModel {

// Which items are added automatically. Without Groups those of all groups, without Grades those of all grades; without either, none.
struct ItemBundleSellFilter {
  std::vector<std::string_view> Groups;
  std::vector<int32_t> Grades;
  bool TakesImproved = false;
  bool Takes(const ClientLib::ItemInstance& item) const;
};

class ItemBundleSellViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
  static constexpr size_t kMaxItems = 30;

  // Copies of the listed icons, each with the count that is to be sold.
  PROP(Seq<Ref<IconViewModel>>, Items, Always)
  int64_t TotalPrice() const;
  bool IsPrecious() const;  // the player is warned

  // The listed icon of a stack: how many of it? Null: nothing is asked.
  PROP(Ref<IconViewModel>, CountedIcon, Always)
  void EndCount();

  bool Add(IconViewModel& listed, int32_t count);
  void Remove(const IconViewModel& icon);
  void ApplyByFiltering(const ItemBundleSellFilter& filter);
  void CleanUp();
  void Sell();

  // Called when the client's inventory changes.
  void OnSelectedItemChanged_Update(int32_t handle);
  void OnSelectedItemChanged_Remove(int32_t handle);

 private:
  friend ClickCommand ItemBundleSellCommand(InventoryViewModel& inventory);
  Ref<IconViewModel> Find(int32_t handle) const;
  bool SelectAble() const;
};

ClickCommand ItemBundleSellCommand(InventoryViewModel& inventory);

}  // namespace ViewModel
