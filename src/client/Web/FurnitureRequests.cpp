/*
 * Sends the web requests of the family's house and writes what the answers report into
 * client.FamilyData: furniture, cash, family items, fellows and the storage's display slots. A
 * request typically goes through WebCall with a callback that leaves the data alone unless the
 * answer's code is the good one. Callbacks look pieces up again by guid instead of holding on to
 * them, because the inventory can change before the answer comes. Two flows span several requests:
 * laying a surface first withdraws the one in its place, and starting a task locks fellows that
 * completing or cancelling it has to free.
 */
#include "client/Web/FurnitureRequests.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Web/WebCall.h"
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/ItemStats.h"
#include "services/WebGameService/AllRecords.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;
using Family::ETaskType;
using Family::Facility;
using Family::Furniture;
using Family::FurnitureInventory;

namespace {

// Dereferences FurnitureInven without a test, so the family's data and its furniture must be
// loaded before a request here uses it.
FurnitureInventory& Inventory(Client& client) { return *client.FamilyData->FurnitureInven; }

// The piece as one that can do something, or null.
template <class Kind>
Ref<Kind> Find(Client& client, uint64_t guid, Ptr<Kind> (Furniture::*as)()) {
  // Kind is deduced from the conversion passed in, such as &Furniture::AsFacility. An unknown guid
  // and a piece of another kind both end as null, so callers need one test for the two.
  const auto piece = Inventory(client).GetByGuid(guid);
  return piece ? Ref<Kind>(((*piece).*as)()) : nullptr;
}
Ref<Facility> FindFacility(Client& client, uint64_t guid) { return Find(client, guid, &Furniture::AsFacility); }

// Called after each change of a level-up's state. Pieces that make no product are skipped, so
// callers needn't know the kind.
void ResetProduct(Client& client, uint64_t guid) {
  if (const auto product = Find(client, guid, &Furniture::AsProduct)) product->Reset();
}

// Takes the service's current counts, not differences. Class ids that the answer doesn't name keep
// the count they have.
void SetFamilyItems(Client& client, const Dict<int32_t, int32_t>& counts) {
  for (const auto& [classId, count] : counts) client.FamilyData->FamilyItems->Update(classId, count);
}

}  // namespace

// The shop.

Promise<FurnitureShopListGet::Response> BarrackRequests::WebReqFurnitureShopLoad(Client& client) {
  return WebCall(client, FurnitureShopListGet{}, [](Client& receiver, const FurnitureShopListGet::Response& answer) {
    // Packages absent from the answer keep their earlier count, as nothing is cleared first.
    for (const auto& package : answer.PackageItems) Inventory(receiver).SetPackagePurchaseCount(package.PackageId, package.PurchaseCount);
  });
}

namespace {

// A template because the answers of the two kinds of purchase are separate types that share the
// fields CreateFurnitures and CurrentCash. Cash is set even if no furniture was created. Callers
// check the error code first.
template <class Answer>
void TakeBought(Client& client, const Answer& answer) {
  if (!answer.CreateFurnitures.empty()) Inventory(client).Add(client, answer.CreateFurnitures);
  client.FamilyData->SetCash(answer.CurrentCash);
}

}  // namespace

Promise<FurnitureShopBuy::Response> BarrackRequests::WebReqFurnitureBuy(Client& client, int32_t furnitureId, int32_t amount) {
  return WebCall(client, FurnitureShopBuy{furnitureId, amount}, [](Client& receiver, const FurnitureShopBuy::Response& answer) {
    if (answer.Error == FurnitureShopBuy::Response::ErrorCode::Ok) TakeBought(receiver, answer);
  });
}
Promise<FurniturePackageShopBuy::Response> BarrackRequests::WebReqFurniturePackageBuy(Client& client, int32_t packageId) {
  return WebCall(client, FurniturePackageShopBuy{packageId}, [](Client& receiver, const FurniturePackageShopBuy::Response& answer) {
    // A refused purchase leaves count, furniture and cash as they were; the caller still gets the
    // answer with its code.
    if (answer.Error != FurniturePackageShopBuy::Response::ErrorCode::Ok) return;
    Inventory(receiver).SetPackagePurchaseCount(answer.PackageId, answer.PurchaseCount);
    TakeBought(receiver, answer);
  });
}

// Upgrades.

Promise<BarrackInteriorUpdateResponse> BarrackRequests::WebReqFurnitureLevelUp(Client& client, uint64_t guid) {
  // The callback applies the level-up to the guid it captured, not to one from the answer. A piece
  // that is gone by then is skipped.
  return WebCall(client, BarrackInteriorUpgrade{guid}, [guid](Client& receiver, const BarrackInteriorUpdateResponse& answer) {
    if (answer.result != BarrackInteriorUpdateResponse::ResultCode::OK) return;
    if (const auto piece = Find(receiver, guid, &Furniture::AsLeveled)) piece->LevelUp();
    ResetProduct(receiver, guid);
  });
}

namespace {

// Makes the callback shared by the normal and the cash completion, which differ just in the
// request they send. The guid is captured by value because the callback outlives this call.
auto CompletesLevelUp(uint64_t guid) {
  return [guid](Client& client, const BarrackInteriorUpgradeCompleteResponse& answer) {
    if (answer.result != BarrackInteriorUpgradeCompleteResponse::ResultCode::OK) return;
    if (const auto piece = Find(client, guid, &Furniture::AsLeveled)) piece->LevelUpComplete();
    // Comes after LevelUpComplete, so the tasks are refreshed against the facility's finished
    // level. Pieces that are no facility skip it.
    if (const auto facility = FindFacility(client, guid)) FurnitureInventory::RefreshTask(client, *facility);
    ResetProduct(client, guid);
    client.FamilyData->SetCash(answer.CashInfo);
  };
}

}  // namespace

Promise<BarrackInteriorUpgradeCompleteResponse> BarrackRequests::WebReqFurnitureLevelUpComplete(Client& client, uint64_t guid) {
  return WebCall(client, BarrackInteriorUpgradeComplete{guid}, CompletesLevelUp(guid));
}
Promise<BarrackInteriorUpgradeCompleteResponse> BarrackRequests::WebReqFurnitureLevelUpCashComplete(Client& client, uint64_t guid) {
  return WebCall(client, BarrackInteriorUpgradeCashComplete{guid}, CompletesLevelUp(guid));
}
Promise<BarrackInteriorUpgradeCancelResponse> BarrackRequests::WebReqFurnitureLevelUpCancel(Client& client, uint64_t guid) {
  return WebCall(client, BarrackInteriorUpgradeCancel{guid}, [guid](Client& receiver, const BarrackInteriorUpgradeCancelResponse& answer) {
    if (answer.Error != BarrackInteriorUpgradeCancelResponse::ErrorCode::Ok) return;
    if (const auto piece = Find(receiver, guid, &Furniture::AsLeveled)) piece->LevelUpCancel();
    // The product is reset here too, as when the level-up began, since cancelling changes the
    // piece's state again.
    ResetProduct(receiver, guid);
  });
}

// Places.

Promise<BarrackInteriorPlacementOrWithdrawResponse> BarrackRequests::WebReqFurnitureWithdraw(Client& client, const Seq<uint64_t>& guids) {
  using Response = BarrackInteriorPlacementOrWithdrawResponse;
  // Each entry carries the piece's class id and wall, which come from the inventory. A guid that
  // the inventory doesn't know therefore can't be described and is left out of the request.
  BarrackInteriorWithdraw request;
  for (const uint64_t guid : guids)
    if (const auto piece = Inventory(client).GetByGuid(guid)) request.Furnitures.Add({{guid, piece->IES->ClassId()}, piece->Wall});
  return WebCall(client, request, [guids](Client& receiver, const Response& answer) {
    // A failure of the whole names no pieces.
    if (answer.result == Response::ResultCode::Fail && answer.Errors.empty()) return;
    // Success is judged piece by piece. With guids 1, 2 and 3 and an error for 2, pieces 1 and 3
    // go to the inventory and 2 stays where it is, even if the result as a whole is Fail.
    for (const uint64_t guid : guids)
      if (!answer.Errors.contains(guid)) Inventory(receiver).ChangeLocation(guid, Furniture::kInven);
  });
}

namespace {

// Sends one placement and, once accepted, moves the piece locally. The target is copied into the
// callback, so the position applied is the one that was asked for. It doesn't look for a surface
// in the way; WebReqFurniturePlacement has done that.
Promise<FurniturePlacement::Response> Placement(Client& client, const BarrackAdornment& to) {
  FurniturePlacement request;
  request.Adornment = Ref<BarrackAdornment>::New(to);
  return WebCall(client, request, [to](Client& receiver, const FurniturePlacement::Response& answer) {
    // Looked up at the time of the answer: if the piece has left the inventory meanwhile, there is
    // nothing to move.
    const auto piece = Inventory(receiver).GetByGuid(to.Guid);
    if (answer.Error != FurniturePlacement::Response::ErrorCode::Ok || !piece) return;
    piece->X = static_cast<float>(to.X);
    piece->Y = static_cast<float>(to.Y);
    piece->Direction = to.Direction;
    piece->Wall = to.Place;
    Inventory(receiver).ChangeLocation(to.Guid, Furniture::kBarrack);  // who hears of it looks where it stands
  });
}

}  // namespace

Promise<FurniturePlacement::Response> BarrackRequests::WebReqFurniturePlacement(Client& client, uint64_t guid, int32_t x, int32_t y,
                                                                                int32_t place, int32_t rotation) {
  using Answer = Promise<FurniturePlacement::Response>;
  using ResultCode = BarrackInteriorPlacementOrWithdrawResponse::ResultCode;
  // Checked up front, because the refusals below return before any WebCall. Without this line a
  // call without a token could end in a rejected promise instead of the exception.
  client.UnAuthorizedIfThrow();
  const auto piece = Inventory(client).GetByGuid(guid);
  if (!piece) return Answer::Rejected(Error("not found furniture"));
  const BarrackAdornment to{{guid, piece->IES->ClassId()}, x, y, place, rotation};
  const auto& surfaces = Inventory(client).GetListByType(Family::EFurnitureType::Surface);
  // Finds the surface that the new piece would cover: one that is laid in the house, of the same
  // group and on the same wall. For place 1, a surface of that group on Wall 1 matches, while one
  // on Wall 2 or one still in the inventory doesn't. Other furniture finds no match unless it
  // shares a group with a surface.
  const auto there = std::ranges::find_if(surfaces, [&](const auto& surface) {
    return surface->IsInBarrack() && surface->IES->Group() == piece->IES->Group() && surface->Wall == place;
  });
  if (there == surfaces.end()) return Placement(client, to);
  // The surface found is the piece itself, so withdrawing and laying it again would change
  // nothing.
  if (*there == piece) return Answer::Rejected(Error("already placement"));
  // The placement is sent only after the withdrawal has been answered with Ok; any other result is
  // thrown and rejects the promise. These are two separate requests: if the placement is then
  // refused, the old surface stays in the inventory. The client is held by reference and has to
  // outlive the withdrawal.
  return WebReqFurnitureWithdraw(client, {(*there)->Guid}).Then([&client, to](const BarrackInteriorPlacementOrWithdrawResponse& answer) {
    if (answer.result != ResultCode::Ok) throw Error(EnumName(answer.result));
    return Placement(client, to);
  });
}

namespace {

// Describes a stored item as it is reported when display slots change. Null in, null out, so
// callers can pass the result of a lookup directly.
Ref<FamilyStorageItemDisplay::Logging> Describe(const Ref<ItemInstance>& item, int32_t slot) {
  using namespace PureFormula::DisplayItemExtensions;
  if (!item) return nullptr;
  auto text = Ref<FamilyStorageItemDisplay::Logging>::New();
  text->DisplaySlot = slot;
  text->ItemGuid = item->Guid;
  text->ItemId = item->ClassId();
  text->ItemLevel = item->Level();
  text->ItemReinforce = item->GetIntOrDefault("Reinforce");
  const auto qualities = IES::IESTableManager::GetTable("EquipmentQuality");
  for (const Str& name : DisplayItemPropNames()) {
    const int32_t value = ToInt(GetDisplayItemProperty(*item, name, 0, qualities));
    // Values below 1 are left out, and a name that DisplayItemPropNames lists more than once is
    // summed. A value of 3 listed twice is stored as 3, then as 6; a value of 0 makes no entry.
    const int32_t* sum = text->DisplayProps.Find(name);
    if (value >= 1) text->DisplayProps.Set(name, value + (sum ? *sum : 0));
  }
  return text;
}

}  // namespace

Promise<FamilyStorageItemDisplay::Response> BarrackRequests::WebReqFamilyStorageItemDisplay(Client& client, int32_t slotIdx,
                                                                                            uint64_t storageItemGuid) {
  const Family::FamilyStorage& storage = *client.FamilyData->Storage;
  FamilyStorageItemDisplay request{.IsBarrack = true, .SlotIdx = slotIdx, .StorageItemGuid = storageItemGuid};
  // The list is set up only if there are display slots. A slot whose handle finds no item adds
  // nothing, so the list may also be sent empty.
  if (!storage.DisplaySlots().empty()) request.PrevStorageItems = Seq<FamilyStorageItemDisplay::Logging>(empty);
  for (const auto& [slot, handle] : storage.DisplaySlots())
    if (const auto shown = Describe(storage.Find(handle), slot)) request.PrevStorageItems.Add(*shown);
  // With guid 0 the slot is being emptied and NextStorageItem stays unset. The items shown so far
  // were gathered above, before the answer can change the slots.
  if (storageItemGuid) request.NextStorageItem = Describe(storage.FindByGuid(storageItemGuid), slotIdx);
  return WebCall(client, request, [](Client& receiver, const FamilyStorageItemDisplay::Response& answer) {
    if (answer.Result != FamilyStorageItemDisplay::Response::ErrorCode::Success) return;
    Family::FamilyStorage& stored = *receiver.FamilyData->Storage;
    // Slot and guid are taken from the answer, not from the request. Slots hold handles while the
    // service speaks in guids, hence the lookup; guid 0 or an item that isn't found stores handle
    // 0.
    const auto shown = answer.StorageItemGuid ? stored.FindByGuid(answer.StorageItemGuid) : nullptr;
    stored.SetStorageDisplaySlot(answer.SlotIdx, shown ? shown->Handle : 0);
  });
}

// Tasks.

namespace {

// Ids without fellow data are skipped, so one unknown fellow doesn't stop the others.
void LockFellows(Client& client, const Seq<int32_t>& fellowIds, bool isLocked) {
  for (const int32_t id : fellowIds)
    if (const auto fellow = client.FamilyData->Fellows->GetFellowData(id)) fellow->Locked(isLocked);
}

// The task is over: its fellows are free.
void ReleaseTask(Client& client, uint64_t facilityGuid, uint64_t taskGuid) {
  const auto facility = FindFacility(client, facilityGuid);
  const auto task = facility ? facility->GetProgressTask(taskGuid) : nullptr;
  if (!task) return;
  // Must come before RemoveProgressTask, since the fellows to free are read from the task itself.
  // Without ProgressData no fellow is unlocked, but the task is still removed.
  if (task->ProgressData) LockFellows(client, task->ProgressData->FellowList, false);
  facility->RemoveProgressTask(taskGuid);
}

// Shared by both ways to complete a task, which differ in the request's type. The task guid is
// copied out of the request because the callback runs after this call has returned.
Promise<CompleteTask::Response> Complete(Client& client, uint64_t facilityGuid, const CompleteTask& request) {
  return WebCall(client, request, [facilityGuid, taskGuid = request.TaskGuid](Client& receiver, const CompleteTask::Response& answer) {
    if (answer.Error != CompleteTask::Response::EErrorCode::Ok) return;
    ReleaseTask(receiver, facilityGuid, taskGuid);
    receiver.FamilyData->SetCash(answer.CashInfo);
    SetFamilyItems(receiver, answer.CurrentFamilyItems);
  });
}

}  // namespace

Promise<StartTask::Response> BarrackRequests::WebReqBarrackTaskStart(Client& client, uint64_t facilityGuid, int32_t furnitureId,
                                                                     int32_t taskClassId, const Seq<int32_t>& fellowIds) {
  using Answer = Promise<StartTask::Response>;
  client.UnAuthorizedIfThrow();
  const auto piece = Inventory(client).GetByGuid(facilityGuid);
  if (!piece) return Answer::Rejected(NullError("not found furniture"));
  const auto facility = piece->AsFacility();
  // Unlike the refusals around it, this one is thrown at once and doesn't arrive through the
  // promise, so a caller that handles only rejections won't see it.
  if (!facility) throw InvalidCastError();
  const auto task = facility->GetTask(taskClassId);
  if (!task) return Answer::Rejected(NullError("not found task"));
  // Unlock is the one type that may start; a task of any other type is refused here with its type
  // in the message.
  if (task->Type != ETaskType::Unlock) return Answer::Rejected(Error(Format("this task do not start, current type : {0}", task->Type)));
  return WebCall(client, StartTask{facilityGuid, furnitureId, taskClassId, fellowIds},
                 [facilityGuid, fellowIds](Client& receiver, const StartTask::Response& answer) {
                   // An accepted start must also bring the task. Without it nothing is applied: no
                   // fellow is locked, as there would be no progress task from which ReleaseTask
                   // could free them.
                   if (answer.Error != StartTask::Response::EErrorCode::OK || !answer.Task) return;
                   if (const auto owner = FindFacility(receiver, facilityGuid)) owner->AddProgressTask(*answer.Task);
                   // Locks the fellows that were asked for, whereas ReleaseTask frees those in the
                   // task's own FellowList. The two lists have to agree, or a fellow stays locked.
                   LockFellows(receiver, fellowIds, true);
                   SetFamilyItems(receiver, answer.CurrentFamilyItems);
                 });
}

Promise<CancelTask::Response> BarrackRequests::WebReqBarrackTaskCancel(Client& client, uint64_t facilityGuid, uint64_t taskGuid) {
  const auto facility = FindFacility(client, facilityGuid);
  const auto task = facility ? facility->GetProgressTask(taskGuid) : nullptr;
  // A task that isn't found locally is still sent, with class id 0, and the service decides. After
  // an Ok, ReleaseTask then finds nothing to free.
  return WebCall(client, CancelTask{task && task->IES ? task->IES->ClassId() : 0, taskGuid},
                 [facilityGuid, taskGuid](Client& receiver, const CancelTask::Response& answer) {
                   if (answer.Error == CancelTask::Response::EError::Ok) ReleaseTask(receiver, facilityGuid, taskGuid);
                 });
}
Promise<CompleteTask::Response> BarrackRequests::WebReqBarrackTaskComplete(Client& client, uint64_t facilityGuid, uint64_t taskGuid) {
  return Complete(client, facilityGuid, {CompleteTask::EType::Normal, taskGuid});
}
Promise<CompleteTask::Response> BarrackRequests::WebReqBarrackTaskImmediatelyComplete(Client& client, uint64_t facilityGuid,
                                                                                      uint64_t taskGuid) {
  return Complete(client, facilityGuid, {CompleteTask::EType::Immediate, taskGuid});
}

// Products.

namespace {

// Applies one product's answer. The piece comes from the answer's FurnitureGuid, so the same
// function serves a single request and each entry of a list.
void TakeProduct(Client& client, const ProductComplete::Response& answer) {
  if (answer.Error != ProductComplete::Response::ErrorCode::Ok) return;
  if (const auto product = Find(client, answer.FurnitureGuid, &Furniture::AsProduct)) product->Receive(answer.RestTimeSec);
  client.FamilyData->FamilyItems->Update(answer.RewardFamilyItem, answer.CurrentFamilyItemCount);
}

}  // namespace

Promise<ProductComplete::Response> BarrackRequests::WebReqBarrackProductComplete(Client& client, uint64_t guid) {
  return WebCall(client, ProductComplete{guid}, TakeProduct);
}
Promise<ProductsComplete::Response> BarrackRequests::WebReqBarrackProductComplete(Client& client, const Seq<uint64_t>& guids) {
  client.UnAuthorizedIfThrow();
  // Null is refused here, but an empty list passes and is sent. The token is checked first, so its
  // absence throws even when the list is null.
  if (guids.IsNull()) return Promise<ProductsComplete::Response>::Rejected(NullError("furnituresGuid"));
  return WebCall(client, ProductsComplete{guids}, [](Client& receiver, const ProductsComplete::Response& answer) {
    // Each entry is judged by its own code: if the second of three is refused, the first and third
    // are still applied.
    for (const auto& product : answer.Responses) TakeProduct(receiver, product);
  });
}

// Visits.

Promise<BarrackVisit::Response> BarrackRequests::WebReqBarrackVisit(Client& client, const Str& familyName) {
  // Visits and wallboard requests have no callback: they leave the family's data as it is, and the
  // answer goes to the caller alone.
  return WebCall(client, BarrackVisit{familyName});
}
Promise<BarrackWallboardLoad::Response> BarrackRequests::WebReqBarrackWallboardLoad(Client& client, const Str& ownerFamilyName,
                                                                                    BarrackWallboardLoad::OrderType type,
                                                                                    uint64_t orderMemoIdx) {
  return WebCall(client, BarrackWallboardLoad{ownerFamilyName, type, orderMemoIdx});
}
Promise<BarrackWallboardWrite::Response> BarrackRequests::WebReqBarrackWallboardWrite(Client& client, const Str& ownerFamilyName,
                                                                                      const Str& text) {
  return WebCall(client, BarrackWallboardWrite{ownerFamilyName, text});
}
Promise<BarrackWallboardDelete::Response> BarrackRequests::WebReqBarrackWallboardDelete(Client& client, uint64_t memoGuid) {
  return WebCall(client, BarrackWallboardDelete{memoGuid});
}

}  // namespace Extensions
}  // namespace ClientLib
