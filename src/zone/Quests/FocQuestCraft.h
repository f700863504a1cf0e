// A player's craft quests.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestCraft : public FOComponent {
 public:
  void LoadProgressChecker(const Seq<DbIESObject>& checkers) {}
  int32_t CurrentCraftClassId() { return {}; }
};

}  // namespace ZoneServerLib::Components
