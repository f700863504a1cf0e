#include "zone/Combat/FocTaskScheduler.h"

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "foundation/TaskSchedulerLib/Routine.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

void FocTaskScheduler::Signal(std::string_view signal, int32_t handle) { scheduler_.Signal(signal, handle); }
void FocTaskScheduler::CancelAllTasks() {
  for (const auto& task : scheduler_.GetNotFinishedTasks()) task->Cancel();
}

Ref<ts::ITask> FocTaskScheduler::AddTask(const Ref<ts::ITask>& task) { return scheduler_.AddTask(task); }
Ref<ts::ITask> FocTaskScheduler::AddTask(const ts::Steps& steps) { return scheduler_.AddTask(steps); }
Ref<ts::ITask> FocTaskScheduler::AddTask(const ts::Steps& steps, const ts::TaskScheduler::OnFinish& onFinish) {
  return scheduler_.AddTask(Ref<ts::Routine::Coroutine>::New(steps), onFinish);
}

void FocTaskScheduler::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  const auto client = Parent()->Client();
  if (msgId != ServerMsg::leavedMap || !Parent()->HasTag(EFOTag::PC) || !client) return;
  for (const auto& task : scheduler_.GetNotFinishedTasks()) {
    Logger::Log::Warn("FocTaskScheduler", "LeftMap, there's not finished task:{0}, Client:{1}", task->Id, client->ToString());
    task->Cancel();
  }
}
void FocTaskScheduler::OnUpdate(double elapsedTime) {
  if (taskUpdateClock_.Update(elapsedTime)) scheduler_.Update();
}
void FocTaskScheduler::OnDispose() { scheduler_.Clear(); }

Str StringExtender::GetAt(const Seq<Str>& strings, int32_t index) {
  if (index < 0) throw IndexError();
  const auto place = static_cast<size_t>(index);
  return place < strings.size() ? strings[place] : Str("");
}

}  // namespace ZoneServerLib::Components::Basic
