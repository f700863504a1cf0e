#include "behavior/BehaviorTree/TaskLibrary.h"

#include <map>
#include <mutex>

#include "foundation/Logger/Log.h"

namespace BehaviorTree {

TaskRegistration::TaskRegistration(TaskLibrary& library, const TaskFunction& task) noexcept : Task(task), Next(library.tasks_) {
  library.tasks_ = this;
}

Ptr<const TaskFunction> TaskLibrary::Find(std::string_view name) const {
  const TaskFunction *function = nullptr, *taskClass = nullptr;
  for (const TaskRegistration* at = tasks_; at; at = at->Next) {
    if (name != at->Task.Name) continue;
    if (at->Task.Instance) {
      taskClass = &at->Task;
    } else if (function) {
      return nullptr;
    } else {
      function = &at->Task;
    }
  }
  if (function) return function;
  if (!taskClass) return base_ ? base_->Find(name) : nullptr;
  if (taskClass->Obsolete) Logger::Log::Warn("", "{0}", taskClass->Obsolete);
  try {
    taskClass->Instance();
  } catch (const std::exception&) {
    return nullptr;
  }
  return taskClass;
}

Ptr<const TaskFunction> TaskLibrary::Get(Sym name) const {
  if (!name) return nullptr;
  static std::mutex lock;
  static std::map<std::pair<const TaskLibrary*, uint32_t>, Ptr<const TaskFunction>> known;
  std::lock_guard guard(lock);
  const auto [at, isNew] = known.try_emplace({this, name.Index()});
  if (isNew) at->second = Find(name);
  return at->second;
}

std::vector<const char*> TaskLibrary::Names() const {
  std::vector<const char*> names;
  for (const TaskRegistration* at = tasks_; at; at = at->Next) names.push_back(at->Task.Name);
  return names;
}

}  // namespace BehaviorTree
