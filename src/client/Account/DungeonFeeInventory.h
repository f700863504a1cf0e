// How often each kind of dungeon can still be entered.
#pragma once

#include "client/PropertyChanged.h"

namespace ClientLib::Family {

class DungeonFeeInventory : public PropertyChanged {
 public:
  void UpdateUsedFee(int32_t categoryId, int32_t usedFee) {}
  void UpdateResetCount(int32_t categoryId, int32_t resetCount) {}
};

}  // namespace ClientLib::Family
