// Finds others around an NPC.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFind : public FOComponent {};

}  // namespace ZoneServerLib::Components::Basic
