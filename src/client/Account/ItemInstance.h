// An item of the character or of the family's storage.
#pragma once

#include <optional>
#include <vector>

#include "client/World/IESProxy.h"
#include "foundation/Util/Range.h"
#include "rules/PureFormula/ItemTypes.h"

namespace Packet::Message {
struct PKS_ZC_CARD_SLOT;
}  // namespace Packet::Message

namespace ClientLib {

class ItemInstance final : public IESProxy {
 public:
  using ItemTypes = WebGameService::Contracts::Models::Item::ItemTypes;
  struct Card {
    uint64_t Guid = 0;
    int32_t ClassId = 0, Level = 0;
  };

  const ItemTypes Itemtype;
  const Util::Range<int32_t> EquipSlotRange;  // the slots that it fits into; [-1, -1] for none
  std::vector<Card> Cards;                    // in its sockets
  int32_t PrevStackCount = 0;
  uint64_t Guid = 0;  // only what was loaded at home has it: the field gives its handles back

  ItemInstance(Ptr<IESClass> row, int32_t handle, ItemTypes type);

  int32_t StackCount() const { return GetIntOrDefault("StackCount", 1); }
  int32_t MaxStackCount() const { return GetIntOrDefault("MaxStackPerSlot"); }
  bool IsStackable() const { return MaxStackCount() > 1; }
  Str CooldownGroup() const { return GetStringOrDefault("CooldownGroup"); }
  int32_t Level() const { return GetIntOrDefault("Level"); }
  std::optional<DateTime> ExpireTime() const;
  bool IsBindOn() const;
  bool CanEquip() const { return EquipSlotRange.min != -1; }
  bool ExistsCard(int32_t classId) const;
  void ChangedCardSlot(const Packet::Message::PKS_ZC_CARD_SLOT& packet);
  // With the properties that the zone has sent, and without its id.
  WebGameService::Contracts::Models::Persistency::DbItemObject ToDbItemObject() const;
};

namespace ItemFactory {
// Null, with a line in the log, without such a row.
Ref<ItemInstance> CreateInstance(int32_t itemId, int32_t handle);
}  // namespace ItemFactory

}  // namespace ClientLib
