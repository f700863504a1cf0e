/*
 * Joins the reported state of daily events with their table rows and rewards, and keeps the daily
 * quests. Init builds the events, UpdateEventInfo later changes just their count and date, and the
 * state of the reward slots is worked out on demand from those two, the clock and the rules in
 * DailyEventUtil. Changes to events are silent, while adding or updating a quest raises
 * OnChangedDailyQuests.
 */
#include "client/Account/DailyContents.h"

#include "base/Errors.h"
#include "client/Account/FamilyInfo.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/DailyEventUtil.h"
#include "services/WebGameService/Achievements.h"

namespace ClientLib::Family {

using ::IES::IESTableManager::GetClass;

namespace {

constexpr char kLog[] = "DailyEvents.Init";

// None for a text that is no date.
std::optional<DateTime> Date(const ::IES::IESClass& row, ::IES::Key column) {
  // The exception ends here, so that an unreadable date leaves one field empty rather than
  // stopping Init for the remaining events.
  try {
    return Util::StringParserNew::ToDateTime(row.GetStringOrDefault(column));
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

void LoadRewards(DailyEventData& event) {
  for (const auto reward : ::IES::IESTableManager::GetByCategory("DailyEventsRewards", event.IES->GetStringOrDefault("RewardCategory"))) {
    const auto [name, count] = Util::StringParserNew::ToStringInt(reward->GetStringOrDefault("ItemReward"), 1);
    const auto item = GetClass("Item", name);
    if (!item) {
      Logger::Log::Error(kLog, "Not found class in `'DailyEvents' at ItemRewards : {0}", reward->ToString());
      // A skipped reward takes no slot and the later ones move up: if the second of three rows has
      // an unknown item, the first and third get slots 0 and 1.
      continue;
    }
    // The size before the push is the index that the item is about to get. Items, counts and
    // indexes have to grow together, as the slot number is their only link.
    event.ClassIdIndexPairs[reward->ClassId()] = static_cast<int32_t>(event.RewardItemsTable.size());
    event.RewardItemsTable.push_back(item);
    event.RewardItemsCount.push_back(count);
  }
}

}  // namespace

DailyEventData::DailyEventData(Ptr<::IES::IESClass> ies) : IES(ies) {
  if (!ies) throw ArgumentNullError("ies");
  BeginDate = Date(*ies, "StartDateTime");
  EndDate = Date(*ies, "EndDateTime");
  EventType = ies->GetStringOrDefault("EventType");
  RewardType = ies->GetStringOrDefault("RewardType");
}

void DailyEvents::Init(const Seq<WebGameService::Contracts::FamilyEventStatus>& events) {
  Clear();
  for (const auto& status : events) {
    const auto row = GetClass("DailyEvents", status.EventId);
    if (!row) {
      Logger::Log::Error(kLog, "not found class in `'DailyEvents' at {0}", status.EventId);
      continue;
    }
    if (!row->GetBoolOrDefault("Activate")) continue;
    DailyEventData event(row);
    event.CheckValue = status.ClearCount;
    // The difference is counted from now, so a past clear is negative: -3600 at 00:30 falls on the
    // day before, and the event doesn't count as cleared today.
    event.LastCheckDate = DateTime::Now().AddSeconds(status.ClearTimeDiffSec);
    LoadRewards(event);
    // If an id is reported twice, the first status stays.
    DailyEventDatas.TryAdd(status.EventId, std::move(event));
  }
}

void DailyEvents::UpdateEventInfo(int32_t eventId, int32_t eventValue) {
  DailyEventData* event = DailyEventDatas.Find(eventId);
  if (!event) return;
  event->CheckValue = eventValue;
  // With today's date the event counts as cleared for the day, so no slot is Receivable until the
  // date changes.
  event->LastCheckDate = DateTime::Now();
}

bool DailyEvents::CheckUnlock() const { return family_.GetOrDefault("Unlock_Event", 0) == 1; }

// Slots below "received" are shown as taken, and the one at "receivable" can be taken now; -1
// means none. When rewards rotate and today's clear is done, the count is folded into the present
// round: with 5 slots, 7 clears give (7 - 1) % 5 + 1 = 2 taken slots, and 5 clears give 5, a full
// round rather than 0. The test of the slot count keeps the remainder from dividing by zero.
std::vector<EventRewardStatus> DailyEvents::GetEventRewardStatuses(const DailyEventData& evtInfo) const {
  using enum EventRewardStatus;
  const auto slots = static_cast<int32_t>(evtInfo.RewardItemsTable.size());
  const DateTime today = DateTime::Now().Date();
  int32_t received, receivable = -1;
  // The next reward's index is also the number of slots before it, hence one value for both: an
  // index of 2 marks slots 0 and 1 as Received and slot 2 as Receivable.
  if (evtInfo.IsValidEventDateTime() && evtInfo.LastCheckDate.Date() != today) {
    namespace Rules = PureFormula::DailyEventUtil;
    received = receivable =
        Rules::NextReward(*evtInfo.IES, Rules::ClearsThatCount(*evtInfo.IES, evtInfo.CheckValue, evtInfo.LastCheckDate), slots);
  } else if (slots == 1) {
    received = 1;
  } else {
    // For rewards that rotate, only the present round counts.
    received = evtInfo.RewardType == "Rotate" && slots ? (evtInfo.CheckValue - 1) % slots + 1 : evtInfo.CheckValue;
  }
  std::vector<EventRewardStatus> statuses;
  for (int32_t i = 0; i < slots; ++i) statuses.push_back(i < received ? Received : i == receivable ? Receivable : CanNotReceive);
  return statuses;
}

EventRewardStatus DailyEvents::GetEventRewardSlotStatus(int32_t eventId, int32_t slotId) const {
  const DailyEventData* event = DailyEventDatas.Find(eventId);
  const int32_t* slot = event ? event->ClassIdIndexPairs.Find(slotId) : nullptr;
  // The stored index fits, because the statuses have one element for each item in
  // RewardItemsTable. An unknown event or reward row can't be received.
  return slot ? GetEventRewardStatuses(*event)[*slot] : EventRewardStatus::CanNotReceive;
}

void DailyQuests::AddOrUpdate(int32_t classId, int32_t count, const Seq<int32_t>& rewards) {
  const auto row = GetClass("DailyQuest", classId);
  if (!row) return;
  // Replaces the whole entry, so count and rewards must both be complete, not just what is new.
  quests_[classId] = {row, count, rewards};
  OnChangedDailyQuests();
}

void DailyQuests::UpdateRewards(int32_t classId, int32_t reward) {
  DailyQuestData* quest = quests_.Find(classId);
  if (!quest) return;
  quest->Rewards.Add(reward);
  OnChangedDailyQuests();
}

void DailyQuests::UpdateTotalRewards(const Seq<int32_t>& rewards) {
  const auto total = TotalClearQuest();
  if (!total) return;
  // Can't be null, as TotalClearQuest has just found the quest under this id. It is looked up
  // again because that method gives only const access.
  quests_.Find(total->ClassId())->Rewards = rewards;
  OnChangedDailyQuests();
}

Ptr<const DailyQuestData> DailyQuests::TotalClearQuest() const {
  // The quest is known by its class name in the table. The result is null also when the row exists
  // but the quest hasn't been added yet.
  const auto row = GetClass("DailyQuest", "TotalCount");
  return row ? Find(row->ClassId()) : nullptr;
}

}  // namespace ClientLib::Family
