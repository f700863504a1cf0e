// What the zone remembers of the quests that the player has had.
#pragma once

#include "base/OrderedMap.h"
#include "client/World/IESProxy.h"

namespace ClientLib {

struct QuestRecord {
  int32_t questId = 0;
  Ptr<IESClass> questClass;
  int32_t state = 0;  // a ProgressCheckerState
  int32_t completeCount = 0;
  OrderedMap<Str, double> props;

  double GetOrDefault(std::string_view key) const {
    const double* value = props.Find(key);
    return value ? *value : 0;
  }
  void Set(std::string_view key, double value) { props[Str(key)] = value; }
};

// Of a record that is there already, only the status changes.
void UpdateQuestRecord(Client& client, int32_t questId, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props);
void RemoveQuestRecord(Client& client, int32_t questId);
bool QuestCompleted(const Client& client, std::string_view questName);

}  // namespace ClientLib
