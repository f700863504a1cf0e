// Starts the quests of a group one after the other.
#pragma once

#include "base/Str.h"
#include "zone/Objects/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class QuestGroupManager {
 public:
  QuestGroupManager(FieldObject& player, const Str& parentQuest, const Str& groupName, const IES::RowList& childQuests) {}

  void OnStart() {}
  void OnUpdate(double elapsedTime) {}
  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // The group has failed.
  void CancelGroupQuest() {}
  void OnDispose() {}
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest
