// Names and explanations of nodes for editors. Those of tasks are in their TaskFunction.
#pragma once

#include <span>

#include "behavior/BehaviorTree/BTNode.h"
#include "behavior/BehaviorTree/TaskLibrary.h"

namespace BehaviorTree {

namespace BTReflection {
std::span<const NodeKind> GetCompositeTypes();
std::span<const NodeKind> GetDecoratorTypes();
std::span<const NodeKind> GetLeafTypes();
const BTDisplayAttribute& GetDisplay(NodeKind kind);
}  // namespace BTReflection

namespace BTCosmetic {
Str GetDisplayNameOf(const BTNode& node);  // Wait(3) by 2.5
inline Str GetDisplayNameOf(NodeKind kind) { return BTReflection::GetDisplay(kind).Label; }
// Absent for a task that is unbound or says nothing about itself.
Str GetExplanationOf(const BTNode& node);
inline Str GetExplanationOf(NodeKind kind) { return BTReflection::GetDisplay(kind).Explanation; }
}  // namespace BTCosmetic

}  // namespace BehaviorTree
