// A character's stances.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocStanceManager : public FOComponent {};

}  // namespace ZoneServerLib::Components::Basic
