// The fellow that goes with a player: its row and its object on the map.
#pragma once

#include <cstdint>

namespace ZoneServerLib::Contracts {

struct EquipFellowData {
  int32_t ClassId = 0, Handle = 0;

  bool Equipped() const noexcept { return ClassId >= 1 && Handle > 0; }
  void Equip(int32_t classId, int32_t handle) noexcept { *this = {classId, handle}; }
  void Unequip() noexcept { *this = {}; }
};

}  // namespace ZoneServerLib::Contracts
