// The steps of a player's first hours as the publisher and the attribution service call them.
#pragma once

#include "base/Str.h"

// "Quest_EP1_Main_Clear_me01_0" for the main story's milestones; empty for all other quests.
Str FunnelOfQuest(std::string_view quest);
// By which the attribution service knows an event; empty if it doesn't.
Str AttributionToken(std::string_view event);
