#include "frontend/assets/ZoneGround.h"

#include "base/Format.h"
#include "client/Session/Globals.h"
#include "engine/Drawing/Grounds.h"
#include "frontend/assets/ZoneData.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"

using engine::Vector3;

std::vector<Vector3> TrianglesOf(const PathFinder::NavInfo& zone) {
  std::vector<Vector3> triangles;
  if (!zone.navMeshQuery) return triangles;
  for (const Meshwalk::Face& face : zone.navMeshQuery->NavMesh->Faces()) {
    const auto corner = [&](int i) {
      const auto& p = face.Corners[i];
      return Vector3{static_cast<float>(p.X), static_cast<float>(p.Y), static_cast<float>(p.Z)};
    };
    for (int i = 2; i < face.CornerCount; ++i) triangles.insert(triangles.end(), {corner(0), corner(i - 1), corner(i)});
  }
  return triangles;
}

namespace {

std::vector<Vector3> WalkableIn(std::string_view scene) {
  const Str file = ClientLib::Globals::GetDataPath(Format("shared_client_zone/zone_navmesh/{0}.bytes", scene));
  PathFinder::NavInfo zone;
  return ZoneData::HasGround(scene) && zone.Initialize(file, 512) ? TrianglesOf(zone) : std::vector<Vector3>();
}
[[maybe_unused]] const bool isSet = (engine::WalkableIn = WalkableIn, true);

}  // namespace
