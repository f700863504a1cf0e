#include "client/Control/ClientBehaviorLib.h"

namespace BehaviorLib {
constinit BehaviorTree::TaskLibrary ClientBehaviorLib{"ClientBehaviorLib"};
}
