// Jobs, abilities, stances, looks, death; the zone's view for developers.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

struct PKS_CZ_STANCE_CHNAGE : PKS_BASE {
  int32_t stanceClassID{};
  FIELDS(stanceClassID)
};

struct PKS_CZ_JOB_ACQUIRE : PKS_BASE {
  int32_t jobId{};
  FIELDS(jobId)
};

// handle: of the player's job.
struct PKS_CZ_JOB_CHANGE : PKS_BASE {
  int32_t handle{};
  FIELDS(handle)
};

// id: "1" with a soul crystal, "2" at the start position, "3" free after the wait, "4" close.
struct PKS_CZ_RESURRECT_CHOICE : PKS_BASE {
  Str id;
  int32_t handle{};
  FIELDS(id, handle)
};

struct PKS_ZC_FIELDOBJECT_STANCE_INFO : PKS_BASE {
  int32_t handle{}, stanceId{}, jobId{};
  FIELDS(handle, stanceId, jobId)
};

struct PKS_ZC_FIELDOBJECT_CUSTOMIZEINFO : PKS_BASE {
  int32_t handle{};
  Str rawString;
  FIELDS(handle, rawString)
};

// The player died in a dungeon.
struct PKS_ZC_DUNGEON_ASK_RESURRECT : PKS_BASE {
  NO_FIELDS
};

// respawnWaitTime: seconds until a free resurrection. The answer carries dialogHandle back.
struct PKS_ZC_PLAYER_DEAD : PKS_BASE {
  int32_t soulCrystalCount{};
  float respawnWaitTime{};
  int32_t dialogHandle{};
  FIELDS(soulCrystalCount, respawnWaitTime, dialogHandle)
};

// respawnWaitTime: seconds until a free resurrection.
struct PKS_ZC_PLAYER_RESURRECTION_RESULT : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED, FAILED_RESPAWN_TIME, FAILED_SOUL_CRYSTAL, FAILED_TIMEOUT);
  RESULT result{};
  float respawnWaitTime{};
  int32_t soulCrystalCount{};
  FIELDS(result, respawnWaitTime, soulCrystalCount)
};

// Buys costumes and looks. Type: 0 hair, 1 skin, 2 eyebrow, 3 voice, 4 face tattoo. CouponItem: an item's handle.
struct PKS_CZ_CHANGE_CUSTOMIZE : PKS_BASE {
  struct CustomizeInfo {
    int32_t Type{}, ShopId{}, ColorId{};
    FIELDS(Type, ShopId, ColorId)
  };
  bool UsedTp{};
  Seq<int32_t> Costumes{empty};
  Seq<CustomizeInfo> Customizes{empty};
  int32_t CouponItem{};
  FIELDS(UsedTp, Costumes, Customizes, CouponItem)
};

// Errors by costume and by Type of look; Customizes are the character's new texts.
struct PKS_ZC_CHANGE_CUSTOMIZE : PKS_BASE {
  ENUM(EErrorCode, int32_t, Ok, NotEnoughTP, FailedBadClassId, FailedBadCostType, FailedBadCustomType, ManyRequest, Refresh, Failed,
       Failed_Coupon);
  Dict<int32_t, EErrorCode> CostumeErrorCode{empty}, CustomizeErrorCode{empty};
  EErrorCode TotalError{};
  Seq<int32_t> Items{empty};
  Seq<Str> Customizes{empty};
  FIELDS(CostumeErrorCode, CustomizeErrorCode, TotalError, Items, Customizes)
};

struct PKS_ZC_JOB_ACQUIRE : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, INVALID_ID, ACQUIRE_FAIL, FAILED_REQUIRE_ITEMS);
  RESULT result{};
  int32_t jobClassId{};
  FIELDS(result, jobClassId)
};

struct PKS_ZC_JOB_CHANGE : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, INVALID_HANDLE, FAILED_INCOMBAT);
  RESULT result{};
  int32_t handle{};
  FIELDS(result, handle)
};

// materials: items' handles and counts.
struct PKS_CZ_LEARN_ABILITY : PKS_BASE {
  int32_t classId{};
  Dict<int32_t, int32_t> materials;
  FIELDS(classId, materials)
};

struct PKS_ZC_LEARN_ABILITY : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, INVALID_TABLE, INVALID_CLASSID, INVALID_LEVEL, INVALID, FAILED, FAILED_LOW_CLV, FAILED_LOW_JLV,
       FAILED_LOW_ALV, FAILED_DUP_REQ, FAILED_LOW_MONEY, FAILED_LOW_ITEM, FAILED_MAX_ALV, FAILED_LVUP_LOW_JOBLV);
  int32_t classId{}, nextLevel{};
  RESULT result{};
  bool levelUpSuccess{};
  FIELDS(classId, nextLevel, result, levelUpSuccess)
};

// The three debug messages show a developer the zone's own view.
struct PKS_ZC_DEBUGMSG_FSM : PKS_BASE {
  int32_t handle{};
  Str actionState, casterState;
  FIELDS(handle, actionState, casterState)
  Str ToString() const override;
};

struct PKS_ZC_DEBUGMSG_SKILLNAME : PKS_BASE {
  int32_t handle{};
  Str skillName;
  FIELDS(handle, skillName)
};

struct PKS_ZC_DEBUGMSG_POSITION : PKS_BASE {
  int32_t handle{};
  float x{}, y{}, destX{}, destY{}, destZ{};
  FIELDS(handle, x, y, destX, destY, destZ)
};

}  // namespace Packet::Message
