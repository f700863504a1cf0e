// How an NPC fights.
#pragma once

#include "zone/Contracts/IFocAICombat.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::AI::Component {

class FocAICombat : public FOComponent, public IFocAICombat {};

}  // namespace ZoneServerLib::AI::Component
