// Ground of 200 x 200 with obstacles, some 7,000 triangles: as large as maps get.
#include <benchmark/benchmark.h>

#include "navigation/Meshwalk/Crowd.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"

using namespace PathFinder;
using Meshwalk::Pathfinding::NavPoint, Meshwalk::Pathfinding::PolyId;

namespace {

struct Map {
  Map() {
    Util::Random random(5);
    std::vector<Meshwalk::GroundRect> obstacles;
    for (int i = 0; i < 30; ++i) {
      const double x = random.Range(-95, 85), z = random.Range(-95, 85);
      obstacles.push_back({x, z, x + random.Range(2, 12), z + random.Range(2, 12)});
    }
    const auto mesh = Meshwalk::MakeGroundMesh({-100, -100, 100, 100}, obstacles);
    info->Initialize(mesh, NavInfo::MaxFieldObjectCount);
    for (int i = 0; i < 1000; ++i) {
      NavigationPoint& point = places.emplace_back();
      info->FindRandomPoint(point);
    }
    triangles = static_cast<double>(mesh->Faces().size());
  }

  const Ref<NavInfo> info = Ref<NavInfo>::New();
  std::vector<NavigationPoint> places;
  double triangles;
};

void IsWalkableAt(benchmark::State& state) {
  const Map map;
  Util::Random random(1);
  std::vector<Util::Vec2> points;
  for (int i = 0; i < 1000; ++i) points.emplace_back(random.Range(-100, 100), random.Range(-100, 100));
  size_t i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(map.info->IsWalkableAt(points[i++ % points.size()]));
  state.counters["triangles"] = map.triangles;
}
BENCHMARK(IsWalkableAt);

// A path looks at some 890 faces, at 60 ns each: 63 % of the time goes to their neighbours (distances, and branches that no
// processor foresees), 29 % to the heap of what is to be looked at, 3 % to the corners. Tried, and none gained more than 4 %: a heap
// of four branches, a place beside it for what comes next, compact lists, one list in place of two, prefetching.
void FindPathAndItsCorners(benchmark::State& state) {
  const Map map;
  FindStraightPathParam param;
  size_t i = 0;
  double corners = 0;
  for (auto _ : state) {
    const NavigationPoint &from = map.places[i++ % map.places.size()], &to = map.places[i % map.places.size()];
    const NavPoint start{PolyId(from.PolyId), {from.Point.X, from.Point.Y, from.Point.Z}};
    const NavPoint end{PolyId(to.PolyId), {to.Point.X, to.Point.Y, to.Point.Z}};
    param.Find(*map.info->navMeshQuery, start, end);
    corners += param.numOfVerts;
  }
  state.counters["corners"] = benchmark::Counter(corners, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FindPathAndItsCorners)->Unit(benchmark::kMicrosecond);

// Each walks to random places, one after the other.
void CrowdUpdate(benchmark::State& state) {
  const Map map;
  auto parameters = NavInfo::GetDefaultAgentParam();
  parameters.MaxSpeed = 3;
  parameters.UpdateFlags = static_cast<int32_t>(state.range(0));
  parameters.SeparationWeight = 2;
  std::vector<Ref<PathAgent>> agents;
  for (int i = 0; i < NavInfo::MaxFieldObjectCount; ++i) agents.push_back(map.info->CreatePathAgent(map.places[i], parameters));
  Util::Random random(1);
  for (auto _ : state) {
    state.PauseTiming();
    for (const auto& agent : agents)
      if (agent->IsStop()) agent->RequestMoveTarget(map.places[random.Next(1000)], "");
    state.ResumeTiming();
    map.info->Update(1.0 / 60);
  }
}
constexpr int32_t kSeparated = Meshwalk::Crowds::UpdateFlags::Separation | Meshwalk::Crowds::UpdateFlags::CollisionResponse;
BENCHMARK(CrowdUpdate)->ArgName("flags")->Arg(0)->Arg(kSeparated)->Unit(benchmark::kMicrosecond);

}  // namespace
