// Daily events, with a reward for each clear, and daily quests. Days are those of the player's calendar.
#pragma once

#include <optional>
#include <vector>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "data/IES/IESClass.h"
#include "rules/PureFormula/DailyEventUtil.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib::Family {

class FamilyInfo;

// Of one slot of an event's rewards.
ENUM(EventRewardStatus, int32_t, Received, Receivable, CanNotReceive);

struct DailyEventData {
  Ptr<::IES::IESClass> IES;  // in "DailyEvents"
  std::optional<DateTime> BeginDate, EndDate;
  int32_t CheckValue = 0;  // how often the family has cleared it
  DateTime LastCheckDate;  // and when it last did
  Str EventType, RewardType;
  // The reward slots: items with their counts, and the slot of each row in "DailyEventsRewards".
  std::vector<Ptr<::IES::IESClass>> RewardItemsTable;
  std::vector<int32_t> RewardItemsCount;
  OrderedMap<int32_t, int32_t> ClassIdIndexPairs;

  // ArgumentNullError without a row.
  explicit DailyEventData(Ptr<::IES::IESClass> ies);
  int32_t ClassId() const { return IES->ClassId(); }
  Str Name() const { return IES->GetStringOrDefault("Name"); }
  Str Desc() const { return IES->GetStringOrDefault("Desc"); }
  bool IsValidEventDateTime() const { return PureFormula::DailyEventUtil::IsOpen(*IES); }
};

class DailyEvents {
 public:
  explicit DailyEvents(const FamilyInfo& family) : family_(family) {}

  OrderedMap<int32_t, DailyEventData> DailyEventDatas;  // by class id

  // Active events only.
  void Init(const Seq<WebGameService::Contracts::FamilyEventStatus>& events);
  void UpdateEventInfo(int32_t eventId, int32_t eventValue);
  void Clear() { DailyEventDatas.clear(); }
  // Whether the family has events at all.
  bool CheckUnlock() const;
  std::vector<EventRewardStatus> GetEventRewardStatuses(const DailyEventData& evtInfo) const;
  // Of the reward row with that id.
  EventRewardStatus GetEventRewardSlotStatus(int32_t eventId, int32_t slotId) const;

 private:
  const FamilyInfo& family_;
};

struct DailyQuestData {
  Ptr<::IES::IESClass> IES;  // in "DailyQuest"
  int32_t Count = 0;
  Seq<int32_t> Rewards;  // class ids of those that were taken
  int32_t ClassId() const { return IES->ClassId(); }
};

class DailyQuests {
 public:
  base::Event<> OnChangedDailyQuests;

  // Ignored for an unknown quest, as the next two.
  void AddOrUpdate(int32_t classId, int32_t count, const Seq<int32_t>& rewards);
  void UpdateRewards(int32_t classId, int32_t reward);
  void UpdateTotalRewards(const Seq<int32_t>& rewards);
  void Clear() { quests_.clear(); }

  int32_t Count() const { return static_cast<int32_t>(quests_.size()); }
  // Null if there is none.
  Ptr<const DailyQuestData> Find(int32_t classId) const { return quests_.Find(classId); }
  // The one that counts the others.
  Ptr<const DailyQuestData> TotalClearQuest() const;
  const OrderedMap<int32_t, DailyQuestData>& All() const { return quests_; }

 private:
  OrderedMap<int32_t, DailyQuestData> quests_;
};

}  // namespace ClientLib::Family
