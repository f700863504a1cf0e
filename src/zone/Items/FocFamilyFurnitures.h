// The family's furniture.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFurnitures : public FOComponent {};

}  // namespace ZoneServerLib::Components::Family
