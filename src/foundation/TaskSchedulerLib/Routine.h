// The ready-made tasks: waits, loops, sequences and parallel groups.
#pragma once

#include "base/Routine.h"
#include "foundation/TaskSchedulerLib/TaskScheduler.h"

namespace ts {

namespace Basic {

// Calls the action once the time has passed. Cancelled before, it calls nothing.
class DoAfterNSec final : public ITask {
 public:
  DoAfterNSec(double seconds, Func<void()> action, Func<void()> reset = {});
  void Run(TaskScheduler& scheduler) override;
  // Calls the reset action; the state stays.
  void Reset() override;

 private:
  const double seconds_;
  const Func<void()> action_, reset_;
  double start_ = 0;
};

}  // namespace Basic

namespace Routine {

class Wait final : public ITask {
 public:
  const double SecHowLong;
  const Func<double()> CurrentTime;  // in seconds

  // On the application's time if there is no clock.
  explicit Wait(double seconds = 0, Func<double()> clock = {});
  void Run(TaskScheduler& scheduler) override;

 private:
  double start_ = 0;
};

// Runs its steps one after the other.
class Coroutine final : public ITask {
 public:
  explicit Coroutine(Steps steps);
  void Run(TaskScheduler& scheduler) override;
  void OnSignal(std::string_view signal, int32_t handle) override;
  void Reset() override;
  // It finishes in its next run.
  void Cancel() override { State = TaskState::Cancel; }
  Str ToString() const;

 private:
  void Stop() noexcept;

  const Steps steps_;
  base::Routine<Ref<ITask>> running_;
  Ref<ITask> current_;
};

// Runs a task again and again while the condition holds. When it no longer does, a task that
// is still running goes on by itself.
class While final : public ITask {
 public:
  While(Func<bool()> condition, Ref<ITask> routine);
  While(Func<bool()> condition, Steps steps);
  void Run(TaskScheduler& scheduler) override;
  void OnSignal(std::string_view signal, int32_t handle) override { routine_->OnSignal(signal, handle); }
  void Reset() override;
  void Cancel() override;

 private:
  const Func<bool()> condition_;
  const Ref<ITask> routine_;
};

// Runs tasks side by side for as long as the evaluator says, then cancels them.
class Concurrent final : public ITask {
 public:
  using Tasks = std::vector<Ref<ITask>>;
  using Evaluator = Func<bool(const Tasks&)>;
  using SignalHandler = Func<void(std::string_view signal)>;

  // Go on while some, while all, or while the first of them is running.
  static bool Any(const Tasks& tasks);
  static bool All(const Tasks& tasks);
  static bool First(const Tasks& tasks);

  Concurrent(Evaluator isRunning, Tasks tasks, SignalHandler onSignal = {});
  Concurrent(Evaluator isRunning, const std::vector<Steps>& sequences, SignalHandler onSignal = {});
  void Run(TaskScheduler& scheduler) override;
  void OnSignal(std::string_view signal, int32_t handle) override;
  void Cancel() override;
  Str ToString() const;

 private:
  const Evaluator isRunning_;
  const Tasks tasks_;
  const SignalHandler onSignal_;
};

namespace ControlFlow {
Ref<ITask> Wait(double seconds);
Ref<ITask> Call(Steps steps);
Ref<ITask> Concurrent(Concurrent::Evaluator isRunning, Concurrent::Tasks tasks);
}  // namespace ControlFlow

}  // namespace Routine
}  // namespace ts
