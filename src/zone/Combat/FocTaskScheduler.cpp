#include "zone/Combat/FocTaskScheduler.h"

namespace ZoneServerLib::Components::Basic {

void FocTaskScheduler::Signal(std::string_view signal, int32_t handle) {}
void FocTaskScheduler::CancelAllTasks() {}
Ref<ts::ITask> FocTaskScheduler::AddTask(const Ref<ts::ITask>& task) { return {}; }
Ref<ts::ITask> FocTaskScheduler::AddTask(const ts::Steps& steps) { return {}; }
Ref<ts::ITask> FocTaskScheduler::AddTask(const ts::Steps& steps, const ts::TaskScheduler::OnFinish& onFinish) { return {}; }
void FocTaskScheduler::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocTaskScheduler::OnUpdate(double elapsedTime) {}
void FocTaskScheduler::OnDispose() {}

}  // namespace ZoneServerLib::Components::Basic

namespace ZoneServerLib::Components::Basic::StringExtender {

Str GetAt(const Seq<Str>& strings, int32_t index) { return {}; }

}  // namespace ZoneServerLib::Components::Basic::StringExtender
