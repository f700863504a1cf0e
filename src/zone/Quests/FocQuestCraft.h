// A player's craft quests.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestCraft : public FOComponent {
 public:
  int32_t CurrentCraftClassId() { return {}; }
};

}  // namespace ZoneServerLib::Components
