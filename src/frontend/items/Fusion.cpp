/*
 * Decides which items can be fused, finds the price and sends the request. ItemValidCheck judges
 * target and material, the refusals turn its answers into text ids, and ReadStep sets
 * RequiredMoney once a second item is in place.
 */
#include "frontend/items/Fusion.h"

#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

namespace Log = Logger::Log;
using ClientLib::ItemInstance;

bool FusionViewModel::IsTarget(const ItemInstance& item) const { return ItemValidCheck::AbleToFusion(item); }
bool FusionViewModel::IsMaterial(const ItemInstance& item) const {
  // Dereferences the target, so one must be chosen before any material is judged.
  return ItemValidCheck::AbleToFusionMaterial(*TargetItemInstance(), item);
}
int32_t FusionViewModel::RefusalOfMaterial(const IconViewModel& clicked) const {
  // Asked first, so that the target clicked again gets a message of its own.
  if (clicked.IsOfSameItem(*TargetItemVm)) return TextId(1647);
  return IsMaterial(*clicked.ItemInstance) ? 0 : TextId(1648);
}

void FusionViewModel::ReadStep() {
  if (!HasSubItem()) return;
  const ItemInstance& item = *SubItemVm->ItemInstance;
  const auto cost = IES::IESTableManager::GetClass("FusionCost", item.GetIntOrDefault("Grade"));
  if (!cost) return Log::Debug("FusionViewModel", "not found FusionCostClass [Fusion Target : {0}]", item.ClassId());
  // PriceGameMoney wins; CostGameMoney counts where the row lacks it.
  RequiredMoney = cost->GetIntOrDefault("PriceGameMoney", cost->GetIntOrDefault("CostGameMoney"));
}

void FusionViewModel::RequestItemFusion() {
  if (!HasTarget() || !HasSubItem()) return Log::Debug("FusionViewModel", "Invalid Fusion Request");
  ShowFusionResult();
  ClientLib::ReqZoneItemFusion(client(), TargetItemVm->ItemInstanceHandle(), SubItemVm->ItemInstanceHandle());
}

}  // namespace ViewModel
