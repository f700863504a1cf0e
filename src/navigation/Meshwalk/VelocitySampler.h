// Chooses the velocity by which an agent gets past others: tries many around the one that
// it wants, and takes the best of them.
#pragma once

#include <vector>

#include "navigation/Meshwalk/Vector3.h"

namespace Meshwalk::Crowds {

class VelocitySampler {
 public:
  using Vector3 = Geometry::Vector3;

  // The agent whose velocity is chosen; all fields must be set.
  struct Mover {
    Vector3 Position, Velocity, DesiredVelocity;
    double Radius, Speed;
  };

  void Begin(const Mover& mover);
  // Somebody in the way.
  void AddCircle(const Vector3& position, double radius, const Vector3& velocity, const Vector3& desiredVelocity);

  // Over a grid, or in rings that close in on the best so far: fewer tries, less exact.
  Vector3 SampleGrid();
  Vector3 SampleAdaptive();

 private:
  struct Circle {
    Vector3 Offset;           // from the mover
    Vector3 Ahead, Sideways;  // towards it, and across on the side to keep off
    Vector3 Velocity;
    double Reach;  // both radii
  };

  void Try(const Vector3& velocity);

  Mover mover_{};
  std::vector<Circle> circles_;
  Vector3 best_;
  double bestPenalty_ = 0;
};

}  // namespace Meshwalk::Crowds
