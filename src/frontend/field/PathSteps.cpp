/*
 * Walks along the corners of a way and sets down a step whenever another interval has been
 * covered, carrying what is left over across corners.
 */
#include "frontend/field/PathSteps.h"

#include "navigation/PathFinder/FindStraightPathParam.h"

std::vector<PathStep> StepsAlong(const PathFinder::FindStraightPathParam& path, float interval) {
  const auto corner = [&path](int32_t i) {
    const auto& p = path.pathVerts[static_cast<size_t>(i)];
    return engine::Vector3{static_cast<float>(p.X), static_cast<float>(p.Y), static_cast<float>(p.Z)};
  };
  std::vector<PathStep> steps;
  float rest = 0;  // of the way since the last one
  for (int32_t i = 1; i < path.numOfVerts; ++i) {
    const engine::Vector3 way = corner(i) - corner(i - 1);
    const float length = way.Length();
    // Two equal corners have no direction, and the next line would divide by zero.
    if (length <= 0) continue;
    const engine::Vector3 ahead = way * (1 / length);
    // With an interval of 1 and legs of 2.5 and 1, steps stand at 1 and 2, .5 is left over, and
    // the third stands .5 into the second leg.
    for (rest += length; rest >= interval;) {
      rest -= interval;
      steps.push_back({corner(i) - ahead * rest, ahead});
    }
  }
  return steps;
}
