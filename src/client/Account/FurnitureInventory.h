// The furniture of the family's house.
#pragma once

#include "client/Fwd.h"
#include "services/WebGameService/Furniture.h"

namespace ClientLib::Family {

class FurnitureInventory {
 public:
  void Load(Client& parent, const Seq<WebGameService::Contracts::BarrackFurniture>& furnitures) {}
  void Clear() {}
  void SetPackagePurchaseCount(int32_t furnitureShopId, int32_t userPurchaseCount) {}
  void ClearPackagePurchaseCounts() {}
  // Unlocks the tasks whose conditions hold by now.
  void RefreshTask(Client& parent) {}
};

}  // namespace ClientLib::Family
