// Which stats are computed anew when a property changes: within the object, or of its parent.
// Objects of a kind share one graph, and their formulas record nothing.
#pragma once

#include "base/Ref.h"
#include "data/IES/DependencyGraph.h"

namespace ZoneServerLib::Kv7::CP::DependencyGraphs {

using Graph = Ref<IES::IDependencyGraph>;

Graph CollectingResource_inner();
Graph CollectingResource_child();
Graph Npc_inner();
Graph Npc_child();
Graph Npc_Skill_inner();
Graph PC_inner();
Graph PC_child();
Graph PC_Item_inner();
Graph PC_Skill_inner();

}  // namespace ZoneServerLib::Kv7::CP::DependencyGraphs
