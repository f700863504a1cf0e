// Whom an NPC hates, and how much.
#pragma once

#include "zone/Contracts/IAggroTable.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocAggro : public FOComponent, public IAggroTable {};

}  // namespace ZoneServerLib::Components::Basic
