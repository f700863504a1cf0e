// What a character brought onto the map: skill objects and summons.
#pragma once

#include "zone/Contracts/IReferenceFieldObject.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocReferenceFieldObjects : public FOComponent, public IReferenceFieldObject {};

}  // namespace ZoneServerLib::Components::Basic
