// What an object does over many frames.
#pragma once

#include "foundation/TaskSchedulerLib/TaskScheduler.h"

namespace ZoneServerLib::Contracts {

class ITaskScheduler {
 public:
  // The task that runs: one of its own for a sequence.
  virtual Ref<ts::ITask> AddTask(const Ref<ts::ITask>& task) { return {}; }
  virtual Ref<ts::ITask> AddTask(const ts::Steps& steps) { return {}; }
  virtual Ref<ts::ITask> AddTask(const ts::Steps& steps, const ts::TaskScheduler::OnFinish& onFinish) { return {}; }

 protected:
  ~ITaskScheduler() = default;
};

}  // namespace ZoneServerLib::Contracts
