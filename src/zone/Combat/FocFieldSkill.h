// A skill object: a shot, a trap, an area that hits.
#pragma once

#include "zone/Contracts/IFieldSkill.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldSkill : public FOComponent, public IFieldSkill {};

}  // namespace ZoneServerLib::Components::Basic
