// What workplaces and kitchens of the house have to do: fellows go out on tasks, dishes cook by themselves.
#pragma once

#include <vector>

#include "client/Account/FellowInventory.h"
#include "client/Account/Furniture.h"
#include "frontend/items/Icon.h"

namespace ViewModel {

class HouseTask final : public ViewModelBase {
 public:
  ENUM(EState, int32_t, Default, Lock, Progress, Complete);
  using Fellows = std::vector<Ref<ClientLib::Family::FellowItem>>;

  HouseTask(const Ref<ClientLib::Family::Facility>& place, const Ref<ClientLib::Family::BarrackTask>& task) : Place(place), Task(task) {}

  const Ref<ClientLib::Family::Facility> Place;
  const Ref<ClientLib::Family::BarrackTask> Task;
  PROP(bool, IsClick, Always)
  Func<void(HouseTask& clicked)> ClickAction;

  const IES::IESClass& Row() const { return *Task->IES; }
  bool IsCook() const { return Place->IES->GetStringOrDefault("FacilityType", "Task") == "Cook"; }
  EState State() const;
  TimeSpan Left() const;
  Seq<Ref<IconViewModel>> Materials() const;  // how many there are, of how many it takes
  Seq<Ref<IconViewModel>> Rewards() const;
  size_t NeedCount() const { return static_cast<size_t>(Row().GetIntOrDefault("NeedCount")); }
  Fellows Candidates() const;
  Str LevelText() const;  // that the place needs for it

  // Why it can't begin, as it is now; empty if it can.
  Str Obstacle(size_t fellows) const;
  // Rejected if it doesn't begin. The player knows why by then, if it is anything that he can change.
  Promise<> Start(const Fellows& fellows);
  // The service's refusal, or empty.
  Promise<Str> Cancel();
  // Shows what the task has brought.
  Promise<Str> Complete(bool isPaid);

 private:
  bool HasMaterials() const;
  bool IsPlaceFull() const;
};

class FacilityViewModel final : public ViewModelBase {
 public:
  // Nothing changes if that is no workplace.
  void Init(uint64_t furniture);
  // Or all, but those that run, if there are any.
  void ShowRunning(bool isOn);
  PROP(bool, ShowsRunning, Always)
  PROP(Seq<Ref<HouseTask>>, Tasks, Always)
  PROP(Ref<HouseTask>, Selected, Always)

  Str Title() const;
  Str CountText() const;  // how many run, of how many at once
  bool AbleToComplete() const;

 private:
  void Select(const Ref<HouseTask>& task);
  Ref<ClientLib::Family::Facility> place_;
};

}  // namespace ViewModel
