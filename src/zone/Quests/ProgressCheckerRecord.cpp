/*
 * Keeps a player's quest records by class id and mirrors them to the client. A change is either
 * sent at once in its own packet or its class id waits in a list until Update sends the batch. The
 * lists hold ids rather than copies, so a batch carries the state that a record has when it is
 * sent. Until InitRecord has set the owner, records can change but nothing is sent.
 */
#include "zone/Quests/ProgressCheckerRecord.h"

#include <algorithm>
#include <cmath>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Quest {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using GameCommon::EPropId;
using Logger::Log::Error;

constexpr char kStatus[] = "Status";

ProgressCheckerRecord::ProgressCheckerRecord() = default;
ProgressCheckerRecord::~ProgressCheckerRecord() = default;

// Builds the client's view of a record. Properties with the value 0 are left out, so a record
// whose Status is 0 goes out without a Status. A name that EPropId doesn't know is logged and
// skipped, and the rest of the record is still sent.
static PKS_ZC_IESOBJECT ImageOf(const DbIESObject& record) {
  PKS_ZC_IESOBJECT image;
  image.idspace = GameCommon::EIdspace::QuestRecord;
  image.classid = record.ClassId;
  for (const auto& [name, value] : record.Props) {
    const auto* property = EnumInfoOf<EPropId>().Find(name);
    if (!property) {
      Error("ProgressCheckerRecord", "CreatePacket Error. invalid EPropId. {0}", name);
    } else if (value != 0) {
      image.properties.Add({static_cast<EPropId>(property->Value), static_cast<float>(value)});
    }
  }
  return image;
}

template <class Packet>
void ProgressCheckerRecord::Send(const DbIESObject& record) const {
  if (!m_owner) return;
  Packet packet;
  packet.ownerHandle = m_owner->Handle();
  packet.obj = Ref<PKS_ZC_IESOBJECT>::New(ImageOf(record));
  m_owner->SendPacket(packet);
}

template <class Packet>
void ProgressCheckerRecord::SendList(std::vector<int32_t>& classIds) const {
  if (classIds.empty()) return;
  Packet packet;
  // The exchange empties the caller's list before the loop, so each waiting id is handled once.
  // Ids whose record is gone by now are passed over, which can leave the packet empty; then it
  // isn't sent.
  for (const int32_t classId : std::exchange(classIds, {}))
    if (const auto record = Get(classId)) packet.objects.Add(ImageOf(*record));
  if (packet.objects.empty() || !m_owner) return;
  packet.ownerHandle = m_owner->Handle();
  m_owner->SendPacket(packet);
}

void ProgressCheckerRecord::InitRecord(const Seq<DbIESObject>& records, FieldObject& owner) {
  m_record.clear();
  m_addPks.clear();
  m_updatePks.clear();
  for (const DbIESObject& record : records) {
    if (Contains(record.ClassId)) continue;
    m_record.Add(record.ClassId, record);
    // The owner is set after this loop, so on the first call it is still null and nothing is
    // queued. On a later call it is set, and each new record waits for Update. Setting it earlier
    // would queue the first records too.
    if (m_owner) m_addPks.push_back(record.ClassId);
  }
  m_owner = &owner;
}

void ProgressCheckerRecord::InsertOrUpdateRecord(const DbIESObject& record, bool bySkip) {
  // Looked up before the insertion, so that it stays null for a new record and the code below can
  // still tell an add from an update.
  DbIESObject* known = m_record.Find(record.ClassId);
  if (known) {
    known->Props.Set(kStatus, record.GetOrDefault(kStatus, 0));
  } else {
    m_record.Add(record.ClassId, record);
  }
  if (bySkip) {
    auto& waiting = known ? m_updatePks : m_addPks;
    // An id waits at most once in each list. If quest 7 is new and is skipped twice before an
    // Update, the first call puts it into the add list and the second, now finding it known, into
    // the update list. Both packets then show its latest state.
    if (std::find(waiting.begin(), waiting.end(), record.ClassId) == waiting.end()) waiting.push_back(record.ClassId);
  } else if (known) {
    Send<PKS_ZC_IESOBJECT_UPDATE>(*known);
  } else {
    Send<PKS_ZC_IESOBJECT_ADD>(record);
  }
}

void ProgressCheckerRecord::SetState(int32_t classId, ProgressCheckerState state) {
  DbIESObject* record = m_record.Find(classId);
  // An id without a record is ignored; no record is created for it.
  if (!record) return;
  record->Props.Set(kStatus, static_cast<int32_t>(state));
  Send<PKS_ZC_IESOBJECT_UPDATE>(*record);
}
void ProgressCheckerRecord::CompleteRecord(int32_t classId) { SetState(classId, ProgressCheckerState::Completed); }
void ProgressCheckerRecord::CancelRecord(int32_t classId) { SetState(classId, ProgressCheckerState::Canceled); }

void ProgressCheckerRecord::Clear() {
  for (const auto& [classId, record] : m_record) {
    PKS_ZC_IESOBJECT_REMOVE packet;
    packet.ownerHandle = m_owner ? m_owner->Handle() : 0;
    packet.idspace = GameCommon::EIdspace::QuestRecord;
    packet.ObjClassId = classId;
    if (m_owner) m_owner->SendPacket(packet);
  }
  // Ids that still wait in the two lists are dropped by SendList, unless their record has come
  // back by then.
  m_record.clear();
}

bool ProgressCheckerRecord::TryGetStateFromRecord(int32_t classId, ProgressCheckerState& status) const {
  const auto record = Get(classId);
  const int32_t* state = record ? record->Props.Find(kStatus) : nullptr;
  // The status is written even on failure, as the value 0. Use the return value to tell a missing
  // record or Status from a stored 0.
  status = static_cast<ProgressCheckerState>(state ? *state : 0);
  return state;
}
bool ProgressCheckerRecord::IsCompletedCheckFromRecord(int32_t classId) const {
  ProgressCheckerState state;
  return TryGetStateFromRecord(classId, state) && state == ProgressCheckerState::Completed;
}

Seq<Ref<PKS_ZC_IESOBJECT>> ProgressCheckerRecord::GetRecord() const {
  Seq<Ref<PKS_ZC_IESOBJECT>> images{empty};
  for (const auto& [classId, record] : m_record) images.Add(Ref<PKS_ZC_IESOBJECT>::New(ImageOf(record)));
  return images;
}

// Starts at the last record in the map's order and follows the first name in NextProgressChecker
// for as long as the player has a record of that quest. If the start is quest 10, the chain is 10,
// 20, 30 and only 10 and 20 have records, the result is 20.
Ptr<const DbIESObject> ProgressCheckerRecord::LastMainQuestOrDefault() const {
  Ptr<const DbIESObject> last;
  // Without records this stays null, and the loop below doesn't run because its limit is 0, so the
  // null is never dereferenced.
  for (const auto& [classId, record] : m_record) last = &record;
  // Limited, in case the quests form a circle.
  for (size_t left = m_record.size(); left > 0; --left) {
    const auto row = IES::IESTableManager::GetClass(TableNames::Quest, last->ClassId);
    const auto next = row ? GetStringArray(*row, PropNames::NextProgressChecker) : Seq<Str>();
    if (next.empty()) break;
    if (next[0].empty()) {
      Error("LastMainQuestOrDefault", "NextProgressChecker is null or empty");
      break;
    }
    const auto nextRow = IES::IESTableManager::GetClass(TableNames::Quest, next[0]);
    const auto record = nextRow ? Get(nextRow->ClassId()) : nullptr;
    if (!record) break;
    last = record;
  }
  return last;
}

void ProgressCheckerRecord::Update() {
  // Adds go before updates, since an id can be in both lists and the client has to know a record
  // before it gets an update of it.
  SendList<PKS_ZC_IESOBJECT_ADD_LIST>(m_addPks);
  SendList<PKS_ZC_IESOBJECT_UPDATE_LIST>(m_updatePks);
}

}  // namespace ZoneServerLib::Components::Quest
