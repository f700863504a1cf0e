#include "behavior/BehaviorTree/TableTasks.h"

#include <cfloat>
#include <cmath>

#include "data/IES/IESObject.h"

namespace BehaviorTree {

constinit TaskLibrary TableTasks{"TableTasks"};

namespace {

constexpr auto kReal = ArgumentType::Double, kText = ArgumentType::String;

ReturnCode When(bool condition) { return condition ? ReturnCode::Success : ReturnCode::Failure; }

#define COMPARISON(category) .IsConditional = true, .Display = {.Category = category}
#define CHANGE(category) .Display = {.Category = category}

TASK(TableTasks, IsLowerThan, COMPARISON("IES.Number"), .Arguments = {{kReal, "lhs"}, {kReal, "rhs"}}) {
  return When(args.size() > 1 && args[0].Get() < args[1].Get());
}
TASK(TableTasks, IsSameNumber, COMPARISON("IES.Number"), .Arguments = {{kReal, "lhs"}, {kReal, "rhs"}}) {
  return When(args.size() > 1 && std::fabs(args[0].Get() - args[1].Get()) < DBL_MIN);
}
TASK(TableTasks, IsBiggerThan, COMPARISON("IES.Number"), .Arguments = {{kReal, "lhs"}, {kReal, "rhs"}}) {
  return When(args.size() > 1 && args[0].Get() > args[1].Get());
}
TASK(TableTasks, IsSameString, COMPARISON("IES.String"), .Arguments = {{kText, "lhs"}, {kText, "rhs"}}) {
  return When(args.size() > 1 && args[0].GetString() == args[1].GetString());
}
TASK(TableTasks, IsStringEmptyOrNull, COMPARISON("IES.String"), .Arguments = {{kText, "stringToCheck"}}) {
  return When(!args.empty() && args[0].GetString().empty());
}
TASK(TableTasks, ContainsKey, COMPARISON("IES"), .Arguments = {{kText, "Key"}}) {
  return When(!args.empty() && ctx.Table()->ContainsKey(args[0].GetString()));
}

TASK(TableTasks, SetString, CHANGE("IES.String"), .Arguments = {{kText, "Destination"}, {kText, "Source"}}) {
  if (args.size() < 2) return ReturnCode::Failure;
  args[0].Set(args[1].GetString());
  return ReturnCode::Success;
}
TASK(TableTasks, SetNumber, CHANGE("IES.Number"), .Arguments = {{kReal, "Destination"}, {kReal, "Source"}}) {
  if (args.size() < 2) return ReturnCode::Failure;
  args[0].Set(args[1].Get());
  return ReturnCode::Success;
}

ReturnCode Add(const TaskArgument& destination, double summand) {
  destination.Set(destination.Get() + summand);
  return ReturnCode::Success;
}

TASK(TableTasks, IncrementNumber, CHANGE("IES.Number"), .Arguments = {{kReal, "Destination"}}) {
  return args.empty() ? ReturnCode::Failure : Add(args[0], 1);
}
TASK(TableTasks, DecrementNumber, CHANGE("IES.Number"), .Arguments = {{kReal, "Destination"}}) {
  return args.empty() ? ReturnCode::Failure : Add(args[0], -1);
}
TASK(TableTasks, AddAssign, CHANGE("IES.Number"), .Arguments = {{kReal, "Destination"}, {kReal, "Source"}}) {
  return args.size() < 2 ? ReturnCode::Failure : Add(args[0], args[1].Get());
}
TASK(TableTasks, SubtractAssign, CHANGE("IES.Number"), .Arguments = {{kReal, "Destination"}, {kReal, "Source"}}) {
  return args.size() < 2 ? ReturnCode::Failure : Add(args[0], -args[1].Get());
}

}  // namespace
}  // namespace BehaviorTree
