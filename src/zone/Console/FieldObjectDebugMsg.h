// Shows an operator what the objects nearby are doing.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FieldObjectDebugMsg : public FOComponent {};

}  // namespace ZoneServerLib::Components::Basic
