// The leaves that do a tree's work: each calls a function of a task library.
#pragma once

#include "base/Func.h"
#include "behavior/BehaviorTree/BTNode.h"
#include "behavior/BehaviorTree/TaskArgument.h"

namespace BehaviorTree {

class Task : public Leaf {
 public:
  // The library's task, or null if the name isn't known: then the leaf always fails.
  Ptr<const TaskFunction> TaskFunc;
  Sym FunctionName;
  float TimeLimit = 0;  // seconds that a run may take; 0 or less: no limit

  explicit Task(Ptr<const TaskFunction> func = nullptr, std::string_view args = {});
  // Runs the action and succeeds; an error is logged and fails.
  static Ref<Task> FromAction(Func<void()> action, std::string_view strArgs = {});

  // The function sees Abort set when a node above ends the run or the time is up.
  ReturnCode Behave(const BehaviorContext& context) final;
  Ref<BTNode> DeepClone() const override;

  // Seconds, this pass included.
  double RunningTime() const { return runningTime_; }
  bool IsTimeLimitUsed() const { return TimeLimit > 0; }
  TaskArguments Args() const { return {args_.data(), args_.size()}; }
  // The arguments as one text, separated by commas.
  Str StrArgs() const;
  void StrArgs(std::string_view value);

 protected:
  void CopySettings(Task& to) const;

 private:
  double runningTime_ = 0;
  std::vector<TaskArgument, NodeAllocator<TaskArgument>> args_;
};

// Thrown out of a tree's pass around the error of a task, which is nested in it.
class TaskOperationFailureException : public Error {
 public:
  TaskOperationFailureException(const Task& node, const char* message);
  const Ptr<const Task> Node;
  const Str NodeName;  // the task's name
};

}  // namespace BehaviorTree
