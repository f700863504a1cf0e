// Hears of quests that players complete in a dungeon.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Scripting {

class IQuestClearReceiver {
 public:
  virtual void CompleteQuest(Ptr<IDungeonMap> self, Ptr<IPC> pc, std::string_view questName) {}

 protected:
  ~IQuestClearReceiver() = default;
};

}  // namespace ZoneServerLib::Scripting
