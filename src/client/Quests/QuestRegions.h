// Objectives that the client judges itself, for the map that the player is in: places to reach, and NPCs to escort. What
// the front end is to know goes into the client's message queue.
#pragma once

#include <vector>

#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib::Quest {

class Quest_EnterRegion {
 public:
  void Init(const Str& zoneName) {}
  void QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Util::Vec2 playerPosition, Client& client) {}
  void OnFieldMapRemoved(Client& client) {}
};

class Quest_EscortNpc {
 public:
  void Init(const Str& zoneName) {}
  void QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Util::Vec2 playerPosition, Client& client) {}
  void OnFieldMapRemoved(Client& client) {}
};

}  // namespace ClientLib::Quest
