// The storage that all characters of a family share.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Show a storage item in a display slot.
struct FamilyStorageItemDisplay {
  // Description of a displayed item, for the logs.
  struct Logging {
    int32_t DisplaySlot{};
    uint64_t ItemGuid{};
    int32_t ItemId{}, ItemLevel{}, ItemReinforce{};
    Dict<Str, int32_t> DisplayProps;
    FIELDS(DisplaySlot, ItemGuid, ItemId, ItemLevel, ItemReinforce, DisplayProps)
  };
  struct Response {
    ENUM(ErrorCode, int32_t, Success, Failed);
    ErrorCode Result{};
    int32_t SlotIdx{};
    uint64_t StorageItemGuid{};
    FIELDS(Result, SlotIdx, StorageItemGuid)
  };
  bool IsBarrack{};  // the display is changed from the barrack
  int32_t SlotIdx{};
  uint64_t StorageItemGuid{};
  Seq<Logging> PrevStorageItems;  // items displayed before, for the logs
  Ref<Logging> NextStorageItem;   // item displayed after, for the logs
  FIELDS(IsBarrack, SlotIdx, StorageItemGuid, PrevStorageItems, NextStorageItem)
  ZONE_ROUTE(POST, "/family/storage/display", Response)
};

// Enlarge the family storage.
struct FamilyStorageExtend {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, AlreadyMax, NotEnoughTP, Ok);
    ErrorCode Result{};
    int32_t CurrentExtend{};  // extension count after the call
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    FIELDS(Result, CurrentExtend, CurrentCash)
  };
  int32_t Increase = 1;  // slots to add
  FIELDS(Increase)
  ZONE_ROUTE(PUT, "/family/storage/extend", Response)
};

// Move an item stack into the family storage.
struct FamilyStorageStore {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, NotFoundItem, NotEnoughStackCount, IsNotStash, IsNotStack, Ok);
    ErrorCode Error{};
    Ref<Models::Persistency::DbItemObject> NewStorageItem;
    FIELDS(Error, NewStorageItem)
  };
  uint64_t ItemGuid{};
  int32_t StackCount{};  // how many of the stack to move
  FIELDS(ItemGuid, StackCount)
  ZONE_ROUTE(POST, "/family/storage/store", Response)
};

// Take an item stack out of the family storage.
struct FamilyStorageTake {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, NotFoundItem, NotEnoughStackCount, IsNotStack, Ok);
    ErrorCode Error{};
    Ref<Models::Persistency::DbItemObject> AddedItem;
    Str UpdatedKey;  // name of the property changed
    int32_t UpdatedValue{};
    FIELDS(Error, AddedItem, UpdatedKey, UpdatedValue)
  };
  uint64_t StorageGuid{};
  int32_t StackCount{};
  FIELDS(StorageGuid, StackCount)
  ZONE_ROUTE(POST, "/family/storage/take", Response)
};

}  // namespace WebGameService::Contracts
