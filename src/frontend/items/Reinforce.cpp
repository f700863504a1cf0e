#include "frontend/items/Reinforce.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Price.h"
#include "frontend/kit/Text.h"
#include "rules/PureFormula/ItemUpgrade.h"

namespace ViewModel {

namespace Log = Logger::Log;
namespace ItemUtil = PureFormula::ItemUtil;
using ClientLib::ItemInstance, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

namespace {

constexpr int32_t kHighestTarget = 30, kUsualDurability = 30;

Ptr<IES::IESClass> DurabilityRow() { return GetClass("ItemReinforceCost", "Durability"); }

}  // namespace

bool ReinforceViewModel::IsAble(const ItemInstance& item) const { return ItemValidCheck::AbleToReinforceItem(item); }

int32_t ReinforceViewModel::ReduceLevel() {
  const auto row = DurabilityRow();
  const int32_t level = row ? row->GetIntOrDefault("ReduceLevel") : 0;
  if (!row) {
    Log::Error("BarrackInventoryViewModelExtension", "Durability IESClass Not Found in Idspace::ItemReinforce / ClassName::Durability");
  } else if (level == 0) {
    Log::Error("BarrackInventoryViewModelExtension", "Reduce Level Is 0!! Check ItemReinforce.xml");
  }
  return level;
}

void ReinforceViewModel::ReadStep() {
  CurLevel = Probability = Durability = RequiredMaterialAmount = CurMaterialCount = protectPerLevel_ = 0;
  Stats.clear();
  ReinforceWarnMsg = "";
  MaterialItemVm->IconIES = nullptr;
  MaterialItemVm->SetEmpty();
  if (!HasTarget()) return;

  const ItemInstance& item = *TargetItemInstance();
  const int32_t grade = item.GetIntOrDefault("Grade", 1);
  CurLevel = item.GetIntOrDefault("Reinforce");
  if (item.ContainsKey("Durability")) {
    Durability = item.GetIntOrDefault("Durability");
  } else if (CurLevel < 1) {
    const auto row = DurabilityRow();
    Durability = row ? row->GetIntOrDefault("DefaultValue") : kUsualDurability;
  }
  if (const int32_t reduceLevel = ReduceLevel(); reduceLevel > 0 && CurLevel >= reduceLevel)
    ReinforceWarnMsg = Durability == 0 ? Format("[FF0000]{0}[-]", Text(1821)) : Format("[FFB600]{0}[-]", Text(1820, 1));
  Stats = RaisedStats(item, Upgrade::Reinforce, CurLevel + 1);

  RequiredMaterialAmount = -1;  // it can't be done
  const auto items = GetTable("Item"), costs = GetTable("ItemReinforceCost");
  const auto cost =
      GetClass("ItemReinforceCost", ItemUtil::GetItemReinforceCostClassName(ItemUtil::ConvertToCategory(item), grade, CurLevel));
  if (!cost) return Log::Debug("ReinforceViewModel", "not found reinforceIes");
  Probability = cost->GetIntOrDefault("Probability");
  protectPerLevel_ = cost->GetIntOrDefault("ProtectPerLevel", 5);
  RequiredMoney = ItemUtil::CalcReinforceCost(*costs, item, CurLevel, grade, Durability);
  const auto materials = ItemUtil::GetReinforceMaterialSet(*items, *costs, item, grade, CurLevel);
  if (!materials || materials->items.empty()) return Log::Debug("ReinforceViewModel", "not found material");
  RequiredMaterialAmount = materials->count;
  for (const auto& material : materials->items) CurMaterialCount += client().ItemInventory->GetStackCountByClassId(material->ClassId());
  MaterialItemVm->IconIES = materials->items.front();
  MaterialItemVm->SetIconByIES({});
  MaterialItemVm->IsWarning1(!HasMaterials());
}

void ReinforceViewModel::CleanUp() {
  TargetLevel(0);
  IsAutoReinforce = false;
  UpgradeViewModel::CleanUp();
}

void ReinforceViewModel::SetTargetValue(int32_t level) {
  if (Durability == 0) Warn(Text(2104));
  TargetLevel(Durability == 0 ? CurLevel : std::clamp(level, CurLevel, std::max(CurLevel, kHighestTarget)));
}

Str ReinforceViewModel::Question() const {
  const int32_t reduceLevel = ReduceLevel();
  if (reduceLevel == 0) return nullptr;
  if (CurLevel >= reduceLevel && Durability == 0) return Text(1687);
  const bool isProtected = (protectPerLevel_ > 0 ? CurLevel % protectPerLevel_ : CurLevel) == 0;
  if (!isProtected) return Text(1624, Text(1625), Text(1626));
  return CurLevel >= reduceLevel ? Text(1623, Text(1625)) : Str("");
}
Str ReinforceViewModel::Shortage() const { return IsAffordable ? Text(171) : Text(51); }

void ReinforceViewModel::Reinforce() {
  Dict<int32_t, int32_t> materials;
  if (!HasTarget() || !client().ItemInventory->FindReinforceMaterials(TargetItemInstance().get(), materials))
    return Log::Debug("ReinforceViewModel", "TargetInstance Is Null");
  IsAutoReinforce = CurLevel < TargetLevel();
  // There is something to stop only while there are materials for one more.
  const bool goesOn = IsAutoReinforce && CurMaterialCount >= 2 * RequiredMaterialAmount;
  const int32_t handle = TargetItemInstance()->Handle;
  ShowUpgradeResult(Upgrade::Reinforce, handle, goesOn ? Func<void()>(IfAlive([this] { IsAutoReinforce = false; })) : Func<void()>(),
                    goesOn ? TargetLevel() : 0);
  ClientLib::ReqZoneItemReinforce(client(), handle, materials);
}

ClickCommand ReinforceCommand(InventoryViewModel& inventory) {
  return {[&inventory](IconViewModel& clicked) {
            if (!clicked.ItemInstance) return false;
            const ItemInstance& item = *clicked.ItemInstance;
            const int32_t refusal = inventory.SelectedItem                                     ? TextId(1652)
                                    : item.IsStackable() || !ItemUtil::IsAbleToReinforce(item) ? TextId(1653)
                                    : ItemValidCheck::IsMaxReinforce(item)                     ? TextId(1654)
                                                                                               : 0;
            if (Refuse(refusal)) return false;
            inventory.ReinforceVm->Choose(clicked);
            return true;
          },
          {}};
}

}  // namespace ViewModel
