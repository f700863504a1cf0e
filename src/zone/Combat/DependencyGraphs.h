// Which stats are computed anew when a property changes: "inner" within the object, "child"
// from the object's children. Objects of a kind share one graph, and their formulas record
// nothing, so a change of an input that no graph names has no effect until a named one changes.
#pragma once

#include "data/IES/DependencyGraph.h"

namespace IES {
class IESObject;
}

namespace ZoneServerLib::Kv7::CP::DependencyGraphs {

using Graph = IES::DependentsByName;

const Graph& CollectingResource_inner();
const Graph& CollectingResource_child();
const Graph& Npc_inner();
const Graph& Npc_child();
const Graph& Npc_Skill_inner();
const Graph& PC_inner();
const Graph& PC_child();
const Graph& PC_Item_inner();
const Graph& PC_Skill_inner();

// Call it once the object's formulas are bound.
void Install(IES::IESObject& ies, const Graph& inner);
void Install(IES::IESObject& ies, const Graph& inner, const Graph& child);

}  // namespace ZoneServerLib::Kv7::CP::DependencyGraphs
