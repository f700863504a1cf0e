// A stance of a character.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IStance : public IMessageTarget {};

}  // namespace ZoneServerLib::Contracts
