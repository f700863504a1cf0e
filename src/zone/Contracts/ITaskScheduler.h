// What an object does over many frames.
#pragma once

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ITaskScheduler {
 public:
  // Gives the task that runs; a sequence runs as one.
  virtual Ref<ts::ITask> AddTask(Ref<ts::ITask> task) { return {}; }
  virtual Ref<ts::ITask> AddTask(const Seq<Ref<ts::ITask>>& task) { return {}; }
  virtual Ref<ts::ITask> AddTask(const Seq<Ref<ts::ITask>>& task, const Func<void(ts::ITask&)>& onFinish) { return {}; }

 protected:
  ~ITaskScheduler() = default;
};

}  // namespace ZoneServerLib::Contracts
