/*
 * Keeps the character's items as shared references in one list in order of arrival and in indexes
 * by handle, class and type, which Add and Remove change together. Cooldowns belong to groups
 * named in the item table, so using one item blocks the others of its group. Update runs once a
 * frame: it ages the running cooldowns and turns the two detection flags into at most one
 * InventorySlotChanged. The use methods check the item and its cooldown here, then send a request;
 * they neither take the item out nor start the cooldown.
 */
#include "client/Account/ItemInventory.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Quests/HaveItems.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/BarrackUtil.h"

namespace ClientLib {

namespace {

// The lookups return references, so a miss needs an empty list that outlives the call.
const ItemInventory::Items kNone;

// A category without a case here gives an empty text, which GetPotionSlotName takes as no match.
constexpr std::string_view SubCategoryOf(PotionSubCategory category) {
  switch (category) {
    case PotionSubCategory::HealingPotion:
      return "HealingPotion";
    case PotionSubCategory::SPPotion:
      return "SPPotion";
    case PotionSubCategory::Buff:
      return "Buff";
    default:
      return {};
  }
}
Str SubCategory(const ItemInstance& item) { return item.BaseClass->GetStringOrDefault("SubCategory"); }

}  // namespace

// Adding, finding and removing items.

void ItemInventory::Add(const Ref<ItemInstance>& item) {
  // The handle index goes first because it alone detects a duplicate. Leaving here keeps the
  // second item out of the other lists too, so they don't drift apart.
  if (!byHandle_.TryAdd(item->Handle, item).second) {
    Logger::Log::Error("ItemInventory", "There is an item with handle {0} already: {1}", item->Handle, item->ClassName());
    return;
  }
  items_.push_back(item);
  byClass_[item->ClassId()].push_back(item);
  byType_[static_cast<size_t>(item->Itemtype)].push_back(item);
  OnUpdate(item);
  // Only a flag, so many items added in one frame cost a single recount in Update.
  CountChangeDetection = true;
}

void ItemInventory::Remove(const Ref<ItemInstance>& item) {
  // Compares the instance and not just the handle, so another object with the same handle removes
  // nothing.
  if (FindByHandle(item->Handle) != item) return;
  const Ref<ItemInstance> removed = item;  // the caller's may be one of the lists'
  std::erase(items_, removed);
  byHandle_.Remove(removed->Handle);
  // The class keeps its entry with a list that may now be empty, so a class id that is found
  // doesn't prove that there is an item.
  std::erase(byClass_[removed->ClassId()], removed);
  std::erase(byType_[static_cast<size_t>(removed->Itemtype)], removed);
  CountChangeDetection = true;
}

void ItemInventory::OnUpdate(const Ref<ItemInstance>& item) { OnItemUpdate(client_, item->ClassName()); }

// The cooldown groups stay, since they come from the item table and not from the items held; only
// their state is reset.
void ItemInventory::Clear() {
  items_.clear();
  byHandle_.clear();
  byClass_.clear();
  byType_ = {};
  GroupItemCooldownReset();
  potionSlots_ = {};
}

// Differs from Count(): an item takes as many slots as its InventoryOccupy says, and one if it
// says nothing. Items with 1, 0 and no value make 2.
int32_t ItemInventory::InventoryCount() const {
  int32_t count = 0;
  for (const auto& item : items_) count += item->GetIntOrDefault("InventoryOccupy", 1);
  return count;
}
int32_t ItemInventory::ItemInventoryMaxSlots() const {
  if (!client_.Player) return 0;
  return ServiceCommon::Util::InventoryUtil::GetMaxInventorySlot(*client_.Player, client_.FamilyData->BuffInventory->GetToken().get());
}

Ref<ItemInstance> ItemInventory::FindByHandle(int32_t handle) const {
  const auto* found = byHandle_.Find(handle);
  return found ? *found : nullptr;
}
// The index knows class ids only, so the name goes through the item table first. A name that isn't
// there gives the empty list.
const ItemInventory::Items& ItemInventory::FindAllByClassName(std::string_view className) const {
  const auto row = IES::IESTableManager::GetClass("Item", className);
  return row ? FindAllByClassId(row->ClassId()) : kNone;
}
const ItemInventory::Items& ItemInventory::FindAllByClassId(int32_t classId) const {
  const Items* found = byClass_.Find(classId);
  return found ? *found : kNone;
}
const ItemInventory::Items& ItemInventory::GetByType(ItemInstance::ItemTypes type) const { return byType_[static_cast<size_t>(type)]; }

int32_t ItemInventory::GetStackCount(const Items& items) {
  int32_t count = 0;
  for (const auto& item : items) count += item->StackCount();
  return count;
}

// Cooldowns.

void ItemInventory::InitCooldownGroup() {
  const auto table = IES::IESTableManager::GetTable("Item");
  if (!table) {
    Logger::Log::Error("ItemInventory", "ItemList is null!");
    return;
  }
  for (const auto& row : table->Rows()) {
    const Str group = row->GetStringOrDefault("CooldownGroup");
    if (group.empty()) continue;
    // The first row of a group creates its token, and later rows join it. The group's name is also
    // the key of its ItemCooldown row, so that is looked up once.
    auto [token, isNew] = cooldowns_.TryAdd(group, {});
    token->items.push_back(row);
    if (isNew) token->cooldownIes = IES::IESTableManager::GetClass("ItemCooldown", group);
  }
}

// Brings back the length from the table, so one set by SetGroupItemCooldown holds for a single
// run. A group without a cooldown row gets 0.
void ItemInventory::Reset(GroupItemCooldownToken& token) {
  token.cooldownTime = token.cooldownIes ? static_cast<float>(token.cooldownIes->GetOrDefault("CooldownTime")) : 0;
  token.cooldownLabel = "";
  token.fillAmount = 0;
  token.usable = true;
}
void ItemInventory::ResetToken(std::string_view group) {
  if (auto* token = cooldowns_.Find(group)) Reset(*token);
}
// Builds the groups on the first call that finds the item table. Until then CheckItemCooldown
// refuses items that have a group.
void ItemInventory::GroupItemCooldownReset() {
  if (cooldowns_.empty() && IES::IESTableManager::Contains("Item")) InitCooldownGroup();  // else the data haven't come yet
  for (auto& [group, token] : cooldowns_) Reset(token);
}

bool ItemInventory::CheckItemCooldown(std::string_view group) const {
  const auto* token = cooldowns_.Find(group);
  // No group means no cooldown, but a group without a token counts as not usable.
  return group.empty() || (token && token->usable);
}
void ItemInventory::StartCooldown(std::string_view group) {
  if (auto* token = cooldowns_.Find(group)) {
    token->lastUsageTime = client_.Clock->Now();
    token->usable = false;
  }
}
void ItemInventory::SetGroupItemCooldown(int32_t classId, float cooldown) {
  const auto row = IES::IESTableManager::GetClass("Item", classId);
  // An unknown class gives the empty group. InitCooldownGroup skips empty names, so no token is
  // found and nothing starts.
  const Str group = row ? row->GetStringOrDefault("CooldownGroup") : "";
  if (auto* token = cooldowns_.Find(group)) {
    token->cooldownTime = cooldown;
    StartCooldown(group);
  }
}

// The frame.

void ItemInventory::Update(double) {
  // Without a player the flags stay raised, and the change is reported once there is one.
  if (!client_.Player) return;
  for (auto& [group, token] : cooldowns_) {
    if (token.usable) continue;
    const auto elapsed = static_cast<float>(client_.Clock->Now() - token.lastUsageTime);
    // With 4 of 10 seconds gone, the fill is 1 - 4 / 10 = 0.6 and the label "6".
    token.fillAmount = 1 - elapsed / token.cooldownTime;
    token.cooldownLabel = Format("{0}", ToInt(token.cooldownTime - elapsed));
    // Comes after the drawing values, so that Reset replaces a fill which may have dropped below
    // 0.
    if (elapsed >= token.cooldownTime) Reset(token);
  }
  // Both checks run before the test. Joined directly by ||, a changed count would skip the second
  // one and the event would carry the old capacity.
  const bool countChanged = CheckItemCountChange(), maximumChanged = CheckMaximumSlotChange();
  if (countChanged || maximumChanged) InventorySlotChanged(prevInventoryCount_, prevInventoryMaxSlot_);
}

bool ItemInventory::CheckItemCountChange() {
  if (!std::exchange(CountChangeDetection, false)) return false;
  const int32_t count = InventoryCount();
  // Stores the new count and compares the old one: 5 before and 7 now gives true. One item added
  // and another of the same size removed gives false.
  return std::exchange(prevInventoryCount_, count) != count;
}
// Unlike the count, a raised flag is reported even if the capacity turns out the same.
bool ItemInventory::CheckMaximumSlotChange() {
  if (!std::exchange(MaxSlotChangeDetection, false)) return false;
  prevInventoryMaxSlot_ = ItemInventoryMaxSlots();
  return true;
}

// Use.

bool ItemInventory::CanUse(Ptr<ItemInstance> item) const {
  // An object that merely shares its handle with a held item is refused, as the instances must
  // match.
  return item && FindByHandle(item->Handle).get() == item.get() && CheckItemCooldown(item->CooldownGroup());
}
bool ItemInventory::UseConsumeItem(Ptr<ItemInstance> item) { return CanUse(item) && ReqZoneItemUse(client_, item->Handle); }
bool ItemInventory::UseConsumeItemAll(Ptr<ItemInstance> item) { return CanUse(item) && ReqZoneItemUseAll(client_, item->Handle); }
bool ItemInventory::UseItemBox(Ptr<ItemInstance> item, const Seq<int32_t>& choices) {
  if (!CanUse(item) || item->BaseClass->GetStringOrDefault("Group") != "Box") return false;
  ReqZoneItemBoxUse(client_, item->Handle, choices);
  return true;
}
bool ItemInventory::UseItemBoxAll(Ptr<ItemInstance> item) {
  if (!CanUse(item) || item->BaseClass->GetStringOrDefault("Group") != "Box" || !item->BaseClass->GetBoolOrDefault("EnableUseAll"))
    return false;
  ReqZoneItemBoxUseAll(client_, item->Handle);
  return true;
}

// Potion slots.

Ref<ItemInstance> ItemInventory::GetPotionSlot(PotionSlots slot) const {
  // A negative slot becomes a huge unsigned number, so one comparison covers both ends.
  const auto index = static_cast<size_t>(slot);
  return index < potionSlots_.size() ? potionSlots_[index] : nullptr;
}
Str ItemInventory::GetPotionSlotName(int32_t index) {
  return index < 0 || index >= static_cast<int32_t>(PotionSlots::Max) ? Str("") : Format("EquippedPotion{0}", index);
}
Str ItemInventory::GetPotionSlotName(PotionSubCategory category) const {
  // May be empty, for FuryPotion for instance. The loop tests for that, or an item without a
  // SubCategory would match. Of two matching slots, the first wins.
  const std::string_view wanted = SubCategoryOf(category);
  for (size_t i = 0; i < potionSlots_.size(); ++i)
    if (potionSlots_[i] && !wanted.empty() && SubCategory(*potionSlots_[i]) == wanted) return GetPotionSlotName(static_cast<int32_t>(i));
  return "";
}

// A null item empties the slot and writes an empty name for the behaviours. Without a player or
// data table only the slot is set.
void ItemInventory::SetEquipPotionSlot(PotionSlots slot, const Ref<ItemInstance>& item) {
  const auto index = static_cast<int32_t>(slot);
  const Str name = GetPotionSlotName(index);
  if (name.empty()) return;
  if (client_.Player && client_.Player->BT && client_.Player->BT->DataTable())
    client_.Player->BT->DataTable()->Set(name, item ? item->ClassName() : Str(""));
  potionSlots_[static_cast<size_t>(index)] = item;
}

UsePotionResult ItemInventory::UsePotionSlot(PotionSlots slot) {
  const auto item = GetPotionSlot(slot);
  if (!item) return UsePotionResult::NoItem;
  const Str kind = SubCategory(*item);
  const FieldObject& player = *client_.Player;
  // Health is compared in whole numbers, so 100.2 of 100.4 counts as full. Both checks come before
  // the request, so that no potion is spent for nothing.
  if (kind == "HealingPotion" && ToInt(player.HP()) == ToInt(player.MaxHP())) return UsePotionResult::MaxHP;
  if (kind == "SPPotion" && player.MP() == player.MaxMP()) return UsePotionResult::MaxMP;
  // Every refusal by UseConsumeItem is reported as Cooldown, not only a running one.
  return UseConsumeItem(item) ? UsePotionResult::Success : UsePotionResult::Cooldown;
}

}  // namespace ClientLib
