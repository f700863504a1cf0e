/*
 * Turns angle properties into direction vectors by rotating the +X unit vector, and copies
 * properties from a row or a live object into a writable target.
 */
#include "zone/Contracts/MoreLinq.h"

#include "data/IES/IESClass.h"
#include "foundation/Util/Vec2.h"

namespace ZoneServerLib::MoreLinq {

Vec2 GetDir(const IPropertyView& ies, IES::Key key) { return Vec2::right.RotateAngle(ies.Get(key)); }

Vec2 GetDirOrDefault(const IPropertyView& ies, IES::Key key) {
  const IESProperty angle = ies.GetPropertyOrEmpty(key);
  // A numeric 0 still gives +X; only a value that is no number gives the zero vector.
  return angle.IsNumber() ? Vec2::right.RotateAngle(angle.Get()) : Vec2::zero;
}

void CopyPropertiesFrom(IES::IPropertyWrite& to, const IESClass& cls, const Func<bool(std::string_view)>& fSelector) {
  for (auto [name, value] : cls.Properties())
    if (fSelector(name)) to.Set(name, value);
}

void CopyPropertiesFrom(IES::IPropertyWrite& to, const IPropertyView& props) {
  for (auto& [name, value] : props.GetEnumerator()) to.Set(name, value);
}

}  // namespace ZoneServerLib::MoreLinq
