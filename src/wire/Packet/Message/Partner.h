// The family's partners: fellows, kupoles (vidarus) and companions.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// Loaded: the list is complete. FOHandle: the field object of the summoned fellow.
struct PKS_ZC_FAMILY_FELLOWS : PKS_BASE {
  struct FellowInfo {
    int32_t ClassId{}, Rank{}, Exp{}, Level{}, Stamina{};
    bool Locked{}, Equipped{};
    // A handle for the summoned object, distinct from ClassId, which identifies the fellow itself
    // in the list.
    int32_t FOHandle{};
    FIELDS(ClassId, Rank, Exp, Level, Stamina, Locked, Equipped, FOHandle)
  };
  // While this is false, a fellow's absence from Fellows does not prove that the family lacks it.
  bool Loaded{};
  Seq<FellowInfo> Fellows{empty};
  FIELDS(Loaded, Fellows)
};

// loaded: the list is complete.
struct PKS_ZC_FAMILY_VIDARUS : PKS_BASE {
  struct VidaruInfo {
    int32_t ClassId{}, Exp{}, Rank{};
    FIELDS(ClassId, Exp, Rank)
  };
  bool loaded{};
  Seq<VidaruInfo> kupoles{empty};
  // Stands outside the list, so one kupole at most can be named as equipped, whereas each fellow
  // carries its own Equipped flag.
  int32_t equipVidaruId{};
  FIELDS(loaded, kupoles, equipVidaruId)
};

struct PKS_CZ_VIDARU_BOX_OPEN : PKS_BASE {
  int32_t vidaruBoxId{};
  FIELDS(vidaruBoxId)
};

// FamilyItemId: the item given for a duplicate.
struct PKS_ZC_VIDARU_BOX_OPEN_RESULT : PKS_BASE {
  // The type Result and the field result differ only in case. Success is 0, unlike in
  // PKS_ZC_VIDARU_RANKUP.
  ENUM(Result, int32_t, Success, FailedInvalidParameters, FailedNotEnoughCost, Failed);
  struct VidaruGacha {
    int32_t VidaruId{};
    // Decides how to read the entry: when true, FamilyItemId names what was given in place of
    // VidaruId.
    bool Duplicate{};
    int32_t FamilyItemId{};
    FIELDS(VidaruId, Duplicate, FamilyItemId)
  };
  Result result{};
  Seq<VidaruGacha> GachaList{empty};
  FIELDS(result, GachaList)
};

struct PKS_CZ_VIDARU_RANKUP : PKS_BASE {
  int32_t VidaruId{};
  FIELDS(VidaruId)
};

// Here 0 is a failure.
struct PKS_ZC_VIDARU_RANKUP : PKS_BASE {
  // Ok is 5, so compare with Ok by name; 1 to 4 are failures although they are not 0.
  ENUM(EErrorCode, int32_t, Fail, NotFoundVidaru, DataSettingError, AlreadyMaxRank, ShortageCost, Ok);
  EErrorCode Error{};
  int32_t NextRank{};
  FIELDS(Error, NextRank)
};

// Loaded: the list is complete.
struct PKS_ZC_FAMILY_COMPANION_ADD_LIST : PKS_BASE {
  bool Loaded{};
  Seq<PKS_ZC_IESOBJECT> Objects{empty};
  FIELDS(Loaded, Objects)
};

// Handles are enough to remove companions, while PKS_ZC_FAMILY_COMPANION_ADD_LIST carries their
// full objects.
struct PKS_ZC_FAMILY_COMPANION_REMOVE_LIST : PKS_BASE {
  Seq<int32_t> Handles{empty};
  FIELDS(Handles)
};

// Status: 0 none, 1 equip, 2 spawn, 3 ride.
struct PKS_CZ_COMPANION_STATUS : PKS_BASE {
  int32_t Handle{};
  // Only 16 bits wide, unlike the 32-bit enums in this header; changing the type would change the
  // field's size.
  int16_t Status{};
  FIELDS(Handle, Status)
};

struct PKS_CZ_COMPANION_FEEDING : PKS_BASE {
  int32_t handle{}, familyItemId{}, useItemCount{};
  FIELDS(handle, familyItemId, useItemCount)
};

struct PKS_ZC_COMPANION_FEEDING_RESULT : PKS_BASE {
  // Success is 0; greatSuccess is a separate flag on top of it, not another result code.
  ENUM(Result, int32_t, Success, Invalid, Invalid_ItemCount, Failed_MaxFeedCount, Failed);
  Result result{};
  bool greatSuccess{};
  int32_t CompanionResultExp{};
  FIELDS(result, greatSuccess, CompanionResultExp)
};

// fellowId 0 dismisses the summoned fellow.
struct PKS_CZ_FELLOW_SUMMON : PKS_BASE {
  int32_t fellowId{};
  FIELDS(fellowId)
};

// isSummon is false after a dismissal and after a failure.
struct PKS_ZC_FELLOW_SUMMON : PKS_BASE {
  // There is no value for success, and Unknown, 0, is also what an unset code holds. Read isSummon
  // to learn whether a fellow is out, and ErrorCode only for the reason of a failure.
  ENUM(EErrorCode, int32_t, Unknown, NotEnoughStamina, InTask);
  bool isSummon{};
  EErrorCode ErrorCode{};
  int32_t fellowId{}, fellowHandle{}, fellowStamina{};
  FIELDS(isSummon, ErrorCode, fellowId, fellowHandle, fellowStamina)
};

// Count applies to the single FamilyItemId, so two kinds of item need two requests.
struct PKS_CZ_FELLOW_LEVEL_UP : PKS_BASE {
  int32_t FellowId{}, FamilyItemId{}, Count{};
  FIELDS(FellowId, FamilyItemId, Count)
};

struct PKS_CZ_FELLOW_RANK_UP : PKS_BASE {
  int32_t fellowId{};
  FIELDS(fellowId)
};

// Here 0 is a failure.
struct PKS_ZC_FELLOW_LEVEL_UP : PKS_BASE {
  // SUCCESS is 1 and the failures lie on both sides of it, at 0 and from 2 to 4; neither a zero
  // nor a non-zero test works.
  ENUM(EResult, int32_t, UNKNOWN, SUCCESS, NOT_ENOUGH_COST, ALREADY_MAX_LEVEL, NOT_FOUND_FELLOW);
  EResult Result{};
  int32_t FellowId{}, CurrentExp{};
  FIELDS(Result, FellowId, CurrentExp)
};

// Here 0 is a failure.
struct PKS_ZC_FELLOW_RANK_UP : PKS_BASE {
  // ALREADY_MAX here and ALREADY_MAX_LEVEL in PKS_ZC_FELLOW_LEVEL_UP are both 3, but the enums are
  // separate types.
  ENUM(Result, int32_t, UNKNOWN, SUCCESS, NOT_ENOUGH_COST, ALREADY_MAX, NOT_FOUND_FELLOW);
  Result result{};
  int32_t fellowId{}, rank{};
  FIELDS(result, fellowId, rank)
};

struct PKS_CZ_FELLOW_STAMINA_RECOVERY_TP : PKS_BASE {
  int32_t fellowId{};
  FIELDS(fellowId)
};

struct PKS_ZC_FELLOW_STAMINA_RECOVERY_TP_RESULT : PKS_BASE {
  // SUCCESS is 0 here, unlike in the two fellow results above, where 0 is UNKNOWN.
  ENUM(RESULT, int32_t, SUCCESS, INVALID, FAILED);
  int32_t fellowId{}, resultTp{}, resultStamina{};
  RESULT result{};
  FIELDS(fellowId, resultTp, resultStamina, result)
};

}  // namespace Packet::Message
