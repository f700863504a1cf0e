/*
 * Advances a list of tasks from the owner's calls: AddTask appends, Update runs and removes,
 * Signal passes messages on. Tasks and callbacks may change the list while it is being walked, so
 * both loops go by index from the end and check the index again.
 */
#include "foundation/TaskSchedulerLib/TaskScheduler.h"

#include <atomic>
#include <utility>

#include "foundation/TaskSchedulerLib/Routine.h"

namespace ts {

int32_t TaskHelper::TaskId() noexcept {
  // Starts at zero, so the first id is 1.
  static std::atomic<int32_t> last;
  return ++last;
}

Ref<ITask> TaskScheduler::AddTask(Ref<ITask> task, OnFinish onFinish) {
  tasks_.push_back({task, std::move(onFinish)});
  return task;
}
Ref<ITask> TaskScheduler::AddTask(Steps steps) { return AddTask(Routine::ControlFlow::Call(std::move(steps))); }
Ref<ITask> TaskScheduler::AddTaskFireAfter(Func<void()> action, double seconds) {
  return AddTask(Ref<Basic::DoAfterNSec>::New(seconds, std::move(action)));
}

void TaskScheduler::Update() {
  // Counting down, an erase at i shifts just entries already visited, and new tasks land behind i
  // unless the list was cleared.
  for (size_t i = tasks_.size(); i-- > 0;) {
    if (i >= tasks_.size()) continue;  // a task or callback has cleared the list
    // A copy, since an append during Run may reallocate the list and leave a reference into it
    // dangling.
    const Ref<ITask> task = tasks_[i].Task;
    const auto isThere = [&] { return i < tasks_.size() && tasks_[i].Task == task; };
    if (!task->IsFinished()) task->Run(*this);
    if (!task->IsFinished() || !isThere()) continue;
    // Called once, also if it throws.
    if (const OnFinish onFinish = std::exchange(tasks_[i].OnFinish, {})) onFinish(*task);
    if (isThere()) tasks_.erase(tasks_.begin() + static_cast<ptrdiff_t>(i));
  }
}

void TaskScheduler::Signal(std::string_view signal, int32_t handle) {
  for (size_t i = tasks_.size(); i-- > 0;)
    if (i < tasks_.size()) {
      const Ref<ITask> task = tasks_[i].Task;
      task->OnSignal(signal, handle);
    }
}

std::vector<Ref<ITask>> TaskScheduler::GetNotFinishedTasks() const {
  std::vector<Ref<ITask>> open;
  for (const auto& reservation : tasks_)
    if (!reservation.Task->IsFinished()) open.push_back(reservation.Task);
  return open;
}

}  // namespace ts
