// The family's items.
#pragma once

#include "zone/Contracts/IFamilyItemInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyItems : public FOComponent, public IFamilyItemInventory {};

}  // namespace ZoneServerLib::Components::Family
