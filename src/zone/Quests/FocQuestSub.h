// A player's sub-quests.
#pragma once

#include "zone/Contracts/IFocQuestSub.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestSub : public FOComponent, public IFocQuestSub {
 public:
  // Those that aren't stored.
  void RemoveTempQuests() {}
};

}  // namespace ZoneServerLib::Components
