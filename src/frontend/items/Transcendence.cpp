#include "frontend/items/Transcendence.h"

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"

namespace ViewModel {

namespace ItemUtil = PureFormula::ItemUtil;
using ClientLib::ItemInstance, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

bool TranscendenceViewModel::IsTarget(const ItemInstance& item) const { return ItemValidCheck::AbleToTranscendence(item); }
bool TranscendenceViewModel::IsMaterial(const ItemInstance& item) const {
  return ItemValidCheck::AbleToTranscendenceMaterial(*TargetItemInstance(), item);
}
int32_t TranscendenceViewModel::RefusalOfMaterial(const IconViewModel& clicked) const {
  if (clicked.IsOfSameItem(*TargetItemVm)) return TextId(1649);
  if (HasSubItem()) return TextId(1650);
  return IsMaterial(*clicked.ItemInstance) ? 0 : TextId(1651);
}

void TranscendenceViewModel::ReadStep() {
  CurTranscendenceLevel = 0;
  Info = {};
  Material.Read({});
  if (!HasTarget()) return;
  const ItemInstance& item = *TargetItemInstance();
  CurTranscendenceLevel = item.GetIntOrDefault("TranscendenceValue");
  Info = {Text(1680), ItemUtil::GetMaxLevel(item, CurTranscendenceLevel), ItemUtil::GetMaxLevel(item, CurTranscendenceLevel + 1)};
  const auto items = GetTable("Item"), costs = GetTable("TranscendenceCost");
  const auto cost = costs ? ItemUtil::GetTranscendenceCost(*costs, item.GetIntOrDefault("Grade"), CurTranscendenceLevel + 1) : nullptr;
  if (!cost) return;
  RequiredMoney = cost->GetIntOrDefault("CostGameMoney");
  Material.Read(ItemUtil::GetTranscendenceMaterialSet(*items, *cost));
}

Str TranscendenceViewModel::Shortage() const {
  if (!HasSubItem()) return Text(1695);
  return !Material.Suffices || IsAffordable ? Text(171) : Text(51);
}

void TranscendenceViewModel::RequestTranscendence() {
  Dict<int32_t, int32_t> materials;
  if (!HasTarget() || !HasSubItem() || !client().ItemInventory->FindTranscendenceMaterials(TargetItemInstance().get(), materials))
    return Logger::Log::Debug("TranscendenceViewModel", "Target Item Is Null");
  const int32_t handle = TargetItemInstance()->Handle;
  ShowUpgradeResult(Upgrade::TranscendenceValue, handle);
  ClientLib::ReqZoneItemTranscendence(client(), handle, SubItemVm->ItemInstanceHandle(), materials);
}

}  // namespace ViewModel
