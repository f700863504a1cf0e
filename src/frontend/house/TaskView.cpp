// The tasks of a workplace or a kitchen, and what is to know of the chosen one before it begins.
#include <algorithm>

#include "base/Numbers.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/Barrack.h"
#include "frontend/house/TaskSlots.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Wait.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Times.h"
#include "frontend/windows/TopBar.h"

using ViewModel::HouseTask, ViewModel::FacilityViewModel;

namespace {

void ShowIcons(Rows<UISlot_ItemView>& table, const Seq<Ref<ViewModel::IconViewModel>>& icons) {
  table.Fill(icons, [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
    icon->SelectAble = false;
    slot.Bind(icon);
  });
}
Str MarkedName(const HouseTask& task) { return Format("[ffc000][{0}][-]", IES::GetName(task.Row())); }

// Fellows are sent.
struct UIElement_BarrackTaskInfo final : UIElement {
  Use<engine::Texture> UITexture_Task;
  Use<Label> UILabel_Name, UILabel_Level, UILabel_Description, UILabel_Time, UILabel_SelectCount, UILabel_LimitLevel, UILabel_Guidance;
  Use<GameObject> Obj_DemandArea, Obj_UseCharArea, Obj_ChooseArea, Obj_CharLock, Obj_Guidance, Btn_Start, Obj_TaskLock;
  Rows<UISlot_ItemView> Table_Demand, Table_Reward;
  Rows<UISlot_BarrackTaskChar> Table_Char;
  engine::Uses<UISlot_BarrackTaskChar, 4> UseChars;
  Use<engine::ScrollView> ScrollView_Reward, ScrollView_Char;
  FIELDS(UITexture_Task, UILabel_Name, UILabel_Level, UILabel_Description, UILabel_Time, UILabel_SelectCount, UILabel_LimitLevel,
         UILabel_Guidance, Obj_DemandArea, Obj_UseCharArea, Obj_ChooseArea, Obj_CharLock, Obj_Guidance, Btn_Start, Obj_TaskLock,
         Table_Demand, Table_Reward, Table_Char, UseChars, ScrollView_Reward, ScrollView_Char)

  UIElement_BarrackTaskInfo() { tutorialType = Tutorial::BarrackTask; }

  void Set(const Ref<HouseTask>& task);
  void OnClick_ShowGuidance() { Warn(task_->Obstacle(chosen_.size())); }
  void OnClick_StartTask() {
    Busy([this] { return task_->Start(chosen_); },
         [this] {
           Toast(Format("{0} {1}", MarkedName(*task_), Text(2072)));
           SendEvent(UIEvent_TaskRefresh{task_->Place->Guid, task_->Row().ClassId()});
         })
        .Catch([] { Toast(Text(1940)); });
  }
  ACTIONS(OnClick_ShowGuidance, OnClick_StartTask)

 private:
  void OnShown() override {
    WaitFor(0).Then(IfAlive([this] { SendEvent(UIEvent_TutorialReplay{tutorialType}); }));  // the bar comes after this
    PlayTutorial(true);
  }
  // Whether he goes then.
  bool Choose(const UISlot_BarrackTaskChar::Fellow& fellow) {
    const auto found = std::ranges::find(chosen_, fellow);
    const bool isAdded = found == chosen_.end() && chosen_.size() < task_->NeedCount();
    if (isAdded) chosen_.push_back(fellow);
    if (found != chosen_.end() && !isAdded) chosen_.erase(found);
    DrawStart();
    return isAdded;
  }
  void DrawStart();

  Ref<HouseTask> task_;
  HouseTask::Fellows chosen_;
};

void UIElement_BarrackTaskInfo::Set(const Ref<HouseTask>& task) {
  task_ = task;
  chosen_.clear();
  const auto& row = task->Row();
  if (const auto type = BarrackUIUtil::GetTaskTypeClass(row)) SetItemIcon(*type, UITexture_Task);
  SetLabelText(UILabel_Name, IES::GetName(row));
  SetLabelText(UILabel_Description, row.GetStringOrDefault("Desc"));
  SetLabelText(UILabel_Time, ParseToTimeLongString(ETime::Seconds, row.GetIntOrDefault("Time")));
  SetLabelText(UILabel_Level, Text(931, row.GetIntOrDefault("FurnitureLimitLevel")));
  ShowIcons(Table_Demand, task->Materials());
  ShowIcons(Table_Reward, task->Rewards());
  ScrollView_Reward->ToStart();

  const auto& run = task->Task->ProgressData;
  const bool areAtWork = run && !run->FellowList.empty();
  SetActive(Obj_DemandArea, !areAtWork);
  SetActive(Obj_UseCharArea, areAtWork);
  SetActive(Obj_ChooseArea, !run);
  for (size_t i = 0; i < UseChars.size(); ++i) {
    const bool isThere = areAtWork && i < run->FellowList.size();
    SetActive(UseChars[i], isThere);
    if (isThere) UseChars[i]->Bind(client().FamilyData->Fellows->GetFellowData(run->FellowList[i]));
  }

  const auto fellows = task->Candidates();
  Table_Char.Fill(fellows, [this](UISlot_BarrackTaskChar& slot, const UISlot_BarrackTaskChar::Fellow& fellow) {
    slot.Bind(fellow);
    slot.Choose = [this, fellow] { return Choose(fellow); };
  });
  ScrollView_Char->ToStart();
  SetLabelText(UILabel_LimitLevel, fellows.empty() ? Text(2098, row.GetIntOrDefault("CharLimitLevel")) : Str(""));
  DrawStart();
}
void UIElement_BarrackTaskInfo::DrawStart() {
  const bool isOpen = task_->State() == HouseTask::EState::Default;
  const Str obstacle = isOpen ? task_->Obstacle(chosen_.size()) : Str("");
  SetLabelText(UILabel_SelectCount, HeldOf(chosen_.size(), task_->NeedCount()));
  SetLabelText(UILabel_Guidance, obstacle);
  SetActive(Obj_Guidance, !obstacle.empty());
  SetActive(Btn_Start, isOpen && obstacle.empty());
  SetActive(Obj_TaskLock, !isOpen);
  SetActive(Obj_CharLock, !isOpen);
}

// A dish needs nobody.
struct UIElement_BarrackCookTaskView final : UIElement {
  Use<engine::Texture> UITexture_Dish;
  Use<Label> UILabel_Name, UILabel_Time, UILabel_Buff;
  Rows<UISlot_ItemView> Table_Material;
  Use<GameObject> Obj_TaskAble, Btn_Request, Obj_Disable;
  FIELDS(UITexture_Dish, UILabel_Name, UILabel_Time, UILabel_Buff, Table_Material, Obj_TaskAble, Btn_Request, Obj_Disable)

  UIElement_BarrackCookTaskView() { tutorialType = Tutorial::BarrackCook; }

  void Set(const Ref<HouseTask>& task) {
    task_ = task;
    const auto& row = task->Row();
    const auto dish = BarrackUIUtil::GetCookRewardItem(row);
    if (dish) SetItemIcon(*dish, UITexture_Dish);
    SetLabelText(UILabel_Name, IES::GetName(row));
    SetLabelText(UILabel_Time, Str(Format("{0}", TimeSpan::FromSeconds(row.GetIntOrDefault("Time")))));
    SetLabelText(UILabel_Buff,
                 dish && BarrackUIUtil::GetCookBuff(*dish).Row ? GetDescriptionStringProperty(*dish, "Description2") : Str(""));
    ShowIcons(Table_Material, task->Materials());
    const bool isOpen = task->State() == HouseTask::EState::Default, isPossible = task->Obstacle(0).empty();
    SetActive(Obj_TaskAble, isOpen || task->State() == HouseTask::EState::Lock);
    SetActive(Btn_Request, isOpen && isPossible);
    SetActive(Obj_Disable, isOpen && !isPossible);
  }
  void OnClick_Request() {
    if (IsBusy()) return;
    Busy([this] { return task_->Start({}); },
         [this] {
           Toast(Format("{0} {1}", MarkedName(*task_), Text(2068)));
           SendEvent(UIEvent_TaskRefresh{task_->Place->Guid, task_->Row().ClassId()});
           if (const auto end = client().FamilyData->FurnitureInven->GetCookTaskLastCompleteTime())
             LocalPush("Cook", (*end - DateTime::UtcNow()).TotalSeconds());
         })
        .Catch([] {});
  }
  void OnClick_DisableGuide() { Warn(task_->Obstacle(0)); }
  ACTIONS(OnClick_Request, OnClick_DisableGuide)

 private:
  void OnShown() override {
    WaitFor(0).Then(IfAlive([this] { SendEvent(UIEvent_TutorialReplay{tutorialType}); }));  // the bar comes after this
    PlayTutorial(true);
  }
  Ref<HouseTask> task_;
};

}  // namespace

struct UIElement_BarrackTaskView final : Follows<UIElement, FacilityViewModel>,
                                         Hears<Str>,
                                         Hears<UIEvent_TaskRefresh>,
                                         Hears<UIEvent_TaskInit> {
  Use<UIElement_TopBarView> Topbar;
  Rows<UISlot_BarrackTaskSlotView> Table_Task;
  Use<engine::ScrollView> ScrollView_Task;
  Use<UIElement_BarrackTaskInfo> TaskInfo;
  Use<UIElement_BarrackCookTaskView> BarrackCook;
  Use<Label> UILabel_ProgressCount;
  Use<GameObject> On_TaskList, On_ProgressList, RedDot;
  FIELDS(Topbar, Table_Task, ScrollView_Task, TaskInfo, BarrackCook, UILabel_ProgressCount, On_TaskList, On_ProgressList, RedDot)

  // The guid of the furniture.
  void On(const Str& furniture) override {
    uint64_t guid = 0;
    if (TryParse(furniture, guid)) vm->Init(guid);
  }
  void On(const UIEvent_TaskRefresh& event) override { vm->Init(event.FurnitureGuid); }
  void On(const UIEvent_TaskInit& event) override { vm->Init(event.FurnitureGuid); }

  CHANGES {
    DRAW(Tasks) {
      Table_Task.Fill(vm->Tasks());
      ScrollView_Task->ToStart();
      Topbar->SetTitle(vm->Title());
      SetLabelText(UILabel_ProgressCount, vm->CountText());
    }
    DRAW(Selected) {
      const auto task = vm->Selected();
      SetActive(TaskInfo, task && !task->IsCook());
      SetActive(BarrackCook, task && task->IsCook());
      if (task) task->IsCook() ? BarrackCook->Set(task) : TaskInfo->Set(task);
    }
    DRAW(ShowsRunning) ShowOnly(vm->ShowsRunning(), On_TaskList, On_ProgressList);
  }
  void OnShown() override {
    Topbar->ChangeState(ViewModel::TopBarType::Barrack);
    Topbar->SetLeftAction(IfAlive([this] { Close(); }));
    Topbar->SetRightAction(IfAlive([this] { Close(); }));
  }

  void OnClick_ShowTaskSlot() { vm->ShowRunning(false); }
  void OnClick_ShowTaskProgressionSlot() { vm->ShowRunning(true); }
  ACTIONS(OnClick_ShowTaskSlot, OnClick_ShowTaskProgressionSlot)

 private:
  void Update() override { SetActive(RedDot, vm->AbleToComplete()); }
};
SCREEN(UIElement_BarrackTaskView, "BarrackTask", "UIWindow_BarrackMain");
