// The quests of a player as the web game service has stored them: the last state of each one
// that the player ever took, also of those that ended long ago.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components::Quest {

class ProgressCheckerRecord {
 public:
  ProgressCheckerRecord();
  ~ProgressCheckerRecord();

  // Replaces all records. If a quest is listed twice, the first record stays. The first ones reach the client as the player
  // enters the world, later ones with the next Update.
  void InitRecord(const Seq<DbIESObject>& records, FieldObject& owner);
  // Of a known quest only the state changes. The client is told at once, or with the next Update if the quest was
  // skipped.
  void InsertOrUpdateRecord(const DbIESObject& record, bool bySkip);
  void CompleteRecord(int32_t classId);
  void CancelRecord(int32_t classId);
  // Also removes them from the client.
  void Clear();

  // Null if there is none.
  Ptr<const DbIESObject> Get(int32_t classId) const { return m_record.Find(classId); }
  bool Contains(int32_t classId) const { return m_record.contains(classId); }
  bool IsCompletedCheckFromRecord(int32_t classId) const;
  bool TryGetStateFromRecord(int32_t classId, ProgressCheckerState& status) const;
  // The records for the client.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() const;
  // The last main quest that the player has reached. Null without records.
  Ptr<const DbIESObject> LastMainQuestOrDefault() const;

  void Update();

 private:
  void SetState(int32_t classId, ProgressCheckerState state);
  template <class Packet>
  void Send(const DbIESObject& record) const;
  template <class Packet>
  void SendList(std::vector<int32_t>& classIds) const;

  OrderedMap<int32_t, DbIESObject> m_record;
  FieldObject* m_owner = nullptr;
  std::vector<int32_t> m_updatePks, m_addPks;  // changes that the client hasn't been sent yet
};

}  // namespace ZoneServerLib::Components::Quest
