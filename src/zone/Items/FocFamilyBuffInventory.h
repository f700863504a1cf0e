// The family's buffs.
#pragma once

#include "zone/Contracts/IFamilyBuffInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFamilyBuffInventory : public FOComponent, public IFamilyBuffInventory {};

}  // namespace ZoneServerLib::Components::Basic
