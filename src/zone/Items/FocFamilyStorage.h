// The family's storage.
#pragma once

#include <utility>

#include "base/Seq.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyStorage : public FOComponent {
 public:
  // What the family shows to visitors, by slot.
  Seq<std::pair<int32_t, Ptr<IStorageItemInstance>>> GetDisplaySlots() { return {}; }
};

}  // namespace ZoneServerLib::Components::Family
