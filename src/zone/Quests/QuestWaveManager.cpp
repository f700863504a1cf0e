/*
 * Asks the map for waves of monsters while a quest of the group is under way, and for their
 * removal afterwards. The name of the current quest selects the settings; escort quests send waves
 * at checkpoints, other quests by elapsed time. Entering a map starts the timed waves again from
 * the first.
 */
#include "zone/Quests/QuestWaveManager.h"

#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

QuestWaveManager::QuestWaveManager(FieldObject& player, const Str& groupName, const IES::RowList& childQuests)
    : m_parent(player), GroupName(groupName) {
  for (const auto row : childQuests) {
    if (row->ContainsKey("WaveClearByTag")) m_removeWaveTags[row->ClassName()] = GetStringArray(*row, "WaveClearByTag");
    if (!row->ContainsKey("Waves")) continue;
    m_waveDic[row->ClassName()] = {.Waves = GetStringArray(*row, "Waves"),
                                   .WavePoints = GetVec3Array(*row, "EventPosition"),
                                   .WaveStartTime = row->GetOrDefault("WaveStartTime"),
                                   .WaveTerm = row->GetOrDefault("WaveTerm"),
                                   .WaveTag = row->GetStringOrDefault("WaveTag"),
                                   .isEscort = row->GetStringOrDefault("QuestType") == "EscortNpc"};
  }
}

// Prefers the map that the player is on. The one remembered by the last Reset steps in while the
// player has none, so that waves can still be removed.
Ptr<FieldMap> QuestWaveManager::Zone() const {
  const auto map = m_parent.CurrentMap();
  return map ? map : m_zone;
}

void QuestWaveManager::Reset() {
  m_passedTime = 0;
  m_waveIndex = 0;
  m_zone = m_parent.CurrentMap().get();
}

void QuestWaveManager::CurrQuest(const Str& quest) {
  // Time and wave index start over only for a quest that has waves. Clearing the name is enough to
  // stop OnUpdate, which checks it first.
  if (m_waveDic.contains(quest)) Reset();
  currQuestName = quest;
}

void QuestWaveManager::OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (m_waveDic.empty()) return;
  if (msgId == ServerMsg::enteredMap) return Reset();
  if (const auto change = IES::As<Messages::ChangedQuestStateMessage>(msgBody)) {
    if (msgId == QuestMsg::startedQuest && change->groupName == GroupName) CurrQuest(change->questName);
    // Completion isn't filtered by group; the two checks below go by quest name instead.
    if (msgId != QuestMsg::completedQuest) return;
    if (change->questName == currQuestName) CurrQuest({});
    if (const auto* tags = m_removeWaveTags.Find(change->questName)) RemoveWaves(*tags);
  } else if (const auto escort = IES::As<Messages::NotifyEscortNpcMessage>(msgBody); escort && msgId == QuestMsg::NotifyEscortNpc) {
    if (escort->CheckIndex) OnCheckpoint(*escort->CheckIndex);
  }
}

// A checkpoint starts the wave that is listed before it.
void QuestWaveManager::OnCheckpoint(int32_t index) {
  // The same checkpoint may be reported repeatedly, and only a change of the index counts.
  if (index == m_waveTriggerIndex) return;
  m_waveTriggerIndex = index;
  const auto* data = m_waveDic.Find(currQuestName);
  // Index 0 has no wave before it, and the unsigned subtraction below would wrap around.
  if (!data || index < 1) return;
  const auto wave = static_cast<size_t>(index) - 1;
  if (wave + 1 < data->Waves.size() && wave < data->WavePoints.size()) SendWave(data->Waves[wave], data->WaveTag, data->WavePoints[wave]);
}

void QuestWaveManager::OnUpdate(double elapsedTime) {
  const auto* data = currQuestName.empty() ? nullptr : m_waveDic.Find(currQuestName);
  if (!data || data->isEscort || m_waveIndex >= data->Waves.size()) return;
  // With a start time of 5 and a term of 10, the waves are due once the passed time exceeds 5, 15
  // and 25. At most one is sent per update, so waves that are overdue after a long frame follow in
  // the next updates.
  if (m_passedTime > data->WaveStartTime + data->WaveTerm * static_cast<double>(m_waveIndex))
    SendWave(data->Waves[m_waveIndex++], data->WaveTag, {});
  m_passedTime += elapsedTime;
}

static Str FamilyOf(FieldObject& player) { return player.Client() ? player.Client()->FamilyName() : Str(""); }

void QuestWaveManager::SendWave(const Str& wave, const Str& tag, Vec3 point) {
  const auto map = Zone();
  if (!map) return;
  Messages::CreateWaveMessage create;
  create.waveName = wave;
  // The family name sets this player's waves apart from those of others with the same tag.
  // RemoveWaves sends it as the second tag, so both have to use the same string.
  create.additionalTags = {tag, "EscortQuest", FamilyOf(m_parent)};
  create.WavePoint = point;
  m_parent.SendMsg(map, FieldMapMsg::createWave, &create);
}

void QuestWaveManager::RemoveWaves(const Seq<Str>& tags) {
  const auto map = Zone();
  if (!map) return;
  for (const Str& tag : tags) {
    Messages::RemoveWaveMessage remove;
    remove.tag = tag;
    remove.tag2 = FamilyOf(m_parent);
    m_parent.SendMsg(map, FieldMapMsg::removeWave, &remove);
  }
}

void QuestWaveManager::OnDispose() {
  // Covers the tags of all the group's quests, not just the current one. It must run before m_zone
  // is cleared, as Zone may have to fall back on it.
  if (!m_waveDic.empty())
    for (const auto& [quest, tags] : m_removeWaveTags) RemoveWaves(tags);
  currQuestName = {};
  m_zone = nullptr;
}

}  // namespace ZoneServerLib::NonFieldObjects::Quest
