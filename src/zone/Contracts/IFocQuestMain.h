// A player's main quests.
#pragma once

#include "zone/Contracts/IFocQuestCommon.h"

namespace ZoneServerLib::Contracts {

class IFocQuestMain : public IFocQuestCommon {};

}  // namespace ZoneServerLib::Contracts
