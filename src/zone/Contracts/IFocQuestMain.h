// A player's main quests.
#pragma once

#include "zone/Contracts/IFocQuestCommon.h"

namespace ZoneServerLib::Contracts {

class IFocQuestMain : public virtual IFocQuestCommon {};

}  // namespace ZoneServerLib::Contracts
