// A task: something that its scheduler runs again and again until it has finished.
#pragma once

#include "base/Enum.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace ts {

class TaskScheduler;

ENUM(TaskState, int32_t, Ready, Running, Cancel, Finished);

class ITask {
 public:
  Str Result;
  TaskState State = TaskState::Ready;
  int32_t Id = 0;

  // Advances once. The task may reserve others in the scheduler.
  virtual void Run(TaskScheduler& scheduler) = 0;
  virtual void OnSignal(std::string_view /*signal*/, int32_t /*handle*/) {}
  virtual void Reset() { State = TaskState::Ready; }
  virtual void Cancel() { State = TaskState::Finished; }

  bool IsRunning() const noexcept { return State == TaskState::Running; }
  bool IsFinished() const noexcept { return State == TaskState::Finished; }

 protected:
  ~ITask() = default;
};

namespace TaskHelper {
// A new id, from 1 on.
int32_t TaskId() noexcept;
}  // namespace TaskHelper

}  // namespace ts
