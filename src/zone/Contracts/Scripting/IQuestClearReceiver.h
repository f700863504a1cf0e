// Is told of quests that players complete in a dungeon.
#pragma once

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

class IQuestClearReceiver {
 public:
  virtual void CompleteQuest(Ptr<FieldMap_Dungeon> self, Ptr<FieldObject> pc, std::string_view questName) {}

 protected:
  ~IQuestClearReceiver() = default;
};

}  // namespace ZoneServerLib::Scripting
