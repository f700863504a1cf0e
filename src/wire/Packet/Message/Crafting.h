// Cards in items, boxes, crafting, and items spent on partners.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// choices: indexes of the chosen rewards; null where the box offers no choice.
struct PKS_CZ_ITEMBOX_USE : PKS_BASE {
  int32_t itemHandle{};
  Seq<int32_t> choices;
  FIELDS(itemHandle, choices)
};

struct PKS_CZ_ITEMBOX_USE_ALL : PKS_BASE {
  int32_t itemHandle{};
  FIELDS(itemHandle)
};

struct PKS_CZ_CARD_ITEM_FUSION : PKS_BASE {
  int32_t MainCardHandle{};
  Seq<int32_t> TargetCardHandles{empty};
  FIELDS(MainCardHandle, TargetCardHandles)
};

struct PKS_CZ_CARD_ITEM_EQUIP : PKS_BASE {
  int32_t MainHandle{}, CardHandle{};
  FIELDS(MainHandle, CardHandle)
};

struct PKS_CZ_CARD_ITEM_UNEQUIP : PKS_BASE {
  int32_t MainHandle{};
  uint64_t CardGuid{};
  FIELDS(MainHandle, CardGuid)
};

struct PKS_CZ_ITEM_CRAFT : PKS_BASE {
  int32_t craftId{}, Count = 1;
  FIELDS(craftId, Count)
};

// cooldown: seconds left, with FAILED_COOLDOWN_ITEM. Items by class name, partners by class id.
struct PKS_ZC_ITEMBOX_USE_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_STATE, FAILED_COOLDOWN_ITEM, ABOVE_USAGE_LEVEL, FAILED_TIME_EXPIRED,
       FAILED_USABLE, FAILED_INVALID_USEALL, FAILED);
  RESULT result{};
  int32_t classId{};
  float cooldown{};
  int32_t rewardBonusTP{}, rewardGameMoney{};
  Dict<Str, int32_t> rewardCharItems, rewardFamilyItems;
  Seq<int32_t> rewardFellow, rewardVidaru, rewardCompanion;
  FIELDS(result, classId, cooldown, rewardBonusTP, rewardGameMoney, rewardCharItems, rewardFamilyItems, rewardFellow, rewardVidaru,
         rewardCompanion)
};

struct PKS_ZC_CARD_ITEM_FUSION_RESULT : PKS_BASE {
  ENUM(EError, int32_t, SUCCESS, FAILED_SUCCESS_RATE, FAILED_ALREADY_MAX_LEVEL, NULL_MAIN_ITEM, NULL_TARGET_ITEM, NULL_FUSION_COST_DATA,
       FAILED_NOT_ENOUGH_GAMEMONEY, FAILED_NOT_ENOUGH_COUNT, FAILED_OVER_COUNT, FAILED_EQUIPPED_ITEM, INVALID_ITEM_TYPE, FAILED,
       DUPULICATED_REQUEST);
  EError Error{};
  FIELDS(Error)
};

// Here 0 is a failure.
struct PKS_ZC_CARD_ITEM_EQUIP_RESULT : PKS_BASE {
  ENUM(EError, int32_t, FAILED, SUCCESS, INVALID_DATA, INVALID_TYPE, NOT_YET_COOLDOWN, NOT_EMPTY, CAN_NOT_EQUIP, MANY_REQUEST,
       WAIT_WEB_RESPONSE);
  EError Error{};
  FIELDS(Error)
};

struct PKS_ZC_ITEM_CRAFT_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED_NOTENOUGH_GOLD, FAILED_NOTENOUGH_MATERIAL, FAILED_UNKNOWN, DUPLICATED_REQUEST, FAILED_NO_REQQUEST);
  struct CraftItem : PKS_BASE {
    int32_t classId{}, handle{};
    FIELDS(classId, handle)
  };
  RESULT result{};
  Seq<CraftItem> itemList{empty};
  bool FirstReward{};
  int32_t FirstRewardJobExp{};
  Seq<int32_t> FirstRewardItems;
  int32_t CraftId{};
  FIELDS(result, itemList, FirstReward, FirstRewardJobExp, FirstRewardItems, CraftId)
};

struct PKS_CZ_LOOTBOX_OPEN : PKS_BASE {
  int32_t lootboxId{};
  FIELDS(lootboxId)
};

// createItemsList: class ids.
struct PKS_ZC_LOOTBOX_RESULT : PKS_BASE {
  ENUM(Result, int32_t, SUCCESS, FAILED, INVALID_REQUEST, NOT_ENOUGHT_TP, NOT_ENOUGHT_GAMEMONEY);
  Result result{};
  Seq<int32_t> createItemsList;
  FIELDS(result, createItemsList)
  Ref<PKS_BASE> Clone() override;
};

struct PKS_CZ_VIDARU_PRESENT_ITEM : PKS_BASE {
  int32_t vidaruId{}, vidaruPresentId{}, Count{};
  FIELDS(vidaruId, vidaruPresentId, Count)
};

// resultVidaruStackCount: the kupole's experience.
struct PKS_ZC_VIDARU_PRESENT_ITEM_RESULT : PKS_BASE {
  ENUM(Result, int32_t, Success, FailedInvalidParameters, Failed_Grade, Failed_Category, Failed_MaxLevel, Failed_Invaild_Level_Data,
       Failed);
  Result result{};
  int32_t resultVidaruClassId{}, resultVidaruStackCount{};
  bool greatSuccess{};
  FIELDS(result, resultVidaruClassId, resultVidaruStackCount, greatSuccess)
};

struct PKS_CZ_VIDARU_EQUIP : PKS_BASE {
  int32_t vidaruId{};
  FIELDS(vidaruId)
};

struct PKS_CZ_VIDARU_UNEQUIP : PKS_BASE {
  NO_FIELDS
};

struct PKS_ZC_VIDARU_EQUIP_RESULT : PKS_BASE {
  ENUM(Result, int32_t, Success, NotExist, UnequipFail, AlreadyEquiped, Failed);
  Result result{};
  FIELDS(result)
};

struct PKS_CZ_FELLOW_LOOTBOX_OPEN : PKS_BASE {
  int32_t lootboxId{};
  FIELDS(lootboxId)
};

// RankUpItemId: the family item given for a fellow that the family had already.
struct PKS_ZC_FELLOW_LOOTBOX_RESULT : PKS_BASE {
  ENUM(Result, int32_t, SUCCESS, FAILED, INVALID_REQUEST, NOT_ENOUGHT_TP, NOT_ENOUGHT_ITEM);
  struct Gacha {
    int32_t ClassId{};
    bool Duplicated{};
    int32_t RankUpItemId{};
    FIELDS(ClassId, Duplicated, RankUpItemId)
  };
  Result result{};
  Seq<Gacha> GachaList{empty};
  FIELDS(result, GachaList)
};

struct PKS_CZ_FELLOW_STAMINA_RECOVERY_ITEM : PKS_BASE {
  int32_t fellowId{}, familyItemId{};
  FIELDS(fellowId, familyItemId)
};

struct PKS_ZC_FELLOW_STAMINA_RECOVERY_ITEM_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, INVALID, FAILED);
  int32_t fellowId{}, familyItemId{}, resultStamina{};
  RESULT result{};
  FIELDS(fellowId, familyItemId, resultStamina, result)
};

}  // namespace Packet::Message
