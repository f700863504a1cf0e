// Creates the NPCs of a group's quests, uses NPCs that are on the map
// already, and removes the created ones again.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/Dict.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Vec3.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class QuestNpcManager {
 public:
  QuestNpcManager(FieldObject& player, const Str& parentQuest, const Str& groupName, const IES::RowList& childQuests);

  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody);
  // Whether that NPC is escorted in the quest under way.
  bool HasEscortNpc(std::string_view className) const;
  // A place and, as Z, the range around it.
  std::optional<Vec3> GetEventPosition(std::string_view questName, int32_t index) const;
  void OnDispose();

 private:
  struct NpcSpawnData {
    Str triggerQuest, className;
    Vec3 spawnPos;
    double dir = 0;  // degrees
    Str tag;
    Seq<Vec3> eventPos;
  };
  struct QuestNpc {
    std::weak_ptr<FieldObject> Inst;
    Str Tag;
  };

  bool IsInitialized() const { return !m_spawnList.empty() || !m_fieldNpcs.empty() || !m_escortNpc.empty(); }
  void Begin(const Str& quest);
  void End(const Str& quest);
  void Spawn(const NpcSpawnData& data);
  void KillByTag(const Str& tag);

  FieldObject& m_parent;
  const Str ParentQuestName, GroupName;
  Str _currChildQuest;  // the quest that started last, until it is complete
  OrderedMap<Str, Seq<Vec3>> m_eventPositions;
  std::vector<QuestNpc> m_npcObjectList;
  std::vector<NpcSpawnData> m_spawnList;
  OrderedMap<Str, Seq<Str>> m_escortNpc, m_removeNpcTags;
  OrderedMap<Str, Dict<Str, Str>> m_factionSetting;
  OrderedMap<Str, Str> m_fieldNpcs;
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest
