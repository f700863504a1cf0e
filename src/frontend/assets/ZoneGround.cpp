#include "frontend/assets/ZoneGround.h"

#include "base/Format.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Drawing/Grounds.h"
#include "frontend/assets/ZoneData.h"
#include "frontend/shell/ZelkorUtil.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"

using engine::Quaternion, engine::Vector3, ZelkorUtil::ToVector3;
using namespace IES::IESTableManager;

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

// Adds what the map's table has there and needs room, such as a pond.
void AddClearings(const Str& zone, std::vector<engine::Clearing>& clearings) {
  for (const auto& row : GetByCategory(zone, "StaticNpc")) {
    const auto thing = GetClass("StaticNpc", row->GetStringOrDefault("SpawnClassName"));
    const auto radius = static_cast<float>(thing ? thing->GetOrDefault("Clearing") : 0);
    if (radius <= 0) continue;
    // Somebody has to stand on the ground for it, so what lies beside the ground is held by who stands there.
    const auto preset = GetClass("ActorPresetList", thing->GetStringOrDefault("ActorPreset"));
    const Vector3 beside = preset ? ToVector3(IES::GetVec3(*preset, "Attach0Pos")) : Vector3();
    const auto names = IES::GetStringArray(*row, "AnchorList");
    for (const auto& anchor : GetByCategory(zone, "Anchor")) {
      if (!names.Contains(anchor->Group())) continue;
      const auto turn = Quaternion::Euler(0, 90 + static_cast<float>(anchor->GetOrDefault("AnchorDir")), 0);
      clearings.push_back({ToVector3(IES::GetVec3(*anchor, "AnchorPos")) + turn * beside, radius});
    }
  }
}

std::vector<engine::Clearing> ClearingsOf(std::string_view scene) {
  std::vector<engine::Clearing> clearings;
  if (!Contains("Zone")) return clearings;  // a ground may be looked at without the game's tables
  for (const auto& zone : GetTable("Zone")->Rows())
    if (zone->GetStringOrDefault("Scene") == scene && Contains(zone->ClassName())) AddClearings(zone->ClassName(), clearings);
  return clearings;
}

engine::Land LandOf(std::string_view scene) {
  const Str file = ClientLib::Globals::GetDataPath(Format("shared_client_zone/zone_navmesh/{0}.bytes", scene));
  PathFinder::NavInfo zone;
  return ZoneData::HasGround(scene) && zone.Initialize(file, 512) ? engine::Land{TrianglesOf(zone), ClearingsOf(scene)} : engine::Land();
}
[[maybe_unused]] const bool isSet = (engine::LandOf = LandOf, true);

}  // namespace
