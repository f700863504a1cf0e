// Names of mesh polygons and points on them. An id is good for one mesh only; its
// tile's salt tells stale ids apart.
#pragma once

#include <cstdint>
#include <functional>

#include "base/Fields.h"
#include "navigation/Meshwalk/Vector3.h"

namespace Meshwalk::Pathfinding {

struct PolyId {
  int32_t Id = 0;

  static const PolyId Null;

  constexpr PolyId() noexcept = default;
  constexpr explicit PolyId(int32_t id) noexcept : Id(id) {}

  constexpr bool IsNull() const noexcept { return Id == 0; }
  friend constexpr bool operator==(PolyId a, PolyId b) noexcept = default;
  FIELDS(Id)
};

inline constexpr PolyId PolyId::Null;

struct NavPoint {
  PolyId Polygon;
  Geometry::Vector3 Position;

  static const NavPoint Null;

  friend constexpr bool operator==(const NavPoint& a, const NavPoint& b) noexcept = default;
};

inline constexpr NavPoint NavPoint::Null;

}  // namespace Meshwalk::Pathfinding

template <>
struct std::hash<Meshwalk::Pathfinding::PolyId> {
  size_t operator()(Meshwalk::Pathfinding::PolyId id) const noexcept { return id.Id; }
};
