/*
 * Answers position, distance and line-of-movement questions on one navigation mesh and runs the
 * crowd that moves over it. Initialize sets up navMeshQuery and crowd for the same mesh, and Exit
 * lets go of both. Points are converted to the mesh's vectors, and those without a known polygon
 * are first placed through FindNearest, which fails while there is no query. Failures are mostly
 * logged and come back as false, kFar, 0 or null.
 */
#include "navigation/PathFinder/NavInfo.h"

#include <limits>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/Crowd.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavMeshManager.h"
#include "navigation/PathFinder/PathAgent.h"

namespace PathFinder {

using Helper::ToVec3, Helper::ToVector3;
using Meshwalk::Geometry::Vector3;
using Meshwalk::Pathfinding::NavPoint, Meshwalk::Pathfinding::PolyId;

namespace {

constexpr double maxAgentRadius = 5, maxHeight = 50000;
// kAtPoint has no width, so it finds only what lies above or below the point; kAround also looks 5
// to the sides. Positions made from a Util::Vec2 have height 0, so the range has to be tall enough
// to reach the ground from there.
constexpr Vector3 kAtPoint{0, maxHeight, 0}, kAround{5, maxHeight, 5};
// Stands for a distance that can't be had. As the largest finite double it loses any comparison
// for the shortest way.
constexpr double kFar = std::numeric_limits<double>::max();

NavigationPoint ToNavigationPoint(const NavPoint& point) { return {ToVec3(point.Position), point.Polygon.Id}; }

void WarnOfPlace(std::string_view caller, const auto& center) {
  Logger::Log::Warn("PathFinder", "Invalid Polygon in {0}, center is {1} ", caller, center);
}

}  // namespace

NavInfo::NavInfo() = default;
NavInfo::~NavInfo() = default;

bool NavInfo::Initialize(const Str& fileName, int32_t maxFieldObjectCount) {
  if (fileName.empty()) {
    Logger::Log::Fatal("NavInfo", "File located at path \"{0}\" was not found.", fileName);
    return false;
  }
  // Covers the other Initialize as well, so an exception while the crowd is built also ends in
  // false.
  try {
    navMeshQuery = NavMeshManager::Load(fileName);
    return Initialize(navMeshQuery->NavMesh, maxFieldObjectCount);
  } catch (const std::exception& error) {
    Logger::Log::Fatal("NavInfo", "NavInfo Initialize is fail. {0}", error.what());
    return false;
  }
}

bool NavInfo::Initialize(std::shared_ptr<const Meshwalk::TiledNavMesh> navMesh, int32_t maxFieldObjectCount) {
  if (!navMesh) {
    Logger::Log::Fatal("NavInfo", "input was null");
    navMeshQuery = nullptr;
    return false;
  }
  // Turns the origin into what must be added to reach 0: an origin of -512 gives 512. The Y here
  // is the mesh's Z, and the sizes are those of a single tile.
  XOffset = -ToInt(navMesh->origin.X);
  YOffset = -ToInt(navMesh->origin.Z);
  Width = ToInt(navMesh->tileWidth);
  Height = ToInt(navMesh->tileHeight);
  // The query that Load has just made belongs to this mesh and is kept, while one for another mesh
  // is replaced. The crowd is made anew each time, so agents of an earlier one don't carry over.
  if (!navMeshQuery || navMeshQuery->NavMesh != navMesh) navMeshQuery = Ref<Meshwalk::NavMeshQuery>::New(navMesh, navMesh->maxPolys);
  crowd = Ref<Meshwalk::Crowds::Crowd>::New(maxFieldObjectCount, maxAgentRadius, navMesh);
  return true;
}

void NavInfo::Update(double deltatime_sec) {
  // The clock behind it can be set back.
  if (crowd && deltatime_sec >= 0) crowd->Update(deltatime_sec);
}

void NavInfo::Exit() {
  navMeshQuery = nullptr;
  crowd = nullptr;
}

// As this is false without a query, callers may use navMeshQuery once it has succeeded.
bool NavInfo::FindNearest(const Vector3& center, const Vector3& extents, NavPoint& nearest) const {
  return navMeshQuery && navMeshQuery->FindNearestPolyWithOutY(center, extents, nearest);
}

bool NavInfo::IsWalkableAt(Util::Vec2 pos) const {
  // About 0.032 in length. It allows for rounding when the nearest point is computed, so that a
  // point on the mesh isn't taken for one beside it.
  constexpr double kTolerance = 0.001;  // squared
  NavPoint nearest;
  return FindNearest(ToVector3(pos), kAtPoint, nearest) && DistanceSquared2D(ToVector3(pos), nearest.Position) <= kTolerance;
}

// Looks at the point itself first and around it only if that fails, so a point on the mesh isn't
// moved sideways. Each failed try logs a warning, even if the second then succeeds. If both fail,
// nearest is the point as given.
bool NavInfo::CalcNearNavPoint(const NavigationPoint& centerPos, NavigationPoint& nearest, bool suppressWarning) const {
  const Vector3 center = ToVector3(centerPos.Point);
  NavPoint found;
  for (const Vector3& extents : {kAtPoint, kAround}) {
    if (FindNearest(center, extents, found)) {
      nearest = ToNavigationPoint(found);
      return true;
    }
    if (!suppressWarning) WarnOfPlace("CalcNearNavPoint", centerPos);
  }
  nearest = centerPos;
  return false;
}

// Looks only above and below the point. One slightly beside the mesh, which CalcNearNavPoint could
// still move onto it, fails here and is handed back unchanged.
bool NavInfo::CalcNearNavPointUnsafe(const NavigationPoint& centerPos, NavigationPoint& nearest, bool suppressWarning) const {
  NavPoint found;
  const bool isFound = FindNearest(ToVector3(centerPos.Point), kAtPoint, found);
  if (!isFound && !suppressWarning) WarnOfPlace("CalcNearNavPointUnsafe", centerPos);
  nearest = isFound ? ToNavigationPoint(found) : centerPos;
  return isFound;
}

bool NavInfo::CheckOffMeshPoint(const NavigationPoint& centerPos) const {
  NavPoint nearest;
  return FindNearest(ToVector3(centerPos.Point), kAround, nearest) && navMeshQuery->NavMesh->CheckOffMeshLink(nearest.Polygon);
}

bool NavInfo::FindRandomPointAroundCircle(const NavigationPoint& centerPos, double radius, NavigationPoint& resultPos,
                                          bool suppressWarning) const {
  constexpr double kLarge = 50;
  NavigationPoint center = centerPos;
  // An id can also come from a mesh that was replaced since.
  const bool isPlaced = navMeshQuery && navMeshQuery->NavMesh->IsValidPolyRef(PolyId(center.PolyId));
  if (!isPlaced && !CalcNearNavPointUnsafe(centerPos, center)) {
    if (!suppressWarning) WarnOfPlace("FindRandomPointAroundCircle", centerPos.Point2D());
    resultPos = centerPos;
    return false;
  }
  if (radius > kLarge) Logger::Log::Warn("PathFinder", "FindRandomPointAroundCircle radius({0}) is too large", radius);
  // The query exists here: without one, isPlaced is false and the lookup above fails too. A radius
  // of 0 or less gives the centre itself.
  if (radius > 0)
    center = ToNavigationPoint(navMeshQuery->FindRandomPointAroundCircleOVK({PolyId(center.PolyId), ToVector3(center.Point)}, radius));
  resultPos = center;
  return true;
}

void NavInfo::FindRandomPoint(NavigationPoint& randomPointInNavMesh) const {
  randomPointInNavMesh = ToNavigationPoint(navMeshQuery->FindRandomPoint());
}

// The overloads place one end each: the start here, the destination in the next, and the last one
// asks the query. An end that can't be placed gives kFar.
double NavInfo::GetPathDistance(Util::Vec2 start, Util::Vec2 dest) const {
  NavPoint from;
  if (FindNearest(ToVector3(start), kAtPoint, from)) return GetPathDistance(from, dest);
  Logger::Log::Error("GetPathDistance", "Invalid Start Position({0})", start);
  return kFar;
}

double NavInfo::GetPathDistance(const NavPoint& startpt, Util::Vec2 dest) const {
  NavPoint to;
  if (FindNearest(ToVector3(dest), kAtPoint, to)) return GetPathDistance(startpt, to);
  Logger::Log::Error("GetPathDistance", "Invalid Dest Position({0})", dest);
  return kFar;
}

double NavInfo::GetPathDistance(const NavPoint& start, const NavPoint& dest) const {
  return navMeshQuery ? navMeshQuery->GetPathDistance(start, dest) : kFar;
}

// The share of the straight way that is free, from 0 to 1: a hit at 0.25 gives 0.25, and one
// beyond the end, above 1, gives 1. It is 0 as well if the ray can't be cast.
double NavInfo::SafetyDirectMove(Util::Vec2 startPos, Util::Vec2 endPos) const {
  NavigationPoint start;
  CalcNearNavPoint({startPos, 0}, start);
  Meshwalk::RaycastHit hit;
  if (!navMeshQuery || !navMeshQuery->Raycast({PolyId(start.PolyId), ToVector3(start.Point)}, ToVector3(endPos), {}, hit)) return 0;
  return hit.t > 1 ? 1 : hit.t;
}

Ref<PathAgent> NavInfo::CreatePathAgent(const NavigationPoint& pos, const Meshwalk::Crowds::AgentParams& param) {
  NavigationPoint place = pos;
  if (pos.HasInvalidPolyId() && !CalcNearNavPoint(pos, place))
    Logger::Log::Fatal("PathFinder", "Invalid startpos in {0} ctor pos: {1}", "PathAgent", pos);
  // A missing crowd counts as a refused agent, so both end in the same error and null. The agent
  // made below is given a reference to this NavInfo along with its index in the crowd.
  const int32_t agent = crowd ? crowd->AddAgent(ToVector3(place.Point), param, PolyId(place.PolyId)) : -1;
  if (agent >= 0) return Ref<PathAgent>::New(Ref<NavInfo>(this), agent);
  Logger::Log::Error("PathFinder", "Unable To Add Agent");
  return nullptr;
}

// The ranges follow from the radius: 12 * 0.6 = 7.2 for others nearby and 30 * 0.6 = 18 for the
// path. The acceleration is so high that MaxSpeed is reached practically at once.
Meshwalk::Crowds::AgentParams NavInfo::GetDefaultAgentParam() {
  Meshwalk::Crowds::AgentParams param;
  param.Radius = 0.6f;
  param.Height = 2;
  param.MaxAcceleration = 99999;
  param.MaxSpeed = 35;
  param.iterationLimit = 500;
  param.CollisionQueryRange = 12 * param.Radius;
  param.PathOptimizationRange = 30 * param.Radius;
  return param;
}

// Goes to the present crowd only. Without one it is dropped, and after another Initialize it has
// to be added again.
void NavInfo::AddExternalObstacleCircle(int32_t handle, Util::Vec2 pos, double radius) {
  if (crowd) crowd->AddExternalObstacleCircle(handle, ToVector3(pos), radius);
}

}  // namespace PathFinder
