// Daily events and daily quests.
#pragma once

#include "base/Event.h"
#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib::Family {

class DailyEvents {
 public:
  void Init(const Seq<WebGameService::Contracts::FamilyEventStatus>& events) {}
  void UpdateEventInfo(int32_t eventId, int32_t eventValue) {}
  void Clear() {}
};

class DailyQuests {
 public:
  base::Event<> OnChangedDailyQuests;

  void AddOrUpdate(int32_t classId, int32_t count, const Seq<int32_t>& rewards) {}
  void UpdateRewards(int32_t classId, int32_t reward) {}
  void UpdateTotalRewards(const Seq<int32_t>& rewards) {}
  void Clear() {}
};

}  // namespace ClientLib::Family
