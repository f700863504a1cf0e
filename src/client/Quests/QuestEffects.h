// The effects that quests show in the world: at their start and end, at places near the player, on what the player
// touches. They go into the client's message queue.
#pragma once

#include <vector>

#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib::Quest {

// One object for all maps: the effects of a quest keep their handles for as long as the player has the quest.
class Common_QuestEffect {
 public:
  void Init(const Str& zoneName) { zoneName_ = zoneName; }
  void QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Util::Vec2 playerPosition, Client& client);
  void OnFieldMapRemoved(Client& client);
  // In the quest's own zone. A quest that the player had before has begun already.
  void StartQuest(Client& client, const Str& idspace, int32_t classId);
  void EndQuest(Client& client, const Str& idspace, int32_t classId);
  void TouchObject(Client& client, const FieldObject& fo);

 private:
  struct LoopEffect {
    int32_t handle;
    Str name;
    Util::Vec2 pos;
    double height;
    bool isShown = false;
  };
  struct QuestLoops {
    Ref<ProgressChecker> checker;
    std::vector<LoopEffect> effects;
  };

  static void Hide(Client& client, LoopEffect& effect);
  void PlayOnce(Client& client, const Str& idspace, int32_t classId, const char* property, const char* msgId, const char* caller) const;

  Str zoneName_;
  double updateDelay_ = 0;
  std::vector<QuestLoops> loops_;
};

}  // namespace ClientLib::Quest
