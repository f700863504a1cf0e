#include "frontend/items/Fusion.h"

#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

namespace Log = Logger::Log;
using ClientLib::ItemInstance;

bool FusionViewModel::IsAble(const ItemInstance& item) const { return ItemValidCheck::AbleToFusion(item); }

void FusionViewModel::ReadStep() {
  if (!HasSubItem()) return;
  const ItemInstance& item = *SubItemVm->ItemInstance;
  const auto cost = IES::IESTableManager::GetClass("FusionCost", item.GetIntOrDefault("Grade"));
  if (!cost) return Log::Debug("FusionViewModel", "not found FusionCostClass [Fusion Target : {0}]", item.ClassId());
  RequiredMoney = cost->GetIntOrDefault("PriceGameMoney", cost->GetIntOrDefault("CostGameMoney"));
}

void FusionViewModel::RequestItemFusion() {
  if (!HasTarget() || !HasSubItem()) return Log::Debug("FusionViewModel", "Invalid Fusion Request");
  ShowFusionResult();
  ClientLib::ReqZoneItemFusion(client(), TargetItemVm->ItemInstanceHandle(), SubItemVm->ItemInstanceHandle());
}

ClickCommand FusionCommand(InventoryViewModel& inventory) {
  return {[&inventory](IconViewModel& clicked) {
            if (!clicked.ItemInstance) return false;
            const ItemInstance& item = *clicked.ItemInstance;
            FusionViewModel& fusion = *inventory.FusionVm;
            if (!inventory.SelectedItem) {
              if (Refuse(ItemValidCheck::AbleToFusion(item) ? 0 : TextId(1646))) return false;
              fusion.Choose(clicked);
              return true;
            }
            const ItemInstance& target = *inventory.SelectedItem->ItemInstance;
            if (Refuse(inventory.SelectedItem->IsOfSameItem(clicked)         ? TextId(1647)
                       : !ItemValidCheck::AbleToFusionMaterial(target, item) ? TextId(1648)
                                                                             : 0))
              return false;
            fusion.ChooseSubItem(clicked);  // in place of the one before
            return true;
          },
          [&inventory](IconViewModel&) {
            inventory.FusionVm->DeSelectSubItem();
            return false;
          }};
}

}  // namespace ViewModel
