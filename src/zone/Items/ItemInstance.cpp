/*
 * Keeps the live state of an item over its table row, and builds such items, either new or from
 * stored values. Changes call Wake, which queues the item with its inventory; the inventory then
 * calls Update, which stores pending counts, sends the card slots, runs the script and wakes the
 * item again while work remains. Pending counts move into sentCount_ when they are sent and leave
 * it when the answer comes. Building has a fixed order: the script's OnCreate, then the handle and
 * the values, and OnPostInit last, because it reads the finished state and connects property
 * changes to Wake.
 */
#include "zone/Items/ItemInstance.h"

#include <algorithm>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Contracts/Scripting/IItemScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

using Scripting::IItemScript;
using namespace ServiceCommon::IESNames;

namespace {

// Cards are rows of this table too, so AddCardSlot looks them up under the same name.
constexpr std::string_view kIdspace = "Item";
const Sym kSubCategory{"SubCategory"};

}  // namespace

// The packet cache is keyed by itemType_, so that member must stay declared before packetCache_:
// members are initialized in the order of their declaration.
ItemInstance::ItemInstance(GameEngine& engine, IESClass& row)
    : engine_(engine),
      itemType_(PureFormula::ItemUtil::ConvertStringToItemType(row.GetStringOrDefault(PropNames::ItemType))),
      equipSlotRange_(IES::GetIntRange(row, PropNames::EquipSlot)),
      packetCache_(engine.LookupModule(), LookUpKey::Item(itemType_)) {
  IES(Ref<IESObject>::New(&row));
  const Str script = row.GetStringOrDefault(PropNames::Script);
  // Null for a row without a script. The test that follows covers this and a failed creation
  // alike, and the other methods rely on a null script_ meaning "no script".
  script_ = script.empty() ? nullptr : Scripting::NewScript<IItemScript>(engine, script);
  if (!script_) return;
  script_->Self(this);
  // Read once and kept, so that Update wakes the item in every frame only for a script that has
  // something to do there.
  updatesScript_ = engine.ScriptProvider()->GetScriptFunc(IItemScript::Category, script)->HasOnUpdate;
}
ItemInstance::~ItemInstance() = default;

void ItemInstance::Dispose() {
  lease_ = {};
  packetCache_.Dispose();
}

Str ItemInstance::Category() { return IES()->Category(); }
Str ItemInstance::ExtendType() { return GetStringOrDefault("Extend"); }
int32_t ItemInstance::MaxStackCount() { return GetIntOrDefault(PropNames::MaxStackPerSlot); }

uint64_t ItemInstance::Guid() const { return IES::GUIDGroup::GetGUID(Handle()).value_or(IES::GUID()).Value; }
void ItemInstance::Lease(HandleLease lease) {
  // The handle has to be read before the next line moves the lease away.
  Handle(lease.Handle());
  lease_ = std::move(lease);
}

// Stored values.

int32_t ItemInstance::StackCount() { return GetIntOrDefault(PropNames::StackCount, 1); }
void ItemInstance::StackCount(int32_t value) {
  // The default differs from that of the getter, which takes a missing count as 1. Here it counts
  // as nothing, so the first count of a new item is reported as a gain. Going from 3 to 5 reports
  // 2, going from 5 to 3 reports nothing. The difference must be taken before Set overwrites the
  // old count.
  const int32_t added = value - GetIntOrDefault(PropNames::StackCount);
  if (added > 0) SendItemAddMessages(added);
  Set(PropNames::StackCount, value);
}

void ItemInstance::SetLevel(int32_t level, int32_t exp) {
  // A stored level of 0 becomes 1, so an item that went through here has at least level 1.
  Set(PropNames::Level, std::max(level, 1));
  Set(PropNames::ItemExp, exp);
}
void ItemInstance::SetTranscendence(int32_t transcendence) { Set(PropNames::TranscendenceValue, transcendence); }
void ItemInstance::SetReinforce(int32_t reinforce) { Set(PropNames::Reinforce, reinforce); }

void ItemInstance::SetProp(std::string_view name, int32_t value) {
  if (!IES()->IsCP(name)) Set(name, value);
}

void ItemInstance::SetExpireDateTime(DateTime expire) {
  Set(PropNames::ExpireTime, expire);
  // OnUpdate looks at the time only while this is set, so a new time limit also restarts a check
  // that had ended.
  expireTimeCheck_ = true;
  Wake();
}
std::optional<DateTime> ItemInstance::GetExpireDateTime() {
  return ContainsKey(PropNames::ExpireTime) ? std::optional(GetDateTime(PropNames::ExpireTime)) : std::nullopt;
}
bool ItemInstance::IsExpired() {
  const auto end = GetExpireDateTime();
  // The end itself still counts as valid, which matches the comparison in OnUpdate.
  return end && *end < DateTime::UtcNow();
}

DbItemObject ItemInstance::ToDbItemObject() {
  DbItemObject stored;
  stored.Guid = Guid();
  stored.ClassId = ClassId();
  stored.Idspace = kIdspace;
  stored.Level = GetIntOrDefault(PropNames::Level);
  stored.Reinforce = GetIntOrDefault(PropNames::Reinforce);
  stored.Transcendence = GetIntOrDefault(PropNames::TranscendenceValue);
  for (const auto& [name, value] : IES()->InstanceProperties()) stored.Props.Set(name.Text(), value.GetInt());
  for (const CardPtr& card : cards_) stored.Cards.Add({card->Guid(), card->ClassId(), card->Level()});
  return stored;
}

void ItemInstance::SendItemAddMessages(int32_t count) {
  // The user is set only by the script calls below, so an item without a script reports no gains.
  if (user_)
    user_->SendItemGetMessage(GetStringOrDefault(PropNames::ItemType), GetStringOrDefault(kSubCategory),
                              GetStringOrDefault(PropNames::Group), GetIntOrDefault(PropNames::Grade, 1), count);
}

// Counts that the service has yet to confirm.

void ItemInstance::ChangeStackCountByHunt(int32_t addCount) {
  // Only the pending total changes here, not the stack count. Gains of 3 and 2 before the next
  // store go out as one change of 5.
  changedCountByHunt_ += addCount;
  Wake();
}
void ItemInstance::ChangeStackCountByConsumed(int32_t addCount) {
  changedCountByConsumed_ += addCount;
  Wake();
}
int32_t ItemInstance::TakeChangedCount(bool consumed) {
  // Moving the count to sentCount_ keeps UnconfirmedCount steady while the request is under way.
  // With 5 won and 2 used up it is 5 - 2 + 0 = 3; after taking the 5 it is 0 - 2 + 5 = 3. It drops
  // to -2 once ChangedCountAnswered(5) is called.
  const int32_t count = std::exchange(consumed ? changedCountByConsumed_ : changedCountByHunt_, 0);
  sentCount_ += count;
  return count;
}

// Cards.

CardPtr ItemInstance::AddCardSlot(uint64_t guid, int32_t classId, int32_t level) {
  const auto row = IES::IESTableManager::GetClass(kIdspace, classId);
  if (!row) {
    Logger::Log::Error("ItemInstance", "AddCardSlot error - not found BossCard in ItemTable : {0}", classId);
    return nullptr;
  }
  // The packet isn't sent here but in the next Update, so several changes in one frame share a
  // single packet.
  isCardSlotChanged_ = true;
  Wake();
  return cards_.emplace_back(std::make_shared<CardInstance>(engine_, *this, *row, guid, level));
}

CardPtr ItemInstance::RemoveCardSlot(uint64_t guid) {
  // This copy keeps the card alive after it is erased from the list, so the caller can still use
  // it.
  const CardPtr card = GetCard(guid);
  if (!card) return nullptr;
  cards_.erase(std::ranges::find(cards_, card));
  isCardSlotChanged_ = true;
  Wake();
  return card;
}

CardPtr ItemInstance::GetCard(uint64_t guid) const {
  const auto found = std::ranges::find(cards_, guid, [](const CardPtr& card) { return card->Guid(); });
  return found == cards_.end() ? nullptr : *found;
}

bool ItemInstance::CanUnequipCard() const {
  // True for an item without cards, whereas the overload for one card is false if the item doesn't
  // have that card.
  return std::ranges::none_of(cards_, [](const CardPtr& card) { return card->IsCoolingDown(); });
}
bool ItemInstance::CanUnequipCard(uint64_t guid) const {
  const CardPtr card = GetCard(guid);
  return card && !card->IsCoolingDown();
}

// The script.

void ItemInstance::OnCreate() {
  if (script_) script_->OnCreate();
}

void ItemInstance::OnPostInit() {
  packetCache_.PostInit(*IES());
  // Set after PostInit, so that filling the cache doesn't call it. The capture of this is sound
  // because the cache is a member and dies with the item.
  packetCache_.Changed = [this] { Wake(); };
  expireTimeCheck_ = ContainsKey(PropNames::ExpireTime);
  if (script_) script_->OnPostInit();
}

GameCommon::ItemUseResponse ItemInstance::OnUsed(Ptr<FieldObject> user) {
  if (!script_) return GameCommon::ItemUseResponse::FAILED;
  // Set before the script runs, so that the script finds the current user through the item.
  user_ = user;
  return script_->OnUse();
}

void ItemInstance::OnTaken(Ptr<FieldObject> taker) {
  if (!script_) return;
  user_ = taker;
  script_->OnTake(taker);
}

void ItemInstance::OnAdded(Ptr<FieldObject> owner, bool sendOnAddedMessageToFoc) {
  if (!script_) return;
  user_ = owner;
  if (!owner) return;
  const uint64_t guid = IES::GUIDGroup::GetGUID(owner->Handle()).value_or(IES::GUID()).Value;
  // Must be worked out before the id is added, or it would be true at once. If the item goes to A,
  // to B and back to A, the script gets false, false and true.
  const bool addedBefore = std::ranges::find(prevAddedGuids_, guid) != prevAddedGuids_.end();
  if (!addedBefore) prevAddedGuids_.push_back(guid);
  script_->OnAdded(addedBefore);
  // Comes after the script, so a stack count that the script changed is the one reported.
  if (sendOnAddedMessageToFoc) SendItemAddMessages(StackCount());
}

void ItemInstance::OnLoaded(Ptr<FieldObject> owner) {
  if (!script_) return;
  user_ = owner;
  // Loading isn't a gain: the owner isn't noted in prevAddedGuids_ and no message goes to
  // achievements.
  script_->OnLoaded();
}

void ItemInstance::OnEnteredMap(Ptr<FieldObject> owner) {
  if (!script_) return;
  user_ = owner;
  script_->OnEnteredMap(isEquipped_);
}

void ItemInstance::OnRecalcCp() {
  if (script_) script_->OnRecalcCp();
}
void ItemInstance::OnRemove() {
  if (script_) script_->OnRemoved();
}
bool ItemInstance::IsUsableWebItem(const Seq<int32_t>& choices) { return !script_ || script_->IsUsableWebItem(choices); }

// The frame.

void ItemInstance::Inventory(FocItemInventory* value) {
  inventory_ = value;
  // The flag says that the item is queued with its inventory. Left over from the previous one, it
  // would make Wake return early and the new inventory would never update the item.
  isAwake_ = false;
  Wake();
}

void ItemInstance::Wake() {
  // The order of the two tests matters: without an inventory the flag isn't set, so an item
  // changed before it is added can still be woken later.
  if (!inventory_ || std::exchange(isAwake_, true)) return;
  inventory_->Wake(Handle());
}

void ItemInstance::Update(FieldObject& owner, double dt) {
  // Cleared first, so that a Wake from anything below queues the item again.
  isAwake_ = false;
  // The clock is last in the condition, so it runs only while there are counts to store and no
  // answer is awaited.
  if (HasChangedCount() && !IsAwaitWebResponse() && autoSyncDbClock_.Update(dt)) {
    autoSyncDbClock_.Reset();
    inventory_->StoreCounts({shared_from_this()});
  }
  UpdateCard(owner);
  OnUpdate(&owner, dt);
  if (HasChangedCount() || expireTimeCheck_ || updatesScript_) Wake();
}

void ItemInstance::UpdateCard(FieldObject& owner) {
  // The flag is cleared as it is read, so a change is sent once. The packet lists the whole set of
  // cards; an empty list tells the client that the last one is gone.
  if (!std::exchange(isCardSlotChanged_, false)) return;
  Packet::Message::PKS_ZC_CARD_SLOT packet;
  packet.ItemHandle = Handle();
  for (const CardPtr& card : cards_) packet.Cards.Add({card->ClassId(), card->Level(), card->Guid()});
  owner.SendPacket(packet);
}

void ItemInstance::OnUpdate(Ptr<FieldObject> owner, double dt) {
  if (script_) script_->OnUpdate(owner, dt);
  if (!expireTimeCheck_) return;
  const auto end = GetExpireDateTime();
  // Turns false when the time is over or the limit is gone, so OnTimeExpired runs once and not in
  // each later frame.
  expireTimeCheck_ = end && DateTime::UtcNow() <= *end;
  if (end && !expireTimeCheck_ && script_) script_->OnTimeExpired();
}

// Packets.

Ref<PKS_ZC_IESOBJECT> ItemInstance::GetAddPacket() { return packetCache_.GetAddPacket(*IES(), Handle(), true); }

Ref<PKS_ZC_IESOBJECT> ItemInstance::GetUpdatePacket() {
  using enum GameCommon::EPropId;
  const auto packet = packetCache_.GetUpdatePacket(*IES(), Handle());
  // Leaves before the two exchanges, so the drop position and the merge mark wait for the next
  // update that has a packet.
  if (!packet) return nullptr;
  if (const auto place = std::exchange(DropPosition, std::nullopt)) {
    packet->properties.Add({dropX, place->X});
    packet->properties.Add({dropY, place->Y});
  }
  if (std::exchange(this->StackItemMerge, false)) packet->properties.Add({GameCommon::EPropId::StackItemMerge, 1});
  return packet;
}

}  // namespace ZoneServerLib

namespace ZoneServerLib::ItemFactory {

namespace {

constexpr std::string_view kLogger = "ItemFactory";

ItemPtr Construct(GameEngine& engine, IESClass& row) {
  auto item = std::make_shared<ItemInstance>(engine, row);
  item->OnCreate();
  return item;
}

ItemPtr NewItem(GameEngine& engine, IESClass& row, bool temporary) {
  const auto item = Construct(engine, row);
  if (temporary) {
    // An item on the ground gets a bare handle without a lease, and isn't bound yet.
    item->Handle(IES::GUIDGroup::CreateHandleTemporary());
  } else {
    if (const Str bound = PureFormula::ItemUtil::BindOnPick(row); !bound.empty()) item->Set(bound, 1);
    item->Lease(HandleLease(IES::GUIDGroup::CreateHandle()));
  }
  item->OnPostInit();
  return item;
}

ItemPtr CreateByName(GameEngine& engine, std::string_view className, bool temporary) {
  if (const auto row = IES::IESTableManager::GetClass(kIdspace, className)) return NewItem(engine, *row, temporary);
  Logger::Log::Error(kLogger, "CreateInstance(className) - not found item : {0}", className);
  return nullptr;
}

}  // namespace

ItemPtr CreateInstance(GameEngine& engine, int32_t classId) {
  if (const auto row = IES::IESTableManager::GetClass(kIdspace, classId)) return NewItem(engine, *row, false);
  Logger::Log::Error(kLogger, "CreateInstance(classId) - not found item : {0}", classId);
  return nullptr;
}
ItemPtr CreateInstance(GameEngine& engine, std::string_view className) { return CreateByName(engine, className, false); }
ItemPtr CreateFieldItemInstance(GameEngine& engine, std::string_view className) { return CreateByName(engine, className, true); }

ItemPtr LoadInstance(GameEngine& engine, const DbItemObject& dbInfo) {
  const auto row = IES::IESTableManager::GetClass(kIdspace, dbInfo.ClassId);
  if (!row) {
    Logger::Log::Error(kLogger, "LoadInstance - not found item : {0}", dbInfo.ClassId);
    return nullptr;
  }
  const auto item = Construct(engine, *row);
  // The handle is derived from the stored id, so Guid() gives the service's id from here on.
  item->Lease(HandleLease(IES::GUIDGroup::ConvertHandle({dbInfo.Guid})));
  item->HasTemporaryGuid = false;
  // Goes first, so the separate fields win: with a level of 3 among the properties and
  // dbInfo.Level at 5, the item ends up at 5. Transcendence and reinforcement override only when
  // above 0.
  for (const auto& [name, value] : dbInfo.Props) item->SetProp(name, value);
  item->SetLevel(dbInfo.Level, dbInfo.Exp);
  if (dbInfo.Transcendence > 0) item->SetTranscendence(dbInfo.Transcendence);
  if (dbInfo.Reinforce > 0) item->SetReinforce(dbInfo.Reinforce);
  // A card without a row is logged and left out, and the item loads without it. Adding cards also
  // marks the slots as changed, so the first Update sends them.
  for (const auto& card : dbInfo.Cards) item->AddCardSlot(card.CardGuid, card.CardClassId, card.CardLevel);
  if (dbInfo.ExpireDateTime) item->SetExpireDateTime(*dbInfo.ExpireDateTime);
  item->OnPostInit();
  return item;
}

}  // namespace ZoneServerLib::ItemFactory
