// Plays quests on its own, with the options that developers set.
#pragma once

#include "client/Fwd.h"

namespace ClientLib::Behaviors {

class QuestAutoPlayScript {
 public:
  explicit QuestAutoPlayScript(Client& client) : client_(client) {}

  bool IsQuestAutoPlay = false;
  bool IsDialogAutoSkip = false, IsQuestAutoPlayUseWarp = false, IsOptionalSubQuests = false, IsQuestAutoPlaySkipMovie = false;
  bool IsPaused = false;

  void Update(double elapsedTime) {}
  // Does nothing for so many seconds.
  void AddWaitTime(double seconds) {}

 private:
  Client& client_;
};

}  // namespace ClientLib::Behaviors
