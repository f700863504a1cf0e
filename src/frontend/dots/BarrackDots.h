// New dots of the family's house: packages of the furniture shop that the player hasn't looked at yet. The house's main window owns the
// tree, binds its buttons ("Menu", "shop") and tabs ("Menu", "shop", "Package"), and updates it in each frame.
#pragma once

#include "base/Event.h"
#include "frontend/dots/Tree.h"

class BarrackNewDotTree : public Dots::Tree {
 public:
  BarrackNewDotTree();
  ~BarrackNewDotTree();
  // From the tables, as they are now.
  void Init();

 private:
  Subscription invalidate_;
};

// Null outside of the house.
Ptr<BarrackNewDotTree> BarrackDots();
