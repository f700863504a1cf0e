// The ground of zones whose scenes no bundle has: what one can walk on there.
#pragma once

#include <vector>

#include "engine/Math.h"

namespace PathFinder {
class NavInfo;
}

std::vector<engine::Vector3> TrianglesOf(const PathFinder::NavInfo& zone);
