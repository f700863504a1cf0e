// The common possessions of a family's characters: storage, items, cash, explored maps.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// ItemHandle: in the inventory with Add, in the storage with Remove. StackCount: steps with Extend.
struct PKS_CZ_FAMILY_STORAGE_UPDATE : PKS_BASE {
  ENUM(EType, int32_t, Add, Remove, Extend);
  EType Type{};
  int32_t ItemHandle{}, StackCount{};
  FIELDS(Type, ItemHandle, StackCount)
};

// DisplaySlots: slot to item handle, with Load only.
struct PKS_ZC_FAMILY_STORAGE_IESOBJECT_LIST : PKS_BASE {
  ENUM(EType, int32_t, Load, Add, Remove, Update);
  EType Type{};
  Seq<PKS_ZC_ITEM_OBJECT> Objects{empty};
  Dict<int32_t, int32_t> DisplaySlots{empty};
  FIELDS(Type, Objects, DisplaySlots)
};

struct PKS_ZC_FAMILY_STORAGE_STATUS_CODE : PKS_BASE {
  ENUM(EStatusCode, int32_t, ManyRequest, Equipped, IsNotStash, IsNotStack, Refresh, AlreadyMax, ShortageStorage, ShortageInventory,
       NotEnoughTP, Fail, WAIT_WEB_RESPONSE);
  EStatusCode StatusCode{};
  FIELDS(StatusCode)
};

// ContentsType: a FamilyItemContentType.
struct PKS_CZ_FAMILY_ITEM_CONTENTS : PKS_BASE {
  int32_t ContentsType{}, FamilyItemId{}, Count{};
  FIELDS(ContentsType, FamilyItemId, Count)
};

// Here 0 is a failure.
struct PKS_ZC_FAMILY_ITEM_CONTENTS : PKS_BASE {
  ENUM(FamilyItemContentType, int32_t, Sell, Recycle, Use);
  ENUM(EErrorCode, int32_t, Fail, Ok);
  EErrorCode Error{};
  FamilyItemContentType ContentType{};
  Dict<int32_t, int32_t> RewardItems;
  FIELDS(Error, ContentType, RewardItems)
};

// Slot 0 shows a weapon, 1 a piece of armour; item 0 empties it.
struct PKS_CZ_FAMILY_DISPLAY_SLOT_SET : PKS_BASE {
  int32_t SlotIndex{}, StorageItemHandle{};
  FIELDS(SlotIndex, StorageItemHandle)
};

struct PKS_ZC_FAMILY_DISPLAY_SLOT_SET : PKS_BASE {
  ENUM(ResultCode, int32_t, Success, Invalid_SlotIndex, Invalid_ItemHandle, Invalid_Duplicated, Failed);
  int32_t SlotIndex{}, StorageItemHandle{};
  ResultCode Result{};
  FIELDS(SlotIndex, StorageItemHandle, Result)
};

// groupState: whether each fog group is uncovered; empty when isComplete.
struct PKS_ZC_FAMILY_MAPFOG_LIST : PKS_BASE {
  int32_t zoneId{};
  bool isComplete{};
  Dict<int32_t, bool> groupState;
  FIELDS(zoneId, isComplete, groupState)
};

// Level: of a buff that the family's level grants.
struct PKS_ZC_FAMILY_LEVEL_UP : PKS_BASE {
  int32_t Level{}, Exp{};
  FIELDS(Level, Exp)
};

struct PKS_ZC_FAMILY_CASH : PKS_BASE {
  int32_t Tp{}, BonusTp{};
  FIELDS(Tp, BonusTp)
};

// Counts by class id, 0 for none left. loaded: the list is complete.
struct PKS_ZC_FAMILY_ITEMS : PKS_BASE {
  bool loaded{};
  Dict<int32_t, int32_t> classIdCount{empty};
  FIELDS(loaded, classIdCount)
};

}  // namespace Packet::Message
