// Use, trade and upgrades of items; equipment.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "rules/GameCommon/Fwd.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// PKS_ZC_ITEM_EQUIP carries the same pair of numbers next to its result, so an outcome can be
// matched to the item and slot asked for.
struct PKS_CZ_ITEM_EQUIP : PKS_BASE {
  int32_t itemHandle{}, equipslot_id{};
  FIELDS(itemHandle, equipslot_id)
};

// Names the slot alone; PKS_ZC_ITEM_UNEQUIP gives the item's handle as well.
struct PKS_CZ_ITEM_UNEQUIP : PKS_BASE {
  int32_t slotId{};
  FIELDS(slotId)
};

// There is no count, so this request cannot express dropping part of a stack.
struct PKS_CZ_ITEM_DROP : PKS_BASE {
  int32_t itemHandle{};
  FIELDS(itemHandle)
};

// PKS_ZC_ITEM_USE_RESULT carries a class id and not this handle, so it does not tell apart two
// items of one class.
struct PKS_CZ_ITEM_USE : PKS_BASE {
  int32_t itemHandle{};
  FIELDS(itemHandle)
};

// Has the same layout as PKS_CZ_ITEM_USE; only the packet's type tells the two requests apart.
struct PKS_CZ_ITEM_USE_ALL : PKS_BASE {
  int32_t itemHandle{};
  FIELDS(itemHandle)
};

// Both handles are plain integers, so swapping the unlocking item and its target still compiles;
// set them by name.
struct PKS_CZ_ITEM_BIND_UNLOCK_USE : PKS_BASE {
  int32_t UnlockItemHandle{}, TargetItemHandle{};
  FIELDS(UnlockItemHandle, TargetItemHandle)
};

// Handles and counts.
struct PKS_CZ_ITEM_RECYCLE : PKS_BASE {
  // Keyed by handle, so an item has one entry: {12: 3, 15: 1} means three of item 12 and one of
  // item 15.
  Dict<int32_t, int32_t> ItemHandleCountList;
  FIELDS(ItemHandleCountList)
};

// From one row of "MaxInventorySlot", Increase rows on.
struct PKS_CZ_EXTEND_INVEN_SLOTS : PKS_BASE {
  // Increase counts table rows, not slots: row 3 with Increase 2 asks for the second row after row
  // 3.
  int32_t maxInvSlotId{}, Increase{};
  FIELDS(maxInvSlotId, Increase)
};

struct PKS_CZ_ITEM_FUSION : PKS_BASE {
  int32_t mainItemHandle{}, targetItemHandle{};
  FIELDS(mainItemHandle, targetItemHandle)
};

// Covers one item; PKS_CZ_ITEMS_SELL takes several at once and is answered item by item.
struct PKS_CZ_ITEM_SELL : PKS_BASE {
  int32_t itemHandle{}, count{};
  FIELDS(itemHandle, count)
};

// Handles and counts.
struct PKS_CZ_ITEMS_SELL : PKS_BASE {
  // The keys are the handles by which PKS_ZC_ITEMS_SELL_RESULT reports its results.
  Dict<int32_t, int32_t> itemHandles{empty};
  FIELDS(itemHandles)
};

struct PKS_CZ_ITEM_TRANSCENDENCE : PKS_BASE {
  int32_t mainItemHandle{}, targetItemHandle{};
  // Default-constructed, without the empty tag that PKS_CZ_ITEM_REINFORCE passes for the same kind
  // of field, so do not assume that an unset one is an empty dictionary.
  Dict<int32_t, int32_t> materialHandleCounts;
  FIELDS(mainItemHandle, targetItemHandle, materialHandleCounts)
};

struct PKS_CZ_ITEM_REINFORCE : PKS_BASE {
  int32_t MainItemHandle{};
  // Maps the handle of a material to the count to spend, so materials from two stacks need two
  // entries.
  Dict<int32_t, int32_t> materialHandleCounts{empty};
  FIELDS(MainItemHandle, materialHandleCounts)
};

// FixedOptionSlot: numbers of the option slots to keep, which cost materials of their own.
struct PKS_CZ_ITEM_ENCHANT : PKS_BASE {
  int32_t itemHandle{};
  Seq<int32_t> FixedOptionSlot;
  // Two separate payments: the first for the enchantment itself, the second for keeping the
  // options in FixedOptionSlot.
  Dict<int32_t, int32_t> enchantMaterials{empty}, fixedOptionMaterials{empty};
  FIELDS(itemHandle, FixedOptionSlot, enchantMaterials, fixedOptionMaterials)
};

struct PKS_CZ_ITEM_LEVEL_UP : PKS_BASE {
  int32_t itemHandle{};
  Dict<int32_t, int32_t> materialHandleCounts{empty};
  FIELDS(itemHandle, materialHandleCounts)
};

// All cards in an item. Guid is 0 for items in the family storage.
struct PKS_ZC_CARD_SLOT : PKS_BASE {
  struct Card {
    int32_t ClassId{}, Level{};
    // As 0 can occur on many stored cards, Guid cannot serve as a unique key without a check for 0
    // first.
    uint64_t Guid{};
    FIELDS(ClassId, Level, Guid)
  };
  int32_t ItemHandle{};
  Seq<Card> Cards{empty};
  FIELDS(ItemHandle, Cards)
};

// An item in the family storage.
struct PKS_ZC_ITEM_OBJECT : PKS_BASE {
  // Object and Card are references, so copying this packet member by member does not by itself
  // duplicate what they point to.
  Ref<PKS_ZC_IESOBJECT> Object;
  Ref<PKS_ZC_CARD_SLOT> Card;
  FIELDS(Object, Card)
};

struct PKS_ZC_EQUIP : PKS_BASE {
  int32_t slotId{}, itemHandle{};
  FIELDS(slotId, itemHandle)
};

// Lists pairs of slot and item handle only; the items' own data has to come from elsewhere.
struct PKS_ZC_INVENTORY_EQUIP : PKS_BASE {
  Seq<PKS_ZC_EQUIP> slots{empty};
  FIELDS(slots)
};

// RESULT shares its names, not its values, with GameCommon::EquipResponse.
struct PKS_ZC_ITEM_EQUIP : PKS_BASE {
  // Values count up from 0 in the order listed, so SUCCESS is 0 and FAILED 11. A name inserted in
  // the middle would shift all later ones and break agreement with the other side.
  ENUM(RESULT, int32_t, SUCCESS, ITEM_NULL, ITEM_ALREADY_EQUIPPED, ITEM_IS_STACK, AWAIT_WEB_RESPONSE, INVALID_SLOT, INVALID_GENDER,
       NOT_FOUND_EQUIP_CHECK, NOT_FOUND_CATEGORY, NOT_FOUND_SUBCATEGORY, EQUIPPED_TH_WEAPON, FAILED);
  int32_t itemHandle{}, equipSlotId{};
  RESULT result{};
  FIELDS(itemHandle, equipSlotId, result)
};

struct PKS_ZC_ITEM_UNEQUIP : PKS_BASE {
  // SUCCESS is the value of a result that nobody set, so a failing path has to assign its code
  // explicitly.
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_SLOTID);
  int32_t itemHandle{}, unequipSlotId{};
  RESULT result{};
  FIELDS(itemHandle, unequipSlotId, result)
};

// cooldown: seconds left, with FAILED_COOLDOWN_ITEM.
struct PKS_ZC_ITEM_USE_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_STATE, FAILED_COOLDOWN_ITEM, ABOVE_USAGE_LEVEL, FAILED_TIME_EXPIRED,
       FAILED_USABLE, FAILED);
  RESULT result{};
  int32_t classId{};
  // Tells something only when result is FAILED_COOLDOWN_ITEM, which is 3; it stays 0 unless set.
  float cooldown{};
  FIELDS(result, classId, cooldown)
};

// maxInventorySlotId: the new row of "MaxInventorySlot".
struct PKS_ZC_EXTEND_INVEN_SLOTS : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAIL_INVALID_REQUEST, FAIL_INVALID_ID, FAIL_LAST_ID, FAIL_NOT_ENOUGH_TP);
  RESULT result{};
  // A row id, not a number of slots; the slot count has to be looked up in the table.
  int32_t maxInventorySlotId{};
  FIELDS(result, maxInventorySlotId)
};

// addItemHadle: the new item.
struct PKS_ZC_EQUIP_ITEM_FUSION_RESULT : PKS_BASE {
  // WAIT_WEB_RESPONSE, 16, is the last value here but has other numbers in other packets: 7 for a
  // sale and 9 for reinforcement. Compare by name within the packet's own enum.
  ENUM(EError, int32_t, SUCCESS, NULL_MAIN_ITEM, NULL_TARGET_ITEM, NULL_MATERIAL_ITEM, NULL_GROUP_DATA, NULL_FUSIONGROUP_DATA,
       NULL_FUSIONCOST_DATA, NULL_FUSIONCONDITION_DATA, FAILED_NOT_ENOUGH_GAMEMONEY, FAILED_NOT_ENOUGH_ITEM_LEVEL, FAILED_NOT_EQUAL_GRADE,
       FAILED_NOT_EQUAL_ITEM_CATEGORY, FAILED_EQUIPPED_ITEM, INVALID_ITEM_TYPE, FAILED_CREATE_ITEM, DUPULICATED_REQUEST, WAIT_WEB_RESPONSE);
  EError Error{};
  int32_t addItemHadle{};
  FIELDS(Error, addItemHadle)
};

struct PKS_ZC_ITEM_SELL_RESULT : PKS_BASE {
  // Lists the same names in the same order as the enum in PKS_ZC_ITEMS_SELL_RESULT, yet is a
  // distinct type; a change to one does not reach the other.
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NULL_ITEM_HANDLE, FAILED_NULL_ITEM, FAILED_BAD_CLASSID, FAILED_OVER_STACK_COUNT, FAILED_SELL_ITEM,
       DUPLICATED_REQUEST, WAIT_WEB_RESPONSE);
  RESULT result{};
  FIELDS(result)
};

// Results: by item handle.
struct PKS_ZC_ITEMS_SELL_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NULL_ITEM_HANDLE, FAILED_NULL_ITEM, FAILED_BAD_CLASSID, FAILED_OVER_STACK_COUNT, FAILED_SELL_ITEM,
       DUPLICATED_REQUEST, WAIT_WEB_RESPONSE);
  // Results holds one outcome for each handle, while Error stands beside them for the request.
  // Error starts as SUCCESS, so look at the entries too before treating every sale as done.
  Dict<int32_t, RESULT> Results{empty};
  RESULT Error{};
  FIELDS(Results, Error)
};

struct PKS_ZC_ITEM_TRANSCENDENCE_RESULT : PKS_BASE {
  // This result names no item, so the receiver must remember which request it belongs to.
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NULL_ITEM, FAILED_NULL_TARGETITEM, FAILED_NULL_MATERIAL, FAILED_NOT_EQUALITY_ITEM_TYPE,
       FAILED_BAD_TRANDSCENDENCE_ITEM, FAILED_ALREADY_MAX_TRANSCENDENCE, FAILED_NOT_ENOUGH_ITEM_LEVEL, FAILED_NOTENOUGH_GOLD,
       FAIELD_NOT_EQUALITY_ITEM_GRADE, FAILED_TRANSCENDENCE, DUPLICATED_REQUEST);
  RESULT result{};
  FIELDS(result)
};

// With DISASSEMBLE: what was given back for the destroyed item. Here 0 is a failure.
struct PKS_ZC_ITEM_REINFORCE_RESULT : PKS_BASE {
  // SUCCESS is 7 and FAILED_RATE 5, so a test for non-zero does not mean success. DISASSEMBLE, 6,
  // is an outcome of its own, in which the item is gone.
  ENUM(EError, int32_t, FAILED, FAILED_NULL_ITEM, FAILED_NOT_ENOUGH_GAME_MONEY, FAILED_NOT_ENOUGH_MATERIAL, FAILED_CAN_NOT_REINFORCE,
       FAILED_RATE, DISASSEMBLE, SUCCESS, DUPLICATED_REQUEST, WAIT_WEB_RESPONSE);
  EError Error{};
  int32_t DisassembleItemId{}, DisassembleItemCount{};
  FIELDS(Error, DisassembleItemId, DisassembleItemCount)
};

struct PKS_ZC_ITEM_ENCHANT_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED_ENCHANT, FAILED_NULL_ITEM, FAILED_NOT_ENCHANTITEM, FAILED_NOTENOUGH_GAMEMONEY,
       FAILED_NOTENOUGH_MATERIAL, FAILED_NOT_EXISTING_OPTION_CLASSID, DUPLICATED_REQUEST);
  RESULT result{};
  FIELDS(result)
};

struct PKS_ZC_ITEM_LEVEL_UP_RESULT : PKS_BASE {
  // Unlike the results for transcendence and enchantment, this one has a handle beside it, so the
  // outcome can be tied to its item.
  ENUM(RESULT, int32_t, SUCCESS, FAILED_LEVEL_UP, FAILED_NULL_ITEM, FAILED_BAD_ITEM, FAILED_ITEM_EQUIPED, FAILED_NOTENOUGH_GOLD,
       FAILED_MAX_LEVEL, FAILED_ITEM_STACKCOUNT, DUPLICATED_REQUEST, INVALID_REQUEST, WAIT_WEB_RESPONSE);
  RESULT result{};
  int32_t itemHandle{};
  FIELDS(result, itemHandle)
};

// Here 0 is a failure.
struct PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE : PKS_BASE {
  // Ok is 6, the last value; 1 to 5 are failures with a specific cause.
  ENUM(EStatusCode, int32_t, Fail, ManyRequest, NotFoundItem, IsBindLock, AlreadyBindUnlock, NotMatchItem, Ok);
  EStatusCode StatusCode{};
  FIELDS(StatusCode)
};

// Here 0 is a failure.
struct PKS_ZC_ITEM_RECYCLE : PKS_BASE {
  // Ok is 6 but not the last value: WAIT_WEB_RESPONSE follows as 7, so a test for "at least Ok"
  // would wrongly accept it.
  ENUM(EErrorCode, int32_t, Fail, DuplicateRequest, NotEnoughCount, EquipItem, InvalidItem, NotFoundItem, Ok, WAIT_WEB_RESPONSE);
  EErrorCode ErrorCode{};
  FIELDS(ErrorCode)
};

}  // namespace Packet::Message
