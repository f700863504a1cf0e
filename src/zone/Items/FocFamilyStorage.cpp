/*
 * Moves items between a character's inventory and the shared storage, sells more room for them,
 * and fills the display slots. Store, Take, Extend and DisplaySlotSet follow one path: check the
 * request locally, pass it to Confirm with a command for the persistency service, and change
 * items_, displaySlots_ or the inventory only when the answer reports success. Add, Remove and
 * SetStackCount each change one stored item and send the client the matching list packet. Load
 * fills items_, in which the others look up handles. Display slots share ownership with items_, so
 * a removed item has to leave both.
 */
#include "zone/Items/FocFamilyStorage.h"

#include <optional>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/FamilyStorage.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/StorageItemInstance.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using Status = PKS_ZC_FAMILY_STORAGE_STATUS_CODE::EStatusCode;
using List = PKS_ZC_FAMILY_STORAGE_IESOBJECT_LIST;
using Display = Web::FamilyStorageItemDisplay;

// Family property with the class id of the current FamilyStorage extension row; 0 means that
// nothing has been added.
static const Sym kExtend{"StorageExtend"};

static PKS_ZC_FAMILY_STORAGE_STATUS_CODE StatusOf(Status code) {
  PKS_ZC_FAMILY_STORAGE_STATUS_CODE packet;
  packet.StatusCode = code;
  return packet;
}

FocFamilyStorage::FocFamilyStorage() = default;
FocFamilyStorage::~FocFamilyStorage() = default;

void FocFamilyStorage::OnDispose() {
  displaySlots_.clear();
  items_.clear();
}

// Look-ups.

FocFamilyStorage::StorageItemPtr FocFamilyStorage::Get(int32_t handle) const {
  const auto* item = items_.Find(handle);
  return item ? *item : nullptr;
}

int32_t FocFamilyStorage::CurrentExtendClassId() const {
  const auto family = Parent()->FamilyProps();
  return family ? family->IES()->GetIntOrDefault(kExtend) : 0;
}

// Adds the current row's TotalAdd to the base count: a base of 40 and a TotalAdd of 20 give 60.
// Only that one row is read, so its TotalAdd has to include the earlier steps. An extension id
// without a row is logged and adds nothing.
int32_t FocFamilyStorage::MaxCount() const {
  constexpr int32_t kDefault = 40;
  const auto basic = IES::IESTableManager::GetClass("FamilyStorage", "DefaultMaxCount");
  const int32_t count = basic ? basic->GetIntOrDefault("Value") : kDefault, extend = CurrentExtendClassId();
  if (extend == 0) return count;
  const auto step = IES::IESTableManager::GetClass("FamilyStorage", extend);
  if (!step) Logger::Log::Error(kLogger, "CurrentExtendCount - not found familyStorage, extend:{0}", extend);
  return count + (step ? step->GetIntOrDefault("TotalAdd") : 0);
}

void FocFamilyStorage::Load(const Seq<DbItemObject>& items, const Dict<int32_t, uint64_t>& displaySlots) {
  List list;
  displaySlots_.clear();
  items_.clear();
  for (const DbItemObject& stored : items) {
    // The first item with a handle stays; a second one with the same handle is logged and dropped.
    if (Get(IES::GUIDGroup::GetHandle(stored.Guid))) {
      const auto client = Parent()->Client();
      Logger::Log::Error(kLogger, "[{0}]{1} - Load error - already added item : {2}", client ? client->FamilyName() : Str(),
                         client ? client->CharacterName : Str(), IES::GUIDGroup::GetHandle(stored.Guid));
    } else if (const auto item = StorageItemInstance::LoadInstance(stored)) {
      items_[item->Handle()] = item;
      list.Objects.Add(item->GetPacket());
    }
  }
  // Needs the filled items_, because a slot names its item by guid. A slot whose item isn't stored
  // is left empty.
  for (const auto& [slot, guid] : displaySlots)
    if (const auto item = Get(IES::GUIDGroup::GetHandle(guid))) {
      displaySlots_[slot] = item;
      list.DisplaySlots.Set(slot, item->Handle());
    }
  Parent()->SendPacket(list);
}

void FocFamilyStorage::Add(const StorageItemPtr& item) {
  items_[item->Handle()] = item;
  List list;
  list.Type = List::EType::Add;
  list.Objects.Add(item->GetPacket());
  Parent()->SendPacket(list);
}

void FocFamilyStorage::Remove(const StorageItemPtr& item) {
  items_.Remove(item->Handle());
  List list;
  list.Type = List::EType::Remove;
  PKS_ZC_ITEM_OBJECT& removed = list.Objects.Add({});
  removed.Object = Ref<PKS_ZC_IESOBJECT>::New();
  removed.Object->idspace = GameCommon::EIdspace::Item;
  removed.Object->handle = item->Handle();
  Parent()->SendPacket(list);
  // Takes an item off display when it leaves the storage; otherwise it would count both on display and equipped.
  for (const auto& [slot, shown] : OrderedMap(displaySlots_))
    if (shown == item) {
      // The loop walks a copy of the map, so the entry can be erased here without upsetting the
      // iteration.
      displaySlots_.Remove(slot);
      UpdateDisplayBuffs();
    }
}

// Takes the new total, not a difference: Store passes the count from the answer, Take the count
// that is left.
void FocFamilyStorage::SetStackCount(StorageItemInstance& item, int32_t stackCount) {
  item.StackCount(stackCount);
  List list;
  list.Type = List::EType::Update;
  list.Objects.Add(item.GetPacket(true));
  Parent()->SendPacket(list);
}

// In and out.

void FocFamilyStorage::Store(const ItemPtr& item, int32_t stackCount) {
  // Returns the first reason to refuse, or nothing if the request may go on. A refusal is answered
  // without calling the service.
  const auto refusal = [&]() -> std::optional<Status> {
    if (IsBusy(Kind::Store)) {
      Logger::Log::Error(kLogger, "Store error - dup request");
      return Status::ManyRequest;
    }
    if (item->IsAwaitWebResponse()) {
      Logger::Log::Error(kLogger, "Store error - item wait for web response");
      return Status::WAIT_WEB_RESPONSE;
    }
    // Counts stacks: with 40 of 40 in use the request is refused, even if the item could join a
    // stored stack.
    if (static_cast<int32_t>(items_.size()) >= MaxCount()) return Status::ShortageStorage;
    if (!PureFormula::ItemUtil::IsAbleToStorage(*item)) return Status::IsNotStash;
    if (item->IsEquipped()) return Status::Equipped;
    if (stackCount != item->StackCount() && item->MaxStackCount() <= 1) return Status::IsNotStack;
    return {};
  }();
  if (refusal) return Reply(StatusOf(*refusal));

  using Response = Web::FamilyStorageStore::Response;
  const bool whole = stackCount == item->StackCount();
  Confirm(
      Kind::Store, {item}, Parent()->Items()->StoreCounts({item}), "Store error - {1}", StatusOf(Status::Fail),
      [=](IPersistencyClient& to) {
        return to.Send(Web::FamilyStorageStore{item->Guid(), stackCount});
      },
      [=](FocFamilyStorage& self, const Response& answer) {
        if (answer.Error != Response::ErrorCode::Ok) return self.Reply(StatusOf(Status::Refresh));
        FocItemInventory& inventory = *self.Parent()->Items();
        const auto& added = answer.NewStorageItem;
        // No new item, a guid of 0 or the item's own guid means that the item itself moved. It's
        // stored as it is, then taken out of the inventory.
        if (whole && (!added || added->Guid == 0 || added->Guid == item->Guid())) {
          self.Add(StorageItemInstance::Store(*item));
          return inventory.RemoveItem(item, false, true);
        }
        // The item may have been merged with a stored stack.
        if (const auto held = added ? self.Get(IES::GUIDGroup::GetHandle(added->Guid)) : nullptr) {
          // The answer has to carry the stack's total after the merge: 5 pieces joining 20 arrive
          // as 25, which replaces the old count.
          self.SetStackCount(*held, added->StackCount());
        } else if (const auto stored = added ? StorageItemInstance::LoadInstance(*added) : nullptr) {
          self.Add(stored);
        }
        if (whole) return inventory.RemoveItem(item, false, true);
        // Storing 3 of 10 adds -3 and leaves 7 in the inventory.
        inventory.AddStackCount(item, -stackCount, false);
      });
}

void FocFamilyStorage::Take(int32_t handle, int32_t stackCount) {
  const auto item = Get(handle);
  if (!item) return Logger::Log::Error(kLogger, "Take error - not found item : {0}", handle);
  const auto refusal = [&]() -> std::optional<Status> {
    if (Parent()->Items()->GetInventoryCount() >= Parent()->ItemInventoryMaxSlots()) return Status::ShortageInventory;
    if (IsBusy(Kind::Take)) {
      Logger::Log::Error(kLogger, "Take error - dup request");
      return Status::ManyRequest;
    }
    if (stackCount != item->StackCount() && item->MaxStackCount() <= 1) return Status::IsNotStack;
    return {};
  }();
  if (refusal) return Reply(StatusOf(*refusal));

  using Response = Web::FamilyStorageTake::Response;
  const bool whole = stackCount == item->StackCount();
  Confirm(
      Kind::Take, {item}, Promise<>::Resolved(), "Take error - {1}", StatusOf(Status::Fail),
      [=](IPersistencyClient& to) {
        return to.Send(Web::FamilyStorageTake{item->Guid(), stackCount});
      },
      [=](FocFamilyStorage& self, const Response& answer) {
        if (answer.Error != Response::ErrorCode::Ok) {
          Logger::Log::Error(kLogger, "FamilyStorageTake error - {0}", answer.Error);
          return self.Reply(StatusOf(Status::Refresh));
        }
        FocItemInventory& inventory = *self.Parent()->Items();
        const auto& added = answer.AddedItem;
        // As in Store, the item moves as itself only if the whole stack goes and the service names
        // no other guid.
        const bool moves = whole && (!added || added->Guid == 0 || added->Guid == item->Guid());
        if (whole) {
          self.Remove(item);
        } else {
          // Taking 4 of 10 leaves 6 stored.
          self.SetStackCount(*item, item->StackCount() - stackCount);
        }
        if (moves) {
          // `added` may be null here, since an answer without a new item also counts as a move.
          const ItemPtr taken = item->Take(*self.GetEngine(), added.get());
          // Set before AddItem, so the item enters the inventory with the changed property.
          if (!answer.UpdatedKey.empty()) taken->SetProp(answer.UpdatedKey, answer.UpdatedValue);
          inventory.AddItem(taken, {.Save = false, .NoEffect = true});
        } else if (added) {
          // The answer is const, so the changed property goes into a copy of the record before
          // AddItems gets it.
          DbItemObject stored = *added;
          if (!answer.UpdatedKey.empty()) stored.Props.Set(answer.UpdatedKey, answer.UpdatedValue);
          inventory.AddItems({stored}, false, false);
        }
      });
}

void FocFamilyStorage::Extend(int32_t increase) {
  if (IsBusy(Kind::Extend)) return Reply(StatusOf(Status::ManyRequest));
  int32_t price = 0, nextId = 0;
  if (const auto steps = IES::IESTableManager::GetTable("FamilyStorage"))
    PureFormula::StorageUtil::GetCostTp(*steps, CurrentExtendClassId(), increase, price, nextId);
  // The price serves this early check alone. The request carries only the increase, and the new
  // balance comes from the answer.
  if (Parent()->Cash() < price) return Reply(StatusOf(Status::NotEnoughTP));

  using Response = Web::FamilyStorageExtend::Response;
  Confirm(
      Kind::Extend, {}, Promise<>::Resolved(), "Extend error - {1}", StatusOf(Status::Fail),
      [=](IPersistencyClient& to) { return to.Send(Web::FamilyStorageExtend{increase}); },
      [](FocFamilyStorage& self, const Response& answer) {
        if (answer.Result != Response::ErrorCode::Ok) return self.Reply(StatusOf(Status::Fail));
        // CurrentExtendClassId reads this property, so MaxCount grows from here on without further
        // state.
        if (auto family = self.Parent()->FamilyProps()) family->SetFamilyPropertySync(kExtend.Text(), answer.CurrentExtend);
        PKS_ZC_FAMILY_PROPERTY_CHANGE change;
        change.Key = PKS_ZC_FAMILY_PROPERTY_CHANGE::Property::STORAGE_EXTEND;
        change.Value = answer.CurrentExtend;
        self.Reply(change);
        if (answer.CurrentCash) self.Parent()->SetCash(*answer.CurrentCash);
      });
}

// On display.

static Display::Logging Describe(int32_t slot, StorageItemInstance& item) {
  Display::Logging entry{slot, item.Guid(), item.ClassId(), item.GetIntOrDefault(PropNames::Level),
                         item.GetIntOrDefault(PropNames::Reinforce)};
  Dict<Str, int32_t> shown{empty};
  for (const Str& name : item.DisplayItemPropNames())
    if (const auto value = static_cast<int32_t>(item.GetDisplayItemProperty(name)); value != 0) shown.Edit()[name] += value;
  if (!shown.empty()) entry.DisplayProps = shown;
  return entry;
}

// Hands out item.get() pointers; ownership stays with the maps, so a caller shouldn't keep them
// past the removal of the item.
Seq<std::pair<int32_t, Ptr<StorageItemInstance>>> FocFamilyStorage::GetDisplaySlots() {
  Seq<std::pair<int32_t, Ptr<StorageItemInstance>>> slots{empty};
  for (const auto& [slot, item] : displaySlots_) slots.Add({slot, item.get()});
  return slots;
}

void FocFamilyStorage::UpdateDisplayBuffs() {
  if (auto* script = dynamic_cast<Scripting::IPlayerScript*>(Parent()->ScriptClass().get())) script->UpdateDisplaySlotBuffs();
}

// Slot 0 takes weapons and slot 1 armor; an item for another slot is refused as Invalid_SlotIndex.
// Handle 0 asks the service to empty the slot.
void FocFamilyStorage::DisplaySlotSet(int32_t slotIndex, int32_t storageItemHandle) {
  using Code = PKS_ZC_FAMILY_DISPLAY_SLOT_SET::ResultCode;
  const auto result = [=](Code code) {
    PKS_ZC_FAMILY_DISPLAY_SLOT_SET packet;
    packet.SlotIndex = slotIndex;
    packet.StorageItemHandle = storageItemHandle;
    packet.Result = code;
    return packet;
  };
  const auto item = Get(storageItemHandle);
  if (storageItemHandle != 0) {
    if (!item) return Reply(result(Code::Invalid_ItemHandle));
    const Str group = item->GetStringOrDefault(PropNames::Group);
    const bool fits =
        (slotIndex == 0 && PureFormula::ItemUtil::IsWeapon(group)) || (slotIndex == 1 && PureFormula::ItemUtil::IsArmor(group));
    if (!fits) return Reply(result(Code::Invalid_SlotIndex));
    if (IsBusy(Kind::Display)) return Reply(result(Code::Invalid_Duplicated));
  }
  // Describes the slots by value before the request, so the service receives what was on display
  // before this change.
  Seq<Display::Logging> before;
  for (const auto& [slot, shown] : displaySlots_) before.Add(Describe(slot, *shown));
  const auto next = item ? Ref<Display::Logging>::New(Describe(slotIndex, *item)) : Ref<Display::Logging>();

  Confirm(
      Kind::Display, {}, Promise<>::Resolved(), "FamilyStorageDisplaySet is failed. {1}", result(Code::Failed),
      [=](IPersistencyClient& to) {
        return to.Send(Web::FamilyStorageItemDisplay{
            .SlotIdx = slotIndex, .StorageItemGuid = item ? item->Guid() : 0, .PrevStorageItems = before, .NextStorageItem = next});
      },
      [=](FocFamilyStorage& self, const Display::Response& answer) {
        if (answer.Result != Display::Response::ErrorCode::Success) {
          Logger::Log::Warn(kLogger, "FamilyStorageDisplaySlotSet is failed. {0}, {1}", self.Parent()->Name(), slotIndex);
          return self.Reply(result(Code::Failed));
        }
        // The slot and guid come from the answer, not the request. A guid of 0, or an item that
        // has left the storage meanwhile, empties the slot.
        if (const auto shown = answer.StorageItemGuid ? self.Get(IES::GUIDGroup::GetHandle(answer.StorageItemGuid)) : nullptr) {
          self.displaySlots_[answer.SlotIdx] = shown;
        } else {
          self.displaySlots_.Remove(answer.SlotIdx);
        }
        self.Reply(result(Code::Success));
        // Comes after displaySlots_ has changed, so the script finds the new display if it asks
        // for it.
        self.UpdateDisplayBuffs();
      });
}

}  // namespace ZoneServerLib::Components::Family
