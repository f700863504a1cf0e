// A character's movement over the map.
#pragma once

#include "zone/Contracts/IMobility.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldCharMove : public FOComponent, public IMobility {};

}  // namespace ZoneServerLib::Components::Basic
