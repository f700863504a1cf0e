// Data of an object for inspection tools: its row and some named values.
#pragma once

#include "base/Dict.h"
#include "data/IES/IESProperty.h"

namespace ZoneServerLib::Contracts {

struct RepresentData {
  Str Name, ClassName;
  int32_t ClassId = 0;
  Dict<Str, IES::IESProperty> Values{empty};
};

}  // namespace ZoneServerLib::Contracts
