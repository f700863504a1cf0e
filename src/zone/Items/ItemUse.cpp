// The use of items, and the cooldowns of their groups.
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/WebGameService/StoredCharacter.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

using GameCommon::ItemUseResponse;

namespace {

const Sym kBoxKind{"BoxKind"}, kCooldownGroup{"CooldownGroup"}, kCooldownTime{"CooldownTime"}, kEnableUseAll{"EnableUseAll"};

ItemUseResponse CheckUse(ItemInstance& item, int32_t level) {
  using enum PureFormula::ItemUtil::UsedResp;
  // Boxes are opened by the service.
  if (!item.GetStringOrDefault(kBoxKind).empty()) return ItemUseResponse::FAILED_USABLE;
  // Translates the rule's result into the reply code; results without a case of their own become
  // FAILED.
  switch (PureFormula::ItemUtil::CanBeUsed(item, level)) {
    case Ok:
      return ItemUseResponse::SUCCESS;
    case ABOVE_USAGE_LEVEL:
      return ItemUseResponse::ABOVE_USAGE_LEVEL;
    case TIME_EXPIRED:
      return ItemUseResponse::FAILED_TIME_EXPIRED;
    default:
      return ItemUseResponse::FAILED;
  }
}

}  // namespace

ItemUseResponse FocItemInventory::UseItem(int32_t handle) {
  const ItemPtr item = Get(handle);
  if (!item) return ItemUseResponse::FAILED;
  if (item->IsAwaitWebResponse()) return ItemUseResponse::FAILED_USABLE;
  // This branch bypasses CheckUse completely, so neither the level nor the expiry is tested for
  // the item.
  if (item->ClassName() == "Soul_Crystal") {
    // The item is only for dead characters, of any level.
    if (Parent()->IsAlive()) return ItemUseResponse::FAILED_INVALID_STATE;
  } else if (const auto result = CheckUse(*item, Parent()->Level()); result != ItemUseResponse::SUCCESS) {
    return result;
  }
  return UseOne(item);
}

ItemUseResponse FocItemInventory::UseItemAll(int32_t handle) {
  const ItemPtr item = Get(handle);
  if (!item) return ItemUseResponse::FAILED;
  if (item->IsAwaitWebResponse()) return ItemUseResponse::FAILED_USABLE;
  if (const auto result = CheckUse(*item, Parent()->Level()); result != ItemUseResponse::SUCCESS) return result;
  if (!item->GetBoolOrDefault(kEnableUseAll)) return ItemUseResponse::FAILED_INVALID_USEALL;
  // Read once before the loop, because each successful UseOne shrinks the stack.
  const int32_t count = item->StackCount();
  for (int32_t i = 0; i < count; ++i) {
    const auto result = UseOne(item);
    if (result == ItemUseResponse::SUCCESS) continue;
    // Pieces used before the failure stay used, so their cooldown must start. If the third of 5
    // fails, i is 2: two are gone, the cooldown runs and the failure code is returned. If the
    // first fails, nothing was used and no cooldown starts.
    if (i > 0) ResetGroupItemCooldown(*item);
    return result;
  }
  return ItemUseResponse::SUCCESS;
}

// The piece is consumed only after OnUsed succeeds, so a failed use costs nothing.
ItemUseResponse FocItemInventory::UseOne(const ItemPtr& item) {
  const auto result = item->OnUsed(Parent());
  if (result != ItemUseResponse::SUCCESS) return result;
  OnItemConsumed(item);
  NotifyProgress(QuestMsg::NotifyItemUsed, *item);
  return result;
}

void FocItemInventory::OnItemConsumed(const ItemPtr& item) {
  // The last piece, or an item that does not stack, is removed as a whole, so no stack of 0
  // remains.
  if (!item->IsStackable() || item->StackCount() <= 1) return RemoveItem(item, true, true);
  item->ChangeStackCountByConsumed(-1);
  AddStackCount(item, -1, false);
}

// Cooldowns.

void FocItemInventory::SetItemCooldown(const Seq<WebGameService::Contracts::Models::Persistency::CooldownData>& itemCooldowns) {
  // Each duration starts anew from the current time: 30 loaded at timestamp 1000 ends at 1030. An
  // unknown class is logged and skipped without stopping the rest, and a later entry of the same
  // group replaces an earlier one.
  for (const auto& [classId, cooldown] : itemCooldowns) {
    const auto row = IES::IESTableManager::GetClass("Item", classId);
    if (!row) {
      const auto client = Parent()->Client();
      Logger::Log::Warn("SetItemCooldown", "[{0}]{1} - class not found - idspace:{2}, classid:{3}", client ? client->FamilyName() : Str(),
                        client ? client->CharacterName : Str(), "Item", classId);
      continue;
    }
    if (const Str group = row->GetStringOrDefault(kCooldownGroup); !group.empty())
      m_tokens[group] = {GetEngine()->Timestamp(), static_cast<double>(cooldown), classId};
  }
}

// Gives the time left: used at 1000 for 30, it returns 20 at 1010 and a negative number after
// 1030. Without a group or a token it returns 0.
double FocItemInventory::GetGroupItemCooldown(ItemInstance& item) {
  const Str group = item.GetStringOrDefault(kCooldownGroup);
  const auto* token = group.empty() ? nullptr : m_tokens.Find(group);
  return token ? token->LastUsageTime + token->Duration - GetEngine()->Timestamp() : 0;
}

bool FocItemInventory::IsItemCooldownPassed(ItemInstance& item) {
  const Str group = item.GetStringOrDefault(kCooldownGroup);
  // The token must be looked up first, since a missing one gives 0, which is not below 0. At
  // exactly 0 left, an existing cooldown has not passed yet.
  return group.empty() || !m_tokens.contains(group) || GetGroupItemCooldown(item) < 0;
}

void FocItemInventory::ResetGroupItemCooldown(ItemInstance& item) {
  const Str group = item.GetStringOrDefault(kCooldownGroup);
  // The duration comes from the row named after the group. Without such a row, an earlier token
  // stays as it was.
  const auto row = group.empty() ? nullptr : IES::IESTableManager::GetClass("ItemCooldown", group);
  if (row) m_tokens[group] = {GetEngine()->Timestamp(), row->GetOrDefault(kCooldownTime), item.ClassId()};
}

}  // namespace ZoneServerLib::Components::Basic
