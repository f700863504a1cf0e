/*
 * Wraps a row of the item table together with the properties set on one item, and converts between
 * that form, the zone's packets and the stored form. The factory is the way in from a bare id: it
 * finds the row, derives the type from it and returns null for an unknown id.
 */
#include "client/Account/ItemInstance.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {

using WebGameService::Contracts::Models::Persistency::DbItemObject;

// The base must be built first, as ContainsKey reads through it. Without the key the range starts
// at -1, which makes CanEquip false.
ItemInstance::ItemInstance(Ptr<IESClass> row, int32_t handle, ItemTypes type)
    : IESProxy(row, handle),
      Itemtype(type),
      EquipSlotRange(ContainsKey("EquipSlot") ? IES::GetIntRange(*this, "EquipSlot") : IES::IntRange(-1)) {}

std::optional<DateTime> ItemInstance::ExpireTime() const {
  if (!ContainsKey("ExpireTime")) return std::nullopt;
  return GetDateTime("ExpireTime");
}

bool ItemInstance::IsBindOn() const { return !PureFormula::ItemUtil::BindOn(this).empty(); }

bool ItemInstance::ExistsCard(int32_t classId) const { return std::ranges::find(Cards, classId, &Card::ClassId) != Cards.end(); }

void ItemInstance::ChangedCardSlot(const Packet::Message::PKS_ZC_CARD_SLOT& packet) {
  // The packet carries the full set of cards, so old ones go first; an empty packet leaves no
  // cards.
  Cards.clear();
  for (const auto& [classId, level, guid] : packet.Cards) Cards.push_back({guid, classId, level});
}

DbItemObject ItemInstance::ToDbItemObject() const {
  DbItemObject item;
  item.ClassId = ClassId();
  item.Idspace = "Item";
  // Only the item's own properties are written, each as an integer; values from the table row
  // aren't added here.
  for (const auto& [name, value] : InstanceProperties()) item.Props.Set(name.Text(), value.GetInt());
  return item;
}

Ref<ItemInstance> ItemFactory::CreateInstance(int32_t itemId, int32_t handle) {
  const auto row = IES::IESTableManager::GetClass("Item", itemId);
  if (row) return Ref<ItemInstance>::New(row, handle, PureFormula::ItemUtil::ConvertStringToItemType(row->GetStringOrDefault("ItemType")));
  Logger::Log::Error("ItemFactory", "CreateInstance error - not found item : {0}", itemId);
  return nullptr;
}

}  // namespace ClientLib
