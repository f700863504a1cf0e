/*
 * Reads the NPC settings of a group's quests into tables keyed by quest name, then applies them as
 * quest messages arrive. The start of a quest spawns its NPCs, claims its field NPC and sets
 * factions; its completion kills NPCs by tag and gives the field NPC back. OnDispose clears up
 * what is left. Spawned NPCs are held by weak pointers, so this class doesn't keep them alive.
 */
#include "zone/Quests/QuestNpcManager.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/QuestNpcs.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

static constexpr std::string_view kLogger = "QuestNpcManager";

QuestNpcManager::QuestNpcManager(FieldObject& player, const Str& parentQuest, const Str& groupName, const IES::RowList& childQuests)
    : m_parent(player), ParentQuestName(parentQuest), GroupName(groupName) {
  // A quest gets an entry in a table only if its row has the setting. Later lookups rely on this
  // and take a missing entry to mean that there is nothing to do.
  for (const auto row : childQuests) {
    const Str quest = row->ClassName();
    if (row->ContainsKey("EventPosition")) m_eventPositions[quest] = GetVec3Array(*row, "EventPosition");
    // Only the first name counts.
    if (const auto names = GetStringArray(*row, "ActivateFieldNpc"); !names.empty()) m_fieldNpcs[quest] = names[0];
    if (row->ContainsKey("NpcClearByTag")) m_removeNpcTags[quest] = GetStringArray(*row, "NpcClearByTag");
    if (row->ContainsKey("NpcSpawn")) {
      const auto names = GetStringArray(*row, "NpcSpawn");
      const auto places = GetVec3Array(*row, "NpcSpawnPos");
      // Names and places belong together by index, so a row whose lists differ in length spawns
      // none of its NPCs.
      if (names.size() != places.size()) continue;
      for (size_t i = 0; i < names.size(); ++i)
        m_spawnList.push_back({quest, names[i], places[i], row->GetOrDefault("NpcSpawnDir"), row->GetStringOrDefault("NpcTag"),
                               GetVec3Array(*row, "EventPosition")});
    }
    if (row->ContainsKey("EscortNpc")) m_escortNpc[quest] = GetStringArray(*row, "EscortNpc");
    if (row->ContainsKey("FactionSetting")) m_factionSetting[quest] = GetStringDictionary(*row, "FactionSetting");
  }
}

// False for any name between quests, because End empties the current quest's name.
bool QuestNpcManager::HasEscortNpc(std::string_view className) const {
  const auto* names = _currChildQuest.empty() ? nullptr : m_escortNpc.Find(_currChildQuest);
  return names && std::any_of(names->begin(), names->end(), [&](const Str& name) { return name == className; });
}

std::optional<Vec3> QuestNpcManager::GetEventPosition(std::string_view questName, int32_t index) const {
  const auto* places = m_eventPositions.Find(questName);
  // With two places, the indexes 0 and 1 give a result, while 2, -1 and an unknown quest give
  // nullopt.
  if (!places || index < 0 || static_cast<size_t>(index) >= places->size()) return std::nullopt;
  return (*places)[static_cast<size_t>(index)];
}

void QuestNpcManager::OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {
  // Messages are ignored if the group has no NPCs to spawn, claim or escort.
  const auto change = IsInitialized() ? IES::As<Messages::ChangedQuestStateMessage>(msgBody) : nullptr;
  if (!change) return;
  if (msgId == QuestMsg::startedQuest && change->groupName == GroupName) Begin(change->questName);
  // Completion isn't filtered by group, as End compares quest names itself and finds nothing to do
  // for a foreign quest.
  if (msgId == QuestMsg::completedQuest) End(change->questName);
}

void QuestNpcManager::Begin(const Str& quest) {
  _currChildQuest = quest;
  for (const NpcSpawnData& data : m_spawnList)
    if (data.triggerQuest == quest) Spawn(data);
  if (const Str* name = m_fieldNpcs.Find(quest)) {
    if (const auto npc = FindOnMap(m_parent, *name)) {
      // Marks the NPC as taken by this quest and player. End later compares QuestName, and the
      // faction step below and OnDispose look at IsInQuest.
      npc->Set("IsInQuest", true);
      npc->Set("ParentQuest", ParentQuestName);
      npc->Set("QuestName", quest);
      npc->Set("PcHandle", m_parent.Handle());
      npc->AddDeadMsgLookUpObject(m_parent.Handle());
    }
  }
  // Has to come after the field NPC has been marked: the filter below passes only objects with
  // IsInQuest, so a field NPC that isn't marked yet would keep its old faction.
  const auto* factions = m_factionSetting.Find(quest);
  const auto map = m_parent.CurrentMap();
  if (!factions || !map) return;
  for (const auto& [name, faction] : *factions)
    for (const auto npc : map->GetFieldObjects([&](FieldObject& fo) { return fo.ClassName() == name && fo.GetBoolOrDefault("IsInQuest"); }))
      npc->Faction(faction);
}

void QuestNpcManager::Spawn(const NpcSpawnData& data) {
  const auto row = IES::IESTableManager::GetClass("Npc", data.className);
  if (!row) return;
  // The NPC gets no dialogue of its own here.
  const auto npc = CreateQuestNpc(m_parent, *row,
                                  {.quest = data.triggerQuest,
                                   .place = {data.spawnPos, 0},
                                   .angle = data.dir,
                                   .properties = {{"ClickDialog", {}}, {"ParentQuest", ParentQuestName}, {"EventPosition", data.eventPos}},
                                   .logger = kLogger});
  // Creation fails if there is no map or no place to stand. Nothing is tracked then, and the
  // quest's other NPCs are still spawned.
  if (!npc) return;
  npc->AddTag(data.tag);
  npc->AddDeadMsgLookUpObject(m_parent.Handle());
  m_npcObjectList.push_back({npc, data.tag});
}

void QuestNpcManager::End(const Str& quest) {
  // The escorted NPC may die from now on.
  if (quest == _currChildQuest) _currChildQuest = {};
  // Tags may name NPCs that an earlier quest of the group spawned, since the list of spawned NPCs
  // is shared by all of them.
  if (const auto* tags = m_removeNpcTags.Find(quest))
    for (const Str& tag : *tags) KillByTag(tag);
  for (const auto& [child, name] : m_fieldNpcs) {
    const auto npc = FindOnMap(m_parent, name);
    // Checks the NPC itself, because another quest may have claimed it since. Only the quest that
    // it is marked with may release it.
    if (!npc || npc->GetStringOrDefault("QuestName") != quest) continue;
    npc->Set("IsInQuest", false);
    npc->Set("IsInDanger", false);
    // A field NPC belongs to the map, so it stays there and gets its full health back instead of
    // being removed.
    npc->HP(npc->MaxHP());
  }
}

void QuestNpcManager::KillByTag(const Str& tag) {
  // Collects the NPCs first and kills them after erase_if has finished, so that nothing set off by
  // a death can change the list while it is being walked. The shared pointers keep the NPCs alive
  // until then.
  std::vector<std::shared_ptr<FieldObject>> dying;
  std::erase_if(m_npcObjectList, [&](const QuestNpc& each) {
    if (each.Tag != tag) return false;
    const auto npc = each.Inst.lock();
    if (npc && npc->CurrentMap()) {
      dying.push_back(npc);
      return true;
    }
    // An NPC that is gone or on no map stays in the list, where OnDispose will still come across
    // it.
    Logger::Log::Error(kLogger, "No currentMap on quest npc");
    return false;
  });
  for (const auto& npc : dying) Scripting::DOTHelper::Suicide(npc.get(), GameCommon::EDamageType::None);
}

void QuestNpcManager::OnDispose() {
  if (!IsInitialized()) return;
  // The list is emptied before the removal starts, so a repeated call finds no spawned NPCs. These
  // leave without dying, whereas field NPCs that are still marked as in a quest are killed below.
  for (const QuestNpc& npc : std::exchange(m_npcObjectList, {})) TakeOff(m_parent, npc.Inst);
  for (const auto& [child, name] : m_fieldNpcs)
    if (const auto npc = FindOnMap(m_parent, name); npc && npc->GetBoolOrDefault("IsInQuest")) npc->Suicide();
}

}  // namespace ZoneServerLib::NonFieldObjects::Quest
