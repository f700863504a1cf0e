// The character's equipment. Changes take effect at once and are stored afterwards.
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/SkillData.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/NumberedNames.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using GameCommon::EquipResponse;

namespace {

// These columns are numbered from 0. The number of a slot and of its value go together: one holds
// the class id of the option, the other its strength.
NumberedNames optionSlot{"OptionSlot"}, optionSlotValue{"OptionSlotValue"};
NumberedNames fixedOptionSlot{"FixedOptionSlot"}, fixedOptionSlotValue{"FixedOptionSlotValue"};
const Sym kUseEquipBuff{"UseEquipBuff"}, kEquipBuffName{"EquipBuffName"}, kIsEquipItemBuff{"IsEquipItemBuff"};

// The items in these slots decide on the stance.
constexpr bool IsWeaponSlot(int32_t slot) { return slot == 0 || slot == 1; }

// The length of the item's list of fixed options tells how many of the numbered slots are read.
size_t FixedOptionCount(ItemInstance& item) { return IES::GetStringArray(item, PropNames::FixedOption).size(); }

// Calls f(buffName, level) for the buffs of the item's fixed options.
template <class F>
void ForEachBuff(ItemInstance& item, Ptr<IESTable> options, const F& f) {
  // Items without this flag give no buffs, even if their options name some.
  if (!item.GetBoolOrDefault(kUseEquipBuff)) return;
  // A caller may pass the table; null means that it is looked up here. If there is none, the count
  // is 0 and nothing is called.
  if (!options) options = IES::IESTableManager::GetTable("ItemOption");
  const size_t count = options ? FixedOptionCount(item) : 0;
  // Slots whose option isn't in the table are skipped. An option can name several buffs, and they
  // all get the value of its slot as their level.
  for (size_t i = 0; i < count; ++i)
    if (const auto option = options->TryGet(item.GetIntOrDefault(fixedOptionSlot[i])))
      for (const Str& buffName : IES::GetStringArray(*option, kEquipBuffName)) f(buffName, item.GetIntOrDefault(fixedOptionSlotValue[i]));
}

}  // namespace

Ptr<ItemInstance> FocItemInventory::GetEquipItem(int32_t slotid) { return GetEquipSlot(slotid).get(); }
// Null for an empty slot. Looking it up adds no entry, so m_equipSlots holds occupied slots alone,
// which the loops over it rely on.
ItemPtr FocItemInventory::GetEquipSlot(int32_t slotId) const {
  const auto* item = m_equipSlots.Find(slotId);
  return item ? *item : nullptr;
}

Seq<GameCommon::EquippedItemInfo> FocItemInventory::CustomizeEquippedItems() {
  Seq<GameCommon::EquippedItemInfo> items{empty};
  for (const auto& [slot, item] : m_equipSlots) items.Add({item->ClassId(), slot});
  return items;
}

// Gives the lowest free slot that suits the item: with a range of 4 to 5 and slot 4 taken, that is
// 5. The result is -1 for no item, for one that can't be worn, or if the whole range is taken.
int32_t FocItemInventory::FindEquipableSlotIndex(const ItemPtr& item) const {
  if (!item || !item->CanEquip()) return -1;
  const auto range = item->EquipSlotRange();
  for (int32_t slot = range.min; slot <= range.max; ++slot)
    if (!m_equipSlots.contains(slot)) return slot;
  return -1;
}

// Putting on.

EquipResponse FocItemInventory::EquipItem(int32_t itemHandle, int32_t slotIndex, bool save, bool sync) {
  // Equip makes the change itself; this method checks the handle and the slot, then brings the
  // view, cards, stats, stance and quests up to date. `save` stores the change and tells the
  // quests, `sync` tells the client.
  const auto player = Parent();
  const ItemPtr item = Get(itemHandle);
  if (!item) {
    Logger::Log::Warn(kLogger, "Equip Fail. {0}, Handle: {1}", player->ClassName(), itemHandle);
    return EquipResponse::ITEM_NULL;
  }
  // Checked here because Equip doesn't look at the item's slot range.
  if (!item->EquipSlotRange().Inside(slotIndex)) {
    Logger::Log::Warn(kLogger, "Equip Fail - Bad Slot. {0}, Handle: {1}", player->ClassName(), itemHandle);
    return EquipResponse::INVALID_SLOT;
  }
  if (const EquipResponse result = Equip(slotIndex, item, save); result != EquipResponse::SUCCESS) {
    Logger::Log::Warn(kLogger, "{0}-{1} Item Equip Failed. Reason : {2}", player->ClassName(), item->ClassName(), result);
    return result;
  }
  if (auto view = player->Synchronize()) sync ? view->SyncEquipmentsInfo(*this) : view->UpdateEquipmentsInfo(*this);
  // Goes through a copy, so that a change of the item's card list by EquipCard can't upset the
  // loop.
  for (const CardPtr& card : std::vector(item->Cards())) EquipCard(card);
  if (sync) {
    PKS_ZC_ITEM_EQUIP reply;
    reply.itemHandle = itemHandle;
    reply.equipSlotId = slotIndex;
    player->SendPacket(reply);
  }
  // Comes after Equip has filled the slot, because the sums are worked out from m_equipSlots.
  ItemEquippedChange(*item, true);
  if (auto stances = player->StanceManager(); stances && IsWeaponSlot(slotIndex)) stances->CheckStanceSet();
  if (save) {
    NotifyItemEquippedMessage message;
    message.ClassNameOfTarget = item->ClassName();
    player->OnReceiveQuestMsg(player, QuestMsg::NotifyItemEquipped, &message);
  }
  return EquipResponse::SUCCESS;
}

// The refusals that concern the item itself come first, so that nothing worn is taken off for an
// item that couldn't be put on anyway.
EquipResponse FocItemInventory::Equip(int32_t slotId, const ItemPtr& item, bool save) {
  if (!item) return EquipResponse::ITEM_NULL;
  if (item->IsEquipped()) return EquipResponse::ITEM_ALREADY_EQUIPPED;
  if (item->IsStackable()) return EquipResponse::ITEM_IS_STACK;
  if (item->IsAwaitWebResponse()) return EquipResponse::AWAIT_WEB_RESPONSE;
  const auto player = Parent();
  // The player's script has a say of its own, for instance by class or level rules it may hold.
  // Without such a script there is no further condition.
  if (auto* script = dynamic_cast<Scripting::IPlayerScript*>(player->ScriptClass().get()))
    if (const EquipResponse result = script->CheckEquip(slotId, item.get()); result != EquipResponse::SUCCESS) return result;

  // As a number this is 0 or 1, so a two-handed weapon reaches over one more slot. Put into slot 0
  // it clears 0 and 1, while another item clears just its own.
  const bool isTwoHanded = PureFormula::ItemUtil::IsWeapon(*item) && PureFormula::ItemUtil::IsTHWeapon(*item);
  for (int32_t slot = slotId; slot <= slotId + isTwoHanded; ++slot)
    if (m_equipSlots.contains(slot) && !Unequip(slot, save)) return EquipResponse::FAILED_UNEQUIP;

  // The slot, the item's flag and the attached properties of item and cards belong together.
  // TakeOff undoes all of them, so a new kind of link has to be added in both places.
  m_equipSlots[slotId] = item;
  item->IsEquipped(true);
  item->Worn.Attach(player->IES(), item->IES());
  for (const CardPtr& card : item->Cards()) card->Worn.Attach(player->IES(), card->IESObj());

  const auto client = player->Client();
  // The item is worn by now, whatever the service says. Unsaved changes, and those of objects
  // without a client or the PC tag, end here.
  if (!save || !client || !player->HasTag(EFOTag::PC)) return EquipResponse::SUCCESS;
  const auto hold = Hold({item});
  client->PersistencyClient()
      ->Send(Web::QueryEquipCharacterItem{item->ClassId(), item->Guid(), slotId, item->GetIntOrDefault(PropNames::Level, 1),
                                          item->GetIntOrDefault(PropNames::Reinforce)})
      .Then([hold, item](const Web::QueryEquipCharacterItem::Response& answer) {
        // The answer may bring changed properties for the item. They are dropped if there is no
        // player to take them.
        if (const auto owner = hold->End()) owner->Items()->SetPropsByWeb(item, answer.Props);
      })
      .Catch([hold](const std::exception&) { hold->End(); });
  return EquipResponse::SUCCESS;
}

// Taking off.

bool FocItemInventory::UnEquipItem(int32_t slotIndex) {
  // For a request to take something off: saves the change and sends the new look, which Unequip
  // alone doesn't do.
  if (!Unequip(slotIndex, true)) return false;
  if (auto view = Parent()->Synchronize()) view->SyncEquipmentsInfo(*this);
  return true;
}

// Decides whether the slot may be cleared and leaves the work to TakeOff. An empty slot gives
// false too, so Equip checks that it is taken before calling this.
bool FocItemInventory::Unequip(int32_t slotId, bool save) {
  const ItemPtr item = GetEquipSlot(slotId);
  if (!item || item->IsAwaitWebResponse()) return false;
  // A card that is still cooling down keeps its item on. Otherwise the cooldown could be avoided
  // by changing equipment, and the player is told the reason.
  if (!item->CanUnequipCard()) {
    PKS_ZC_CARD_ITEM_EQUIP_RESULT refusal;
    refusal.Error = PKS_ZC_CARD_ITEM_EQUIP_RESULT::EError::NOT_YET_COOLDOWN;
    Parent()->SendPacket(refusal);
    return false;
  }
  TakeOff(slotId, save);
  return true;
}

// Clears the slot without asking whether that is allowed. The slot must be occupied.
void FocItemInventory::TakeOff(int32_t slotId, bool save) {
  const auto player = Parent();
  // A pointer of its own, taken before the slot is removed, since the item is needed down to the
  // end.
  const ItemPtr item = m_equipSlots.at(slotId);
  m_equipSlots.Remove(slotId);
  item->IsEquipped(false);
  item->Worn.Detach();
  for (const CardPtr& card : item->Cards()) card->Worn.Detach();
  // Has to follow the removal, so that the stance is chosen without the weapon that was just taken
  // off.
  if (auto stances = player->StanceManager(); stances && IsWeaponSlot(slotId)) stances->CheckStanceSet();

  // UnequipCard may change the item's cards, so the loop runs over a copy.
  for (const CardPtr& card : std::vector(item->Cards())) UnequipCard(card->ClassId(), card->Guid());
  if (item->ItemType() == ItemTypes::PLAYER_EQUIPMENT) {
    PKS_ZC_ITEM_UNEQUIP told;
    told.itemHandle = item->Handle();
    told.unequipSlotId = slotId;
    player->SendPacket(told);
  }
  // The item has left m_equipSlots by now, so its options no longer count in the new sums.
  ItemEquippedChange(*item, false);

  const auto client = player->Client();
  if (!save || !client || !player->HasTag(EFOTag::PC)) return;
  const auto hold = Hold({item});
  client->PersistencyClient()
      ->Send(Web::QueryUnEquipCharacterItem{item->ClassId(), item->Guid(), item->GetIntOrDefault(PropNames::Level, 1),
                                            item->GetIntOrDefault(PropNames::Reinforce)})
      .Then([hold] { hold->End(); }, [hold] { hold->End(); });
}

// Effects of equipment on its wearer.

void FocItemInventory::ItemEquippedChange(ItemInstance& item, bool equip) {
  // Expects m_equipSlots to be up to date already. The sums are renewed first, so that the
  // abilities and the script that follow see the new values.
  const auto player = Parent();
  ReCalc();
  if (equip) {
    AddEquipItemBuff(item, {});
  } else if (auto buffs = player->Buffs()) {
    ForEachBuff(item, {}, [&](const Str& buffName, int32_t) {
      if (buffs->HasBuff(buffName)) buffs->RemoveBuff(buffName);
    });
  }
  if (auto abilities = player->AbilityInventory()) abilities->Refresh();
  player->OnReceiveScriptMsg(ScriptMsg::item_equip_changed);
}

// Gives the wearer the buffs of the item's fixed options. A level of 0 or less gives none, and a
// buff that the player already has isn't applied again.
void FocItemInventory::AddEquipItemBuff(ItemInstance& item, Ptr<IESTable> itemOptionTable) {
  const auto player = Parent();
  if (!player->Buffs()) return;
  ForEachBuff(item, itemOptionTable, [&](const Str& buffName, int32_t level) {
    if (level > 0 && !player->HasBuff(buffName))
      Scripting::BuffHelper::AddWithApply(player, buffName, {.buffLevel = level, .applyType = "Force", .casterLevel = player->Level()});
  });
}

// The same for whatever is worn in a slot. An empty slot does nothing.
void FocItemInventory::AddEquipItemBuff(int32_t slot, Ptr<IESTable> itemOptionTable) {
  if (const ItemPtr item = GetEquipSlot(slot)) AddEquipItemBuff(*item, itemOptionTable);
}

// Removes the buffs that are marked as coming from equipment, whichever item gave them. Names are
// collected first and removed together, so that the list doesn't change while it is gone through.
void FocItemInventory::RemoveAllEquipItemBuff() {
  auto buffs = Parent()->Buffs();
  if (!buffs) return;
  Seq<Str> names{empty};
  for (const auto buff : buffs->GetEnumerator())
    if (buff->GetBoolOrDefault(kIsEquipItemBuff)) names.Add(buff->ClassName());
  if (!names.empty()) buffs->RemoveBuffs(names);
}

// Adds up the options of everything worn from the start instead of applying differences, so it can
// be called at any time and as often as needed.
void FocItemInventory::ReCalc() {
  const auto options = IES::IESTableManager::GetTable("ItemOption");
  // Set to zero but not erased. If the one item with an option worth 5 is taken off, its name
  // stays here with 0, and the last loop overwrites the old 5. With the entry erased, the 5 would
  // stay in itemOption_.
  for (auto& [name, sum] : optionSums_) sum = 0;
  const auto add = [&](ItemInstance& item, size_t count, NumberedNames& slots, NumberedNames& values) {
    for (size_t i = 0; i < count; ++i) {
      const int32_t classId = item.GetIntOrDefault(slots[i]);
      // Class id 0 marks an unused slot. Options that are missing from the table or name no
      // property add nothing.
      const auto option = classId != 0 && options ? options->TryGet(classId) : nullptr;
      const Str name = option ? option->GetStringOrDefault(PropNames::PropertyName) : Str();
      // Options for the same property add up, across slots and items: 5 on one and 7 on another
      // make 12.
      if (!name.empty()) optionSums_[Sym(name)] += item.GetIntOrDefault(values[i]);
    }
  };
  for (const auto& [slot, item] : m_equipSlots) {
    // A negative count is raised to 0 before the cast; as a size_t, -1 would become a huge number
    // and the loop would hardly end.
    add(*item, static_cast<size_t>(std::max(item->GetIntOrDefault(PropNames::MaxOptionCount), 0)), optionSlot, optionSlotValue);
    add(*item, FixedOptionCount(*item), fixedOptionSlot, fixedOptionSlotValue);
  }
  // Written after all items have been added, so the properties never show a partial sum.
  for (const auto& [name, sum] : optionSums_) itemOption_->Set(name, sum);
}

}  // namespace ZoneServerLib::Components::Basic
