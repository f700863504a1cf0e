// The family's fellows.
#pragma once

#include "base/Seq.h"
#include "client/PropertyChanged.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib::Family {

class FellowInventory : public PropertyChanged {
 public:
  void Load(const Seq<WebGameService::Contracts::FellowData>& fellowList) {}
  void Update(int32_t classId, int32_t exp, int32_t level, int32_t rank, int32_t stamina, bool locked, bool equipped, int32_t foHandle,
              bool load) {}
  // The one that walks with the player; 0 and 0 for none.
  void Equip(int32_t fellowId, int32_t foHandle) {}
  int32_t EquipFellowHandle() const { return 0; }
  void Clear() {}
};

}  // namespace ClientLib::Family
