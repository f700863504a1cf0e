// The furniture of the family's house, and the partners that live there.
#pragma once

#include "base/Event.h"

namespace ClientLib::Family {

class FurnitureInventory {};

class BarrackPartnerContainer {
 public:
  base::Event<> OnChanged;
};

}  // namespace ClientLib::Family
