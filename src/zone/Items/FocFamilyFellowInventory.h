// The family's fellows.
#pragma once

#include <vector>

#include "zone/Contracts/IEquipFellow.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFellowInventory : public FOComponent, public IEquipFellow {
 public:
  // On the player's map.
  Ptr<FieldObject> EquipFellowFO() { return {}; }
  void Resurrect() {}
  // 0 if there is none.
  int32_t EquipFellowHandle() const { return {}; }
  // Those that a script lent the player.
  const std::vector<int32_t>& TmpFellowHandles() const { return tmpFellowHandles_; }
  void AddTempFellow(int32_t handle) { tmpFellowHandles_.push_back(handle); }
  void ClearTempFellow() { tmpFellowHandles_.clear(); }

 private:
  std::vector<int32_t> tmpFellowHandles_;
};

}  // namespace ZoneServerLib::Components::Family
