// A player's main quests.
#pragma once

#include "zone/Contracts/IFocQuestMain.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestMain : public FOComponent, public IFocQuestMain {};

}  // namespace ZoneServerLib::Components
