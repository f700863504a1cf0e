// Sends the waves of monsters of a group's quests.
#pragma once

#include "base/Str.h"
#include "zone/Objects/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class QuestWaveManager {
 public:
  QuestWaveManager(FieldObject& player, const Str& groupName, const IES::RowList& childQuests) {}

  void OnUpdate(double elapsedTime) {}
  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {}
  void OnDispose() {}
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest
