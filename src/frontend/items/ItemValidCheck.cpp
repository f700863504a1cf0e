#include "frontend/items/ItemValidCheck.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/ItemInstance.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/Client.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUtil.h"

using namespace PureFormula::ItemUtil;

namespace ItemValidCheck {

namespace {

using Types = ItemInstance::ItemTypes;

bool IsAtMaxLevel(const ItemInstance& item) { return item.Level() == GetMaxLevel(item); }
bool HaveSame(const ItemInstance& a, const ItemInstance& b, const char* property) {
  return a.GetStringOrDefault(property) == b.GetStringOrDefault(property);
}

}  // namespace

bool IsEquipped(const ItemInstance& item) {
  const auto& slots = client().Character->EquipSlots();
  return std::any_of(slots.begin(), slots.end(), [&](const auto& slot) { return slot.second == item.Handle; });
}

bool AbleToEnchant(const ItemInstance& item) { return IsAbleToEnchant(item) && item.GetIntOrDefault("MaxOptionCount") != 0; }
bool AbleToStorage(const ItemInstance& item) { return IsAbleToStorage(item) && !IsEquipped(item); }
bool AbleToSell(const ItemInstance& item) { return !IsEquipped(item) && item.GetBoolOrDefault("EnableSell"); }

bool AbleToFusion(const ItemInstance& item) {
  return !IsEquipped(item) && IsEquipment(item) && IsAtMaxLevel(item) && item.ContainsKey("FusionGroup");
}
bool AbleToFusionMaterial(const ItemInstance& item, const ItemInstance& material) {
  return item.Handle != material.Handle && AbleToFusion(material) && HaveSame(item, material, "Grade") &&
         HaveSame(item, material, "FusionGroup");
}
bool AbleToLevelUp(const ItemInstance& item) {
  return IsEquipment(item) && item.Level() < GetMaxLevel(item) && item.Itemtype != Types::CARD && item.Itemtype != Types::NONE;
}
bool AbleToLevelUpMaterial(const ItemInstance& item, const ItemInstance& material) {
  return item.Handle != material.Handle && IsLevelUpMaterials(material, material.Category()) && material.Itemtype != Types::CARD &&
         !IsEquipped(material);
}
bool AbleToTranscendence(const ItemInstance& item) {
  return item.Itemtype == Types::PLAYER_EQUIPMENT && IsEquipment(item) && IsAtMaxLevel(item) &&
         item.GetIntOrDefault("TranscendenceValue") < item.GetIntOrDefault("TranscendenceCount");
}
bool AbleToTranscendenceMaterial(const ItemInstance& item, const ItemInstance& material) {
  if (item.Handle == material.Handle || IsEquipped(material)) return false;
  return item.ClassId() == material.ClassId() ||
         (!item.GetStringOrDefault("TranscendenceGroup").empty() && HaveSame(item, material, "TranscendenceGroup"));
}

bool AbleToReinforceItem(const ItemInstance& item) { return !item.IsStackable() && IsEquipment(item) && !IsMaxReinforce(item); }
// Once more than there are costs for.
bool IsMaxReinforce(const ItemInstance& item) {
  if (!IES::IESTableManager::GetTable("ItemReinforceCost")) return false;
  int32_t last = 0;
  for (const auto& cost : IES::IESTableManager::GetByCategory("ItemReinforceCost", "ReinforceExtend"))
    last = std::max(last, cost->GetIntOrDefault("Reinforce"));
  return item.GetIntOrDefault("Reinforce") > last;
}
bool IsDurabilityZero(const ItemInstance& item) { return item.ContainsKey("Durability"); }

}  // namespace ItemValidCheck
