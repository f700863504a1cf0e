#include "behavior/BehaviorTree/Task.h"

#include "base/Text.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/TaskLibrary.h"
#include "foundation/Logger/Log.h"

namespace BehaviorTree {

using enum ReturnCode;

namespace {

// A leaf with an action of its own.
class ActionTask final : public Task {
 public:
  ActionTask(Func<void()> action, std::string_view args) : Task(&kRun, args), action_(std::move(action)) {}
  Ref<BTNode> DeepClone() const override {
    auto copy = Ref<ActionTask>::New(action_, StrArgs());
    CopySettings(*copy);
    return copy;
  }

 private:
  static ReturnCode Run(const BehaviorContext& context, TaskArguments, bool) {
    try {
      static_cast<const ActionTask&>(*context.Caller).action_();
      return Success;
    } catch (const std::exception& error) {
      Logger::Log::Debug("Task", "{0} failed. Excpeiotn was : ", error.what());
      return Failure;
    }
  }
  static constexpr TaskFunction kRun{.Name = "FromAction", .Call = Run};

  const Func<void()> action_;
};

ReturnCode Run(TaskClass& task, const BehaviorContext& context, TaskArguments args, bool resuming) {
  if (context.Abort) {
    task.OnAbort(context, args);
    return Failure;
  }
  if (!resuming) task.OnStart(context, args);
  const ReturnCode result = task.OnUpdate(context, args);
  if (result != Running) task.OnEnd(context, args);
  return result;
}

}  // namespace

TaskOperationFailureException::TaskOperationFailureException(const Task& node, const char* message)
    : Error(message), Node(&node), NodeName(node.FunctionName) {}

Task::Task(Ptr<const TaskFunction> func, std::string_view args) : Leaf(NodeKind::Task), TaskFunc(func) {
  if (func) FunctionName = Sym(func->Name);
  if (!args.empty()) StrArgs(args);
}

Ref<Task> Task::FromAction(Func<void()> action, std::string_view strArgs) { return Ref<ActionTask>::New(std::move(action), strArgs); }

void Task::CopySettings(Task& to) const {
  to.TaskFunc = TaskFunc;
  to.FunctionName = FunctionName;
  to.TimeLimit = TimeLimit;
  to.args_ = args_;
  DeepCloneCommon(*this, to);
}

Ref<BTNode> Task::DeepClone() const {
  auto copy = Ref<Task>::New();
  CopySettings(*copy);
  return copy;
}

Str Task::StrArgs() const {
  std::string text;
  for (const TaskArgument& arg : args_) {
    if (&arg != args_.data()) text += TaskArgument::ArgumentSeparator;
    text += arg.Content();
  }
  // An empty last one is read only with a separator behind it.
  if (!args_.empty() && IsNullOrWhiteSpace(args_.back().Content())) text += TaskArgument::ArgumentSeparator;
  return text;
}

void Task::StrArgs(std::string_view value) {
  const auto args = TaskArgument::SplitArgumentList(value);
  args_.assign(args.begin(), args.end());
}

ReturnCode Task::Behave(const BehaviorContext& context) {
  const bool resuming = LastResult == Running;
  if (!resuming) runningTime_ = 0;
  if (!TaskFunc) return LastResult = Failure;

  BehaviorContext own = context;
  own.Caller = this;
  runningTime_ += context.DeltaTime;
  if (IsTimeLimitUsed() && runningTime_ > TimeLimit) own.Abort = true;
  for (TaskArgument& arg : args_) arg.Table = context.Table();

  ReturnCode result;
  try {
    result = TaskFunc->Instance ? Run(TaskFunc->Instance(), own, Args(), resuming) : TaskFunc->Call(own, Args(), resuming);
  } catch (const std::exception& error) {
    std::throw_with_nested(TaskOperationFailureException(*this, error.what()));
  }
  if (own.Abort && result == Running) result = Failure;
  context.BT->Ran(*this, result);
  return LastResult = result;
}

}  // namespace BehaviorTree
