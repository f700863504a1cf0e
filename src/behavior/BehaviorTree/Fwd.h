#pragma once

#include <cstdint>

namespace BehaviorTree {

enum class ReturnCode : int32_t;
struct BehaviorContext;
class IBehavior;
class BTObject;
class BTNode;
class Task;
class TaskArgument;
class TaskArguments;
class TaskClass;
class TaskLibrary;
struct TaskFunction;

}  // namespace BehaviorTree
