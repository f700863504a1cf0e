// Making equipment better: levels, fusion, enchanting, reinforcing, transcendence, cards.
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

// Level up a piece of equipment by consuming materials.
struct CharEquipItemLevelUp {
  struct Response {
    ENUM(ResultCode, int32_t, Success, InvalidParameters, Failed, FailedBadItem, FailedBadMaterial, FailedNotEnoughGold);
    ResultCode Error{};
    uint64_t ItemGuid{};
    int32_t ItemExp{}, ItemLevel{}, CurrentGameMoney{};
    Seq<uint64_t> RemoveItems{empty};      // material guids used up
    Dict<uint64_t, int32_t> UpdatedItems;  // material guid to its remaining count
    FIELDS(Error, ItemGuid, ItemExp, ItemLevel, CurrentGameMoney, RemoveItems, UpdatedItems)
  };
  Dict<uint64_t, int32_t> MatGuids;  // material item guid to count used
  uint64_t ItemGuid{};
  FIELDS(MatGuids, ItemGuid)
  ZONE_ROUTE(POST, "/character/items/levelup", Response)
};

// Fuse an item with another.
struct CharItemFusion {
  struct Response {
    ENUM(ErrorCode, int32_t, Success, InvalidParameters, InvalidFusionCondition, NullMainItem, NullTargetItem, NullMaterialItem,
         NullFusionConditionData, NullFusionGroup, NullGroupData, FailedNotEqualGrade, FailedNotEnoughMoney, FailedCreateItem, Failed);
    Ref<Models::Persistency::DbItemObject> ResultItem;
    ErrorCode Result{};
    int32_t CurrentGameMoney{};
    FIELDS(ResultItem, Result, CurrentGameMoney)
  };
  uint64_t MainItemGuid{}, TargetItemGuid{};
  FIELDS(MainItemGuid, TargetItemGuid)
  ZONE_ROUTE(POST, "/character/items/fusion", Response)
};

// Enchant an item, keeping the fixed option slots.
struct CharItemEnchant {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed, FailedNullItem, FailedNotEnoughMaterial, FailedNotEnoughGameMoney);
    ResultCode Error{};
    int32_t CurrentGameMoney{};
    uint64_t ResultEnchantItemGuid{};
    Dict<Str, int32_t> ResultEnchantItemProps{empty};  // the enchanted item's new properties by name
    Seq<uint64_t> DeletedMaterialItems{empty};
    Dict<uint64_t, int32_t> UpdatedMaterialItems{empty};  // material guid to its remaining count
    FIELDS(Error, CurrentGameMoney, ResultEnchantItemGuid, ResultEnchantItemProps, DeletedMaterialItems, UpdatedMaterialItems)
  };
  uint64_t MainItemGuid{};
  Seq<int32_t> FixedOptionSlots;      // option slots that keep their values
  Dict<uint64_t, int32_t> Materials;  // material item guid to count
  FIELDS(MainItemGuid, FixedOptionSlots, Materials)
  ZONE_ROUTE(POST, "/character/enchant", Response)
};

// Reinforce a piece of equipment.
struct CharEquipItemReinforce {
  struct Response {
    ENUM(ErrorCode, int32_t, Failed, CannotReinforce, NotEnoughMaterial, NotEnoughGameMoney, DataNull, Disassemble, FailedRate, Ok);
    // State of the reinforced item.
    struct MainItemResult {
      int32_t Reinforce{}, Durability{};
      FIELDS(Reinforce, Durability)
    };
    ErrorCode Error{};
    int32_t CurrentGameMoney{};
    Ref<MainItemResult> MainItem;
    Seq<uint64_t> RemoveItems{empty};
    Dict<uint64_t, int32_t> UpdatedItems;  // material guid to its remaining count
    Seq<Models::Persistency::DbItemObject> CreatedItems;
    int32_t DisassembleItemId{};     // item class id given when the item broke down
    int32_t DisassembleItemCount{};  // how many
    FIELDS(Error, CurrentGameMoney, MainItem, RemoveItems, UpdatedItems, CreatedItems, DisassembleItemId, DisassembleItemCount)
  };
  uint64_t ItemGuid{};
  Dict<uint64_t, int32_t> Materials;  // material item guid to count
  FIELDS(ItemGuid, Materials)
  ZONE_ROUTE(POST, "/character/reinforce", Response)
};

// Raise the transcendence of an item.
struct UserItemTranscendence {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed, FailedNullItem, FailedNullMaterial, FailedNullTargetItem, FailedNotEqualityItemGrade,
         FailedNotEqualityItemType, FailedBadTranscendenceItem, FailedAlreadyMaxTranscendence, FailedNotEnoughItemLevel,
         FailedNotEnoughGold, FailedNotEnoughMaterials);
    ResultCode Result{};
    int32_t GameMoney{}, TranscendenceValue{};
    Dict<uint64_t, int32_t> UpdatedItems{empty};  // item guid to its remaining count
    Seq<uint64_t> RemovedItems{empty};
    FIELDS(Result, GameMoney, TranscendenceValue, UpdatedItems, RemovedItems)
  };
  uint64_t TargetGuid{};              // item whose transcendence rises
  uint64_t MainItemGuid{};            // item consumed for it
  Dict<uint64_t, int32_t> Materials;  // material item guid to count
  FIELDS(TargetGuid, MainItemGuid, Materials)
  ZONE_ROUTE(POST, "/character/items/transcendence", Response)
};

// Socket a card into an item.
struct CharCardItemEquip {
  struct Response {
    ENUM(ErrorCode, int32_t, Failed, Ok, InvalidData, CannotEquip, FailedServerError, NotEmptySlot);
    uint64_t CreatedCardGuid{};  // guid of the socketed card
    Ref<Models::Persistency::DbItemObject> DeleteCard;
    ErrorCode Error{};
    FIELDS(CreatedCardGuid, DeleteCard, Error)
  };
  uint64_t ItemGuid{}, CardGuid{};
  FIELDS(ItemGuid, CardGuid)
  ZONE_ROUTE(POST, "/character/carditems/equip", Response)
};

// Fuse cards into a main card.
struct CharCardItemFusion {
  struct Response {
    ENUM(ErrorCode, int32_t, Success, Failed, InvalidParameters, FailedSuccessRate, FailedNotEnoughMoney, FailedOverCount, AlreadyMaxLevel,
         NullMainItem, NullTargetItem, NullMainItemData, NullTargetItemData);
    ErrorCode Error{};
    Seq<uint64_t> RemoveCards{empty};
    Ref<Models::Persistency::DbItemObject> UpdatedCard;
    int32_t CurrentGameMoney{};
    FIELDS(Error, RemoveCards, UpdatedCard, CurrentGameMoney)
  };
  uint64_t CharGuid{};
  uint64_t MainItemGuid{};          // the card that grows
  Seq<uint64_t> MaterialItemGuids;  // cards consumed
  FIELDS(CharGuid, MainItemGuid, MaterialItemGuids)
  ZONE_ROUTE(POST, "/character/carditems/fusion", Response)
};

// Take a card out of an item.
struct CharCardItemUnequip {
  struct Response {
    ENUM(ErrorCode, int32_t, Failed, Ok, InvalidData, FailedServerError);
    ErrorCode Error{};
    Ref<Models::Persistency::DbItemObject> CreatedItem;
    FIELDS(Error, CreatedItem)
  };
  uint64_t ItemGuid{}, CardGuid{};
  FIELDS(ItemGuid, CardGuid)
  ZONE_ROUTE(POST, "/character/carditems/unequip", Response)
};

}  // namespace WebGameService::Contracts
