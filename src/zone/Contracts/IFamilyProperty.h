// The component with the family's properties.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IFamilyProperty : public virtual IFOComponent {
 public:
};

}  // namespace ZoneServerLib::Contracts
