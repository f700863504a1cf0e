// A player's sub-quests.
#pragma once

#include "zone/Contracts/IFocQuestSub.h"
#include "zone/Quests/FocQuestCommon.h"

namespace ZoneServerLib::Components {

class FocQuestSub : public FocQuestCommon, public IFocQuestSub {
 public:
  void StartTempQuest(IESClass& quest) {}
  virtual bool IsUnlockedButNotStartQuest(int32_t classId) { return {}; }
  // Those that aren't stored.
  void RemoveTempQuests() {}
  // At the player's wish. A quest that is only unlocked is offered first.
  virtual void CancelQuest(int32_t classId) {}
  virtual void OnStartQuestReceive(int32_t classId) {}
};

}  // namespace ZoneServerLib::Components
