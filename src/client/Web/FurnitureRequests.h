// Web requests about the family's house: its furniture, the tasks and products of it, visits and wallboards. The answers are applied to the
// family's data before the promises resolve, whatever their codes; all throw UnAuthorizedException without an access token.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Barrack.h"
#include "services/WebGameService/FamilyStorage.h"
#include "services/WebGameService/Furniture.h"

namespace ClientLib {
inline namespace Extensions {
inline namespace BarrackRequests {

namespace Contracts = WebGameService::Contracts;

// The shop.
Promise<Contracts::FurnitureShopListGet::Response> WebReqFurnitureShopLoad(Client& client);
Promise<Contracts::FurnitureShopBuy::Response> WebReqFurnitureBuy(Client& client, int32_t furnitureId, int32_t amount);
Promise<Contracts::FurniturePackageShopBuy::Response> WebReqFurniturePackageBuy(Client& client, int32_t packageId);

// Upgrades.
Promise<Contracts::BarrackInteriorUpdateResponse> WebReqFurnitureLevelUp(Client& client, uint64_t guid);
Promise<Contracts::BarrackInteriorUpgradeCompleteResponse> WebReqFurnitureLevelUpComplete(Client& client, uint64_t guid);
Promise<Contracts::BarrackInteriorUpgradeCompleteResponse> WebReqFurnitureLevelUpCashComplete(Client& client, uint64_t guid);
Promise<Contracts::BarrackInteriorUpgradeCancelResponse> WebReqFurnitureLevelUpCancel(Client& client, uint64_t guid);

// Into the inventory.
Promise<Contracts::BarrackInteriorPlacementOrWithdrawResponse> WebReqFurnitureWithdraw(Client& client, const Seq<uint64_t>& guids);
// Into the house. Furniture that covers the same floor or wall is withdrawn first; if that fails, the promise is rejected.
Promise<Contracts::FurniturePlacement::Response> WebReqFurniturePlacement(Client& client, uint64_t guid, int32_t x, int32_t y,
                                                                          int32_t place, int32_t rotation);
// Shows an item of the storage; 0 empties the slot.
Promise<Contracts::FamilyStorageItemDisplay::Response> WebReqFamilyStorageItemDisplay(Client& client, int32_t slotIdx,
                                                                                      uint64_t storageItemGuid);

// Tasks. A task that can't start is an error, and isn't requested.
Promise<Contracts::StartTask::Response> WebReqBarrackTaskStart(Client& client, uint64_t facilityGuid, int32_t furnitureId,
                                                               int32_t taskClassId, const Seq<int32_t>& fellowIds);
Promise<Contracts::CancelTask::Response> WebReqBarrackTaskCancel(Client& client, uint64_t facilityGuid, uint64_t taskGuid);
Promise<Contracts::CompleteTask::Response> WebReqBarrackTaskComplete(Client& client, uint64_t facilityGuid, uint64_t taskGuid);
// For premium currency.
Promise<Contracts::CompleteTask::Response> WebReqBarrackTaskImmediatelyComplete(Client& client, uint64_t facilityGuid, uint64_t taskGuid);

// Products.
Promise<Contracts::ProductComplete::Response> WebReqBarrackProductComplete(Client& client, uint64_t guid);
Promise<Contracts::ProductsComplete::Response> WebReqBarrackProductComplete(Client& client, const Seq<uint64_t>& guids);

// Houses of other families, and what visitors write on a family's wallboard.
Promise<Contracts::BarrackVisit::Response> WebReqBarrackVisit(Client& client, const Str& familyName);
Promise<Contracts::BarrackWallboardLoad::Response> WebReqBarrackWallboardLoad(Client& client, const Str& ownerFamilyName,
                                                                              Contracts::BarrackWallboardLoad::OrderType type,
                                                                              uint64_t orderMemoIdx);
Promise<Contracts::BarrackWallboardWrite::Response> WebReqBarrackWallboardWrite(Client& client, const Str& ownerFamilyName,
                                                                                const Str& text);
Promise<Contracts::BarrackWallboardDelete::Response> WebReqBarrackWallboardDelete(Client& client, uint64_t memoGuid);

}  // namespace BarrackRequests
}  // namespace Extensions
}  // namespace ClientLib
