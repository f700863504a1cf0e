// Starts the waves of monsters of a group's quests: by time, or at each checkpoint of an escort.
#pragma once

#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Vec3.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class QuestWaveManager {
 public:
  QuestWaveManager(FieldObject& player, const Str& groupName, const IES::RowList& childQuests);

  void OnUpdate(double elapsedTime);
  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody);
  void OnDispose();

 private:
  struct QuestWaveData {
    Seq<Str> Waves;
    Seq<Vec3> WavePoints;                    // an escort's checkpoints
    double WaveStartTime = 0, WaveTerm = 0;  // seconds
    Str WaveTag;
    bool isEscort = false;
  };

  // The map of the waves.
  Ptr<FieldMap> Zone() const;
  void Reset();
  void CurrQuest(const Str& quest);
  void OnCheckpoint(int32_t index);
  void SendWave(const Str& wave, const Str& tag, Vec3 point);
  void RemoveWaves(const Seq<Str>& tags);

  FieldObject& m_parent;
  FieldMap* m_zone = nullptr;  // kept for the moment after the player has left it; OnDispose resets it
  const Str GroupName;
  OrderedMap<Str, Seq<Str>> m_removeWaveTags;
  OrderedMap<Str, QuestWaveData> m_waveDic;
  double m_passedTime = 0;
  size_t m_waveIndex = 0;
  Str currQuestName;
  int32_t m_waveTriggerIndex = 0;
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest
