// A character in a fight: whom it is after, and what hits it.
#pragma once

#include "zone/Contracts/IBattleCompReceiver.h"
#include "zone/Contracts/IFieldCharBattle.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldCharBattle : public FOComponent, public IFieldCharBattle, public IBattleCompReceiver {};

}  // namespace ZoneServerLib::Components::Basic
