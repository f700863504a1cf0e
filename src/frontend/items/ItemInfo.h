// What an item is, what it can do, and what can be done with it.
#pragma once

#include <vector>

#include "frontend/items/Icon.h"
#include "frontend/items/Inventory.h"

namespace ViewModel {

// All that follows from the item itself and from the hero that looks at it.
struct ItemFacts {
  ENUM(ViewType, int32_t, UnEquipable, Equipable, Costume);
  ENUM(TradeState, int32_t, None, TradeAble, TradeUnable_BindLock, TradeUnable_BindAble, TradeAble_BeforeEquip, TradeAble_Once,
       TradeAble_BeforeEquipBindLock);
  ENUM(TeamStorageState, int32_t, StorageUnable, StoraeAble, StorageAbleOnce);
  struct EnchantOption {
    Str Text, Type;
  };

  ViewType ItemInfoViewType{};
  Str Name, Job, ItemType, ItemAttribute, Description;
  int32_t OverAll = 0, MaxLevel = 0, Durability = 0;
  bool HasDurability = false;
  Str MainStatName, MainStatStr, MainOptionList;
  int32_t MaxEnchantOptionCount = 0;
  std::vector<EnchantOption> EnchantOptionList;  // legends first; the other lines are free
  int32_t MaxCardSlot = 0;
  std::vector<Str> CardPaths;  // pictures of those in its sockets
  Str CardOptionDescription;
  TradeState ItemTradeState{};
  TeamStorageState StorageAble{};

  bool AbleToLevelUp = false, AbleToReinforce = false, AbleToTranscendence = false, AbleToEnchant = false, AbleToFusion = false;
  bool IsLevelUpUnlock = false;  // the family may do these things
  bool AbleToCard = false, AbleToCardEquip = false;
  bool AbleToEquip = false, AbleToUnEquip = false, AbleToSell = false, AbleToDisassemble = false;
  bool AbleToUse = false, AbleToUseAll = false;
  int32_t UseBundleCount = 0;  // how many are used at once; 0: it can't be done
};

class ItemInfoViewModel final : public ViewModelBase, public ItemFacts {
 public:
  // The item, of the hero or of the family, which is told of with all its facts. Its icon is empty for none.
  PROP(Ref<IconViewModel>, TargetItemVm, Always, Ref<IconViewModel>::New())
  const Ref<ClientLib::ItemInstance>& TargetItemInstance() const { return TargetItemVm()->ItemInstance; }

  void SetItemInfo(const Ref<ClientLib::ItemInstance>& item);
  // As the bag has it now.
  void UpdateByClientInventory();

  // What the buttons do. Set by the screen that shows the information, if anything can be done with the item there.
  struct {
    Func<void()> Equip, UnEquip, Sell, Disassemble, Use, UseAll, UseBundle, Close;
  } Actions;
  Func<void()> OnTargetItemDisappear;                                               // the item is gone
  Func<void(const Ref<IconViewModel>& item, InventoryElement panel)> SelectAction;  // the player wants to work on it in that panel
};

// Opens the information of what is clicked in the inventory.
ClickCommand ItemInfoCommand(InventoryViewModel& inventory);

}  // namespace ViewModel
