// Conditions on field objects that combine.
#pragma once

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

using IFOSelector = Func<bool(FieldObject&)>;

namespace FOSelector {

// Asks all selectors, even after one was false. There must be one.
IFOSelector And(const Seq<IFOSelector>& selectors);
// Asks until one is true.
IFOSelector Or(const Seq<IFOSelector>& selectors);
// Whether the object's position, or another point of it, lies in the area.
IFOSelector Areal(const Ref<Util::AreaDefiner>& area, const Func<Vec2(FieldObject&)>& posSelector = {});
// Whether the skill would hit that target; the same for every object.
IFOSelector Skill(Vec2 myPos, Vec2 targetPos, double targetRadius, int32_t attackId);
// Whether the object has all of the tags.
IFOSelector Tag(const Seq<Str>& tags);
// Whatever the function answers.
IFOSelector Func(const IFOSelector& selector);

}  // namespace FOSelector

}  // namespace ZoneServerLib
