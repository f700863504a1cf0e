// An NPC's behaviour tree.
#pragma once

#include "base/Sym.h"
#include "zone/Contracts/IBTHost.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::AI::Component {

class FocBTHost : public FOComponent, public IBTHost {
 public:
  void FOInitialized() {}
  void SetBehavior(std::string_view fileName) {}
  // The tree remembers who began.
  void StartBattle(int32_t handle) {}
  // A number that the tree's tasks read.
  void SetDataTable(Sym key, double value) {}
};

}  // namespace ZoneServerLib::AI::Component
