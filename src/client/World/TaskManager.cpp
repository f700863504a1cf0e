/*
 * Keeps the dialogs, movies, videos and resurrect prompts that are under way, and ends them in two
 * steps. The exit methods only mark a task as finished. UpdateDialog then sends the zone the
 * request that fits the type, has a dialog's window closed by a virtual packet, and drops the
 * finished tasks from the list. A task thus stays listed between its exit and the next
 * UpdateDialog.
 */
#include "client/World/TaskManager.h"

#include <algorithm>

#include "base/Format.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

using Logger::Log::Error;
using Logger::Log::Warn;

namespace {

constexpr char kLogger[] = "TaskManager";

}  // namespace

// Only the state changes; the task leaves the list in RemoveFinishTask.
void ITaskData::Finish() {
  state = TaskState::Finish;
  if (type == TaskType::video) Error("MovieTaskData", "Finished {0}/{1}", handle, name);
}

// Takes the first task of the type, whatever its state, and logs an error if there is none. The
// overload with handle and state stays silent, so it suits callers for whom a miss is normal.
Ref<ITaskData> TaskManager::GetTask(TaskType type) const {
  for (const auto& task : tasks_)
    if (task->type == type) return task;
  Error(kLogger, "not found task -  type: {0}", type);
  return nullptr;
}

Ref<ITaskData> TaskManager::GetTask(TaskType type, int32_t handle, TaskState state) const {
  for (const auto& task : tasks_)
    if (task->type == type && task->handle == handle && task->state == state) return task;
  return nullptr;
}

Str TaskManager::GetTaskString() const {
  std::string text;
  for (const auto& task : tasks_)
    text += Format("type:{0}, name:{1}, state:{2}, handle:{3}", task->type, task->name, task->state, task->handle);
  return text;
}

void TaskManager::AddDialog(int32_t handle, const Str& name, const Str& questName, int32_t npcHandle, const OrderedMap<Str, Str>& args) {
  Add(Ref<DialogTaskData>::New(handle, name, questName, npcHandle, args));
}
void TaskManager::AddMovie(int32_t handle, const Str& name, bool doNotSyncPos) { Add(Ref<MovieTaskData>::New(handle, name, doNotSyncPos)); }
void TaskManager::AddVideo(int32_t handle, const Str& name) { Add(Ref<VideoTaskData>::New(handle, name)); }

void TaskManager::AddResurrect(int32_t handle) {
  // Only a task with the same handle that is still in state None counts as a duplicate.
  if (GetTask(TaskType::Resurrect, handle, TaskState::None)) {
    Error(kLogger, "AddResurrect error - dup resurrect dialog");
  } else {
    Add(Ref<ResurrectTaskData>::New(handle));
  }
}

// The order of the tests decides what is logged: an empty list is an error even for handle 0,
// while handle 0 is otherwise ignored silently. The dialog must be in state Process; for one in
// another state the whole list is logged to help find the cause.
void TaskManager::ExitDialog(int32_t handle, const Str& name) {
  if (!Any()) {
    Error(kLogger, "ExitDialog error - dialog not exist - {0}({1})", name, handle);
  } else if (handle == 0) {
    return;
  } else if (const auto dialog = GetTask(TaskType::Dialog, handle, TaskState::Process)) {
    dialog->Finish();
  } else {
    Warn(kLogger, "Tasklist:\n{0}", GetTaskString());
    Warn(kLogger, "ExitDialog warn - dialog handle aren't matched - {0}({1})", name, handle);
  }
}

// Does nothing for handle 0 or if no such dialog is in process, so it may be called without
// knowing whether one is open. It warns only when it really ends one.
void TaskManager::ExitDialogForced(int32_t handle) {
  const auto dialog = handle ? GetTask(TaskType::Dialog, handle, TaskState::Process) : nullptr;
  if (!dialog) return;
  Warn(kLogger, "ExitDialogForced - dialog not exit by self - {0}({1})", dialog->name, handle);
  dialog->Finish();
}

// Follows the same steps as ExitDialog, but an empty list is only a warning here and a wrong
// handle is an error.
void TaskManager::ExitMovie(int32_t handle, const Str& name) {
  if (!Any()) {
    Warn(kLogger, "ExitMovie warn - movie not exist - {0}({1})", name, handle);
  } else if (handle == 0) {
    return;
  } else if (const auto movie = GetTask(TaskType::Movie, handle, TaskState::Process)) {
    movie->Finish();
  } else {
    Error("ClientLib", "ExitMovie:movie handle aren't matched - {0}({1})", name, handle);
  }
}

void TaskManager::ExitVideo(int32_t handle, const Str& name) {
  if (!Any()) {
    Warn(kLogger, "ExitVideo warn - video not exist - {0}({1})", handle, name);
  } else if (handle == 0) {
    return;
  } else if (const auto video = GetTask(TaskType::video, handle, TaskState::Process)) {
    video->Finish();
  } else {
    Error("ClientLib", "ExitVideo:video handle aren't matched - {0}({1})", handle, name);
  }
}

// Takes no handle and ends the first resurrect task in the list. A state other than Process brings
// a warning, but the task is finished all the same.
void TaskManager::ExitResurrect() {
  if (!Any()) {
    Warn(kLogger, "ExitResurrect warn - resurrect not exist");
    return;
  }
  const auto task = GetTask(TaskType::Resurrect);
  if (!task) {
    Error("ClientLib", "ExitResurrect - not found resurrect dialog, handle");
    return;
  }
  if (task->state != TaskState::Process)
    Warn("ClientLib", "ExitResurrect - not matched resurrect dialog, handle:{0}, state:{1}", task->handle, task->state);
  task->Finish();
}

void TaskManager::RemoveFinishTask() {
  std::erase_if(tasks_, [](const auto& task) { return task->state == TaskState::Finish; });
}

void UpdateDialog(Client& client) {
  // The loop walks a copy, because handling the virtual packet may change the task list meanwhile.
  for (const auto& task : std::vector(client.TaskManager->Tasks())) {
    if (task->state != TaskState::Finish) continue;
    if (task->type == TaskType::Movie) ReqMovieEnd(client, task->handle);
    if (task->type == TaskType::video) ReqVideoEnd(client, task->handle);
    // A finished dialog without a positive handle is dropped below with neither a request nor a
    // packet, and so is a resurrect task.
    if (task->type != TaskType::Dialog || task->handle <= 0) continue;
    ReqDialogEnd(client, task->handle);
    Packet::Message::PKS_CC_REMOVE_DIALOG_UI closed;
    closed.dialogName = task->name;
    closed.dialogHandle = task->handle;
    client.ReceiveVirtualPacket(closed);
  }
  // Must come after the loop: it drops the reported tasks, so that the next call doesn't send
  // their requests again.
  client.TaskManager->RemoveFinishTask();
}

}  // namespace ClientLib
