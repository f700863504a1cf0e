// What makes an NPC a player's fellow.
#pragma once

#include "zone/Contracts/IFellowComponent.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFellow : public FOComponent, public IFellowComponent {};

}  // namespace ZoneServerLib::Components::Basic
