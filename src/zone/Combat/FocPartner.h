// Who an object belongs together with.
#pragma once

#include "zone/Contracts/IPartner.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocPartner : public FOComponent, public IPartner {};

}  // namespace ZoneServerLib::Components::Basic
