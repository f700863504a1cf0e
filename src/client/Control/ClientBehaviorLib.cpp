#include "client/Control/ClientBehaviorLib.h"

#include "behavior/BehaviorTree/TableTasks.h"
#include "data/IES/IESObject.h"

namespace BehaviorLib {

constinit BehaviorTree::TaskLibrary ClientBehaviorLib{"ClientBehaviorLib", &BehaviorTree::TableTasks};

// For any tree.

namespace {

TASK(ClientBehaviorLib, DummyNode) { return Success; }
TASK(ClientBehaviorLib, SetStringNull) {
  if (args.size() < 2) return Failure;
  args[0].Set(Str());
  return Success;
}
TASK(ClientBehaviorLib, GetPropertyBool) {
  if (args.empty()) return Failure;
  const bool expected = args.size() < 2 || args[1].GetBool();
  return When(ctx.Table()->GetBoolOrDefault(args[0].GetString()) == expected);
}
TASK(ClientBehaviorLib, SetProperty) {
  if (args.size() < 3) return Failure;
  ctx.Table()->Set(args[0].GetString(), args[1].GetString());
  return Success;
}

}  // namespace
}  // namespace BehaviorLib
