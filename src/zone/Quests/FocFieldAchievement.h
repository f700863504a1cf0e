// A player's achievements on the maps.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldAchievement : public FOComponent {};

}  // namespace ZoneServerLib::Components::Basic
