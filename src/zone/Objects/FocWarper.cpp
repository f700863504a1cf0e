#include "zone/Objects/FocWarper.h"

#include "data/IES/IESObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

Vec2 FocWarper::DestPos() const { return GetVec3(*Parent(), "DestPos").XZ(); }
Vec2 FocWarper::DestDir() const { return Vec2(1, 0).RotateAngle(Parent()->GetOrDefault("DestDir")); }

void FocWarper::Click(FieldObject& sender) {
  // A gate has the class id of the zone to which it leads.
  if (const auto client = sender.Client()) client->MoveZone(Parent()->ClassId(), DestPos(), DestDir(), true, {}, EnterZoneType::Move);
}

}  // namespace ZoneServerLib
