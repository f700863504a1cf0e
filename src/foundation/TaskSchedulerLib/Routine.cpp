#include "foundation/TaskSchedulerLib/Routine.h"

#include <algorithm>

#include "base/DateTime.h"
#include "base/Format.h"
#include "foundation/Util/Time.h"

namespace ts {

namespace {

double UtcSeconds() { return static_cast<double>(DateTime::UtcNow().Ticks()) / TimeSpan::TicksPerSecond; }

// Reserves a task and runs it for the first time.
void Start(TaskScheduler& scheduler, const Ref<ITask>& task) {
  scheduler.AddTask(task);
  task->Run(scheduler);
}

}  // namespace

namespace Basic {

DoAfterNSec::DoAfterNSec(double seconds, Func<void()> action, Func<void()> reset)
    : seconds_(seconds), action_(std::move(action)), reset_(std::move(reset)) {}

void DoAfterNSec::Run(TaskScheduler&) {
  if (State == TaskState::Ready) {
    start_ = UtcSeconds();
    State = TaskState::Running;
  } else if (IsRunning() && UtcSeconds() > start_ + seconds_) {
    if (action_) action_();
    State = TaskState::Finished;
  }
}

void DoAfterNSec::Reset() {
  if (reset_) reset_();
}

}  // namespace Basic

namespace Routine {

Wait::Wait(double seconds, Func<double()> clock)
    : SecHowLong(seconds), CurrentTime(clock ? std::move(clock) : Func<double()>(Util::Time::GetAppTime)) {
  Id = TaskHelper::TaskId();
}

void Wait::Run(TaskScheduler&) {
  if (State == TaskState::Ready) {
    start_ = CurrentTime();
    State = TaskState::Running;
  } else if (IsRunning() && CurrentTime() > start_ + SecHowLong) {
    State = TaskState::Finished;
  }
}

Coroutine::Coroutine(Steps steps) : steps_(std::move(steps)) { Id = TaskHelper::TaskId(); }

void Coroutine::Stop() noexcept {
  running_ = {};
  current_ = nullptr;
}

void Coroutine::Run(TaskScheduler& scheduler) {
  if (State == TaskState::Ready) running_ = steps_();
  if (State != TaskState::Cancel) {
    State = TaskState::Running;
    if (current_ && current_->IsRunning()) return;
    if (running_.Next()) {
      current_ = running_.Current();
      if (current_) Start(scheduler, Ref<ITask>(current_));
      return;
    }
  }
  Stop();
  State = TaskState::Finished;
}

void Coroutine::OnSignal(std::string_view signal, int32_t handle) {
  if (const Ref<ITask> step = current_) step->OnSignal(signal, handle);
}

void Coroutine::Reset() {
  Stop();
  State = TaskState::Ready;
}

Str Coroutine::ToString() const { return Format("Coroutine_{0}", State); }

While::While(Func<bool()> condition, Ref<ITask> routine) : condition_(std::move(condition)), routine_(std::move(routine)) {
  Id = TaskHelper::TaskId();
}
While::While(Func<bool()> condition, Steps steps) : While(std::move(condition), ControlFlow::Call(std::move(steps))) {}

void While::Run(TaskScheduler& scheduler) {
  if (State != TaskState::Ready && !IsRunning()) return;
  if (!condition_()) {
    State = TaskState::Finished;
  } else if (State == TaskState::Ready) {
    Start(scheduler, routine_);
    State = TaskState::Running;
  } else if (routine_->IsFinished()) {
    routine_->Reset();
    routine_->Run(scheduler);
    if (routine_->IsRunning()) scheduler.AddTask(routine_);
  }
}

void While::Reset() {
  routine_->Reset();
  State = TaskState::Ready;
}

void While::Cancel() {
  routine_->Cancel();
  State = TaskState::Finished;
}

bool Concurrent::Any(const Tasks& tasks) {
  return std::any_of(tasks.begin(), tasks.end(), [](const auto& task) { return task->IsRunning(); });
}
bool Concurrent::All(const Tasks& tasks) {
  return std::all_of(tasks.begin(), tasks.end(), [](const auto& task) { return task->IsRunning(); });
}
bool Concurrent::First(const Tasks& tasks) { return !tasks.empty() && tasks[0]->IsRunning(); }

Concurrent::Concurrent(Evaluator isRunning, Tasks tasks, SignalHandler onSignal)
    : isRunning_(std::move(isRunning)), tasks_(std::move(tasks)), onSignal_(std::move(onSignal)) {
  Id = TaskHelper::TaskId();
  Result = "";
}
Concurrent::Concurrent(Evaluator isRunning, const std::vector<Steps>& sequences, SignalHandler onSignal)
    : Concurrent(
          std::move(isRunning),
          [&] {
            Tasks tasks;
            for (const Steps& steps : sequences) tasks.push_back(ControlFlow::Call(steps));
            return tasks;
          }(),
          std::move(onSignal)) {}

void Concurrent::Run(TaskScheduler& scheduler) {
  if (State == TaskState::Ready) {
    for (const auto& task : tasks_) Start(scheduler, task);
    State = TaskState::Running;
  }
  if (!IsRunning() || isRunning_(tasks_)) return;
  for (const auto& task : tasks_) task->Cancel();
  State = TaskState::Finished;
}

void Concurrent::OnSignal(std::string_view signal, int32_t) {
  if (onSignal_) onSignal_(signal);
}

void Concurrent::Cancel() {
  State = TaskState::Finished;
  for (const auto& task : tasks_)
    if (task->IsRunning()) task->Cancel();
}

Str Concurrent::ToString() const { return Format("Concurrent({0})", State); }

Ref<ITask> ControlFlow::Wait(double seconds) { return Ref<Routine::Wait>::New(seconds); }
Ref<ITask> ControlFlow::Call(Steps steps) { return Ref<Coroutine>::New(std::move(steps)); }
Ref<ITask> ControlFlow::Concurrent(Concurrent::Evaluator isRunning, Concurrent::Tasks tasks) {
  return Ref<Routine::Concurrent>::New(std::move(isRunning), std::move(tasks));
}

}  // namespace Routine
}  // namespace ts
