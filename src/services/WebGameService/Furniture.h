// The barrack's furniture: its shop, upgrades, products and tasks.
#pragma once

#include <optional>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Identity of a piece of furniture.
struct BarrackFurnitureBase {
  uint64_t Guid{};
  int32_t ClassId{};
  FIELDS(Guid, ClassId)
};

// A piece of furniture with its place.
struct BarrackFurnitureWithPlace : BarrackFurnitureBase {
  int32_t Place{};  // wall or floor index
  FIELDS_OF(BarrackFurnitureBase, Place)
};

// A task running at a piece of furniture.
struct ProgressTask {
  uint64_t OwnerFurnitureGuid{};
  int32_t TaskClassId{};
  uint64_t TaskGuid{};
  double RemainTimeSec{};
  Seq<int32_t> fellowList{empty};  // fellow class ids working on the task
  FIELDS(OwnerFurnitureGuid, TaskClassId, TaskGuid, RemainTimeSec, fellowList)
};

// One piece of furniture of the barrack with its state.
struct BarrackFurniture : BarrackFurnitureWithPlace {
  Str Location;  // location name; "Inven" while the piece is in the furniture inventory
  int32_t X{}, Y{}, Direction{}, Level = 1;
  double RemainTimeSec{};        // seconds left of a running upgrade
  int32_t UpgradeTp{};           // premium-currency cost to finish the upgrade at once
  bool IsUpgrade{};              // an upgrade is running
  bool IsReceivedProduct{};      // a finished product waits to be collected
  int32_t ReceivedProductEA{};   // number of products waiting
  int32_t ProductFlowTimeSec{};  // production time, seconds
  Seq<Contracts::ProgressTask> ProgressTask;
  FIELDS_OF(BarrackFurnitureWithPlace, Location, X, Y, Direction, Level, RemainTimeSec, UpgradeTp, IsUpgrade, IsReceivedProduct,
            ReceivedProductEA, ProductFlowTimeSec, ProgressTask)
};

// A piece of furniture with its position and direction.
struct BarrackAdornment : BarrackFurnitureBase {
  int32_t X{}, Y{}, Place{};
  int32_t Direction{};  // rotation
  FIELDS_OF(BarrackFurnitureBase, X, Y, Place, Direction)
};

// Answer to the upgrade start.
struct BarrackInteriorUpdateResponse {
  ENUM(ResultCode, int32_t, Fail, OK, NOT_FOUND_OBJECT, INVALID_RESTRICTIONS, EMPTY_FACILITY, ALREADY_MAX_LEVEL, BeOnLevelUp, BeOnTask);
  ResultCode result{};
  FIELDS(result)
};

// Start upgrading a piece of furniture.
struct BarrackInteriorUpgrade {
  uint64_t objectGuid{};
  FIELDS(objectGuid)
  WEB_ROUTE(POST, "/barrack/interior/", BarrackInteriorUpdateResponse)
};

// Place a piece of furniture from the inventory.
struct FurniturePlacement {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotFoundObject);
    ErrorCode Error{};
    FIELDS(Error)
  };
  Ref<BarrackAdornment> Adornment;
  FIELDS(Adornment)
  WEB_ROUTE(POST, "/barrack/interior/inventory", Response)
};

// Answer to the withdrawal: overall code and the failures by furniture guid.
struct BarrackInteriorPlacementOrWithdrawResponse {
  ENUM(ResultCode, int32_t, Fail, Ok, HaveSomeError, NotFoundObject, DoingUpgrade, DoingTask, CannotAnymore);
  ResultCode result{};
  Dict<uint64_t, ResultCode> Errors{empty};
  FIELDS(result, Errors)
};

// Put pieces of furniture back into the inventory.
struct BarrackInteriorWithdraw {
  Seq<BarrackFurnitureWithPlace> Furnitures{empty};
  FIELDS(Furnitures)
  WEB_ROUTE(PUT, "/barrack/interior/inventory", BarrackInteriorPlacementOrWithdrawResponse)
};

// Buy a furniture package.
struct FurniturePackageShopBuy {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, InvalidPackageId, InvalidDisplayTime, InvalidPurchaseCount, InvalidGoods, FailedNotEnoughTP);
    ErrorCode Error{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<BarrackFurniture> CreateFurnitures;
    int32_t PackageId{};
    int32_t PurchaseCount{};  // purchases of this package so far
    FIELDS(Error, CurrentCash, CreateFurnitures, PackageId, PurchaseCount)
  };
  int32_t PackageId{};
  FIELDS(PackageId)
  WEB_ROUTE(POST, "/barrack/interior/packageshop", Response)
};

// Collect the product of one piece of furniture.
struct ProductComplete {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotFoundObject, BeOnLevelUp, NotYetTime);
    ErrorCode Error{};
    uint64_t FurnitureGuid{};
    int32_t RewardFamilyItem{};  // family item class id produced
    int32_t RewardFamilyItemCount{}, CurrentFamilyItemCount{}, RestTimeSec{};
    FIELDS(Error, FurnitureGuid, RewardFamilyItem, RewardFamilyItemCount, CurrentFamilyItemCount, RestTimeSec)
  };
  uint64_t FurnitureGuid{};
  FIELDS(FurnitureGuid)
  WEB_ROUTE(POST, "/barrack/interior/product", Response)
};

// Collect the products of several pieces of furniture.
struct ProductsComplete {
  struct Response {
    Seq<ProductComplete::Response> Responses{empty};
    FIELDS(Responses)
  };
  Seq<uint64_t> FurnituresGuid;
  FIELDS(FurnituresGuid)
  WEB_ROUTE(POST, "/barrack/interior/products", Response)
};

// One furniture offer.
struct BarrackFurnitureShop {
  int32_t ClassId{}, StackCount{};

  bool IsLock() const { return StackCount == 0; }

  FIELDS(ClassId, StackCount)
  COMPUTED(IsLock)
};

// One furniture package offer.
struct BarrackFurniturePackage {
  int32_t PackageId{};
  std::optional<int32_t> StockCount;  // null when unlimited
  Seq<BarrackFurnitureShop> Furnitures;
  int32_t CostTP{}, PurchaseCount{};
  FIELDS(PackageId, StockCount, Furnitures, CostTP, PurchaseCount)
};

// Load the furniture shop.
struct FurnitureShopListGet {
  struct Response {
    Seq<BarrackFurnitureShop> furnitures{empty};
    Seq<BarrackFurniturePackage> PackageItems{empty};
    FIELDS(furnitures, PackageItems)
  };
  NO_FIELDS
  WEB_ROUTE(GET, "/barrack/interior/shop", Response)
};

// Buy furniture.
struct FurnitureShopBuy {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, SHORTAGE_TP, FailedBuy, FailedPayment, CanNotBuy, NotFoundObject);
    ErrorCode Error{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<BarrackFurniture> CreateFurnitures;
    FIELDS(Error, CurrentCash, CreateFurnitures)
  };
  int32_t FurnitureId{};  // class id of the furniture
  int32_t Amount{};
  FIELDS(FurnitureId, Amount)
  WEB_ROUTE(POST, "/barrack/interior/shop", Response)
};

// Answer to both upgrade completions.
struct BarrackInteriorUpgradeCompleteResponse {
  ENUM(ResultCode, int32_t, Fail, OK, SHORTAGE_TP, NOT_FOUND_OBJECT, NOT_YET_COMPLETE);
  ResultCode result{};
  Ref<ServiceCommon::CashSimpleInfo> CashInfo;
  FIELDS(result, CashInfo)
};

// Finish an upgrade whose time has run out.
struct BarrackInteriorUpgradeComplete {
  uint64_t objectGuid{};
  FIELDS(objectGuid)
  WEB_ROUTE(POST, "/barrack/interior/upgrade", BarrackInteriorUpgradeCompleteResponse)
};

struct BarrackInteriorUpgradeCancelResponse {
  ENUM(ErrorCode, int32_t, Fail, Ok, NotFoundObject);
  ErrorCode Error{};
  FIELDS(Error)
};

// Cancel a running upgrade.
struct BarrackInteriorUpgradeCancel {
  uint64_t ObjectGuid{};
  FIELDS(ObjectGuid)
  WEB_ROUTE(POST, "/barrack/interior/upgrade/cancel", BarrackInteriorUpgradeCancelResponse)
};

// Finish an upgrade at once for premium currency.
struct BarrackInteriorUpgradeCashComplete {
  uint64_t objectGuid{};
  FIELDS(objectGuid)
  WEB_ROUTE(POST, "/barrack/interior/upgrade/cash", BarrackInteriorUpgradeCompleteResponse)
};

// Cancel a running task.
struct CancelTask {
  struct Response {
    ENUM(EError, int32_t, Ok, NotFoundTask, Fail);
    EError Error{};
    FIELDS(Error)
  };
  int32_t TaskId{};
  uint64_t TaskGuid{};
  FIELDS(TaskId, TaskGuid)
  WEB_ROUTE(DELETE, "/barrack/task/cancel", Response)
};

// Complete a task (normally or at once).
struct CompleteTask {
  ENUM(EType, int32_t, Normal, Immediate);
  struct Response {
    ENUM(EErrorCode, int32_t, Fail, Ok, NotFoundTask, AlreadyCharacterInTask, RemainedTime, ShortageCash);
    EErrorCode Error{};
    Ref<ServiceCommon::CashSimpleInfo> CashInfo;
    Str TaskRewardCategory;
    int32_t TaskRewardCondition{};
    Dict<int32_t, int32_t> RewardFamilyItems{empty};   // family item class id to count rewarded
    Dict<int32_t, int32_t> CurrentFamilyItems{empty};  // family item class id to count after the reward
    FIELDS(Error, CashInfo, TaskRewardCategory, TaskRewardCondition, RewardFamilyItems, CurrentFamilyItems)
  };
  EType Type{};
  uint64_t TaskGuid{};
  FIELDS(Type, TaskGuid)
  WEB_ROUTE(DELETE, "/barrack/task/complete", Response)
};

// Start a task at a piece of furniture with fellows.
struct StartTask {
  struct Response {
    ENUM(EErrorCode, int32_t, OK, Fail, NotFoundFamily, NotFoundCharacter, NotFoundFacility, NotFoundTask, AlreadyCharacterInTask,
         DeletedCharacter, NotEnoughCharacter, InvalidRestrictions, InvalidLimitCharLevel, InvalidLimitFamilyLevel, InvalidUnlockLevel,
         MaxSlotCount, BeOnLevelUp);
    EErrorCode Error{};
    Ref<ProgressTask> Task;
    Dict<int32_t, int32_t> CurrentFamilyItems;  // family item class id to count after the cost
    FIELDS(Error, Task, CurrentFamilyItems)
  };
  uint64_t FurnitureGuid{};
  int32_t FurnitureId{};  // class id of the furniture
  int32_t ClassId{};
  Seq<int32_t> FellowIds{empty};  // class ids of the fellows sent
  FIELDS(FurnitureGuid, FurnitureId, ClassId, FellowIds)
  WEB_ROUTE(POST, "/barrack/task/start", Response)
};

// Furniture given as a reward, with its possession bonus.
struct PremiumFurniture {
  int32_t ClassId{};
  Str PossessOption;
  double PossessValue{};
  FIELDS(ClassId, PossessOption, PossessValue)
};

}  // namespace WebGameService::Contracts
