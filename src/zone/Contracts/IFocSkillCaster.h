// The component that casts skills.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IFocSkillCaster : public virtual IFOComponent {
 public:
};

}  // namespace ZoneServerLib::Contracts
