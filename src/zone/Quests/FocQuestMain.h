// A player's main quests.
#pragma once

#include "zone/Contracts/IFocQuestMain.h"
#include "zone/Quests/FocQuestCommon.h"

namespace ZoneServerLib::Components {

class FocQuestMain : public FocQuestCommon, public IFocQuestMain {};

}  // namespace ZoneServerLib::Components
