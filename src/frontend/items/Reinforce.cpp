#include "frontend/items/Reinforce.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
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

bool ReinforceViewModel::IsTarget(const ItemInstance& item) const { return ItemValidCheck::AbleToReinforceItem(item); }
int32_t ReinforceViewModel::RefusalOfTarget(const IconViewModel& clicked) const {
  const ItemInstance& item = *clicked.ItemInstance;
  if (item.IsStackable() || !ItemUtil::IsAbleToReinforce(item)) return TextId(1653);
  return ItemValidCheck::IsMaxReinforce(item) ? TextId(1654) : 0;
}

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
  CurLevel = Probability = Durability = protectPerLevel_ = 0;
  Stats.clear();
  ReinforceWarnMsg = "";
  Material.Read({});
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

  const auto items = GetTable("Item"), costs = GetTable("ItemReinforceCost");
  const auto cost =
      GetClass("ItemReinforceCost", ItemUtil::GetItemReinforceCostClassName(ItemUtil::ConvertToCategory(item), grade, CurLevel));
  if (!cost) return Log::Debug("ReinforceViewModel", "not found reinforceIes");
  Probability = cost->GetIntOrDefault("Probability");
  protectPerLevel_ = cost->GetIntOrDefault("ProtectPerLevel", 5);
  RequiredMoney = ItemUtil::CalcReinforceCost(*costs, item, CurLevel, grade, Durability);
  Material.Read(ItemUtil::GetReinforceMaterialSet(*items, *costs, item, grade, CurLevel));
  Material.Icon->IsWarning1(!Material.Suffices);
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
  const bool goesOn = IsAutoReinforce && Material.Held >= 2 * Material.Needed;
  const int32_t handle = TargetItemInstance()->Handle;
  ShowUpgradeResult(Upgrade::Reinforce, handle, goesOn ? Func<void()>(IfAlive([this] { IsAutoReinforce = false; })) : Func<void()>(),
                    goesOn ? TargetLevel() : 0);
  ClientLib::ReqZoneItemReinforce(client(), handle, materials);
}

}  // namespace ViewModel
