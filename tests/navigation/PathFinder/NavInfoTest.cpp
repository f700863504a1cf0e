#include <gtest/gtest.h>

#include <limits>

#include "base/Errors.h"
#include "base/Text.h"
#include "navigation/Meshwalk/Crowd.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/NavMeshManager.h"
#include "navigation/PathFinder/PathAgent.h"
#include "tests/support/LogLines.h"

using namespace PathFinder;
using Util::Vec2, Util::Vec3;

namespace {

constexpr double kFar = std::numeric_limits<double>::max();

// Ground from -20 to 20 at heights of 0, a wall along X = 0 below Z = 10.
class Ground : public testing::Test {
 protected:
  Ground() { EXPECT_TRUE(info->Initialize(mesh, 2)); }
  Ref<PathAgent> Create(Vec2 place) { return info->CreatePathAgent({place, 0}, NavInfo::GetDefaultAgentParam()); }
  NavigationPoint At(Vec2 place) {
    NavigationPoint point;
    EXPECT_TRUE(info->CalcNearNavPoint({place, 0}, point));
    return point;
  }

  LogLines log;
  const Meshwalk::GroundRect wall{-0.4, -20, 0.4, 9.4};
  const std::shared_ptr<const Meshwalk::TiledNavMesh> mesh = Meshwalk::MakeGroundMesh({-20, -20, 20, 20}, {&wall, 1});
  const Ref<NavInfo> info = Ref<NavInfo>::New();
};

TEST_F(Ground, KnowsItsExtent) {
  EXPECT_EQ(info->XOffset, 21);
  EXPECT_EQ(info->YOffset, 21);
  EXPECT_EQ(info->Width, 42);
  EXPECT_EQ(info->Height, 42);
  EXPECT_EQ(info->navMeshQuery->NavMesh, mesh);
}

TEST_F(Ground, TellsWhereOneCanWalk) {
  EXPECT_TRUE(info->IsWalkableAt(Vec3(5, 99, 5)));
  EXPECT_TRUE(info->IsWalkableAt(Vec2(20, 20)));
  EXPECT_TRUE(info->IsWalkableAt(Vec2(20.03, 5)));
  EXPECT_FALSE(info->IsWalkableAt(Vec2(20.04, 5)));
  EXPECT_FALSE(info->IsWalkableAt(Vec2(0, 5)));
}

TEST_F(Ground, PlacesPoints) {
  NavigationPoint point;
  EXPECT_TRUE(info->CalcNearNavPoint({Vec3(5, 99, 5), 0}, point));
  EXPECT_EQ(point.Point, Vec3(5, 0, 5));
  EXPECT_NE(point.PolyId, 0);
  EXPECT_EQ(log.Take(), "");

  // 3 units beside the mesh, then 6.
  EXPECT_TRUE(info->CalcNearNavPoint({Vec2(23, 5), 0}, point));
  EXPECT_EQ(point.Point2D(), Vec2(20, 5));
  EXPECT_EQ(log.Take(), "W PathFinder: Invalid Polygon in CalcNearNavPoint, center is 23, 0, 5 \n");
  EXPECT_FALSE(info->CalcNearNavPointUnsafe({Vec2(23, 5), 0}, point));
  EXPECT_EQ(log.Take(), "W PathFinder: Invalid Polygon in CalcNearNavPointUnsafe, center is 23, 0, 5 \n");
  const NavigationPoint far(Vec2(26, 5), 0);
  EXPECT_FALSE(info->CalcNearNavPoint(far, point));
  EXPECT_EQ(point, far);
  EXPECT_EQ(log.Take(), Replace("ww", "w", "W PathFinder: Invalid Polygon in CalcNearNavPoint, center is 26, 0, 5 \n"));
  EXPECT_FALSE(info->CalcNearNavPoint(far, point, true));
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Ground, FindsRandomPoints) {
  NavigationPoint point;
  EXPECT_TRUE(info->FindRandomPointAroundCircle({Vec2(5, 5), 0}, 2, point));
  EXPECT_LE(point.Point2D().DistanceTo({5, 5}), 2);
  EXPECT_TRUE(info->IsWalkableAt(point.Point));
  // The id of a polygon that the mesh doesn't have any more.
  EXPECT_TRUE(info->FindRandomPointAroundCircle({Vec2(5, 5), 12345}, 0, point));
  EXPECT_EQ(point, At({5, 5}));
  EXPECT_EQ(log.Take(), "");
  EXPECT_TRUE(info->FindRandomPointAroundCircle({Vec2(5, 5), 0}, 60, point));
  EXPECT_EQ(log.Take(), "W PathFinder: FindRandomPointAroundCircle radius(60) is too large\n");
  EXPECT_FALSE(info->FindRandomPointAroundCircle({Vec2(99, 5), 0}, 2, point));
  EXPECT_EQ(point.Point2D(), Vec2(99, 5));
  EXPECT_EQ(log.Take(),
            "W PathFinder: Invalid Polygon in CalcNearNavPointUnsafe, center is 99, 0, 5 \n"
            "W PathFinder: Invalid Polygon in FindRandomPointAroundCircle, center is 99, 5 \n");
  info->FindRandomPoint(point);
  EXPECT_TRUE(info->IsWalkableAt(point.Point));
}

TEST_F(Ground, MeasuresWays) {
  EXPECT_NEAR(info->GetPathDistance({5, 0}, {5, 3}), 3, 0.01);
  EXPECT_GT(info->GetPathDistance({5, 0}, {-5, 0}), 20);
  EXPECT_EQ(log.Take(), "");
  EXPECT_EQ(info->GetPathDistance({99, 0}, {5, 3}), kFar);
  EXPECT_EQ(info->GetPathDistance({5, 3}, {99, 0}), kFar);
  EXPECT_EQ(log.Take(), "E GetPathDistance: Invalid Start Position(99, 0)\nE GetPathDistance: Invalid Dest Position(99, 0)\n");

  EXPECT_EQ(info->SafetyDirectMove({5, 0}, {15, 5}), 1);
  EXPECT_EQ(info->SafetyDirectMove({5, 5}, {-3, 5}), 0.5);
  EXPECT_EQ(info->SafetyDirectMove({1, 5}, {1, 9}), 1) << "along a wall";
  EXPECT_EQ(info->SafetyDirectMove({10, 5}, {22.5, 5}), 0.8) << "a little beyond the border";
  EXPECT_EQ(info->SafetyDirectMove({99, 5}, {1, 9}), 0);
}

TEST_F(Ground, WaysKeepOffTheWalls) {
  const auto place = [&](Vec2 at) {
    const NavigationPoint point = At(at);
    return Meshwalk::Pathfinding::NavPoint{Meshwalk::Pathfinding::PolyId(point.PolyId), Helper::ToVector3(point.Point)};
  };
  FindStraightPathParam path;
  ASSERT_TRUE(path.Find(*info->navMeshQuery, place({-5, 0}), place({5, 0})));
  std::vector<Vec2> corners;
  for (int32_t i = 0; i < path.numOfVerts; ++i) corners.push_back(Helper::ToVec2(path.pathVerts[i]));
  EXPECT_EQ(corners, (std::vector<Vec2>{{-5, 0}, {0, 15}, {10.5, 10}, {5, 0}}));
  EXPECT_FALSE(path.Find(*info->navMeshQuery, place({-5, 0}), {}));
  EXPECT_EQ(path.numOfVerts, 0);
}

TEST_F(Ground, WithoutItsMeshNothingIsThere) {
  const Ref<PathAgent> agent = Create({5, 5});
  info->Exit();
  info->Update(1);
  NavigationPoint point;
  EXPECT_FALSE(info->IsWalkableAt(Vec2(5, 5)));
  EXPECT_FALSE(info->CalcNearNavPoint({Vec2(5, 5), 0}, point));
  EXPECT_FALSE(info->FindRandomPointAroundCircle({Vec2(5, 5), 123}, 1, point));
  EXPECT_EQ(info->GetPathDistance({5, 0}, {5, 3}), kFar);
  EXPECT_EQ(info->SafetyDirectMove({5, 0}, {5, 3}), 0);
  EXPECT_FALSE(Create({5, 5}));
  EXPECT_EQ(agent->AgentPos(), Vec2(5, 5)) << "a handle from before is good for reading";
}

TEST_F(Ground, AgentsWalkToTheirTarget) {
  const Ref<PathAgent> agent = Create({5, 0});
  agent->SetMaxSpeed(6);
  EXPECT_TRUE(agent->IsStop());
  // Beside the mesh: to its border.
  EXPECT_EQ(agent->RequestMoveTarget({Vec2(23, 0), 0}, "test").Point2D(), Vec2(20, 0));
  EXPECT_TRUE(agent->IsInDestMove());
  EXPECT_FALSE(agent->IsStop());
  EXPECT_EQ(log.Take(), "");
  agent->RequestMoveTarget({Vec2(40, 0), 0}, "test");
  EXPECT_EQ(agent->AgentDest().XZ(), Vec2(20, 0)) << "a place out of reach changes nothing";
  EXPECT_EQ(log.Take(), "E PathFinder: Not found near position. Invalid PolyId - test(40, 0)\n");

  double arrived = 0;
  for (int frame = 0; frame < 200; ++frame) {
    info->Update(1.0 / 60);
    if (arrived == 0 && agent->IsArrived(4)) arrived = 20 - agent->AgentPos().X;
  }
  // Steps are 0.1 long; the range is a squared distance.
  EXPECT_LE(arrived, 2);
  EXPECT_GT(arrived, 1.89);
  EXPECT_NEAR(agent->AgentPos().X, 20, 0.01);
  EXPECT_TRUE(agent->IsStop());
  EXPECT_FALSE(agent->IsArrived(4)) << "it stands";
  info->Update(-5);
}

TEST_F(Ground, AgentsFollowVelocities) {
  const Ref<PathAgent> agent = Create({5, 0});
  agent->RequestMoveVelocity({0, 3});
  EXPECT_FALSE(agent->IsStop());
  info->Update(1);
  EXPECT_EQ(agent->AgentPos(), Vec2(5, 3));
  EXPECT_EQ(agent->AgentVel(), Vec2(0, 3));
  agent->RequestMoveVelocity({0, 0});
  EXPECT_EQ(agent->Agent()->TargetState, Meshwalk::Crowds::TargetState::None);
  EXPECT_TRUE(agent->IsStop());
  info->Update(1);
  EXPECT_EQ(agent->AgentPos(), Vec2(5, 3));
  agent->RequestMoveVelocity({0, 3});
  agent->ResetMove();
  EXPECT_TRUE(agent->IsStop());
  info->Update(1);
  EXPECT_EQ(agent->AgentPos(), Vec2(5, 3));
}

TEST_F(Ground, AgentsAreSetDown) {
  const Ref<PathAgent> agent = Create({5, 0});
  agent->RequestMoveTarget({Vec2(15, 0), 0}, "test");
  const NavigationPoint place = agent->SetPosition({Vec2(-5, 5), 0});
  EXPECT_EQ(place, At({-5, 5}));
  EXPECT_EQ(agent->CurrentNavigationPoint(), place);
  EXPECT_TRUE(agent->IsInDestMove()) << "the target is still known";
  EXPECT_EQ(agent->SetPosition({Vec2(99, 5), 0}), place) << "no such place";
  info->Update(1);
  EXPECT_EQ(agent->CurrentNavigationPoint(), place);
  EXPECT_EQ(agent->SetPositionWithoutReset({Vec2(5, 0), 0}), At({5, 0}));
  EXPECT_FALSE(agent->IsInDestMove());
  EXPECT_EQ(agent->SetPosition(Vec3(6, 0, 0), At({6, 0}).PolyId), Vec2(6, 0));

  Meshwalk::Pathfinding::PolyPath path;
  EXPECT_TRUE(agent->IsPointReachable({Vec2(-5, 0), 0}, &path));
  EXPECT_EQ(path.front().Id, At({6, 0}).PolyId);
  EXPECT_EQ(path.back().Id, At({-5, 0}).PolyId);
  EXPECT_FALSE(agent->IsPointReachable({Vec2(99, 0), 0}, &path));
  EXPECT_TRUE(path.empty());
  EXPECT_FALSE(agent->IsPointReachable({Vec2(-5, 0), 0}, nullptr));
  EXPECT_EQ(agent->SafetyDirectMoveTo({-4, 0}), 0.5);
}

TEST_F(Ground, AHandleOutlivesNeitherItsAgentNorTakesAnothers) {
  const Ref<PathAgent> first = Create({5, 0});
  Ref<PathAgent> second = Create({6, 0});
  log.Take();
  EXPECT_FALSE(Create({7, 0}));
  EXPECT_EQ(log.Take(), "E PathFinder: Unable To Add Agent\n");

  first->RemoveAgent();
  const Ref<PathAgent> third = Create({7, 0});
  first->RemoveAgent();
  EXPECT_EQ(third->AgentPos(), Vec2(7, 0));
  EXPECT_FALSE(first->Agent());
  EXPECT_THROW(first->AgentPos(), NullError);
  second = nullptr;
  EXPECT_TRUE(Create({8, 0})) << "with its last holder an agent leaves the crowd";
}

TEST_F(Ground, FlagsAreBits) {
  const Ref<PathAgent> agent = Create({5, 0});
  agent->EnableSeparation(true);
  agent->EnableCollisionResponse(true);
  agent->EnableSeparation(false);
  EXPECT_FALSE(agent->EnableSeparation());
  EXPECT_TRUE(agent->EnableCollisionResponse());
  EXPECT_EQ(agent->Agent()->Parameters.UpdateFlags, 32);
}

struct CountingLoader : IMeshLoader {
  std::shared_ptr<const Meshwalk::TiledNavMesh> Load(const Str& path) override {
    ++count;
    if (Contains(path, "broken")) throw FormatError("It is broken.");
    return Contains(path, "none") ? nullptr : Meshwalk::MakeGroundMesh({0, 0, 10, 10}, {});
  }
  int count = 0;
};

TEST(NavMeshManager, LoadsEachMeshOnce) {
  LogLines log;
  NavInfo info;
  EXPECT_FALSE(info.Initialize("/nowhere/Missing.bytes", 1));
  EXPECT_EQ(log.Take(),
            "E FileMeshLoader: NavMesh File /nowhere/Missing.bytes Not Found!\n"
            "F NavInfo: NavInfo Initialize is fail. NavMesh File /nowhere/Missing.bytes Not Found!\n");
  EXPECT_FALSE(info.Initialize("", 1));
  EXPECT_EQ(log.Take(), "F NavInfo: File located at path \"\" was not found.\n");
  EXPECT_THROW(NavMeshManager::Load(nullptr), ArgumentNullError);

  const auto loader = std::make_shared<CountingLoader>();
  NavMeshManager::SetMeshLoader(loader);
  NavMeshManager::SetMeshLoader(nullptr);
  const auto first = NavMeshManager::Load("a/Counted_Field.bytes"), second = NavMeshManager::Load("b/c/counted_field.json");
  EXPECT_EQ(loader->count, 1);
  EXPECT_NE(first, second);
  EXPECT_EQ(first->NavMesh, second->NavMesh);
  EXPECT_TRUE(info.Initialize("counted_field", 1));
  EXPECT_EQ(info.navMeshQuery->NavMesh, first->NavMesh);

  // What fails is tried again.
  for (const char* path : {"none", "none", "broken", "broken"}) EXPECT_FALSE(info.Initialize(path, 1)) << path;
  EXPECT_EQ(loader->count, 5);
  NavMeshManager::SetMeshLoader(std::make_shared<FileMeshLoader>());
}

}  // namespace
