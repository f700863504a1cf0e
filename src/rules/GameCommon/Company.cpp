#include "rules/GameCommon/Company.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace GameCommon {

using Util::Vec2;

static constexpr double kRoom = 1.3;       // between the middles of two bodies
static constexpr double kTalkReach = 3.5;  // between the leader and a host
// On the ground. Whoever stands farther in front hides only feet; farther behind his name, which stands at his feet, is off the other's
// head.
static const Vec2 kToCamera{-0.707, 0.707};
static constexpr double kInFront = 1.4, kBehind = 1.5;

static double DistanceToLine(Vec2 place, Vec2 start, Vec2 end) {
  const Vec2 line = end - start;
  const double length = line.sqrMagnitude(), share = length > 0 ? std::clamp((place - start) * line / length, 0.0, 1.0) : 0;
  return place.DistanceTo(start + line * share);
}

// From whoever has to be seen.
static double DistanceToView(Vec2 place, Vec2 person) {
  return DistanceToLine(place, person - kToCamera * kBehind, person + kToCamera * kInFront);
}

bool Company::Hides(Vec2 place, double width, Vec2 person) {
  constexpr double kFar = 5;  // so far in front of somebody even a giant's head is below his feet
  return DistanceToLine(place, person, person + kToCamera * kFar) < width;
}

std::optional<Vec2> Company::AsideOf(Vec2 leader, Vec2 way, Vec2 place, double room) {
  constexpr double kPassed = -0.3, kFar = 4;
  const Vec2 from = place - leader;
  const double ahead = from * way, side = way ^ from, distance = std::abs(side);
  if (ahead < kPassed || ahead > kFar || distance > room) return std::nullopt;
  return place + Vec2(-way.Y, way.X) * ((side < 0 ? -1 : 1) * std::max(0.0, kRoom - distance));
}

double Company::Shortage(Vec2 place) const {
  double room = DistanceToView(place, Leader);
  for (const Person& person : People) {
    if (!person.IsHost || person.Place.DistanceTo(Leader) > kTalkReach) {
      room = std::min(room, place.DistanceTo(person.Place));
      continue;
    }
    room = std::min({room, DistanceToView(place, person.Place), DistanceToLine(place, Leader, person.Place)});
  }
  return std::max(0.0, kRoom - room);
}

Vec2 Company::PlaceNear(Vec2 wanted, const Func<bool(Vec2)>& isGround) const {
  constexpr double kRings[] = {1.6, 2.2, 2.8, 3.4}, kShortageWeight = 10;
  constexpr int kPlaces = 16;
  Vec2 best = wanted;
  double least = isGround(wanted) ? Shortage(wanted) * kShortageWeight : std::numeric_limits<double>::max();
  for (const double ring : kRings) {
    for (int i = 0; i < kPlaces && least > 0; ++i) {
      const Vec2 place = Leader + Vec2(0, ring).RotateAngle(i * 360.0 / kPlaces);
      const double cost = Shortage(place) * kShortageWeight + place.DistanceTo(wanted);
      if (cost < least && isGround(place)) least = cost, best = place;
    }
  }
  return best;
}

}  // namespace GameCommon
