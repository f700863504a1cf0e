#include "zone/Combat/DependencyGraphs.h"

namespace ZoneServerLib::Kv7::CP::DependencyGraphs {

Graph CollectingResource_inner() { return {}; }
Graph CollectingResource_child() { return {}; }
Graph Npc_inner() { return {}; }
Graph Npc_child() { return {}; }
Graph Npc_Skill_inner() { return {}; }
Graph PC_inner() { return {}; }
Graph PC_child() { return {}; }
Graph PC_Item_inner() { return {}; }
Graph PC_Skill_inner() { return {}; }

}  // namespace ZoneServerLib::Kv7::CP::DependencyGraphs
