/*
 * Builds conditions as closures over their arguments, so that a selector can be kept, nested in
 * And or Or, and asked later about one object at a time.
 */
#include "zone/Objects/FOSelector.h"

#include "foundation/Util/AreaDefiner.h"
#include "rules/GameCommon/Battle.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::FOSelector {

IFOSelector And(const Seq<IFOSelector>& selectors) {
  return [selectors](FieldObject& fo) {
    // Tested when the selector is asked, so building one from an empty list does not throw yet.
    if (selectors.empty()) throw InvalidOperationError("Sequence contains no elements");
    bool isSelected = true;
    for (const auto& selector : selectors) isSelected &= selector(fo);
    return isSelected;
  };
}

IFOSelector Or(const Seq<IFOSelector>& selectors) {
  return [selectors](FieldObject& fo) {
    for (const auto& selector : selectors)
      if (selector(fo)) return true;
    // An empty list selects nothing.
    return false;
  };
}

IFOSelector Areal(const Ref<Util::AreaDefiner>& area, const base::Func<Vec2(FieldObject&)>& posSelector) {
  // Without a posSelector the object's own position counts, read anew at each call.
  return [area, posSelector](FieldObject& fo) { return area->Intersects(posSelector ? posSelector(fo) : fo.Position()); };
}

IFOSelector Skill(Vec2 myPos, Vec2 targetPos, double targetRadius, int32_t attackId) {
  return [=](FieldObject&) { return GameCommon::Battle::IsInAreaOfSkill(myPos, targetPos, targetRadius, attackId); };
}

IFOSelector Tag(const Seq<Str>& tags) {
  return [tags](FieldObject& fo) {
    for (const Str& tag : tags)
      if (!fo.HasTag(tag)) return false;
    // An empty tag list accepts every object.
    return true;
  };
}

IFOSelector Func(const IFOSelector& selector) { return selector; }

}  // namespace ZoneServerLib::FOSelector
