// Between the system's vectors and those of the mesh. A place on the ground plane is
// (x, z) of the scene.
#pragma once

#include "foundation/Util/Vec3.h"
#include "navigation/Meshwalk/Vector3.h"

namespace PathFinder::Helper {

constexpr Meshwalk::Geometry::Vector3 ToVector3(Util::Vec3 v) noexcept { return {v.X, v.Y, v.Z}; }
constexpr Meshwalk::Geometry::Vector3 ToVector3(Util::Vec2 v) noexcept { return {v.X, 0, v.Y}; }
constexpr Util::Vec3 ToVec3(const Meshwalk::Geometry::Vector3& v) noexcept { return {v.X, v.Y, v.Z}; }
constexpr Util::Vec2 ToVec2(const Meshwalk::Geometry::Vector3& v) noexcept { return {v.X, v.Z}; }

}  // namespace PathFinder::Helper
