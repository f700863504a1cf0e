// Changes that operators made to a map's rewards. Multipliers are in percent.
#pragma once

#include <cstdint>

namespace ZoneServerLib::Contracts {

struct FieldMapCheatData {
  int32_t MulExp = 100, MulJobExp = 100;
  int32_t MulFieldEquipItemDrop = 100;
  bool FieldEquipItemDrop100 = false;  // every drop succeeds
  int32_t MulFieldMatItemdrop = 100;
  bool FieldMatItemDrop100 = false;
  int32_t MulSPKCount = 100;
};

}  // namespace ZoneServerLib::Contracts
