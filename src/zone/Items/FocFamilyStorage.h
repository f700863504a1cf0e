// The family's storage.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyStorage : public FOComponent {};

}  // namespace ZoneServerLib::Components::Family
