// The effects that quests show in the world: at their start and end, at places near the player, on what the player
// touches. They go into the client's message queue.
#pragma once

#include <vector>

#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib::Quest {

// One for all maps: touch effects outlive a map.
class Common_QuestEffect {
 public:
  void Init(const Str& zoneName) {}
  void QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Util::Vec2 playerPosition, Client& client) {}
  void OnFieldMapRemoved(Client& client) {}
  void StartQuest(Client& client, const Str& idspace, int32_t classId) {}
  void EndQuest(Client& client, const Str& idspace, int32_t classId) {}
  void CancelQuest(const Str& idspace, int32_t classId) {}
  void TouchObject(Client& client, FieldObject& fo) {}
};

}  // namespace ClientLib::Quest
