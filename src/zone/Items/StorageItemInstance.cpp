/*
 * Carries items between the service's records, the family's storage and a character. LoadInstance
 * builds a stored item from a record, Store makes one from a live item, and Take turns it back
 * into a live one. Store and Take create a new object from the same row, copy values and cards,
 * and move the handle lease, after which the source no longer owns the handle. GetPacket describes
 * the stored item to the client.
 */
#include "zone/Items/StorageItemInstance.h"

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Items/CardInstance.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using GameCommon::EPropId;

// Copies an item's own values; the others come from its row and scripts.
static void CopyValues(const IES::MessageTarget& from, IES::MessageTarget& to) {
  // The target is asked which names are IsCP, not the source, and those are left alone.
  for (const auto& [name, value] : from.IES()->InstanceProperties())
    if (!to.IES()->IsCP(name)) to.Set(name, value);
}

static std::vector<StorageItemInstance::Card> CardsOf(const DbItemObject& stored) {
  std::vector<StorageItemInstance::Card> cards;
  for (const auto& card : stored.Cards) cards.push_back({card.CardGuid, card.CardClassId, card.CardLevel});
  return cards;
}

StorageItemInstance::StorageItemInstance(IESClass& row) { IES(Ref<IESObject>::New(&row)); }

StorageItemPtr StorageItemInstance::LoadInstance(const DbItemObject& stored) {
  const auto row = IES::IESTableManager::GetClass(stored.Idspace, stored.ClassId);
  if (!row) {
    Logger::Log::Fatal("StorageItemInstance", "LoadInstance error - not found IES : {0}, {1}", stored.Idspace, stored.ClassId);
    return nullptr;
  }
  const auto item = std::make_shared<StorageItemInstance>(*row);
  // Makes a handle for the service's id and keeps it in the lease; Guid() later leads back from
  // the handle to the id.
  item->lease_ = HandleLease(IES::GUIDGroup::ConvertHandle({stored.Guid}));
  item->Handle(item->lease_.Handle());
  for (const auto& [name, value] : stored.Props)
    if (!item->IES()->IsCP(name)) item->Set(name, value);
  // Set after the loop, so that these columns win over entries of the same name in Props.
  item->Set(PropNames::Level, stored.Level);
  item->Set(PropNames::ItemExp, stored.Exp);
  // Zero or less leaves the value from Props or the row in place, here and for Reinforce.
  if (stored.Transcendence > 0) item->Set(PropNames::TranscendenceValue, stored.Transcendence);
  if (stored.Reinforce > 0) item->Set(PropNames::Reinforce, stored.Reinforce);
  if (stored.ExpireDateTime) item->Set(PropNames::ExpireTime, *stored.ExpireDateTime);
  item->cards_ = CardsOf(stored);
  return item;
}

StorageItemPtr StorageItemInstance::Store(ItemInstance& item) {
  // Takes the row from the live item, so unlike LoadInstance this has no table look-up that could
  // fail.
  const auto stored = std::make_shared<StorageItemInstance>(*item.IES()->GetBaseClass());
  CopyValues(item, *stored);
  for (const auto& card : item.Cards()) stored->cards_.push_back({card->Guid(), card->ClassId(), card->Level()});
  stored->Handle(item.Handle());
  // The handle's number is copied first and its lease moved after it, so the item must not count
  // on owning the handle from here on.
  stored->lease_ = std::move(item.Lease());
  return stored;
}

ItemPtr StorageItemInstance::Take(GameEngine& engine, Ptr<const DbItemObject> confirmed) {
  const auto item = std::make_shared<ItemInstance>(engine, *IES()->GetBaseClass());
  // Runs before the copy, so that the stored values replace whatever it has set under the same
  // names.
  item->OnCreate();
  CopyValues(*this, *item);
  item->Lease(std::move(lease_));
  item->HasTemporaryGuid = false;
  // Null keeps the cards held here; a record replaces them all, even with an empty list.
  if (confirmed) cards_ = CardsOf(*confirmed);
  for (const Card& card : cards_) item->AddCardSlot(card.Guid, card.ClassId, card.Level);
  // Sets it again, which starts the check for the time's end.
  if (const auto expire = item->GetExpireDateTime()) item->SetExpireDateTime(*expire);
  // Comes last, when values, handle, cards and expiry are in place.
  item->OnPostInit();
  return item;
}

int32_t StorageItemInstance::StackCount() const { return GetIntOrDefault(PropNames::StackCount, 1); }
void StorageItemInstance::StackCount(int32_t value) { Set(PropNames::StackCount, value); }
int32_t StorageItemInstance::MaxStackCount() const { return GetIntOrDefault(PropNames::MaxStackPerSlot); }
// A handle without a known id gives the value of a default GUID.
uint64_t StorageItemInstance::Guid() const { return IES::GUIDGroup::GetGUID(Handle()).value_or(IES::GUID()).Value; }

Seq<Str> StorageItemInstance::DisplayItemPropNames() { return PureFormula::DisplayItemExtensions::DisplayItemPropNames(); }
double StorageItemInstance::GetDisplayItemProperty(std::string_view propName, double def) {
  return PureFormula::DisplayItemExtensions::GetDisplayItemProperty(*this, propName, def,
                                                                    IES::IESTableManager::GetTable("EquipmentQuality"));
}

// Properties for the client.

Seq<PKS_ZC_PROPERTY> StorageItemInstance::GetSyncProps() const {
  // The item type decides what is sent: a card sends its level alone, and anything else but
  // equipment its count alone. Equipment sends the properties for which PropIdOf knows an id; the
  // rest are left out, since the packet names properties by id.
  Seq<PKS_ZC_PROPERTY> props{empty};
  const Str type = GetStringOrDefault(PropNames::ItemType);
  if (type == "Card") {
    props.Add({EPropId::Level, GetOrDefault(PropNames::Level)});
  } else if (type != "Equip") {
    props.Add({EPropId::StackCount, GetOrDefault(PropNames::StackCount)});
  } else {
    for (const auto& [name, value] : IES()->GetEnumerator())
      if (const EPropId id = GameCommon::PropIdOf(name); id != EPropId::None) props.Add({id, static_cast<float>(GetOrDefault(name))});
  }
  return props;
}

PKS_ZC_ITEM_OBJECT StorageItemInstance::GetPacket(bool onlyCount) const {
  PKS_ZC_ITEM_OBJECT packet;
  packet.Object = Ref<PKS_ZC_IESOBJECT>::New();
  packet.Object->idspace = GameCommon::EIdspace::Item;
  packet.Object->handle = Handle();
  packet.Object->classid = ClassId();
  // The short form goes through StackCount(), so an item without that property reports 1.
  packet.Object->properties = onlyCount ? Seq<PKS_ZC_PROPERTY>{{EPropId::StackCount, static_cast<double>(StackCount())}} : GetSyncProps();
  packet.Card = Ref<PKS_ZC_CARD_SLOT>::New();
  packet.Card->ItemHandle = Handle();
  for (const Card& card : cards_) packet.Card->Cards.Add({card.ClassId, card.Level, 0});
  return packet;
}

}  // namespace ZoneServerLib::Components::Family
