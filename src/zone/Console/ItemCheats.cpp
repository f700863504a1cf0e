// Commands that change the operator's items, and the drops on its map.
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Console/Cheats.h"
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Cheats {

namespace {

using DbItemObject = WebGameService::Contracts::Models::Persistency::DbItemObject;

// Applies the service's answer to each item in it that the player still has.
template <class Apply>
auto ToEachItem(Apply apply) {
  // Makes the handler for an answer: `apply` does what is particular to a command, and the steps
  // that every changed item needs stay here.
  return [apply](FieldObject&, FocItemInventory& items, const CheatAnswer& answer) {
    for (const DbItemObject& stored : answer.UpdatedItems) {
      const auto item = items.GetByGuid(stored.Guid);
      // The answer names items by guid, and an item may have left the inventory since the command
      // was sent.
      if (!item) continue;
      apply(*item, stored);
      // Must follow `apply`, so that the recalculation works from the new values; ItemUpdated
      // comes last, when both are done.
      item->OnRecalcCp();
      items.ItemUpdated(item);
    }
  };
}
// Overwrites by name; properties that the answer doesn't list keep their values.
void SetProps(ItemInstance& item, const DbItemObject& stored) {
  for (const auto& [name, value] : stored.Props) item.Set(name, value);
}

Str GuidOf(ItemInstance& item) { return Format("{0}", item.Guid()); }

}  // namespace

CHEAT(item_transcendence) {
  if (line.Words.size() < 2) return;
  Ask<FocItemInventory>(fo, line, Always,
                        ToEachItem([](ItemInstance& item, const DbItemObject& stored) { item.SetTranscendence(stored.Transcendence); }));
}
CHEAT(item_reinforce) {
  if (line.Words.size() < 2) return;
  Ask<FocItemInventory>(fo, line, Always, ToEachItem([](ItemInstance& item, const DbItemObject& stored) {
                          item.SetReinforce(stored.Reinforce);
                          SetProps(item, stored);
                        }));
}
PASSED_ON(item_reinforce_rate);
CHEAT(item_levelup) {
  if (line.Words.size() < 2) return;
  Ask<FocItemInventory>(fo, line, Always,
                        ToEachItem([](ItemInstance& item, const DbItemObject& stored) { item.SetLevel(stored.Level, stored.Exp); }));
}

CHEAT(item_durability_zero) {
  const auto item = line.Words.size() == 2 && fo.Items() ? fo.Items()->Get(line.Int(1)) : nullptr;
  if (!item) return;
  // The operator types a handle, but the service is sent the item's guid instead.
  Ask<FocItemInventory>(fo, {line.Command, {line.Command, GuidOf(*item)}}, Always,
                        [item](FieldObject&, FocItemInventory&, const CheatAnswer& answer) {
                          // Durability drops only if the answer lists a changed item; an empty
                          // list leaves it alone.
                          if (!answer.UpdatedItems.empty()) item->Set("Durability", 0);
                        });
}

CHEAT(item_option) {
  int32_t numbers[4];
  // Words 1 to 4 must all be numbers; the first that isn't ends the command silently.
  for (size_t i = 0; i < 4; ++i)
    if (!TryParse(line.Text(i + 1), numbers[i])) return;
  const auto [handle, slot, option, value] = numbers;
  const auto item = fo.Items() ? fo.Items()->Get(handle) : nullptr;
  // Slots run from 0 to 4, the option must be a row of "ItemOption", and the value may be 0 but
  // not negative.
  if (!item || slot < 0 || slot > 4 || !IES::IESTableManager::GetClass("ItemOption", option) || value < 0) return;
  // Only the handle is replaced in the copy: "item_option 57 0 3 10" goes out as the guid followed
  // by 0, 3 and 10.
  CheatLine sent = line;
  sent.Words.At(1) = GuidOf(*item);
  Ask<FocItemInventory>(fo, sent, IfSuccess, ToEachItem(SetProps));
}

CHEAT(item_split) {
  auto items = fo.Items();
  const auto item = items && line.Words.size() >= 3 ? items->Get(line.Int(1)) : nullptr;
  const int32_t count = line.Int(2), before = item ? item->StackCount() : 0;
  // The stack must be larger than `count`, so that both parts hold at least one, and it mustn't be
  // waiting for an answer from the service.
  if (!item || !item->IsStackable() || count < 1 || before <= count || item->IsAwaitWebResponse()) return;
  // Splitting 4 off a stack of 10 keeps 4 here, books a change of -6 and puts 6 into the new item.
  item->StackCount(count);
  // Counted as consumed, so that the service learns of it and doesn't count the stack twice.
  item->ChangeStackCountByConsumed(count - before);
  // Created only after the old stack has shrunk, so the total in the inventory never exceeds what
  // it was.
  const auto rest = ItemFactory::CreateInstance(static_cast<GameEngine&>(*fo.GetEngine()), item->ClassId());
  rest->StackCount(before - count);
  items->AddItem(rest, {.SendOnAddedMessageToFoc = true});
}

// Drop rates of the map, in percent.

static FieldMapCheatData* Drops(FieldObject& fo) { return fo.CurrentMap() ? fo.CurrentMap()->CheatData().get() : nullptr; }

// Percentage and flag are always written together. A plain rate thus ends an earlier certain drop:
// fieldequipitemdrop100 followed by "fieldequipitemdrop 200" leaves 200 and false.
static void SetEquipDrop(FieldObject& fo, int32_t percent, bool isCertain) {
  if (auto* drops = Drops(fo)) (drops->MulFieldEquipItemDrop = percent, drops->FieldEquipItemDrop100 = isCertain);
}
static void SetMaterialDrop(FieldObject& fo, int32_t percent, bool isCertain) {
  if (auto* drops = Drops(fo)) (drops->MulFieldMatItemdrop = percent, drops->FieldMatItemDrop100 = isCertain);
}
CHEAT(fieldequipitemdrop) { SetEquipDrop(fo, line.Int(1), false); }
CHEAT(fieldequipitemdrop100) { SetEquipDrop(fo, 100, true); }
CHEAT(fieldmatitemdrop) { SetMaterialDrop(fo, line.Int(1), false); }
CHEAT(fieldmatitemdrop100) { SetMaterialDrop(fo, 100, true); }

}  // namespace ZoneServerLib::Cheats
