// The recipes that a player knows.
#pragma once

#include "zone/Contracts/IFocCraftInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCraftInventory : public FOComponent, public IFocCraftInventory {};

}  // namespace ZoneServerLib::Components::Basic
