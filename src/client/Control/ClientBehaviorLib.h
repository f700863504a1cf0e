// The tasks that the client's behaviour trees may call. Each registers itself where it is written.
#pragma once

#include "behavior/BehaviorTree/TaskLibrary.h"

namespace BehaviorLib {
extern BehaviorTree::TaskLibrary ClientBehaviorLib;
}
