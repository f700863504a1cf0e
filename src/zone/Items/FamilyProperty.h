// The family's properties.
#pragma once

#include "base/Ref.h"
#include "zone/Contracts/IFamilyProperty.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FamilyProperty : public FOComponent, public IFamilyProperty {
 public:
  Ptr<IESObject> IES() const { return {}; }
  Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
  // Unlocks what the family may do from these levels on.
  void LevelUp(int32_t prev, int32_t next) {}
  // Through the service, unless it has that value already.
  void SetFamilyPropertyAsync(std::string_view key, int32_t value) {}
};

}  // namespace ZoneServerLib::Components::Family
