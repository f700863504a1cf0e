#include "frontend/house/Tasks.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/house/Barrack.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"

using ClientLib::Family::ETaskType;
using namespace ClientLib::BarrackRequests;
using namespace WebGameService::Contracts;

namespace ViewModel {

namespace {

constexpr char kLogger[] = "BarrackTaskExtensions";
constexpr int32_t kNoRoom = 1090, kNoMaterials = 171, kFewFellows = 1752, kImproved = 1091, kNotNow = 1940;

}  // namespace

// One task.

HouseTask::EState HouseTask::State() const {
  if (Task->Type == ETaskType::Lock) return EState::Lock;
  if (Task->Type == ETaskType::Unlock) return EState::Default;
  return Left() > TimeSpan() ? EState::Progress : EState::Complete;
}
TimeSpan HouseTask::Left() const { return Task->ProgressData ? Task->ProgressData->EndTime - DateTime::UtcNow() : TimeSpan(); }

Seq<Ref<IconViewModel>> HouseTask::Materials() const {
  Seq<Ref<IconViewModel>> icons{empty};
  for (const auto& [name, count] : IES::GetStringIntDictionary(Row(), "ReqFamilyItem")) {
    const auto item = FindRow("FamilyItem", name);
    if (item) icons.Add(IconOf(item, BarrackUIUtil::GetBarrackTaskCost(item->ClassId())))->MaxStackCount(count);
  }
  return icons;
}
bool HouseTask::HasMaterials() const {
  return std::ranges::none_of(Materials(), [](const auto& icon) { return icon->StackCount() < icon->MaxStackCount(); });
}

// Each with the name of the outcome that brings it.
Seq<Ref<IconViewModel>> HouseTask::Rewards() const {
  Seq<Ref<IconViewModel>> icons{empty};
  for (const auto& row : IES::IESTableManager::GetByCategory("TaskReward", Row().GetStringOrDefault("RewardGroup")))
    for (const auto& [name, count] : IES::GetStringIntDictionary(*row, "RewardFamilyItems"))
      if (const auto item = FindRow("FamilyItem", name)) icons.Add(IconOf(item, count))->TopLabel(IES::GetName(*row));
  return icons;
}

HouseTask::Fellows HouseTask::Candidates() const {
  Fellows fellows;
  for (const auto& [id, fellow] : client().FamilyData->Fellows->All())
    if (!fellow->Equip() && !fellow->Locked() && fellow->Level() >= Row().GetIntOrDefault("CharLimitLevel")) fellows.push_back(fellow);
  return fellows;
}

Str HouseTask::LevelText() const {
  const int32_t level = Row().GetIntOrDefault("FurnitureLimitLevel");
  return Place->Level < level ? Text(931, level) : Str("");
}

bool HouseTask::IsPlaceFull() const {
  const auto level = Place->GetCurrentLevelTable();
  return static_cast<int32_t>(Place->ProgressList().size()) >= (level ? level->MaxSlotCount : 0);
}

// In a kitchen, no room comes before no materials.
Str HouseTask::Obstacle(size_t fellows) const {
  const bool isShort = !HasMaterials(), isFull = IsPlaceFull();
  if (isShort && !(isFull && IsCook())) return Text(kNoMaterials);
  return isFull ? Text(kNoRoom) : fellows < NeedCount() ? Text(kFewFellows) : Str("");
}

Promise<> HouseTask::Start(const Fellows& fellows) {
  if (Place->IsLevelUp || IsPlaceFull()) {
    Toast(Text(Place->IsLevelUp ? kImproved : kNoRoom));
    return Promise<>::Rejected(Error("The place has no room for it."));
  }
  if (Task->Type != ETaskType::Unlock || fellows.size() < NeedCount()) return Promise<>::Rejected(Error("The task can't begin."));
  Seq<int32_t> ids{empty};
  for (const auto& fellow : fellows) ids.Add(fellow->ClassId());
  return WebReqBarrackTaskStart(client(), Place->Guid, Place->IES->ClassId(), Row().ClassId(), ids)
      .Then([](const StartTask::Response& answer) {
        using enum StartTask::Response::EErrorCode;
        if (answer.Error == OK) return;
        Toast(TextOf(answer.Error, {{AlreadyCharacterInTask, 593},
                                    {DeletedCharacter, 594},
                                    {NotEnoughCharacter, 595},
                                    {InvalidRestrictions, kNotNow},
                                    {InvalidUnlockLevel, kNotNow},
                                    {InvalidLimitCharLevel, 596},
                                    {InvalidLimitFamilyLevel, 597},
                                    {MaxSlotCount, kNoRoom},
                                    {BeOnLevelUp, kImproved}}));
        throw Error(EnumName(answer.Error));
      });
}

Promise<Str> HouseTask::Cancel() {
  if (!Task->ProgressData) return Promise<Str>::Rejected(Error("The task doesn't run."));
  return WebReqBarrackTaskCancel(client(), Place->Guid, Task->ProgressData->Guid).Then([](const CancelTask::Response& answer) {
    using enum CancelTask::Response::EError;
    if (answer.Error != Ok) Logger::Log::Error(kLogger, "Cancel - {0}", EnumName(answer.Error));
    return TextOf(answer.Error, {{Ok, 0}, {NotFoundTask, 1837}, {Fail, 1121}});
  });
}

Promise<Str> HouseTask::Complete(bool isPaid) {
  if (!Task->ProgressData || (!isPaid && !Task->Completed())) return Promise<Str>::Rejected(Error("The task isn't finished."));
  const auto request = isPaid ? WebReqBarrackTaskImmediatelyComplete : WebReqBarrackTaskComplete;
  return request(client(), Place->Guid, Task->ProgressData->Guid).Then([](const CompleteTask::Response& answer) {
    using enum CompleteTask::Response::EErrorCode;
    const auto reward = BarrackUIUtil::TryGetTaskReward(answer.TaskRewardCategory, answer.TaskRewardCondition);
    kit::Rewards rewards;
    for (const auto& [item, count] : reward.Items) rewards.Add(RewardType::FamilyItem, item->ClassName(), count);
    ShowRewards(rewards, reward.Name);
    return TextOf(answer.Error,
                  {{Ok, 0}, {Fail, 1121}, {NotFoundTask, 1837}, {AlreadyCharacterInTask, 1121}, {RemainedTime, 1838}, {ShortageCash, 26}});
  });
}

// All of a place.

void FacilityViewModel::Init(uint64_t furniture) {
  const auto piece = client().FamilyData->FurnitureInven->GetByGuid(furniture);
  if (!piece || !piece->AsFacility()) return;
  place_ = piece->AsFacility();
  if (place_->ProgressList().empty()) ShowsRunning(false);
  std::vector<Ref<HouseTask>> open, locked;
  for (const auto& [id, task] : place_->TaskList()) {
    if ((task->Type == ETaskType::Progress) != ShowsRunning()) continue;
    (task->Type == ETaskType::Lock ? locked : open).push_back(Ref<HouseTask>::New(place_, task));
  }
  std::ranges::stable_sort(open, {}, [](const auto& task) { return task->Row().ClassId(); });
  Seq<Ref<HouseTask>> tasks(open.begin(), open.end());
  for (const auto& task : locked) tasks.Add(task);
  for (const auto& task : tasks) task->ClickAction = [this](HouseTask& clicked) { Select(Ref<HouseTask>(&clicked)); };
  Tasks(tasks);
  Select(tasks.empty() ? nullptr : tasks[0]);
}
void FacilityViewModel::Select(const Ref<HouseTask>& task) {
  for (const auto& each : Tasks()) each->IsClick(each == task);
  Selected(task);
}
void FacilityViewModel::ShowRunning(bool isOn) {
  if (!place_ || (isOn && place_->ProgressList().empty())) return;
  ShowsRunning(isOn);
  Init(place_->Guid);
}

Str FacilityViewModel::Title() const {
  if (!place_) return "";
  const bool isCook = place_->IES->GetStringOrDefault("FacilityType") == "Cook";
  return Format("{0} Lv.{1}", Text(isCook ? 1810 : 1811), place_->Level);
}
Str FacilityViewModel::CountText() const {
  if (!place_) return "";
  const auto level = place_->GetCurrentLevelTable();
  return Format("{0}/{1}", place_->ProgressList().size(), level ? level->MaxSlotCount : 0);
}
bool FacilityViewModel::AbleToComplete() const {
  return place_ && std::ranges::any_of(place_->ProgressList(), [](const auto& task) { return task.second->Completed(); });
}

}  // namespace ViewModel
