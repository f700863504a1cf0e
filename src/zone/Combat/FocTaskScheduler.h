// Tasks of an object that run over many frames: dialogues, resurrections. Its player's answers
// reach the tasks as signals.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/TaskSchedulerLib/TaskScheduler.h"
#include "foundation/Util/Clock.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocTaskScheduler : public FOComponent {
 public:
  void Signal(std::string_view signal, int32_t handle);
  void CancelAllTasks();

  // Returns the task that runs, which for a sequence is a new one.
  Ref<ts::ITask> AddTask(const Ref<ts::ITask>& task);
  Ref<ts::ITask> AddTask(const ts::Steps& steps);
  Ref<ts::ITask> AddTask(const ts::Steps& steps, const ts::TaskScheduler::OnFinish& onFinish);
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  Util::Clock taskUpdateClock_{0.03};
  ts::TaskScheduler scheduler_;
};

namespace StringExtender {
// The empty text beyond the end.
Str GetAt(const Seq<Str>& strings, int32_t index);
}  // namespace StringExtender

}  // namespace ZoneServerLib::Components::Basic
