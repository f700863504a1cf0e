// The dungeon that the player is in: its goals, its time, the damage to its boss, and at the end the result.
#pragma once

#include <optional>

#include "client/ViewModels/DungeonSelection.h"

namespace ClientLib::ViewModels {

struct DungeonGoalInfo {
  Str dungeonName, goal, successCondition, failCondition;
};

struct DungeonResultInfo {
  int32_t rank = 0;
  int32_t elapsedTimeSeconds = 0;
  DungeonReward reward;
};

// Tells of "GoalInfo", "Result", "ElapsedSeconds", "BossPoint" and "EnterDateTime".
class DungeonInGameViewModel final : public PropertyChanged {
 public:
  explicit DungeonInGameViewModel(Client& client);

  int32_t DungeonId = 0;
  int32_t PlayTime = 0;  // how long it may take, in seconds
  std::optional<DungeonGoalInfo> GoalInfo;
  std::optional<DungeonResultInfo> Result;  // the last one, until the next
  int64_t BossPoint = 0;
  DateTime EnterDateTime;

  int32_t ElapsedSeconds() const;
  int32_t RemainTimeSeconds() const;

  // A new run. Without an id it only forgets the damage.
  void Init(int32_t dungeonId);
  void UpdateDungeonGoalInfo();
  void UpdateDungeonResultInfo(int32_t rank, double elapsedTime, const DungeonReward& reward);
  // In each frame: time passes.
  void UpdateDungeonRankInfo() { OnPropertyChanged("ElapsedSeconds"); }

 private:
  Client& client_;
  Subscription dungeonData_;
};

}  // namespace ClientLib::ViewModels
