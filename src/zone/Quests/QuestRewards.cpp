/*
 * Enters rewards into a player's inventories and reports how much each class id gained. The
 * service sends new totals for items that the player already has, so the gain is the difference
 * from the count held before. Without an inventory the result is empty.
 */
#include "zone/Quests/QuestRewards.h"

#include "services/WebGameService/StoredItem.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Quest {

Gains TakeItems(FieldObject& player, const Seq<DbItemObject>& created, const Dict<uint64_t, int32_t>& updated) {
  Gains gains;
  auto inventory = player.Items();
  if (!inventory) return gains;
  // A created item without a StackCount counts as one.
  for (const DbItemObject& item : created) gains.emplace_back(item.ClassId, item.GetOrDefault("StackCount", 1));
  if (!created.empty()) inventory->AddItems(created, false, true);
  for (const auto& [guid, count] : updated) {
    const ItemPtr item = inventory->GetByGuid(guid);
    if (!item) continue;
    // Has to be read before the count is set. Going from 3 to 8 is a gain of 5, and a lower new
    // count gives a negative one.
    const int32_t before = item->StackCount();
    inventory->SetStackCountByWeb(item, count);
    gains.emplace_back(item->ClassId(), item->StackCount() - before);
  }
  return gains;
}

Gains TakeFamilyItems(FieldObject& player, const Seq<DbFamilyItem>& items) {
  Gains gains;
  const auto inventory = player.FamilyItems();
  if (!inventory || items.empty()) return gains;
  // Gains are worked out before Update, which would otherwise already have replaced the old
  // counts. An item not held before counts in full.
  for (const DbFamilyItem& item : items) {
    const auto held = inventory->FindFamilyItem(item.ClassId);
    gains.emplace_back(item.ClassId, item.StackCount - (held ? held->StackCount() : 0));
  }
  inventory->Update(items);
  return gains;
}

Dict<int32_t, int32_t> SumOf(const Gains& gains) {
  Dict<int32_t, int32_t> sums{empty};
  // One class id can occur several times, for instance in two stacks: (7, 2) and (7, 3) become 5
  // for id 7.
  for (const auto& [id, count] : gains) sums.Edit()[id] += count;
  return sums;
}

}  // namespace ZoneServerLib::Components::Quest
