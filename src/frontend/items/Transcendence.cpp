#include "frontend/items/Transcendence.h"

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Text.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"

namespace ViewModel {

namespace ItemUtil = PureFormula::ItemUtil;
using ClientLib::ItemInstance, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

bool TranscendenceViewModel::IsAble(const ItemInstance& item) const { return ItemValidCheck::AbleToTranscendence(item); }

void TranscendenceViewModel::ReadStep() {
  CurMaterialCount = RequiredMaterialCount = CurTranscendenceLevel = 0;
  Info = {};
  MaterialItemVm->IconIES = nullptr;
  MaterialItemVm->SetEmpty();
  if (!HasTarget()) return;
  const ItemInstance& item = *TargetItemInstance();
  CurTranscendenceLevel = item.GetIntOrDefault("TranscendenceValue");
  Info = {Text(1680), ItemUtil::GetMaxLevel(item, CurTranscendenceLevel), ItemUtil::GetMaxLevel(item, CurTranscendenceLevel + 1)};
  const auto costs = GetTable("TranscendenceCost");
  const auto cost = costs ? ItemUtil::GetTranscendenceCost(*costs, item.GetIntOrDefault("Grade"), CurTranscendenceLevel + 1) : nullptr;
  if (!cost) return;
  RequiredMoney = cost->GetIntOrDefault("CostGameMoney");
  RequiredMaterialCount = cost->GetIntOrDefault("CostItemCount");
  const Seq<Str> materials = IES::GetStringArray(*cost, "CostItemSet");
  for (const Str& name : materials) CurMaterialCount += client().ItemInventory->GetStackCountByClassName(name);
  if (const auto row = materials.empty() ? nullptr : GetClass("Item", materials[0])) {
    MaterialItemVm->IconIES = row;
    MaterialItemVm->SetIconByIES({});
  }
}

Str TranscendenceViewModel::Shortage() const {
  if (!HasSubItem()) return Text(1695);
  return CurMaterialCount < RequiredMaterialCount || IsAffordable ? Text(171) : Text(51);
}

void TranscendenceViewModel::RequestTranscendence() {
  Dict<int32_t, int32_t> materials;
  if (!HasTarget() || !HasSubItem() || !client().ItemInventory->FindTranscendenceMaterials(TargetItemInstance().get(), materials))
    return Logger::Log::Debug("TranscendenceViewModel", "Target Item Is Null");
  const int32_t handle = TargetItemInstance()->Handle;
  ShowUpgradeResult(Upgrade::TranscendenceValue, handle);
  ClientLib::ReqZoneItemTranscendence(client(), handle, SubItemVm->ItemInstanceHandle(), materials);
}

ClickCommand TranscendenceCommand(InventoryViewModel& inventory) {
  return {[&inventory](IconViewModel& clicked) {
            if (!clicked.ItemInstance) return false;
            const ItemInstance& item = *clicked.ItemInstance;
            TranscendenceViewModel& transcendence = *inventory.TranscendenceVm;
            if (!inventory.SelectedItem) {
              if (Refuse(ItemValidCheck::AbleToTranscendence(item) ? 0 : TextId(193))) return false;
              transcendence.Choose(clicked);
              return true;
            }
            const int32_t refusal = inventory.SelectedItem->IsOfSameItem(clicked) ? TextId(1649)
                                    : transcendence.HasSubItem()                  ? TextId(1650)
                                    : !ItemValidCheck::AbleToTranscendenceMaterial(*inventory.SelectedItem->ItemInstance, item)
                                        ? TextId(1651)
                                        : 0;
            if (Refuse(refusal)) return false;
            transcendence.ChooseSubItem(clicked);
            return true;
          },
          [&inventory](IconViewModel&) {
            inventory.TranscendenceVm->DeSelectSubItem();
            return true;
          }};
}

}  // namespace ViewModel
