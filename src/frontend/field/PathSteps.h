// Where marks of a way stand: on the ground and on maps.
#pragma once

#include <vector>

#include "engine/Math.h"

namespace PathFinder {
struct FindStraightPathParam;
}

struct PathStep {
  engine::Vector3 Place, Way;  // the latter is 1 long
};
// A step every `interval` metres, from the way's first corner on.
std::vector<PathStep> StepsAlong(const PathFinder::FindStraightPathParam& path, float interval);
