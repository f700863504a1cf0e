// An item in the family's storage: its values and cards, without effects on a character.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "data/IES/MessageTarget.h"
#include "zone/Fwd.h"
#include "zone/Items/ItemInstance.h"

namespace Packet::Message {
struct PKS_ZC_ITEM_OBJECT;
struct PKS_ZC_PROPERTY;
}  // namespace Packet::Message

namespace ZoneServerLib::Components::Family {

class StorageItemInstance final : public IMessageTarget, public AwaitsWeb {
 public:
  struct Card {
    uint64_t Guid;
    int32_t ClassId, Level;
  };

  explicit StorageItemInstance(IESClass& row);

  // An item with its stored values. Null, with a line in the log, if there is no such row.
  static std::shared_ptr<StorageItemInstance> LoadInstance(const DbItemObject& stored);
  // Turn an item into a stored one, and back. The new object takes over the handle.
  static std::shared_ptr<StorageItemInstance> Store(ItemInstance& item);
  // Its cards are those that the service has confirmed, if it says so.
  ItemPtr Take(GameEngine& engine, Ptr<const DbItemObject> confirmed);

  int32_t StackCount() const;
  void StackCount(int32_t value);
  int32_t MaxStackCount() const;
  // The service's id of the item.
  uint64_t Guid() const;
  const std::vector<Card>& Cards() const { return cards_; }

  // The names of the properties that are shown.
  Seq<Str> DisplayItemPropNames();
  double GetDisplayItemProperty(std::string_view propName, double def = 0.0);

  // The packet that tells the client of the item, with all its values or only the count.
  Packet::Message::PKS_ZC_ITEM_OBJECT GetPacket(bool onlyCount = false) const;

 private:
  Seq<Packet::Message::PKS_ZC_PROPERTY> GetSyncProps() const;

  std::vector<Card> cards_;
  HandleLease lease_;
};

using StorageItemPtr = std::shared_ptr<StorageItemInstance>;

}  // namespace ZoneServerLib::Components::Family
