// Starts the quests of a group one after the other, through the component of the player's sub-quests.
#pragma once

#include "base/Str.h"
#include "data/IES/IESClass.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class QuestGroupManager {
 public:
  QuestGroupManager(FieldObject& player, const Str& parentQuest, const Str& groupName, const IES::RowList& childQuests)
      : m_parent(player), ParentName(parentQuest), GroupName(groupName), m_childQuests(childQuests) {}

  void OnStart();
  void OnUpdate(double elapsedTime) { startSent_ = cancelSent_ = false; }
  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody);
  // Call it when the group has failed.
  void CancelGroupQuest();
  void OnDispose();

 private:
  void RequestStart(const Str& quest);
  void RequestCancel(bool dispose);

  FieldObject& m_parent;
  const Str ParentName, GroupName;
  const IES::RowList m_childQuests;
  Str m_currQuest;                               // the one that started last
  bool startSent_ = false, cancelSent_ = false;  // since the last update
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest
