#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "foundation/TaskSchedulerLib/Routine.h"

using namespace ts;
using ts::Routine::ControlFlow::Call, ts::Routine::ControlFlow::Wait;

namespace {

std::string log_;
double now;

// Writes its letter at each run and finishes after so many.
struct Step final : ITask {
  char letter;
  int runs;
  Step(char letter, int runs) : letter(letter), runs(runs) {}
  void Run(TaskScheduler&) override {
    log_ += letter;
    State = --runs > 0 ? TaskState::Running : TaskState::Finished;
  }
  void OnSignal(std::string_view signal, int32_t handle) override { log_ += letter + std::string(signal) + std::to_string(handle); }
};

class Tasks : public testing::Test {
 protected:
  Tasks() { log_.clear(), now = 0; }
  // What the tasks write in each of so many updates.
  std::string Run(int updates) {
    log_.clear();
    for (int i = 0; i < updates; ++i) {
      if (i) log_ += ' ';
      scheduler.Update();
    }
    return log_;
  }
  Ref<ITask> Timer(double seconds) {
    return Ref<ts::Routine::Wait>::New(seconds, Func<double()>([] { return now; }));
  }
  TaskScheduler scheduler;
};

TEST_F(Tasks, RunFromTheLastToTheFirst) {
  for (char letter : {'A', 'B', 'C'})
    scheduler.AddTask(Ref<Step>::New(letter, letter - 'A' + 1), [](ITask& task) { log_ += static_cast<Step&>(task).letter + 32; });
  scheduler.Signal("!", 7);
  EXPECT_EQ(log_, "C!7B!7A!7");
  EXPECT_EQ(Run(4), "CBAa CBb Cc ");
  EXPECT_EQ(scheduler.TaskCount(), 0);
}

TEST_F(Tasks, MayClearOrThrowOnTheWay) {
  scheduler.AddTask(Ref<Step>::New('A', 9));
  scheduler.AddTask(Ref<Step>::New('B', 1), [&](ITask&) {
    scheduler.Clear();
    scheduler.AddTask(Ref<Step>::New('C', 2));
  });
  EXPECT_EQ(Run(3), "BC C ");  // the new task stands where A stood
  scheduler.AddTask(Ref<Step>::New('A', 9));
  scheduler.AddTask(Ref<Step>::New('B', 1), [](ITask&) { throw InvalidOperationError(); });
  EXPECT_THROW(scheduler.Update(), InvalidOperationError);
  EXPECT_EQ(Run(2), "A A");  // the callback isn't called again
  EXPECT_EQ(scheduler.GetNotFinishedTasks().size(), 1u);
}

base::Routine<Ref<ITask>> TwoSteps(int runs) {
  Ref<ITask> step = Ref<Step>::New('1', runs);
  co_yield step;
  step = nullptr;
  co_yield step;
  log_ += '-';
  step = Ref<Step>::New('2', runs);
  co_yield step;
}

TEST_F(Tasks, SequencesRunTheirStepsInTurn) {
  scheduler.AddTask([] { return TwoSteps(2); });
  EXPECT_EQ(Run(6), "1 1 -2 2  ");
  EXPECT_EQ(scheduler.TaskCount(), 0);

  const Ref<ITask> cancelled = scheduler.AddTask([] { return TwoSteps(9); });
  scheduler.Update();
  scheduler.Signal("!", 1);
  cancelled->Cancel();
  EXPECT_EQ(cancelled->State, TaskState::Cancel);
  scheduler.Update();
  EXPECT_TRUE(cancelled->IsFinished());
}

TEST_F(Tasks, LoopsRestartTheirRoutine) {
  int rounds = 0;
  scheduler.AddTask(Ref<ts::Routine::While>::New([&] { return rounds < 2; }, Steps([&] {
                                                   ++rounds;
                                                   return TwoSteps(1);
                                                 })));
  EXPECT_EQ(Run(8), "1  -2 1  -2  ");
  EXPECT_EQ(rounds, 2);
  EXPECT_EQ(scheduler.TaskCount(), 0);
}

TEST_F(Tasks, WaitsTakeMoreThanTheirTime) {
  const Ref<ITask> wait = scheduler.AddTask(Timer(1));
  now = 5;
  scheduler.Update();
  now = 6;
  scheduler.Update();
  EXPECT_TRUE(wait->IsRunning());
  now = 6.1;
  scheduler.Update();
  EXPECT_TRUE(wait->IsFinished());

  HeldClock clock(DateTime(2024, 1, 1));
  int calls = 0;
  scheduler.AddTaskFireAfter([&] { ++calls; }, 2);
  scheduler.Update();
  clock.Advance(TimeSpan::FromSeconds(1.9));
  scheduler.Update();
  EXPECT_EQ(calls, 0);
  clock.Advance(TimeSpan::FromSeconds(0.2));
  scheduler.Update();
  scheduler.Update();
  EXPECT_EQ(calls, 1);
}

TEST_F(Tasks, GroupsEndAsTheirEvaluatorSays) {
  using Group = ts::Routine::Concurrent;
  const std::pair<Group::Evaluator, int> cases[] = {{Group::Any, 4}, {Group::All, 2}, {Group::First, 3}};
  for (const auto& [evaluator, end] : cases) {
    now = 0;
    const Group::Tasks tasks = {Timer(2.5), Timer(1.5), Timer(3.5)};
    const Ref<ITask> group = scheduler.AddTask(ts::Routine::ControlFlow::Concurrent(evaluator, tasks));
    while (!group->IsFinished() && now < 9) {
      scheduler.Update();
      now += 1;
    }
    EXPECT_EQ(now - 1, end);
    for (const auto& task : tasks) EXPECT_TRUE(task->IsFinished());
    scheduler.Update();
    EXPECT_EQ(scheduler.TaskCount(), 0);
  }
  const Ref<ITask> none = scheduler.AddTask(ts::Routine::ControlFlow::Concurrent(Group::Any, {}));
  scheduler.Update();
  EXPECT_TRUE(none->IsFinished());
}

}  // namespace
