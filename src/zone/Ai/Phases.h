// The phases of a boss. One row of "BehaviorTreeSet" is one phase: it names the tree, and its
// columns stand on the blackboard for the tree's tasks as long as the phase lasts.
#pragma once

#include "base/OrderedMap.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Objects/FieldObject.h"

namespace BehaviorLib::BehaviorLibrary {

extern const Sym kPhase;
inline Str PhaseOf(FieldObject& npc) { return npc.GetStringOrDefault(kPhase); }

// Properties that each phase has for itself. The names are made once.
class PhaseKeys {
 public:
  explicit PhaseKeys(std::string_view suffix) : suffix_(suffix) {}
  Sym operator[](const Str& phase);

 private:
  const std::string_view suffix_;
  base::OrderedMap<Str, Sym> keys_;
};

}  // namespace BehaviorLib::BehaviorLibrary
