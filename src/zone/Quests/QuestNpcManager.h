// Brings the NPCs of a group's quests onto the map.
#pragma once

#include <optional>

#include "base/Str.h"
#include "foundation/Util/Vec3.h"
#include "zone/Objects/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class QuestNpcManager {
 public:
  QuestNpcManager(FieldObject& player, const Str& parentQuest, const Str& groupName, const IES::RowList& childQuests) {}

  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // Whether the quest under way ends with that NPC.
  bool HasEscortNpc(std::string_view className) const { return {}; }
  // A place and, as Z, the range around it.
  std::optional<Vec3> GetEventPosition(std::string_view questName, int32_t index) const { return {}; }
  void OnDispose() {}
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest
