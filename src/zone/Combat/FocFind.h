// Lets players click an NPC.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFind : public FOComponent {
 public:
  void Click(FieldObject& pc, int32_t targetCurrQuestId);
};

}  // namespace ZoneServerLib::Components::Basic
