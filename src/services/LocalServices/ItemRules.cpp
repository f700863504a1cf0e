// The player's items, as the stand-in keeps them. Cards always grow, at one price: a test that needs another outcome sets a rule of its
// own.
#include <algorithm>

#include "data/IES/IESTable.h"
#include "rules/PureFormula/CardUtil.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

// Null if the current player has no such item. The pointer leads into the item list, so it mustn't
// be used after items are added or removed.
DbItemObject* FindItem(Account& account, uint64_t guid) { return Find(account.Player().Items, guid, &DbItemObject::Guid); }

void RemoveItem(Account& account, uint64_t guid) {
  auto& items = account.Player().Items;
  // Goes backwards, so that a removal doesn't shift entries still to be looked at.
  for (size_t i = items.size(); i-- > 0;)
    if (items[i].Guid == guid) items.RemoveAt(i);
}

// Takes the whole count or nothing: an unknown guid, a negative count or too small a stack gives
// false and changes nothing. From a stack of 5, taking 3 leaves 2, and taking 5 removes the item,
// so no empty stack stays behind.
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

int32_t WebGameServer::MaxStackOf(int32_t itemClassId) const {
  const auto* row = options_.Data.Find("Item", itemClassId);
  // A known item has a stack of at least 1, whatever its row says; otherwise AddStacks would never
  // get to the end of its count. The server's MaxStack option stands in for items without a row.
  return row ? std::max(row->Int("MaxStackPerSlot", 1), 1) : options_.MaxStack;
}

// Splits the count into new stacks, each with its own guid: 25 at a maximum of 10 become 10, 10
// and 5. A count of 0 or less adds nothing.
void WebGameServer::AddStacks(Seq<DbItemObject>& items, int32_t classId, int32_t count, Seq<DbItemObject>& created) {
  while (count > 0) {
    DbItemObject item;
    item.Guid = NextGuid();
    item.ClassId = classId;
    item.Idspace = "Item";
    item.StackCount(std::min(count, MaxStackOf(classId)));
    // Binding comes before the item is added, so that the stored item and the one in created both
    // have it.
    if (const auto row = options_.Data.Table("Item").TryGet(classId)) PureFormula::ItemUtil::BindOnPick(*row, item.Props);
    count -= item.StackCount();
    created.Add(items.Add(item));
  }
}

// Fills up the stacks the player already has, then puts the rest into new ones. With a maximum of
// 10 and stacks of 8 and 10, gaining 5 adds 2 to the first and makes a new stack of 3. Changed
// stacks go to updated, new ones to created.
void WebGameServer::Gain(Account& account, int32_t classId, int32_t count, Seq<DbItemObject>& created, Seq<DbItemObject>& updated) {
  auto& items = account.Player().Items;
  for (DbItemObject& item : items.Edit()) {
    // The lower bound of 0 keeps a stack that is already above the maximum from shrinking. The
    // count mustn't be negative, as clamp needs its upper bound to be no less than the lower one.
    const int32_t added = item.ClassId == classId ? std::clamp(MaxStackOf(classId) - item.StackCount(), 0, count) : 0;
    if (added == 0) continue;
    item.StackCount(item.StackCount() + added);
    updated.Add(item);
    count -= added;
  }
  AddStacks(items, classId, count, created);
}

void WebGameServer::AddItemRules() {
  On<QueryCreateCharacterItem>([this](Account& account, const QueryCreateCharacterItem& command) {
    DbItemObject& item = account.Player().Items.Add({});
    static_cast<DbIESObject&>(item) = *command.Item;
    // Set after the copy, so that the server's own guid stands whatever the command brought along.
    item.Guid = NextGuid();
    CountFound(account.Player(), options_.Data, item.ClassId, item.StackCount());
    if (command.NeedLearnCraft) LearnFrom(account, options_.Data, item.ClassId);
    auto answer = Granted<QueryCreateCharacterItem::Response>();
    answer.Guid = item.Guid;
    answer.ItemProps = item.Props;
    return answer;
  });
  On<QueryAddCharacterItemCount>([this](Account& account, const QueryAddCharacterItemCount& command) {
    using Answer = QueryAddCharacterItemCount::Response;
    DbItemObject* item = FindItem(account, command.ItemGuid);
    // Added in 64 bits, so that the sum can't overflow before it's checked. An unknown item gives
    // 0 and shares the refusal. A stack can't be emptied this way either: 3 with -3 added is
    // refused.
    const int64_t count = item ? int64_t{item->StackCount()} + command.AddCount : 0;
    if (count < 1 || count > INT32_MAX) return Refused<Answer>("no such items");
    item->StackCount(static_cast<int32_t>(count));
    CountFound(account.Player(), options_.Data, item->ClassId, command.AddCount);
    if (command.NeedLearCraft) LearnFrom(account, options_.Data, item->ClassId);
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
    // Returns without setting Result to Ok. An item can't be merged with itself, or with one of
    // another class.
    if (!from || !to || from == to || from->ClassId != to->ClassId) return answer;
    // Only what fits is moved: at a maximum of 10, a stack of 6 put onto 7 moves 3 and keeps 3.
    // Onto a full stack nothing moves, and the answer is still Ok.
    const int32_t moved = std::clamp(MaxStackOf(to->ClassId) - to->StackCount(), 0, from->StackCount());
    to->StackCount(to->StackCount() + moved);
    answer.Result = QueryMergetCharacterItem::Response::ErrorCode::Ok;
    answer.UpdateItems.Set(to->Guid, to->StackCount());
    // The answer is filled in before TakeItem, which changes the source and may remove it, after
    // which from and to can't be relied on.
    if (moved == from->StackCount()) {
      answer.RemoveItem = command.SrcItem;
    } else {
      answer.UpdateItems.Set(from->Guid, from->StackCount() - moved);
    }
    TakeItem(account, command.SrcItem, moved);
    return answer;
  });
  On<QueryEquipCharacterItem>([this](Account& account, const QueryEquipCharacterItem& command) {
    auto answer = Granted<QueryEquipCharacterItem::Response>();
    if (DbItemObject* item = FindItem(account, command.ItemGuid)) {
      item->IsEquipped = true;
      item->Slot = command.SlotIndex;
      // Some things stay with whoever has worn them.
      const auto* row = options_.Data.Find("Item", item->ClassId);
      if (row && row->Text("BindWay") == "equip" && !row->Text("BindType").empty())
        item->Props.Set(PureFormula::ItemUtil::BindOn(row->Text("BindType")), 1);
      // Read after the binding, so that the answer includes it. An unknown item is granted too,
      // but without Props.
      answer.Props = item->Props;
    }
    return answer;
  });
  On<QueryUnEquipCharacterItem>([](Account& account, const QueryUnEquipCharacterItem& command) {
    if (DbItemObject* item = FindItem(account, command.ItemGuid)) item->IsEquipped = false;
    return Granted<QueryUnEquipCharacterItem::Response>();
  });
  AddUpgradeRules();
  AddCardRules();
  AddTradeRules();
  AddCraftRules();
}

void WebGameServer::AddCardRules() {
  On<CharCardItemEquip>([this](Account& account, const CharCardItemEquip& request) {
    CharCardItemEquip::Response answer;
    const DbItemObject* card = FindItem(account, request.CardGuid);
    DbItemObject* item = FindItem(account, request.ItemGuid);
    const GameData::Row* row = card && item ? options_.Data.Find("Item", item->ClassId) : nullptr;
    // Both rows must exist, because the check below dereferences them.
    if (!row || !options_.Data.Find("Item", card->ClassId)) return answer;
    const auto& items = options_.Data.Table("Item");
    using enum CharCardItemEquip::Response::ErrorCode;
    // Whether the card suits the item is asked before whether there is room: an item with a
    // CardSlot of 2 and two cards gives NotEmptySlot only for a card that suits it.
    answer.Error = !PureFormula::CardUtil::CanEquipCard(*items.Get(item->ClassId), *items.Get(card->ClassId)) ? CannotEquip
                   : static_cast<int32_t>(item->Cards.size()) >= row->Int("CardSlot")                         ? NotEmptySlot
                                                                                                              : Ok;
    if (answer.Error != Ok) return answer;
    answer.CreatedCardGuid = NextGuid();
    // Within the item, a card is just a new guid, its class and its level; the rest of the card
    // item isn't kept.
    item->Cards.Add({answer.CreatedCardGuid, card->ClassId, card->Level});
    // Copied into the answer before the removal, after which card and item may no longer point at
    // what they did.
    answer.DeleteCard = Ref<DbItemObject>::New(*card);
    RemoveItem(account, request.CardGuid);
    return answer;
  });
  On<CharCardItemUnequip>([this](Account& account, const CharCardItemUnequip& request) {
    CharCardItemUnequip::Response answer;
    DbItemObject* item = FindItem(account, request.ItemGuid);
    const DbItemObject::Card* card = item ? Find(item->Cards, request.CardGuid, &DbItemObject::Card::CardGuid) : nullptr;
    if (!card) return answer;
    answer.Error = CharCardItemUnequip::Response::ErrorCode::Ok;
    // A new item is built from the class and level that the slot kept, with a fresh guid. It's
    // filled before the loop below, since card points into the list which that loop shortens.
    DbItemObject returned;
    returned.Guid = NextGuid();
    returned.ClassId = card->CardClassId;
    returned.Level = card->CardLevel;
    returned.Idspace = "Item";
    for (size_t i = item->Cards.size(); i-- > 0;)
      if (item->Cards[i].CardGuid == request.CardGuid) item->Cards.RemoveAt(i);
    // Adding comes last because it may move the player's items, and item points at one of them.
    answer.CreatedItem = Ref<DbItemObject>::New(account.Player().Items.Add(returned));
    return answer;
  });
}

}  // namespace LocalServices
