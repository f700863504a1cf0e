// An ordinary map, open to everyone.
#pragma once

#include "zone/Contracts/IFieldMap.h"

namespace ZoneServerLib::Contracts {

class INormalFieldMap : public IFieldMap {
 public:
};

}  // namespace ZoneServerLib::Contracts
