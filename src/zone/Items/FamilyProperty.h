// The family's properties.
#pragma once

#include "zone/Contracts/IFamilyProperty.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FamilyProperty : public FOComponent, public IFamilyProperty {
 public:
  Ptr<IESObject> IES() const { return {}; }
  Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
};

}  // namespace ZoneServerLib::Components::Family
