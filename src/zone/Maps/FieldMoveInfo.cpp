/*
 * Spreads objects by trying 32 places of a hexagonal packing around the wanted point and returning
 * the first one that is free.
 */
#include "zone/Maps/FieldMoveInfo.h"

#include <algorithm>

#include "foundation/Util/MATH.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

Vec2 FieldMoveInfo::GetNearestPossibleDest(Vec2 destination) const {
  constexpr uint32_t kPlaces = 32;
  constexpr double kRadius = 0.7;
  for (uint32_t i = 0; i < kPlaces; ++i) {
    const Vec2 place = destination + Util::MATH::ToVec2(Util::MATH::GetHexagonalCirclePackLocation(kRadius, i));
    // Squared distances are compared, so a place closer than 1 unit to an active destination is
    // taken.
    const auto isNear = [&](const auto& dest) { return dest.second.SqrDistanceTo(place) < 1; };
    if (map_.IsWalkableAt(place) && std::none_of(CurrentlyActiveDests.begin(), CurrentlyActiveDests.end(), isNear) &&
        !map_.GetOccupyingObjectAt(place))
      return place;
  }
  return destination;
}

}  // namespace ZoneServerLib
