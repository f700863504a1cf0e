// Task libraries: the functions that trees call by name. A library is one global object,
// and each task registers itself where it is written:
//
//   TaskLibrary BehaviorLibrary{"BehaviorLibrary"};
//
//   TASK(BehaviorLibrary, IsLowerThan) {  // ctx, args, resuming
//     return args[0].Get() < args[1].Get() ? ReturnCode::Success : ReturnCode::Failure;
//   }
//
// Texts and options for editors may follow the name: TASK(BehaviorLibrary, IsDead, .IsConditional = true).
#pragma once

#include <initializer_list>
#include <vector>

#include "behavior/BehaviorTree/BehaviorContext.h"
#include "behavior/BehaviorTree/TaskArgument.h"

namespace BehaviorTree {

// A task with a beginning and an end. One instance serves all trees: what belongs to a run
// goes on the blackboard.
class TaskClass {
 public:
  virtual ~TaskClass() = default;
  virtual void OnStart(const BehaviorContext&, TaskArguments) {}
  virtual ReturnCode OnUpdate(const BehaviorContext& context, TaskArguments args) = 0;
  // After any result but Running.
  virtual void OnEnd(const BehaviorContext&, TaskArguments) {}
  // Instead of all the others, also when the task isn't running.
  virtual void OnAbort(const BehaviorContext&, TaskArguments) {}
};

struct BTDisplayAttribute {
  const char* Label = nullptr;
  const char* Explanation = nullptr;
  const char* Category = nullptr;
  const char* Color = nullptr;
};

struct BTTaskArgumentAttribute {
  ArgumentType Type;
  const char* Name;
  const char* DefaultValue = nullptr;
};

// `resuming` is set when the last call of the same leaf returned Running.
using TaskCall = ReturnCode (*)(const BehaviorContext& context, TaskArguments args, bool resuming);

struct TaskFunction {
  const char* Name;
  TaskCall Call = nullptr;
  TaskClass& (*Instance)() = nullptr;  // of a task class, in place of Call

  // For editors.
  bool IsConditional = false;
  BTDisplayAttribute Display = {};
  std::initializer_list<BTTaskArgumentAttribute> Arguments = {};
  const char* EditFormat = nullptr;  // one line with {0}, {1} for the arguments
  const char* Obsolete = nullptr;    // why not to use it any more
};

struct TaskRegistration {
  TaskRegistration(TaskLibrary& library, const TaskFunction& task) noexcept;

  const TaskFunction& Task;
  TaskRegistration* const Next;
};

class TaskLibrary {
 public:
  const char* const Name;

  // Also has the tasks of `base`, unless it has its own of that name.
  explicit constexpr TaskLibrary(const char* name, const TaskLibrary* base = nullptr) noexcept : Name(name), base_(base) {}
  TaskLibrary(const TaskLibrary&) = delete;

  // The task of exactly that name, or null. A function goes before a task class; a name
  // that several functions have counts as unknown. Any thread may ask.
  Ptr<const TaskFunction> Get(Sym name) const;
  // Of its own tasks.
  std::vector<const char*> Names() const;

 private:
  friend TaskRegistration;
  Ptr<const TaskFunction> Find(std::string_view name) const;

  const TaskLibrary* const base_;
  TaskRegistration* tasks_ = nullptr;
};

#define TASK(Library, Function, ...)                                                                                                  \
  ::BehaviorTree::ReturnCode Function(const ::BehaviorTree::BehaviorContext& ctx, ::BehaviorTree::TaskArguments args, bool resuming); \
  static constexpr ::BehaviorTree::TaskFunction Function##_Task{.Name = #Function, .Call = Function __VA_OPT__(, ) __VA_ARGS__};      \
  static const ::BehaviorTree::TaskRegistration Function##_Registration{Library, Function##_Task};                                    \
  ::BehaviorTree::ReturnCode Function([[maybe_unused]] const ::BehaviorTree::BehaviorContext& ctx,                                    \
                                      [[maybe_unused]] ::BehaviorTree::TaskArguments args, [[maybe_unused]] bool resuming)

// For a class that derives from TaskClass and can be made without arguments.
#define TASK_CLASS(Library, Class, ...)                                                                                                 \
  static constexpr ::BehaviorTree::TaskFunction Class##_Task{.Name = #Class,                                                            \
                                                             .Instance = ::BehaviorTree::InstanceOf<Class> __VA_OPT__(, ) __VA_ARGS__}; \
  static const ::BehaviorTree::TaskRegistration Class##_Registration { Library, Class##_Task }

template <class T>
TaskClass& InstanceOf() {
  static T instance;
  return instance;
}

}  // namespace BehaviorTree
