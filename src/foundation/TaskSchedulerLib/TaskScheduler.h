// Runs tasks that advance a little each time: its owner calls Update; nothing blocks and no
// thread is started. See Routine.h for the ready-made tasks.
#pragma once

#include <vector>

#include "base/Func.h"
#include "foundation/TaskSchedulerLib/ITask.h"

namespace base {
template <class T>
class Routine;
}

namespace ts {

// Makes a sequence of tasks, afresh each time that it is to run.
using Steps = Func<base::Routine<Ref<ITask>>()>;

class TaskScheduler {
 public:
  using OnFinish = Func<void(ITask&)>;

  Ref<ITask> AddTask(Ref<ITask> task, OnFinish onFinish = {});
  // The tasks of a sequence, one after the other.
  Ref<ITask> AddTask(Steps steps);
  Ref<ITask> AddTaskFireAfter(Func<void()> action, double seconds);

  // Runs each task once, the last reserved first, and lets go of those that have finished.
  // Tasks reserved meanwhile wait for the next update.
  void Update();
  // Reaches every task, whatever its state; choosing by the handle is up to the task.
  void Signal(std::string_view signal, int32_t handle);
  std::vector<Ref<ITask>> GetNotFinishedTasks() const;
  // Drops all tasks as they are.
  void Clear() noexcept { tasks_.clear(); }
  int32_t TaskCount() const noexcept { return static_cast<int32_t>(tasks_.size()); }

 private:
  struct TaskReservation {
    Ref<ITask> Task;
    TaskScheduler::OnFinish OnFinish;
  };

  std::vector<TaskReservation> tasks_;
};

}  // namespace ts
