// The characters of a player's family.
#pragma once

#include "zone/Contracts/ICharInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCharInventory : public FOComponent, public ICharInventory {};

}  // namespace ZoneServerLib::Components::Basic
