// Tasks that compare and change what is on a tree's blackboard: the base of the libraries of NPCs and of the client.
#pragma once

#include "behavior/BehaviorTree/TaskLibrary.h"

namespace BehaviorTree {
extern constinit TaskLibrary TableTasks;
}
