// A player's sub-quests.
#pragma once

#include "zone/Contracts/IFocQuestCommon.h"

namespace ZoneServerLib::Contracts {

// Adds an unlock query to the shared quest calls; the default answers false.
class IFocQuestSub : public virtual IFocQuestCommon {
 public:
  virtual bool IsUnlockedQuest(int32_t classId) { return {}; }
};

}  // namespace ZoneServerLib::Contracts
