// The player's items, as the stand-in keeps them. What the data tables would say of prices
// and chances is simple here: a test that needs another outcome sets a rule of its own.
#include <algorithm>

#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

DbItemObject* FindItem(Account& account, uint64_t guid) { return Find(account.Player().Items, guid, &DbItemObject::Guid); }

void RemoveItem(Account& account, uint64_t guid) {
  auto& items = account.Player().Items;
  for (size_t i = items.size(); i-- > 0;)
    if (items[i].Guid == guid) items.RemoveAt(i);
}

bool TakeItem(Account& account, uint64_t guid, int32_t count) {
  DbItemObject* item = FindItem(account, guid);
  if (!item || count < 0 || item->StackCount() < count) return false;
  if (item->StackCount() == count) {
    RemoveItem(account, guid);
  } else {
    item->StackCount(item->StackCount() - count);
  }
  return true;
}

void WebGameServer::AddItemRules() {
  On<QueryCreateCharacterItem>([this](Account& account, const QueryCreateCharacterItem& command) {
    DbItemObject& item = account.Player().Items.Add({});
    static_cast<DbIESObject&>(item) = *command.Item;
    item.Guid = NextGuid();
    auto answer = Granted<QueryCreateCharacterItem::Response>();
    answer.Guid = item.Guid;
    answer.ItemProps = item.Props;
    return answer;
  });
  On<QueryAddCharacterItemCount>([](Account& account, const QueryAddCharacterItemCount& command) {
    using Answer = QueryAddCharacterItemCount::Response;
    DbItemObject* item = FindItem(account, command.ItemGuid);
    if (!item || item->StackCount() + command.AddCount < 1) return Refused<Answer>("no such items");
    item->StackCount(item->StackCount() + command.AddCount);
    return Granted<Answer>();
  });
  On<QueryDeleteCharacterItem>([](Account& account, const QueryDeleteCharacterItem& command) {
    if (!FindItem(account, command.ItemGuid)) return Refused<QueryDeleteCharacterItem::Response>("no such item");
    RemoveItem(account, command.ItemGuid);
    return Granted<QueryDeleteCharacterItem::Response>();
  });
  On<QueryMergetCharacterItem>([this](Account& account, const QueryMergetCharacterItem& command) {
    auto answer = Granted<QueryMergetCharacterItem::Response>();
    DbItemObject *from = FindItem(account, command.SrcItem), *to = FindItem(account, command.DestItem);
    if (!from || !to || from == to || from->ClassId != to->ClassId) return answer;
    const int32_t moved = std::clamp(options_.MaxStack - to->StackCount(), 0, from->StackCount());
    to->StackCount(to->StackCount() + moved);
    answer.Result = QueryMergetCharacterItem::Response::ErrorCode::Ok;
    answer.UpdateItems.Set(to->Guid, to->StackCount());
    if (moved == from->StackCount()) {
      answer.RemoveItem = command.SrcItem;
    } else {
      answer.UpdateItems.Set(from->Guid, from->StackCount() - moved);
    }
    TakeItem(account, command.SrcItem, moved);
    return answer;
  });
  On<QueryEquipCharacterItem>([](Account& account, const QueryEquipCharacterItem& command) {
    auto answer = Granted<QueryEquipCharacterItem::Response>();
    if (DbItemObject* item = FindItem(account, command.ItemGuid)) {
      item->IsEquipped = true;
      item->Slot = command.SlotIndex;
      answer.Props = item->Props;
    }
    return answer;
  });
  On<QueryUnEquipCharacterItem>([](Account& account, const QueryUnEquipCharacterItem& command) {
    if (DbItemObject* item = FindItem(account, command.ItemGuid)) item->IsEquipped = false;
    return Granted<QueryUnEquipCharacterItem::Response>();
  });
}

}  // namespace LocalServices
