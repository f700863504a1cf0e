// The barrack's character slots, deletions, partners, visitors and wall board.
#pragma once

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// A partner placed in a barrack slot.
struct BarrackPartnerBatch {
  ENUM(EType, int32_t, Vidaru, Fellow);
  EType Type{};
  int32_t Slot{}, ClassId{};
  FIELDS(Type, Slot, ClassId)
};

// Buy one more character slot.
struct BarrackCharSlotAdd {
  struct Response {
    ENUM(ErrorCode, int32_t, OK, SLOT_OVER, CASH_SHORTAGE, RETRY, INVALID);
    ErrorCode result{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t resultMaxCharSlot{};  // character slots after the purchase
    FIELDS(result, CurrentCash, resultMaxCharSlot)
  };
  NO_FIELDS
  WEB_ROUTE(POST, "/barrack/add", Response)
};

// Cancel a scheduled deletion.
struct BarrackCharCancelDelete {
  struct Response {
    ENUM(ErrorCode, int32_t, OK, NO_DELAY, RETRY);
    ErrorCode Error{};
    FIELDS(Error)
  };
  uint64_t CharGuid{};
  int32_t CharLevel{}, CharExp{};
  Str CharName;
  int32_t CharJob{};  // the character's job id
  int32_t CharSlot{};
  FIELDS(CharGuid, CharLevel, CharExp, CharName, CharJob, CharSlot)
  WEB_ROUTE(POST, "/barrack/cancel_delete", Response)
};

// Set the partners placed in one barrack slot.
struct BarrackPartnerBatchSet {
  struct Response {
    bool Result{};
    Seq<BarrackPartnerBatch> SuccessList;  // the placements that were made
    FIELDS(Result, SuccessList)
  };
  int32_t Slot{};
  Seq<BarrackPartnerBatch> List{empty};
  FIELDS(Slot, List)
  WEB_ROUTE(POST, "/barrack/character/batch", Response)
};

// Schedule a character for deletion after a delay.
struct BarrackCharDelayDelete {
  struct Response {
    ENUM(ErrorCode, int32_t, FAIL, OK, NOT_FOUND_CHAR, IN_TASK, IN_RANKINGDUNGEON_CHARACTER, REPRESENT_CHAR);
    ErrorCode Error{};
    int32_t RemoveTimeSec{};  // seconds until the deletion takes effect
    FIELDS(Error, RemoveTimeSec)
  };
  uint64_t CharGuid{};
  FIELDS(CharGuid)
  WEB_ROUTE(DELETE, "/barrack/delay_delete", Response)
};

// Enlarge the barrack by one slot.
struct BarrackExpand {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, SlotOver, ShortageTP, Ok);
    ErrorCode Error{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t CurrentBarrackSlot{};  // barrack slots after the purchase
    FIELDS(Error, CurrentCash, CurrentBarrackSlot)
  };
  NO_FIELDS
  WEB_ROUTE(POST, "/barrack/expand", Response)
};

// Delete a character at once (for premium currency).
struct BarrackCharImmediatelyDelete {
  struct Response {
    ENUM(ErrorCode, int32_t, OK, NOT_FOUND, ALREADY_DELETE, CASH_SHORTAGE, RETRY, IN_TASK, REPRESENT_CHAR);
    ErrorCode Error{};
    Ref<ServiceCommon::CashSimpleInfo> CashInfo;
    FIELDS(Error, CashInfo)
  };
  uint64_t CharGuid{};
  FIELDS(CharGuid)
  WEB_ROUTE(DELETE, "/barrack/immedi_delete", Response)
};

// Visit another family's barrack.
struct BarrackVisit {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, NotFoundFamily, Ok);
    ErrorCode Error{};
    int32_t FamilyExp{};  // the visited family's experience
    Str FamilyName;
    Seq<BarrackFurniture> PlacementFurnitures{empty};
    Seq<Models::Persistency::VisitPCLoadInfo> Characters{empty};
    Seq<BarrackPartnerBatch> PartnerBatch{empty};
    FIELDS(Error, FamilyExp, FamilyName, PlacementFurnitures, Characters, PartnerBatch)
  };
  Str FamilyName;
  FIELDS(FamilyName)
  WEB_ROUTE(GET, "/barrack/other/char", Response)
};

// One memo on a barrack wall board.
struct BarrackWallboardMemo {
  Str WriterName;
  bool Mine{};  // written by the requesting family
  uint64_t MemoGuid{};
  Str Text;
  DateTime CreateTime;
  FIELDS(WriterName, Mine, MemoGuid, Text, CreateTime)
};

// Delete a memo.
struct BarrackWallboardDelete {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, OK, NotFoundWriter, AlreadyDeleted, NoPermission);
    ErrorCode Error{};
    FIELDS(Error)
  };
  uint64_t MemoGuid{};
  FIELDS(MemoGuid)
  WEB_ROUTE(DELETE, "/account/family/barrack/wallboard", Response)
};

// Load a page of a family's wall board.
struct BarrackWallboardLoad {
  ENUM(OrderType, int32_t, Standard, Old, New);
  struct Response {
    ENUM(ErrorCode, int32_t, Ok, NotFoundFamily);
    ErrorCode Error{};
    Seq<BarrackWallboardMemo> Memos{empty};
    Seq<uint64_t> DeleteMemos{empty};
    FIELDS(Error, Memos, DeleteMemos)
  };
  Str OwnerFamilyName;
  OrderType Type{};
  uint64_t OrderMemoIdx{};  // memo guid the page is taken from
  FIELDS(OwnerFamilyName, Type, OrderMemoIdx)
  WEB_ROUTE(GET, "/account/family/barrack/wallboard", Response)
};

// Write a memo on a family's wall board.
struct BarrackWallboardWrite {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, OK, NotFoundOwner, NotFoundWriter, OverText, Slang, Block);
    ErrorCode Error{};
    Str ErrorText;  // service text for the error
    uint64_t MemoGuid{};
    FIELDS(Error, ErrorText, MemoGuid)
  };
  Str OwnerFamilyName, Text;
  FIELDS(OwnerFamilyName, Text)
  WEB_ROUTE(POST, "/account/family/barrack/wallboard", Response)
};

}  // namespace WebGameService::Contracts
