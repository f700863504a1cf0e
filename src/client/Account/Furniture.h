// Pieces of furniture. Some do something while they stand in the house: facilities run tasks, products yield items of the family,
// premium pieces grant buffs. The service decides all that; the pieces let the screens show it. All moments are in UTC.
#pragma once

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "data/IES/IESClass.h"
#include "services/WebGameService/Fwd.h"

namespace ServiceCommon::Util {
struct BarrackTaskContainer;
}

namespace ClientLib::Family {

ENUM(EFurnitureType, int32_t, Furniture, Surface, Facility, Product);
// Of a task: its conditions aren't met, it can be started, it is running.
ENUM(ETaskType, int32_t, Lock, Unlock, Progress);

class LeveledFurniture;
class Facility;
class Product;

class Furniture : public Counted {
 public:
  using Record = WebGameService::Contracts::BarrackFurniture;
  static constexpr char kBarrack[] = "barrack", kInven[] = "Inven";

  Furniture(const Record& record, Ptr<IES::IESClass> row);
  virtual ~Furniture() = default;

  const Ptr<IES::IESClass> IES;  // in "Furniture"
  const EFurnitureType Type;
  const uint64_t Guid;
  Str Location;  // kBarrack in the house, kInven in the inventory
  float X, Y;
  int32_t Direction;
  int32_t Wall;  // the place code of the wall or floor that it stands on

  bool IsIndoor() const { return IES->GetStringOrDefault("Place") == "Indoor"; }
  bool IsInBarrack() const { return Location == kBarrack; }
  // How many of its class a family may own.
  int32_t GetLimitCount(int32_t familyLevel) const;

  // The same piece, or null if it can't do that.
  virtual Ptr<LeveledFurniture> AsLeveled() { return nullptr; }
  virtual Ptr<Facility> AsFacility() { return nullptr; }
  virtual Ptr<Product> AsProduct() { return nullptr; }
};

// A row of "Furniture_Level".
struct FurnitureLevel {
  Ptr<IES::IESClass> IES;
  int32_t Level, DurationMin, UpgradeTp;
  int32_t MaxSlotCount;  // of a facility: tasks at a time
  // Of a product: the family item, how many wait at most, and the seconds for each.
  int32_t RewardFamilyItem, MaxReward, RewardTimeSec;
  double PossessOptionPerLevel;  // of a premium piece

  explicit FurnitureLevel(Ptr<IES::IESClass> row);
};

// Also the whole class of premium pieces.
class LeveledFurniture : public Furniture {
 public:
  LeveledFurniture(const Record& record, Ptr<IES::IESClass> row);

  int32_t Level;
  bool IsLevelUp;
  DateTime LevelUpEndTime;

  int32_t MaxLevel() const { return maxLevel_; }
  // Null for a level without a row.
  Ptr<const FurnitureLevel> GetLevelTable(int32_t level) const { return levels_.Find(level); }
  Ptr<const FurnitureLevel> GetCurrentLevelTable() const { return GetLevelTable(Level); }
  bool IsAbleLevelUp() const { return !IsLevelUp && Level < MaxLevel(); }

  void LevelUp();
  void LevelUpComplete();
  void LevelUpCancel() { IsLevelUp = false; }

  Ptr<LeveledFurniture> AsLeveled() final { return this; }

 private:
  OrderedMap<int32_t, FurnitureLevel> levels_;
  int32_t maxLevel_ = 0;
};

class Product final : public LeveledFurniture {
 public:
  Product(const Record& record, Ptr<IES::IESClass> row);

  DateTime ProductFlowTime;   // when it began to fill
  int32_t ReceivedProductEA;  // items that wait to be collected, as of the last Update
  bool IsReceivedProduct() const { return ReceivedProductEA > 0; }

  void Update();
  // Collected; work on the next item had begun so many seconds ago.
  void Receive(int32_t restTimeSec);
  void Reset() { Receive(0); }
  // Until no more fits.
  int32_t SecondsUntilFull() const;

  Ptr<Product> AsProduct() override { return this; }

 private:
  int32_t FlowSeconds() const;
};

// A running task.
struct BarrackProgressTask {
  uint64_t Guid;
  DateTime EndTime;
  Seq<int32_t> FellowList;  // class ids

  explicit BarrackProgressTask(const WebGameService::Contracts::ProgressTask& task);
  // To have it done now.
  int32_t CompleteTP() const;
  bool Completed() const { return EndTime <= DateTime::UtcNow(); }
};

struct BarrackTask {
  Ptr<IES::IESClass> IES;  // in "Task"
  ETaskType Type{};
  Ref<BarrackProgressTask> ProgressData;  // while it runs, unless it has been locked meanwhile

  bool Completed() const { return ProgressData && ProgressData->Completed(); }
};

class Facility final : public LeveledFurniture {
 public:
  using ProgressTask = WebGameService::Contracts::ProgressTask;

  Facility(const Record& record, Ptr<IES::IESClass> row);

  // By class id, and those that run by the run's guid.
  const OrderedMap<int32_t, Ref<BarrackTask>>& TaskList() const { return tasks_; }
  const OrderedMap<uint64_t, Ref<BarrackTask>>& ProgressList() const { return running_; }
  // Null if there is none.
  Ref<BarrackTask> GetTask(int32_t classId) const;
  Ref<BarrackTask> GetProgressTask(uint64_t guid) const;

  // Replaces the tasks that are offered. Running tasks go on.
  void LoadTask(const ServiceCommon::Util::BarrackTaskContainer& tasks);
  void AddProgressTask(const ProgressTask& task);
  void RemoveProgressTask(uint64_t taskGuid);

  Ptr<Facility> AsFacility() override { return this; }

 private:
  OrderedMap<int32_t, Ref<BarrackTask>> tasks_;
  OrderedMap<uint64_t, Ref<BarrackTask>> running_;
};

}  // namespace ClientLib::Family
