/*
 * Moves a Crowd over small meshes made from rectangles and checks where its agents are, how fast
 * they go and what state they are in. Agents start on a polygon found by a NavMeshQuery on the
 * same mesh, get a target or a velocity, and then change only as Update is called. Update(0)
 * passes no time, but still searches ways and pushes agents apart. Many expected numbers follow
 * from two others: obstacles grow by 0.6 on each side, and agents walk 6 units a second.
 * UpdateFlags switch on pushing, avoiding and the like for each agent.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "navigation/Meshwalk/Crowd.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"

using namespace Meshwalk;
using namespace Meshwalk::Crowds;
using namespace Meshwalk::Geometry;
using namespace Meshwalk::Pathfinding;

namespace {

// A thin wall along X = 0 with a way round its upper end.
class Walled : public testing::Test {
 protected:
  // The crowd has four slots. With all of them taken AddAgent gives -1, for which GetAgent has no
  // agent to refer to, so a test may hold at most four at a time.
  Agent& Add(double x, double z, int32_t flags = 0) {
    AgentParams parameters = PathFinder::NavInfo::GetDefaultAgentParam();
    parameters.UpdateFlags = flags;
    parameters.MaxSpeed = 6;
    return *crowd.GetAgent(crowd.AddAgent(At(x, z), parameters));
  }
  NavPoint At(double x, double z) const { return query.FindNearestPoly({x, 0, z}, {1, 1, 1}); }
  void Send(Agent& agent, double x, double z) { agent.RequestMoveTarget(At(x, z).Polygon, {x, 0, z}); }
  // Sixty frames a second: Run(0.5) makes 30 updates.
  void Run(double seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) crowd.Update(1.0 / 60);
  }

  // Begins at the lower edge of the ground, so there is no way round below. The order of these
  // members matters: the mesh is made from the wall, and the query and the crowd from the mesh.
  const GroundRect wall{-0.4, -20, 0.4, 9.4};  // grown to 1 and 10
  const std::shared_ptr<const TiledNavMesh> mesh = MakeGroundMesh({-20, -20, 20, 20}, {&wall, 1});
  const NavMeshQuery query{mesh, mesh->maxPolys};
  Crowd crowd{4, 5, mesh};
};

TEST_F(Walled, AnAgentWalksRoundTheWallAndStops) {
  Agent& agent = Add(-5, 0);
  Send(agent, 5, 0);
  // Finds the way without a step being taken.
  crowd.Update(0);
  EXPECT_EQ(agent.TargetState, TargetState::Valid);
  Run(1);
  EXPECT_NEAR(agent.Vel.Length(), 6, 1e-9);
  // By both corners: 2 * sqrt(4² + 10²) + 2 = 23.5.
  Run(2.7);
  // After 3.7 seconds he has walked about 22.2 of the 23.5 and is past the wall, but still on his
  // way. Half a second more is enough to arrive.
  EXPECT_GT(agent.Position.X, 1);
  EXPECT_GT(agent.Vel.Length(), 0);
  Run(0.5);
  EXPECT_LT(Distance2D(agent.Position, {5, 0, 0}), 0.01);
  EXPECT_EQ(agent.DesiredVel, Vector3());
  EXPECT_EQ(agent.Vel, Vector3());
}

TEST_F(Walled, VelocitiesSteerAndSlideAlongWalls) {
  Agent& agent = Add(-5, 0);
  agent.RequestMoveVelocity({6, 0, 1});
  Run(2);
  // The wall stops him at its grown edge at -1, while the part along it goes on: 1 a second for 2
  // seconds.
  EXPECT_NEAR(agent.Position.X, -1, 1e-9);
  EXPECT_NEAR(agent.Position.Z, 2, 1e-9);
  agent.ResetMoveTarget();
  Run(1);
  EXPECT_EQ(agent.Vel, Vector3());
  EXPECT_NEAR(agent.Position.Z, 2, 1e-9);
}

TEST_F(Walled, AccelerationIsLimited) {
  Agent& agent = Add(-15, 0);
  agent.Parameters.MaxAcceleration = 3;
  agent.RequestMoveVelocity({6, 0, 0});
  Run(1);
  // Gains 3 a second, so after one second he has half of the speed he was asked for.
  EXPECT_NEAR(agent.Vel.X, 3, 1e-9);
}

// A target on an island: the way ends at the shore, the target stays what it was.
TEST(Crowd, WalksAsNearAsItCanAndStops) {
  const GroundRect water{-2, -20, 2, 20};
  const auto mesh = MakeGroundMesh({-20, -20, 20, 20}, {&water, 1});
  Crowd crowd(1, 5, mesh);
  const NavMeshQuery query(mesh, 8);
  Agent& agent =
      *crowd.GetAgent(crowd.AddAgent(query.FindNearestPoly({-10, 0, 0}, {1, 1, 1}), PathFinder::NavInfo::GetDefaultAgentParam()));
  // The water's edge at -2 grows to -2.6. The point on the near shore closest to this target is
  // therefore (-2.6, 3), where he has to stand from frame 60 on.
  const NavPoint target = query.FindNearestPoly({10, 0, 3}, {1, 1, 1});
  agent.RequestMoveTarget(target.Polygon, target.Position);
  for (int frame = 0; frame < 300; ++frame) {
    crowd.Update(1.0 / 60);
    if (frame < 60) continue;
    // It looks for a way again from time to time, and stands still all the while.
    ASSERT_LT(Distance2D(agent.Position, {-2.6, 0, 3}), 0.01) << frame;
    ASSERT_EQ(agent.Vel, Vector3()) << frame;
  }
  EXPECT_TRUE(agent.partial);
  EXPECT_EQ(agent.TargetRef, target.Polygon);
  EXPECT_EQ(agent.TargetPosition, target.Position);
}

// Among houses on round numbers, where ways graze corners and run along walls.
class Town : public testing::TestWithParam<int32_t> {};
INSTANTIATE_TEST_SUITE_P(Flags, Town,
                         testing::Values(0, UpdateFlags::AnticipateTurns | UpdateFlags::OptimizeVis | UpdateFlags::OptimizeTopo));

TEST_P(Town, EverybodyArrivesInTime) {
  std::vector<GroundRect> houses;
  // A fixed seed, so that each run has the same town and the same ways.
  Util::Random random(3);
  for (int i = 0; i < 25; ++i) {
    const double x = random.Next(-50, 45), z = random.Next(-50, 45);
    // Drawn in by 0.6 on each side, which the mesh adds again: a house from 10 to 15 is given as
    // 10.6 to 14.4, and its edges on the mesh lie on round numbers.
    houses.push_back({x + 0.6, z + 0.6, x + random.Next(2, 12) - 0.6, z + random.Next(2, 12) - 0.6});
  }
  const auto mesh = MakeGroundMesh({-50, -50, 50, 50}, houses);
  NavMeshQuery query(mesh, mesh->maxPolys, random);
  const auto place = [&] {
    NavPoint point = query.FindRandomPoint();
    const Vector3 rounded{std::round(point.Position.X), 0, std::round(point.Position.Z)};
    // About half of the places are rounded and so tend to fall on the very edges and corners of
    // houses.
    return random.Bool() ? point : query.FindNearestPoly(rounded, {1, 1, 1});
  };
  constexpr double kSpeed = 6, kFrame = 1.0 / 60;
  constexpr int kAgents = 400;
  Crowd crowd(kAgents, 5, mesh);
  AgentParams parameters = PathFinder::NavInfo::GetDefaultAgentParam();
  parameters.MaxSpeed = kSpeed;
  parameters.iterationLimit = -1;
  parameters.UpdateFlags = GetParam();
  std::vector<double> lengths;
  for (int i = 0; i < kAgents; ++i) {
    const NavPoint from = place();
    NavPoint to = place();
    while (query.GetPathDistance(from, to) == NavMeshQuery::None) to = place();
    lengths.push_back(query.GetPathDistance(from, to));
    crowd.GetAgent(crowd.AddAgent(from, parameters))->RequestMoveTarget(to.Polygon, to.Position);
  }
  double time = 0;
  // 1000 stands for "not arrived yet". It lies beyond the 60 seconds of the run, so it can't be
  // mistaken for a time.
  std::vector<double> arrival(kAgents, 1000);
  for (; time < 60; time += kFrame) {
    crowd.Update(kFrame);
    for (int i = 0; i < kAgents; ++i) {
      // In an empty crowd ids are given in order from 0, so i belongs to the same agent here and
      // in lengths.
      const Agent& agent = *crowd.GetAgent(i);
      double& arrived = arrival[i];
      if (arrived == 1000 && Distance2D(agent.Position, agent.TargetPosition) < 0.01) arrived = time;
    }
  }
  for (int i = 0; i < kAgents; ++i) {
    const Agent& agent = *crowd.GetAgent(i);
    // The length of the way at full speed and half a second more. Neither set of flags pushes or
    // avoids, so the others cost nobody any time.
    EXPECT_LT(arrival[i], lengths[i] / kSpeed + 0.5) << i << " is at " << agent.Position.X << ' ' << agent.Position.Z << " and goes to "
                                                     << agent.TargetPosition.X << ' ' << agent.TargetPosition.Z;
  }
}

TEST_F(Walled, ASearchThatIsCutShortGoesOnInTheQueue) {
  Agent& agent = Add(-5, 0);
  // The first search gets no steps at all, so the queue has to find the whole way. It does so
  // within the same update, and the corridor reaches the target.
  agent.Parameters.iterationLimit = 0;
  Send(agent, 5, 0);
  crowd.Update(0);
  EXPECT_EQ(agent.TargetState, TargetState::Valid);
  EXPECT_FALSE(agent.partial);
  EXPECT_EQ(agent.corridor.Last(), agent.TargetRef);
  Run(5);
  EXPECT_LT(Distance2D(agent.Position, {5, 0, 0}), 0.01);
}

TEST(Crowd, SearchesOfManyAreSpreadOverUpdates) {
  std::vector<double> lines;
  // 31 lines each way make 30 by 30 cells, enough for a search to need many steps.
  for (int i = 0; i <= 30; ++i) lines.push_back(i);
  const auto mesh = MakeGridMesh(lines, lines, {});
  const NavMeshQuery query(mesh, mesh->maxPolys);
  Crowd crowd(20, 5, mesh);
  AgentParams parameters = PathFinder::NavInfo::GetDefaultAgentParam();
  parameters.iterationLimit = 1;
  const NavPoint target = query.FindNearestPoly({29, 0, 28}, {1, 1, 1});
  for (int i = 0; i < 20; ++i)
    crowd.GetAgent(crowd.AddAgent(query.FindNearestPoly({i + 0.5, 0, 0.2}, {1, 1, 1}), parameters))
        ->RequestMoveTarget(target.Polygon, target.Position);
  const auto count = [&](TargetState state) {
    int count = 0;
    for (int i = 0; i < 20; ++i) count += crowd.GetAgent(i)->TargetState == state;
    return count;
  };
  crowd.Update(0);
  // Eight of the twenty were taken up in the first update and twelve still wait. Fewer than eight
  // are done, so some search was left in the middle.
  EXPECT_EQ(count(TargetState::WaitingForQueue), 12);
  EXPECT_LT(count(TargetState::Valid), 8);
  // Who asks again in the middle of his search loses nothing but his turn.
  crowd.GetAgent(1)->RequestMoveTarget(target.Polygon, target.Position);
  // Leaves while searches are still going on, which must not hold up the other 19.
  crowd.RemoveAgent(2);
  for (int i = 0; i < 200 && count(TargetState::Valid) < 19; ++i) crowd.Update(0);
  EXPECT_EQ(count(TargetState::Valid), 19);
  for (int i = 3; i < 20; ++i) EXPECT_EQ(crowd.GetAgent(i)->corridor.Last(), target.Polygon) << i;
}

// Two agents of radius 0.6 are apart at 1.2. The first and the third begin on the very same spot,
// where their positions give no direction to push in.
TEST_F(Walled, OverlappingAgentsArePushedApart) {
  constexpr int32_t kPushed = UpdateFlags::CollisionResponse;
  Agent &a = Add(-10, 0, kPushed), &b = Add(-9.5, 0, kPushed), &sameAsA = Add(-10, 0, kPushed);
  Run(1);
  for (const auto& [one, other] : {std::pair(&a, &b), std::pair(&a, &sameAsA), std::pair(&b, &sameAsA)})
    EXPECT_GT(Distance2D(one->Position, other->Position), 1.19);

  // Those who aren't pushed stay where they are; those who are immune push nobody.
  Agent& still = Add(10, 0);
  // Four agents are in the crowd now; the next one needs a free slot.
  crowd.RemoveAgent(b.agentId);
  Agent& immune = Add(10.5, 0, kPushed | UpdateFlags::Immune);
  Run(1);
  EXPECT_EQ(still.Position, (Vector3{10, 0, 0}));
  // The immune one is pushed himself: 10 + 1.2 = 11.2.
  EXPECT_NEAR(immune.Position.X, 11.2, 0.01);
  still.Parameters.UpdateFlags = kPushed;
  // Now it can be pushed and stands 0.2 beside the immune one, yet it stays. The immune one
  // sleeps, so that he isn't pushed away either.
  still.Reset(At(11, 0).Polygon, {11, 0, 0});
  crowd.Sleep(immune.agentId, true);
  Run(1);
  EXPECT_EQ(still.Position, (Vector3{11, 0, 0}));
}

TEST_F(Walled, SleepersStandInTheWay) {
  // The walker is 0.1 off the line, so the push also has a part to the side and leads him round.
  Agent &sleeper = Add(-5, 0, UpdateFlags::CollisionResponse), &walker = Add(-15, 0.1, UpdateFlags::CollisionResponse);
  sleeper.RequestMoveVelocity({6, 0, 0});
  crowd.Sleep(sleeper.agentId, true);
  walker.RequestMoveVelocity({6, 0, 0});
  bool met = false;
  for (int frame = 0; frame < 120; ++frame) {
    crowd.Update(1.0 / 60);
    met |= walker.Position.Z > 0.5;
  }
  EXPECT_TRUE(met);
  EXPECT_EQ(sleeper.Position, (Vector3{-5, 0, 0}));
  crowd.Sleep(sleeper.agentId, false);
  Run(0.1);
  // The velocity asked for before he slept still holds when he wakes.
  EXPECT_GT(sleeper.Position.X, -5);
}

TEST_F(Walled, ObstacleCirclesPushOnce) {
  Agent &pushed = Add(-10, 0, UpdateFlags::CollisionResponse), &other = Add(-10, 0);
  crowd.AddExternalObstacleCircle(1, {100, 0, 0}, 1);
  // The circle and the agent need 1 + 0.6 = 1.6 between them, so he is pushed from -10 towards
  // -10.6, even in an update that takes no time.
  crowd.AddExternalObstacleCircle(1, {-9, 0, 0}, 1);
  crowd.Update(0);
  const Vector3 position = pushed.Position;
  EXPECT_LT(position.X, -10.5);
  EXPECT_EQ(other.Position, (Vector3{-10, 0, 0}));
  pushed.Reset(At(-10, 0).Polygon, {-10, 0, 0});
  crowd.Sleep(other.agentId, true);
  // Out of the way, or it would overlap the one that was put back and push him in place of the
  // circle.
  other.Reset(At(10, 0).Polygon, {10, 0, 0});
  crowd.Update(0);
  EXPECT_EQ(pushed.Position, (Vector3{-10, 0, 0}));
}

// Two walk towards each other and come past.
TEST_F(Walled, AgentsAvoidEachOther) {
  // The last case is the control: without the flag they walk through each other, at most 0.2
  // apart. With it they pass at 1.1 to 1.3, about the sum of their radii.
  for (const auto& [flags, adaptive, atLeast] : {std::tuple(UpdateFlags::ObstacleAvoidance, false, 1.1),
                                                 std::tuple(UpdateFlags::ObstacleAvoidance, true, 1.1), std::tuple(0, false, 0.0)}) {
    crowd.EnableAdaptiveSampling = adaptive;
    Agent &a = Add(-18, 0, flags), &b = Add(-6, 0.05, flags);
    Send(a, -6, 0);
    Send(b, -18, 0);
    double nearest = 100;
    // 150 frames are 2.5 seconds, enough for 15 units. The straight way is 12, which leaves 3 for
    // the detour.
    for (int frame = 0; frame < 150; ++frame) {
      crowd.Update(1.0 / 60);
      nearest = std::min(nearest, Distance2D(a.Position, b.Position));
    }
    EXPECT_GE(nearest, atLeast) << flags << adaptive;
    EXPECT_LE(nearest, atLeast + 0.2) << flags << adaptive;
    EXPECT_LT(Distance2D(a.Position, {-6, 0, 0}), 0.01) << flags << adaptive;
    EXPECT_LT(Distance2D(b.Position, {-18, 0, 0}), 0.01) << flags << adaptive;
    // Frees both slots, as three rounds of two would need six.
    crowd.RemoveAgent(a.agentId);
    crowd.RemoveAgent(b.agentId);
  }
}

TEST_F(Walled, AgentsWalkSideBySide) {
  const auto distance = [&](int32_t flags, double weight) {
    Agent &a = Add(-18, 0, flags), &b = Add(-18, 0.1, UpdateFlags::Immune);
    a.Parameters.SeparationWeight = weight;
    Send(a, -5, 0);
    Send(b, -5, 0.1);
    Run(1.5);
    EXPECT_NEAR(a.Vel.Length(), 6, 0.001);
    const double distance = Distance2D(a.Position, b.Position);
    // From here on the neighbour counts. The distance may grow only if the other agent has both
    // the Separation flag and a weight.
    b.Parameters.UpdateFlags = 0;
    Run(0.2);
    EXPECT_EQ(Distance2D(a.Position, b.Position) > distance + 0.01, flags != 0 && weight > 0) << "nobody minds the immune one";
    crowd.RemoveAgent(a.agentId);
    crowd.RemoveAgent(b.agentId);
    return distance;
  };
  for (const auto& [flags, weight] : {std::pair(0, 5.0), std::pair(UpdateFlags::Separation, 0.0), std::pair(UpdateFlags::Separation, 5.0)})
    EXPECT_NEAR(distance(flags, weight), 0.1, 0.001) << flags << weight;
}

TEST_F(Walled, ShortcutsAreTaken) {
  Agent& agent = Add(-15, -15, UpdateFlags::OptimizeVis | UpdateFlags::OptimizeTopo | UpdateFlags::AnticipateTurns);
  Send(agent, 15, -15);
  // By both corners the way is 2 * sqrt(14² + 25²) + 2 = 59.3, which takes 9.9 seconds.
  Run(12);
  EXPECT_LT(Distance2D(agent.Position, {15, 0, -15}), 0.01);
}

TEST_F(Walled, IdsOfAnotherMeshAreReplaced) {
  Agent& agent = Add(-15, 0);
  // The mesh has no such polygon. The position decides, and the right polygon is looked up from
  // it, for the agent as for his target.
  agent.Reset(PolyId(999), {-15, 0, 1});
  agent.RequestMoveTarget(PolyId(998), {-5, 0, 1});
  Run(3);
  EXPECT_EQ(agent.TargetRef, At(-5, 1).Polygon);
  EXPECT_LT(Distance2D(agent.Position, {-5, 0, 1}), 0.01);

  agent.RequestMoveTarget(PolyId(998), {500, 0, 1});
  crowd.Update(0);
  // Nothing lies near 500, so the target is given up and the agent keeps his place.
  EXPECT_EQ(agent.TargetState, TargetState::None);
  agent.Reset(PolyId(999), {500, 0, 1});
  crowd.Update(0);
  EXPECT_EQ(agent.state, AgentState::Invalid);
  // A polygon of this mesh makes him walk again at once, without an update.
  agent.Reset(At(5, 0).Polygon, {5, 0, 0});
  EXPECT_EQ(agent.state, AgentState::Walking);
}

TEST_F(Walled, SlotsAreUsedAgain) {
  for (int i = 0; i < 4; ++i) EXPECT_EQ(Add(5 + i, 0).agentId, i);
  // All four slots are taken, so nobody is added and the answer is -1.
  EXPECT_EQ(crowd.AddAgent(At(5, 5), {}), -1);
  EXPECT_TRUE(crowd.RemoveAgent(2));
  EXPECT_FALSE(crowd.RemoveAgent(4));
  EXPECT_FALSE(crowd.GetAgent(-1));
  // The freed slot in the middle is filled, not a new one at the end.
  EXPECT_EQ(Add(5, 5).agentId, 2);
}

}  // namespace
