// A player's daily quests: counters that begin anew with each calendar day.
#pragma once

#include "base/DateTime.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Clock.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Quests/Batch.h"

namespace ZoneServerLib::Components::Basic {

struct DailyQuestInstance {
  int32_t ClassId = 0;
  Seq<int32_t> Rewards{empty};  // the rewards that were taken today
  int32_t Count = 0;            // includes amounts that the service hasn't been told yet
  DateTime LastRegistTime = DateTime::Now();

  void Reset() { *this = {.ClassId = ClassId}; }
  // False if a new day has begun; the counters are then reset.
  bool Update();
};

class FocDailyQuest : public FOComponent, public ILeaveWorldProcess {
 public:
  void Load(const Seq<DailyQuestModel>& quests);
  // Requests the reward of a quest; TotalRewardRequest: the one for the number of rewards taken today.
  void RewardRequest(int32_t questClass);
  void TotalRewardRequest(int32_t targetClass);
  void UpdateDailyQuestCount(std::string_view type, int32_t count);
  void UpdateGetItemDailyQuest(std::string_view group, std::string_view subCategory, int32_t count);

  const OrderedMap<int32_t, DailyQuestInstance>& DailyQuests() const { return _dailyQuestList; }
  // Null if there is none.
  DailyQuestInstance* TotalClearTarget();
  void SendDailyQuestListToClient(bool loaded);
  Promise<> UpdateDailyQuestRequest();
  Promise<> SaveData() override;
  void OnUpdate(double elapsedTime) override;

  // For operators: the next check treats all quests as yesterday's.
  void Cheat_DailyQuestYesterDay();

 private:
  void SendUpdatedDailyQuestToClient(const DailyQuestInstance& quest);

  OrderedMap<int32_t, DailyQuestInstance> _dailyQuestList;
  Quest::Batch<FocDailyQuest, Quest::Counts> batch_;
  bool _isUpdating = false;  // the half minute's batch is under way
  Util::Clock _updateTimer{30};
};

}  // namespace ZoneServerLib::Components::Basic
