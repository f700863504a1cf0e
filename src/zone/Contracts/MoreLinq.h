// Lists without repetitions, and directions and properties of rows and live objects.
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "data/IES/IPropertyView.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::MoreLinq {

// The first item of each key.
template <class List, class KeyOf>
auto DistinctBy(const List& source, KeyOf keyOf) {
  using Item = std::remove_cvref_t<decltype(*source.begin())>;
  OrderedSet<std::decay_t<decltype(keyOf(*source.begin()))>> seen;
  Seq<Item> result{empty};
  for (const Item& item : source)
    if (seen.Add(keyOf(item))) result.Add(item);
  return result;
}

// The direction that a property holds in degrees, clockwise from +X.
Vec2 GetDir(const IPropertyView& ies, IES::Key key);
// Zero if the property is no number.
Vec2 GetDirOrDefault(const IPropertyView& ies, IES::Key key);

// Copies the row's own properties whose names `fSelector` accepts.
void CopyPropertiesFrom(IES::IPropertyWrite& to, const IESClass& cls, const Func<bool(std::string_view)>& fSelector);
void CopyPropertiesFrom(IES::IPropertyWrite& to, const IPropertyView& props);

}  // namespace ZoneServerLib::MoreLinq
