/*
 * Turns the service's records into pieces and tracks what changes while they stand: upgrades,
 * filling products and running tasks. Seconds in a record become UTC moments when the piece is
 * built, so later calls need only the clock. Values that depend on the level come from the row of
 * the current Level, which may be missing. A facility's two maps share task objects, so a change
 * made through one shows in the other.
 */
#include "client/Account/Furniture.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/WebGameService/Furniture.h"

namespace ClientLib::Family {

using ServiceCommon::Util::BarrackTaskContainer;
namespace BarrackUtil = ServiceCommon::Util::BarrackUtil;

namespace {

// The category decides before the flag, so a facility or product with Surface set keeps its own
// type.
EFurnitureType TypeOf(const IES::IESClass& row) {
  if (row.Category() == BarrackUtil::Facility) return EFurnitureType::Facility;
  if (row.Category() == BarrackUtil::Product) return EFurnitureType::Product;
  return row.GetBoolOrDefault("Surface") ? EFurnitureType::Surface : EFurnitureType::Furniture;
}

}  // namespace

Furniture::Furniture(const Record& record, Ptr<IES::IESClass> row)
    : IES(row),
      Type(TypeOf(*row)),
      Guid(record.Guid),
      Location(record.Location),
      X(static_cast<float>(record.X)),
      Y(static_cast<float>(record.Y)),
      Direction(record.Direction),
      Wall(record.Place) {}

int32_t Furniture::GetLimitCount(int32_t familyLevel) const { return BarrackUtil::LimitCount(*IES, familyLevel); }

// Levels.

FurnitureLevel::FurnitureLevel(Ptr<IES::IESClass> row)
    : IES(row),
      Level(row->GetIntOrDefault("Condition")),
      DurationMin(row->GetIntOrDefault("Duration")),
      UpgradeTp(row->GetIntOrDefault("CostTP")),
      MaxSlotCount(row->GetIntOrDefault("MaxSlotCount")),
      RewardFamilyItem(row->GetIntOrDefault("RewardFamilyItem")),
      MaxReward(row->GetIntOrDefault("MaxReward")),
      RewardTimeSec(row->GetIntOrDefault("RewardTime")),
      PossessOptionPerLevel(row->GetOrDefault("PossessOptionPerLevel")) {}

LeveledFurniture::LeveledFurniture(const Record& record, Ptr<IES::IESClass> row)
    : Furniture(record, row),
      Level(record.Level),
      IsLevelUp(record.IsUpgrade),
      LevelUpEndTime(DateTime::UtcNow().AddSeconds(record.RemainTimeSec)) {
  for (const auto levelRow : IES::IESTableManager::GetByCategory("Furniture_Level", row->GetStringOrDefault("Level"))) {
    const FurnitureLevel level(levelRow);
    *levels_.TryAdd(level.Level, level).first = level;
    // Counts rows: five rows for levels 1 to 5 let the piece rise to level 5.
    ++maxLevel_;
  }
}

void LeveledFurniture::LevelUp() {
  // The time comes from the row of the level being left, because Level rises only in
  // LevelUpComplete; without a row the upgrade ends at once.
  const auto level = GetCurrentLevelTable();
  IsLevelUp = true;
  LevelUpEndTime = DateTime::UtcNow().AddMinutes(level ? level->DurationMin : 0);
}
void LeveledFurniture::LevelUpComplete() {
  IsLevelUp = false;
  ++Level;
}

// Products.

Product::Product(const Record& record, Ptr<IES::IESClass> row)
    : LeveledFurniture(record, row),
      ProductFlowTime(DateTime::UtcNow().AddSeconds(-record.ProductFlowTimeSec)),
      ReceivedProductEA(record.ReceivedProductEA) {}

int32_t Product::FlowSeconds() const { return static_cast<int32_t>((DateTime::UtcNow() - ProductFlowTime).TotalSeconds()); }

void Product::Update() {
  const auto level = GetCurrentLevelTable();
  if (!IsInBarrack() || IsLevelUp) {
    // ProductFlowTime isn't moved here, so this time still counts at a later Update unless Receive
    // sets a new start.
    ReceivedProductEA = 0;
  } else if (level) {
    // With 600 seconds for each item and at most 5, 1500 seconds give 2 items and 4000 give 5, not
    // 6. The test for 0 avoids a division by zero.
    ReceivedProductEA = level->RewardTimeSec ? std::min(FlowSeconds() / level->RewardTimeSec, level->MaxReward) : 0;
  }
}

void Product::Receive(int32_t restTimeSec) {
  ReceivedProductEA = 0;
  // Moving the start back keeps work already done: at 600 seconds an item, a rest of 300 makes the
  // next one due in 300 seconds.
  ProductFlowTime = DateTime::UtcNow().AddSeconds(-restTimeSec);
}

int32_t Product::SecondsUntilFull() const {
  const auto level = GetCurrentLevelTable();
  // At 600 seconds and 5 items, 1500 seconds of filling leave 1500; a full product gives 0, never
  // a negative number.
  return level ? std::max(0, level->RewardTimeSec * level->MaxReward - FlowSeconds()) : 0;
}

// Tasks.

BarrackProgressTask::BarrackProgressTask(const WebGameService::Contracts::ProgressTask& task)
    : Guid(task.TaskGuid), EndTime(DateTime::UtcNow().AddSeconds(task.RemainTimeSec)), FellowList(task.fellowList) {}

int32_t BarrackProgressTask::CompleteTP() const { return BarrackUtil::GetProgressTaskCostTP(EndTime.ToLocalTime()); }

Facility::Facility(const Record& record, Ptr<IES::IESClass> row) : LeveledFurniture(record, row) {
  for (const ProgressTask& task : record.ProgressTask) AddProgressTask(task);
}

Ref<BarrackTask> Facility::GetTask(int32_t classId) const {
  const auto* task = tasks_.Find(classId);
  return task ? *task : nullptr;
}
Ref<BarrackTask> Facility::GetProgressTask(uint64_t guid) const {
  const auto* task = running_.Find(guid);
  return task ? *task : nullptr;
}

void Facility::LoadTask(const BarrackTaskContainer& tasks) {
  const auto load = [this](const IES::RowList& rows, ETaskType type) {
    for (const auto row : rows) {
      Ref<BarrackTask>& task = tasks_[row->ClassId()];
      // A running task keeps its object, which running_ shares and which holds the end time.
      // Others get a new one; tasks in neither list stay as they were.
      if (!task || task->Type != ETaskType::Progress) task = Ref<BarrackTask>::New(BarrackTask{row, type, nullptr});
    }
  };
  load(tasks.LockTaskList, ETaskType::Lock);
  load(tasks.UnlockTaskList, ETaskType::Unlock);
}

void Facility::AddProgressTask(const ProgressTask& run) {
  if (run.OwnerFurnitureGuid != Guid) return;
  Ref<BarrackTask>& task = tasks_[run.TaskClassId];
  if (!task) task = Ref<BarrackTask>::New(BarrackTask{IES::IESTableManager::GetClass("Task", run.TaskClassId), ETaskType::Unlock, nullptr});
  // A locked or already running task keeps its type and data, but the run is still listed under
  // its guid below.
  if (task->Type == ETaskType::Unlock) {
    task->Type = ETaskType::Progress;
    task->ProgressData = Ref<BarrackProgressTask>::New(run);
  }
  running_[run.TaskGuid] = task;
}

void Facility::RemoveProgressTask(uint64_t taskGuid) {
  const auto task = GetProgressTask(taskGuid);
  if (!task) return;
  running_.Remove(taskGuid);
  // The task stays in tasks_ and can be started again; the local reference keeps it alive after
  // its removal from running_.
  task->Type = ETaskType::Unlock;
  task->ProgressData = nullptr;
}

}  // namespace ClientLib::Family
