// What main and sub-quests have in common. Quests and their steps are rows, by class id.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFocQuestCommon {
 public:
  // True if the step belongs here.
  virtual bool OnUpdateProgressComplete(int32_t classId) { return {}; }
  virtual void OnRemoveProgressChecker(int32_t classId) {}

  virtual bool HasProgressChecker(int32_t classId) { return {}; }
  virtual bool HasRemoveItem(int32_t classId) { return {}; }
  virtual bool IsCompletedQuest(int32_t classId) { return {}; }
  // False for an unknown quest.
  virtual bool TryGetQuestStatus(std::string_view className, ProgressCheckerState& status) { return {}; }
  // What the NPC could complete now, or null.
  virtual Ptr<IESClass> GetCompletableTriggerQuest(std::string_view npcName, std::string_view dialogEx, int32_t questId) { return {}; }

 protected:
  ~IFocQuestCommon() = default;
};

}  // namespace ZoneServerLib::Contracts
