/*
 * Moves agents over the mesh one time step at a time, in passes over those that are walking.
 * Places and targets are checked against the mesh first, then paths are searched, at once or
 * through a queue that lasts over several updates. Neighbours and corners follow, and from them a
 * wanted velocity, an avoiding one and a new position. Overlaps are pushed apart, and the corridor
 * brings the result back onto the surface. An agent on an off-mesh connection drops out of these
 * passes and is moved by time alone.
 */
#include "navigation/Meshwalk/Crowd.h"

#include <algorithm>
#include <cmath>

#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk::Crowds {

using namespace Geometry;
using namespace Pathfinding;

namespace {

constexpr int32_t kQueryNodes = 2048, kPathQueryNodes = 4096;
constexpr size_t MAX_RES = 64;              // polygons of a first search
constexpr int32_t PATH_MAX_AGENTS = 8;      // that may enter the queue in one update
constexpr int32_t MaxItersPerUpdate = 100;  // of the queue's searches
constexpr double kReached = 0.01;           // as near to a corner as this is at it
constexpr size_t kNearTarget = 10;          // a path that ends so soon and not at the target is searched again

constexpr int32_t kMindsOthers = UpdateFlags::ObstacleAvoidance | UpdateFlags::Separation | UpdateFlags::CollisionResponse;

// Also true while a search is pending or has failed: the agent goes on along whatever corridor it
// has.
bool WalksPath(const Agent& agent) { return agent.TargetState != TargetState::None && agent.TargetState != TargetState::Velocity; }

Vector3 OnGround(Vector3 v) {
  v.Y = 0;
  return v;
}

}  // namespace

Crowd::Crowd(int32_t maxAgents, double maxAgentRadius, std::shared_ptr<const TiledNavMesh> mesh)
    : agents_(static_cast<size_t>(std::max(maxAgents, 0))),
      halfSizes_{maxAgentRadius * 2, maxAgentRadius * 1.5, maxAgentRadius * 2},
      query_(mesh, kQueryNodes),
      pathQuery_(mesh, kPathQueryNodes),
      path_(MAX_RES),
      longPath_(PathCorridor::MAX_PATH_RESULT) {
  for (size_t i = 0; i < agents_.size(); ++i) agents_[i].agentId = i;
  active_.reserve(agents_.size());
  requests_.reserve(agents_.size());
  places_.reserve(agents_.size());
  pushes_.reserve(agents_.size());
}

int32_t Crowd::AddAgent(const Vector3& position, const AgentParams& parameters, PolyId polygon) {
  const auto slot = std::find_if(agents_.begin(), agents_.end(), [](const Agent& agent) { return !agent.active; });
  if (slot == agents_.end()) return -1;
  Agent& agent = *slot;
  agent.Parameters = parameters;
  agent.Reset(polygon, position);
  agent.ResetMoveTarget();
  agent.active = true;
  agent.Sleep = false;
  ++agent.generation;
  active_.push_back(agent.agentId);
  return agent.agentId;
}

bool Crowd::RemoveAgent(int32_t index) {
  if (!HasSlot(index)) return false;
  Agent& agent = agents_[index];
  agent.active = agent.Sleep = false;
  agent.ResetMoveTarget();
  std::erase(active_, index);
  return true;
}

void Crowd::Sleep(int32_t index, bool flag) {
  if (HasSlot(index) && agents_[index].active) agents_[index].Sleep = flag;
}

// Update empties the list at its end, so a lasting obstacle must be added again before each
// update. Only agents with CollisionResponse heed it, in ResolveCollisions.
void Crowd::AddExternalObstacleCircle(int32_t handle, const Vector3& position, double radius) {
  std::erase_if(circles_, [handle](const ObstacleCircle& circle) { return circle.Handle == handle; });
  circles_.push_back({handle, position, radius});
}

// The state is read when an agent's turn comes, so a pass that changes it, such as StartAnimation,
// takes the agent out of those that follow. A step must not change active_.
template <class Step>
void Crowd::ForEachWalking(Step step) {
  for (int32_t index : active_) {
    Agent& agent = agents_[index];
    if (!agent.Sleep && agent.state == AgentState::Walking) step(agent);
  }
}

// The order counts. Corners are cut from paths, steering needs corners and neighbours, and
// avoidance reads the velocities of others, so each of these passes ends for all before Integrate
// moves anyone. Pushes take no heed of the mesh, hence MoveOnSurface after them.
void Crowd::Update(double seconds) {
  int32_t flags = 0;
  ForEachWalking([&](Agent& agent) {
    CheckPlace(agent, seconds);
    flags |= agent.Parameters.UpdateFlags;
  });
  ForEachWalking([&](Agent& agent) {
    if (agent.TargetState == TargetState::Requesting) SearchPath(agent);
  });
  SearchQueuedPaths();
  if (flags & UpdateFlags::OptimizeTopo) OptimizeTopology(seconds);

  const bool minds = flags & kMindsOthers;
  if (minds) FindNeighbors();
  ForEachWalking([&](Agent& agent) {
    if (!WalksPath(agent)) return;
    FindCorners(agent);
    StartAnimation(agent);
  });
  ForEachWalking([&](Agent& agent) { Steer(agent, seconds); });
  ForEachWalking([&](Agent& agent) { PlanVelocity(agent); });
  ForEachWalking([&](Agent& agent) { agent.Integrate(seconds); });
  if (minds) ResolveCollisions();
  ForEachWalking([&](Agent& agent) { MoveOnSurface(agent); });
  for (int32_t index : active_) {
    Agent& agent = agents_[index];
    if (agent.state == AgentState::Offmesh && !agent.Sleep) Animate(agent, seconds);
  }
  circles_.clear();
}

// Ids from elsewhere may name polygons that the mesh doesn't have.
void Crowd::CheckPlace(Agent& agent, double seconds) {
  agent.TargetReplanTime += seconds;
  bool searchAgain = false;
  if (!Mesh().IsValidPolyRef(agent.corridor.First())) {
    const NavPoint nearest = query_.FindNearestPoly(agent.Position, halfSizes_);
    agent.corridor.Reset(nearest.Polygon, nearest.Position);
    agent.Position = nearest.Position;
    // With no polygon in reach the agent turns Invalid and no pass of Update moves it any more. It
    // keeps its slot and still stands among the neighbours of others.
    if (nearest.Polygon.IsNull()) {
      agent.state = AgentState::Invalid;
      return;
    }
    searchAgain = true;
  }
  if (!WalksPath(agent)) return;
  if (!Mesh().IsValidPolyRef(agent.TargetRef)) {
    const NavPoint nearest = query_.FindNearestPoly(agent.TargetPosition, halfSizes_);
    if (nearest.Polygon.IsNull()) {
      agent.corridor.Truncate();
      agent.partial = false;
      agent.ResetMoveTarget();
      return;
    }
    agent.TargetRef = nearest.Polygon;
    agent.TargetPosition = nearest.Position;
    searchAgain = true;
  }
  const PathCorridor& corridor = agent.corridor;
  // A short path that misses the target is tried again after a second; FollowPath sets that time
  // back to 0. One of 9 polygons is tried again, one of 10 is left as it is.
  if (agent.TargetState == TargetState::Valid && agent.TargetReplanTime > 1 && corridor.Path().size() < kNearTarget)
    searchAgain |= corridor.Last() != agent.TargetRef;
  if (!searchAgain) return;
  agent.RequestMoveTarget(agent.TargetRef, agent.TargetPosition);
  agent.TargetReplan = true;
}

// A path that ends elsewhere leads to where it is nearest to the target. The target itself
// stays as it was asked for. True if the path reaches it.
bool Crowd::FollowPath(Agent& agent, const PolyPath& path, bool extend) {
  // The path must have a polygon, and the last one must be on the mesh, as the result of Find is
  // used at once.
  const bool reaches = path.back() == agent.TargetRef;
  Vector3 end = agent.TargetPosition;
  if (!reaches) end = Mesh().ClosestPoint(*Mesh().Find(path.back()), end);
  // A first search replaces the corridor; one from the queue starts where the corridor ends and is
  // joined to it.
  if (extend) {
    agent.corridor.Extend(path, end);
  } else {
    agent.corridor.Set(path, end);
  }
  agent.partial = !reaches;
  agent.TargetReplanTime = 0;
  return reaches;
}

void Crowd::SearchPath(Agent& agent) {
  // A quick try within the agent's own iterationLimit. What it finds is walked at once even if it
  // falls short, and the queue then searches on from its end.
  query_.InitSlicedFindPath({agent.corridor.First(), agent.Position}, {agent.TargetRef, agent.TargetPosition});
  query_.UpdateSlicedFindPath(agent.Parameters.iterationLimit);
  if (agent.TargetReplan) {
    query_.FinalizedSlicedPathPartial(agent.corridor.Path(), path_);
  } else {
    query_.FinalizeSlicedFindPath(path_);
  }
  agent.TargetState = FollowPath(agent, path_, false) ? TargetState::Valid : TargetState::WaitingForQueue;
}

void Crowd::SearchQueuedPaths() {
  // A request counts only while its agent still carries its number; this drops those whose agent
  // has another or none by now.
  std::erase_if(requests_, [&](const Request& request) { return agents_[request.Agent].TargetPathQueryIndex != request.Index; });
  int32_t entered = 0;
  ForEachWalking([&](Agent& agent) {
    if (agent.TargetState != TargetState::WaitingForQueue || entered == PATH_MAX_AGENTS) return;
    ++entered;
    // Numbers start at 1, because 0 means no request in TargetPathQueryIndex and no search in
    // searched_.
    requestCount_ = std::max(requestCount_ + 1, 1);
    agent.TargetState = TargetState::WaitingForPath;
    agent.TargetPathQueryIndex = requestCount_;
    requests_.push_back({agent.agentId, requestCount_});
  });

  // All requests share one budget. A search of 250 iterations takes 100 in the first update, 100
  // in the second and 50 in the third, where the next request may use the other 50.
  for (int32_t steps = MaxItersPerUpdate; steps > 0 && !requests_.empty();) {
    const Request request = requests_.front();
    Agent& agent = agents_[request.Agent];
    bool isFound = true;
    if (searched_ != request.Index) {
      searched_ = request.Index;
      isFound = pathQuery_.InitSlicedFindPath({agent.corridor.Last(), agent.corridor.Target()}, {agent.TargetRef, agent.TargetPosition});
    }
    if (isFound) {
      const int32_t taken = pathQuery_.UpdateSlicedFindPath(steps);
      steps -= taken;
      // With the budget used up the search may not be done. The request stays in front, and
      // searched_ lets the next update go on with it instead of starting over.
      if (steps == 0) break;
      pathQuery_.FinalizeSlicedFindPath(longPath_);
      FollowPath(agent, longPath_, true);
    }
    agent.TargetState = isFound ? TargetState::Valid : TargetState::Failed;
    agent.TargetPathQueryIndex = 0;
    requests_.erase(requests_.begin());
  }
}

void Crowd::OptimizeTopology(double seconds) {
  constexpr double kPause = 0.5;
  // Only one agent is served per update, the one that has waited longest beyond half a second. Of
  // waits of 0.6, 0.9 and 0.7 the second is taken and starts again at 0, while the others go on
  // adding up.
  Agent* next = nullptr;
  ForEachWalking([&](Agent& agent) {
    if (!(agent.Parameters.UpdateFlags & UpdateFlags::OptimizeTopo) || !WalksPath(agent)) return;
    agent.topologyOptTime += seconds;
    if (agent.topologyOptTime > (next ? next->topologyOptTime : kPause)) next = &agent;
  });
  if (!next) return;
  next->corridor.OptimizePathTopology(query_, path_);
  next->topologyOptTime = 0;
}

void Crowd::FindNeighbors() {
  places_.clear();
  for (int32_t index : active_) {
    const Vector3& position = agents_[index].Position;
    places_.push_back({position.X, position.Z, index});
  }
  // Sorted by X, an agent need only look left and right until the gap in X alone exceeds its
  // range. Ties go by number, so that the result doesn't depend on the sort.
  std::sort(places_.begin(), places_.end(), [](const Place& a, const Place& b) { return a.X != b.X ? a.X < b.X : a.Agent < b.Agent; });

  for (auto own = places_.begin(); own != places_.end(); ++own) {
    Agent& agent = agents_[own->Agent];
    agent.NeighborCount = 0;
    if (agent.Sleep || agent.state != AgentState::Walking || !(agent.Parameters.UpdateFlags & kMindsOthers)) continue;
    const double range = agent.Parameters.CollisionQueryRange;
    std::array<double, Agent::AgentMaxNeighbors> distances;
    const auto consider = [&](const Place& place) {
      const double x = place.X - own->X, z = place.Z - own->Z, distance = x * x + z * z;
      const bool isFull = agent.NeighborCount == Agent::AgentMaxNeighbors;
      if (distance > range * range || (isFull && distance >= distances.back())) return;
      const Agent& other = agents_[place.Agent];
      // On another floor.
      if (std::abs(agent.Position.Y - other.Position.Y) >= (agent.Parameters.Height + other.Parameters.Height) / 2) return;
      // Inserts in order of squared distance. With 1, 4 and 9 in the list, a new 2 moves 9 and 4
      // one place up and takes the second. In a full list the farthest is overwritten.
      int32_t at = isFull ? agent.NeighborCount - 1 : agent.NeighborCount++;
      for (; at > 0 && distances[at - 1] > distance; --at) {
        distances[at] = distances[at - 1];
        agent.Neighbors[at] = agent.Neighbors[at - 1];
      }
      distances[at] = distance;
      agent.Neighbors[at] = place.Agent;
    };
    for (auto left = own; left != places_.begin() && own->X - (--left)->X <= range;) consider(*left);
    for (auto right = own + 1; right != places_.end() && right->X - own->X <= range; ++right) consider(*right);
  }
}

// While it goes straight to the first corner, or nearly so, the rest of the way stays the same.
bool Crowd::KeepsCorners(const Agent& agent) const {
  constexpr double kAside = 0.1;
  if (agent.CornerCount == 0 || !agent.KeepsCourse || agent.CornersWay != agent.corridor.Way()) return false;
  if ((agent.Parameters.UpdateFlags & UpdateFlags::OptimizeVis) || agent.Parameters.pathBuildOption != PathBuildFlags::None) return false;
  // Cross2D over the length is the distance from the line to the corner. With the corner 10 away
  // and the agent 4 ahead and 0.05 aside, 0.5 is below 1 and about 4.01 below 10, so the corners
  // stay.
  const Vector3 way = OnGround(agent.CornerVerts[0] - agent.CornersFrom), done = OnGround(agent.Position - agent.CornersFrom);
  const double length = way.Length();
  return std::abs(Cross2D(way, done)) < kAside * length && done.Length() + kReached < length;
}

void Crowd::FindCorners(Agent& agent) {
  if (KeepsCorners(agent)) return;
  agent.CornersFrom = agent.Position;
  agent.CornersWay = agent.corridor.Way();
  agent.CornerCount = 0;
  auto& verts = agent.CornerVerts;
  auto& flags = agent.CornerFlags;
  int32_t count;
  query_.FindStraightPath(agent.corridor.Position(), agent.corridor.Target(), agent.corridor.Path(), verts, flags, agent.CornerPolys, count,
                          agent.Parameters.pathBuildOption);
  // Without those that it has reached, and without those behind an off-mesh connection.
  int32_t first = 0;
  // An off-mesh connection is never dropped as reached, since StartAnimation has to find it as the
  // last corner.
  const auto isConnection = [&](int32_t i) { return (flags[i] & StraightPathFlags::OffMeshConnection) != 0; };
  for (; first < count && !isConnection(first) && Distance2D(verts[first], agent.Position) < kReached; ++first) {
    // Right onto it: from a hair's breadth beside the corner of a wall the next stretch may be blocked.
    agent.corridor.MovePosition(query_, verts[first], path_);
    agent.Position = agent.corridor.Position();
  }
  for (int32_t i = first; i < count; ++i) {
    const int32_t to = agent.CornerCount++;
    verts[to] = verts[i];
    flags[to] = flags[i];
    agent.CornerPolys[to] = agent.CornerPolys[i];
    if (flags[to] & StraightPathFlags::OffMeshConnection) break;
  }
  if (agent.CornerCount > 0 && (agent.Parameters.UpdateFlags & UpdateFlags::OptimizeVis))
    agent.corridor.OptimizePathVisibility(query_, verts[agent.CornerCount > 1 ? 1 : 0], agent.Parameters.PathOptimizationRange);
}

void Crowd::StartAnimation(Agent& agent) {
  if (agent.CornerCount == 0) return;
  const int32_t last = agent.CornerCount - 1;
  if (!(agent.CornerFlags[last] & StraightPathFlags::OffMeshConnection)) return;
  // Near enough is 2.25 radii, so 1.35 for a radius of 0.6. Until then the connection is walked to
  // like another corner.
  if (Distance2D(agent.Position, agent.CornerVerts[last]) >= agent.Parameters.Radius * 2.25) return;
  auto& animation = agent.Animation;
  animation.Initial = agent.Position;
  if (!agent.corridor.MoveOverOffmeshConnection(Mesh(), animation.Start, animation.End)) return;
  animation.T = 0;
  // Half the time that the distance takes at full speed: 6 across at a speed of 3 gives 1 second.
  animation.TMax = Distance2D(animation.Start, animation.End) / agent.Parameters.MaxSpeed * 0.5;
  agent.state = AgentState::Offmesh;
  // No corners are left over for the landing, so KeepsCorners then says no and FindCorners
  // searches from there.
  agent.CornerCount = agent.NeighborCount = 0;
  agent.DesiredVel = agent.NVel = agent.Vel = {};
}

void Crowd::Steer(Agent& agent, double seconds) {
  agent.DesiredVel = {};
  agent.DesiredSpeed = 0;
  if (agent.TargetState == TargetState::None) return;
  if (agent.TargetState == TargetState::Velocity) {
    // In this state TargetPosition holds a velocity, not a place.
    agent.DesiredVel = agent.TargetPosition;
    agent.DesiredSpeed = agent.TargetPosition.Length();
  } else if (agent.CornerCount > 0) {
    const Vector3 toFirst = OnGround(agent.CornerVerts[0] - agent.Position);
    const double step = agent.Parameters.MaxSpeed * seconds;
    Vector3 direction = toFirst;
    if ((agent.Parameters.UpdateFlags & UpdateFlags::AnticipateTurns) && agent.CornerCount > 1 && toFirst.Length() > step) {
      // The further the corner, the wider the turn.
      const Vector3 toSecond = OnGround(agent.CornerVerts[1] - agent.Position);
      // Bends away from the second corner. With corners at (4, 0) and (4, 3) from the agent it
      // subtracts (1.6, 1.2), which leaves (2.4, -1.2), an outward swing.
      if (toSecond.Length() > 0.001) direction = toFirst - toSecond * (toFirst.Length() * 0.5 / toSecond.Length());
    }
    // No step goes past the end of the way, which isn't the target if that can't be reached.
    const double rest = Distance2D(agent.Position, agent.corridor.Target());
    // With a speed of 4 and 0.1 seconds a step is 0.4; with 0.2 left the speed drops to 2. If
    // seconds is 0, so is step, and the division isn't reached.
    agent.DesiredSpeed = rest < step ? rest / seconds : agent.Parameters.MaxSpeed;
    if (const double length = direction.Length(); length > 0) agent.DesiredVel = direction * (agent.DesiredSpeed / length);
  }
  if ((agent.Parameters.UpdateFlags & UpdateFlags::Separation) && agent.Parameters.SeparationWeight != 0) Separate(agent);
}

void Crowd::Separate(Agent& agent) {
  const double range = agent.Parameters.CollisionQueryRange;
  Vector3 push;
  double count = 0;
  for (int32_t i = 0; i < agent.NeighborCount; ++i) {
    const Agent& other = agents_[agent.Neighbors[i]];
    const Vector3 away = OnGround(agent.Position - other.Position);
    const double squared = away.LengthSquared();
    if ((other.Parameters.UpdateFlags & UpdateFlags::Immune) || squared < 0.00001) continue;
    // The push fades to nothing at the edge of the range: at 2 of 4 it has 0.75 of the weight.
    // Agents at nearly the same place give no direction and were skipped above.
    const double weight = agent.Parameters.SeparationWeight * (1 - squared / (range * range));
    push = push + away * (weight / std::sqrt(squared));
    ++count;
  }
  if (count == 0) return;
  agent.DesiredVel = agent.DesiredVel + push * (1 / count);
  const double speed = agent.DesiredVel.Length();
  // The push bends the course but adds no speed, so at the end of its way, with a DesiredSpeed of
  // 0, it doesn't move the agent.
  if (speed > agent.DesiredSpeed) agent.DesiredVel = agent.DesiredVel * (agent.DesiredSpeed / speed);
}

void Crowd::PlanVelocity(Agent& agent) {
  agent.NVel = agent.DesiredVel;
  if (!(agent.Parameters.UpdateFlags & UpdateFlags::ObstacleAvoidance) || agent.NeighborCount == 0) return;
  sampler_.Begin({agent.Position, agent.Vel, agent.DesiredVel, agent.Parameters.Radius, agent.DesiredSpeed});
  for (int32_t i = 0; i < agent.NeighborCount; ++i) {
    const Agent& other = agents_[agent.Neighbors[i]];
    if (other.Parameters.UpdateFlags & UpdateFlags::Immune) continue;
    // A sleeper's velocities are left from when it was last awake, as the passes skip it, so it is
    // entered as standing.
    const Vector3 still;
    sampler_.AddCircle(other.Position, other.Parameters.Radius, other.Sleep ? still : other.Vel, other.Sleep ? still : other.DesiredVel);
  }
  agent.NVel = EnableAdaptiveSampling ? sampler_.SampleAdaptive() : sampler_.SampleGrid();
}

void Crowd::ResolveCollisions() {
  // Two radii of 0.6 at a distance of 1 overlap by 0.2, and with a factor of 1 each side gives way
  // by 0.1. A circle stays where it is, so an overlap of 0.8 with it shrinks to 0.4, 0.2, 0.1 and
  // 0.05 over the rounds.
  constexpr int kRounds = 4;
  constexpr double kCoincident = 0.0001, kSidestep = 0.01;
  for (int round = 0; round < kRounds; ++round) {
    pushes_.clear();
    ForEachWalking([&](const Agent& agent) {
      Vector3 push;
      int32_t count = 0;
      const auto avoid = [&](const Vector3& position, double radius, bool toTheLeft) {
        const Vector3 away = OnGround(agent.Position - position);
        const double distance = away.Length(), overlap = agent.Parameters.Radius + radius - distance;
        if (overlap <= 0) return;
        ++count;
        if (distance >= kCoincident) {
          push = push + away * (overlap * 0.5 * COLLISION_RESOLVE_FACTOR / distance);
          return;
        }
        // On the same spot there is no direction apart, so they step sideways. The ids send two
        // agents on one course to opposite sides, or they would move together.
        const double speed = agent.DesiredVel.Length();
        const Vector3 ahead = speed > 0 ? agent.DesiredVel * (1 / speed) : Vector3{0, 0, 1};
        push = push + Vector3{-ahead.Z, 0, ahead.X} * (toTheLeft ? kSidestep : -kSidestep);
      };
      if (agent.Parameters.UpdateFlags & UpdateFlags::CollisionResponse) {
        for (const ObstacleCircle& circle : circles_) avoid(circle.Position, circle.Radius, true);
        for (int32_t i = 0; i < agent.NeighborCount; ++i) {
          const Agent& other = agents_[agent.Neighbors[i]];
          if (!(other.Parameters.UpdateFlags & UpdateFlags::Immune))
            avoid(other.Position, other.Parameters.Radius, agent.agentId > other.agentId);
        }
      }
      // One entry per walking agent, even if zero, as the second loop matches them by order alone.
      pushes_.push_back(count > 0 ? push * (1.0 / count) : Vector3());
    });
    // All at once, so that the order of the agents doesn't matter.
    auto push = pushes_.begin();
    ForEachWalking([&](Agent& agent) { agent.Position = agent.Position + *push++; });
  }
}

void Crowd::MoveOnSurface(Agent& agent) {
  PathCorridor& corridor = agent.corridor;
  agent.KeepsCourse = true;
  if (WalksPath(agent) && agent.CornerCount > 1 && !(agent.CornerFlags[0] & StraightPathFlags::OffMeshConnection)) {
    // A step that would lead past the corner goes round it: from beyond it could lead back, and past it again.
    const Vector3 from = corridor.Position(), corner = agent.CornerVerts[0], way = agent.CornerVerts[1] - corner;
    const double step = Distance2D(from, agent.Position), toCorner = Distance2D(from, corner);
    if (step > toCorner && std::abs(Turn2D(from, corner, agent.Position)) <= kReached * toCorner) {
      corridor.MovePosition(query_, corner, path_);
      // Of a step of 1 with 0.6 to the corner, 0.4 is left. If the next stretch is 2 long, the
      // agent is put 0.2 of the way along it.
      agent.Position = corner + way * std::min(1.0, (step - toCorner) / OnGround(way).Length());
      agent.KeepsCourse = false;
    }
  }
  // The corridor decides where the step ends, which may be short of the Position asked for.
  agent.KeepsCourse &= corridor.MovePosition(query_, agent.Position, path_);
  agent.Position = corridor.Position();
  if (!WalksPath(agent)) corridor.Truncate();
}

void Crowd::Animate(Agent& agent, double seconds) {
  constexpr double kToStart = 0.15;
  auto& animation = agent.Animation;
  animation.T += seconds;
  // The first 0.15 of the time leads from where the agent stood to the start, the rest across: at
  // t = 0.575 it is halfway over, as 0.425 / 0.85 is 0.5.
  const double t = animation.T / animation.TMax;
  if (t < kToStart) {
    agent.Position = Lerp(animation.Initial, animation.Start, t / kToStart);
  } else if (t < 1) {
    agent.Position = Lerp(animation.Start, animation.End, (t - kToStart) / (1 - kToStart));
  } else {
    agent.Position = animation.End;
    agent.state = AgentState::Walking;
  }
}

}  // namespace Meshwalk::Crowds
