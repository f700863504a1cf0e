/*
 * Holds what the screen shows of a dungeon run. Init starts a run and sets DungeonId, which
 * UpdateDungeonGoalInfo uses for its lookup, so Init has to come first. The elapsed time is read
 * from the client's DungeonRun at each call, and the boss damage arrives through a subscription to
 * the client's dungeon data.
 */
#include "client/ViewModels/DungeonInGame.h"

#include <algorithm>

#include "base/Numbers.h"
#include "client/World/DungeonRun.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib::ViewModels {

DungeonInGameViewModel::DungeonInGameViewModel(Client& client)
    : client_(client), dungeonData_(client.DungeonData->OnChanged.Subscribe([this](std::string_view name) {
        if (name == "BossPoint") SetField(BossPoint, client_.DungeonData->BossPoint(), name);
      })) {}

int32_t DungeonInGameViewModel::ElapsedSeconds() const { return ToInt(client_.DungeonRun->ElapsedSeconds()); }
// Stops at 0: with a PlayTime of 600 and 650 seconds elapsed it gives 0, not -50.
int32_t DungeonInGameViewModel::RemainTimeSeconds() const { return std::max(0, PlayTime - ElapsedSeconds()); }

void DungeonInGameViewModel::Init(int32_t dungeonId) {
  client_.DungeonData->InitBossPoint();
  if (!dungeonId) return;
  DungeonId = dungeonId;
  OnPropertyChanged("ElapsedSeconds");
  SetField(EnterDateTime, DateTime::Now(), "EnterDateTime");
  if (const auto row = IES::IESTableManager::GetClass("Dungeon", dungeonId))
    PlayTime = row->GetIntOrDefault("PlayTime");
  else
    Logger::Log::Error("DungeonInGameViewModel", "not found dungeon : {0}", dungeonId);
}

void DungeonInGameViewModel::UpdateDungeonGoalInfo() {
  // Cleared before the lookup, so that a dungeon without a row doesn't keep the goals of the one
  // before.
  GoalInfo.reset();
  const auto row = IES::IESTableManager::GetClass("DungeonEntranceInfo", DungeonId);
  if (!row) return;
  GoalInfo = {row->GetString("Name"), row->GetStringOrDefault("DungeonPurpose"), row->GetString("DungeonClearCondition"),
              row->GetString("DungeonFailCondition")};
  OnPropertyChanged("GoalInfo");
}

void DungeonInGameViewModel::UpdateDungeonResultInfo(int32_t rank, double elapsedTime, const DungeonReward& reward) {
  // Replaces the former result as a whole, with the time converted to an integer.
  Result = {rank, ToInt(elapsedTime), reward};
  OnPropertyChanged("Result");
}

}  // namespace ClientLib::ViewModels
