#include "frontend/quests/DialogWindow.h"

#include <utility>

#include "client/Session/Client.h"
#include "client/World/TaskManager.h"
#include "frontend/actors/Actor.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/session/SessionState.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/UIGlobal.h"

using ClientLib::DialogTaskData, ClientLib::TaskState, ClientLib::TaskType;

WINDOW(UIWindow_Dialog, Normal);

namespace {

Ref<ClientLib::ITaskData> NextTask() { return ClientLib::Globals::Client().TaskManager->First(); }

}  // namespace

// Nothing can be shown yet. The zone goes on once it hears of the end.
void UIElement_DialogText::DialogUpdate() {
  if (std::exchange(session().OpenDialogText, false)) ExitDialog_Forced();
}
void UIElement_DialogText::ExitDialog_Forced() {
  const auto task = NextTask();
  if (task && task->type == TaskType::Dialog) client().TaskManager->ExitDialog(task->handle, task->name);
}

void UIWindow_Dialog::Show() {
  const auto task = NextTask();
  if (!task || task->type != TaskType::Dialog) return;
  targetHandle_ = static_cast<const DialogTaskData&>(*task).npcHandle;
  Actors::Talk(targetHandle_, true);
  session().isUiOpened = true;
}
void UIWindow_Dialog::Hide() {
  session().isUiOpened = movieDialogPlay_ = false;
  if (DT) DT->ExitDialog_Forced();
  if (targetHandle_ != -1) Actors::Talk(std::exchange(targetHandle_, -1), false);
}
void UIWindow_Dialog::OnShowWindow() {
  if (movieDialogPlay_) return;
  Show();
  CloseTutorialPopup();
}

void UIWindow_Dialog::Update() {
  if (movieDialogPlay_ || !UIGlobal::IsZoneUIInit()) return;
  const auto task = NextTask();
  if (task && !session().isUiOpened) {
    Show();
  } else if (session().isUiOpened && (!task || task->state == TaskState::Finish)) {
    Hide();
  }
}

void UIWindow_Dialog::Step() {
  if (!ZoneBuilder::IsReady()) return;
  const auto window = UIGlobal::FindOrCreateWindow("UIWindow_Dialog");
  UIElement_DialogText& text = *static_cast<UIWindow_Dialog&>(*window).DT;
  if (!UIGlobal::IsZoneUIInit()) return text.ExitDialog_Forced();
  const auto task = NextTask();
  if (!task || UIGlobal::IsOpen("UIWindow_ContentView")) return;
  text.DialogUpdate();
  if (task->state == TaskState::Finish) return text.ExitDialog_Forced();
  if (task->type != TaskType::Dialog || task->state != TaskState::None || task->name.empty() || TimeLinePlayer::IsPlay()) return;
  session().OpenDialogText = true;
  task->Process();
}
