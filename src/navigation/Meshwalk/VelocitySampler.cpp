/*
 * Picks a velocity by giving each candidate a penalty and keeping the cheapest. Begin sets the
 * mover and empties the circles, AddCircle stores others relative to that mover, and a Sample
 * method then feeds Try, so the calls must come in this order. Try keeps its result in best_ and
 * bestPenalty_, which have to be reset before each round. Without circles or speed the samplers
 * return the desired velocity, so Try never divides by zero.
 */
#include "navigation/Meshwalk/VelocitySampler.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "navigation/Meshwalk/Ground.h"

namespace Meshwalk::Crowds {

using namespace Geometry;

namespace {

// How far the middle of the samples moves from standing (0) to the desired velocity (1).
constexpr double VelBias = 0.4f;
constexpr double WeightDesVel = 2, WeightCurVel = 0.75, WeightSide = 0.75, WeightToi = 2.5;
constexpr double HorizTime = 2.5;  // seconds looked ahead
constexpr int GridSize = 33;
constexpr int AdaptiveDivs = 7, AdaptiveRings = 2, AdaptiveDepth = 5;

constexpr double Dot2D(const Vector3& a, const Vector3& b) { return a.X * b.X + a.Z * b.Z; }

}  // namespace

void VelocitySampler::Begin(const Mover& mover) {
  mover_ = mover;
  circles_.clear();
}

void VelocitySampler::AddCircle(const Vector3& position, double radius, const Vector3& velocity, const Vector3& desiredVelocity) {
  Vector3 offset = position - mover_.Position;
  offset.Y = 0;
  // Two agents on the same spot have no direction between them; X is taken, as dividing by 0 would
  // give NaN.
  const double distance = offset.Length();
  const Vector3 ahead = distance > 0 ? offset * (1 / distance) : Vector3{1, 0, 0};
  // Seen from the other agent both vectors are reversed and the product is the same, so a pair
  // chooses matching sides. The tolerance settles an exact head-on meeting as 1.
  const double side = Cross2D(ahead, desiredVelocity - mover_.DesiredVelocity) > -0.01 ? 1 : -1;
  circles_.push_back({offset, ahead, Vector3{-ahead.Z, 0, ahead.X} * side, velocity, radius + mover_.Radius});
}

void VelocitySampler::Try(const Vector3& velocity) {
  double penalty =
      (WeightDesVel * Distance2D(velocity, mover_.DesiredVelocity) + WeightCurVel * Distance2D(velocity, mover_.Velocity)) / mover_.Speed;
  double side = 0, impact = HorizTime;
  for (const Circle& circle : circles_) {
    if (penalty >= bestPenalty_) return;
    // Both are expected to do half of the avoiding.
    const Vector3 relative = velocity * 2 - mover_.Velocity - circle.Velocity;
    side += std::clamp(std::min(Dot2D(circle.Ahead, relative) * 0.5 + 0.5, Dot2D(circle.Sideways, relative) * 2), 0.0, 1.0);

    // When the mover's centre enters the circle of both radii, and leaves it.
    const double a = Dot2D(relative, relative), b = Dot2D(relative, circle.Offset);
    // Negative while the circles overlap. With offset 10, reach 2 and relative speed 4: a = 16, b
    // = 40, c = 96, root = 64, so it enters at 2 and leaves at 3.
    const double c = Dot2D(circle.Offset, circle.Offset) - circle.Reach * circle.Reach;
    const double root = b * b - a * c;
    if (a < 0.0001 || root < 0) continue;
    double enter = (b - std::sqrt(root)) / a;
    const double leave = (b + std::sqrt(root)) / a;
    if (enter < 0 && leave > 0) enter = -enter * 0.5;  // already in touch: out by the shorter way
    if (enter >= 0) impact = std::min(impact, enter);
  }
  // The last term runs from about 2.3 with no hit within HorizTime to 25 at once.
  penalty += WeightSide * side / static_cast<double>(circles_.size()) + WeightToi / (0.1 + impact / HorizTime);
  if (penalty < bestPenalty_) bestPenalty_ = penalty, best_ = velocity;
}

Vector3 VelocitySampler::SampleGrid() {
  if (circles_.empty() || mover_.Speed <= 0) return mover_.DesiredVelocity;
  best_ = {};
  bestPenalty_ = std::numeric_limits<double>::max();
  const Vector3 middle = mover_.DesiredVelocity * VelBias;
  // For speed 4 a cell is 0.15, and 16 cells reach 2.4 from the middle: from 1.6 just up to a
  // desired 4.
  const double cell = mover_.Speed * 2 * (1 - VelBias) / (GridSize - 1);
  for (int j = 0; j < GridSize; ++j) {
    for (int i = 0; i < GridSize; ++i) {
      constexpr int kHalf = GridSize / 2;
      const Vector3 velocity{middle.X + (i - kHalf) * cell, 0, middle.Z + (j - kHalf) * cell};
      if (velocity.Length() <= mover_.Speed + cell / 2) Try(velocity);
    }
  }
  return best_;
}

Vector3 VelocitySampler::SampleAdaptive() {
  if (circles_.empty() || mover_.Speed <= 0) return mover_.DesiredVelocity;
  Vector3 middle = mover_.DesiredVelocity * VelBias;
  double radius = mover_.Speed * (1 - VelBias);
  const double ahead = std::atan2(mover_.DesiredVelocity.Z, mover_.DesiredVelocity.X), step = 2 * std::numbers::pi / AdaptiveDivs;
  // The radius falls from 0.6 to 0.0375 of the speed, the grid's cell, with at most 75 tries.
  for (int depth = 0; depth < AdaptiveDepth; ++depth, radius /= 2) {
    best_ = {};
    bestPenalty_ = std::numeric_limits<double>::max();
    Try(middle);
    for (int ring = 0; ring < AdaptiveRings; ++ring) {
      const double r = radius * (AdaptiveRings - ring) / AdaptiveRings;
      for (int i = 0; i < AdaptiveDivs; ++i) {
        // The inner ring is turned by half a step, to fill the outer one's gaps.
        const double angle = ahead + (i + ring * 0.5) * step;
        const Vector3 velocity = middle + Vector3{std::cos(angle), 0, std::sin(angle)} * r;
        if (velocity.Length() <= mover_.Speed + 0.001) Try(velocity);
      }
    }
    middle = best_;
  }
  return middle;
}

}  // namespace Meshwalk::Crowds
