// A fixed number of agents that walk over one mesh: they search their ways, steer along
// them and keep off each other. Requests are made on the agents; Update carries them out.
#pragma once

#include <memory>
#include <vector>

#include "base/Ref.h"
#include "navigation/Meshwalk/Agent.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/PolyPath.h"
#include "navigation/Meshwalk/VelocitySampler.h"

namespace Meshwalk::Crowds {

class Crowd : public base::Counted {
 public:
  using Vector3 = Geometry::Vector3;
  using PolyId = Pathfinding::PolyId;
  using NavPoint = Pathfinding::NavPoint;

  Crowd(int32_t maxAgents, double maxAgentRadius, std::shared_ptr<const TiledNavMesh> mesh);

  // The agent's slot, or -1 if all are taken. The place must be on the polygon.
  int32_t AddAgent(const Vector3& position, const AgentParams& parameters, PolyId polygon);
  int32_t AddAgent(const NavPoint& place, const AgentParams& parameters) { return AddAgent(place.Position, parameters, place.Polygon); }
  // False for a slot that the crowd doesn't have.
  bool RemoveAgent(int32_t index);
  Ptr<Agent> GetAgent(int32_t index) noexcept { return HasSlot(index) ? &agents_[index] : nullptr; }
  // A sleeping agent stands still, but is in the way of others.
  void Sleep(int32_t index, bool flag);
  // Pushes agents out during the next update. A handle has one circle.
  void AddExternalObstacleCircle(int32_t handle, const Vector3& position, double radius);

  void Update(double seconds);

  double COLLISION_RESOLVE_FACTOR = 1.0;
  bool EnableAdaptiveSampling = false;  // of velocities that avoid others

 private:
  struct Request {
    int32_t Agent, Index;
  };
  struct Place {
    double X, Z;
    int32_t Agent;
  };
  struct ObstacleCircle {
    int32_t Handle;
    Vector3 Position;
    double Radius;
  };

  bool HasSlot(int32_t index) const noexcept { return index >= 0 && index < static_cast<int32_t>(agents_.size()); }
  const TiledNavMesh& Mesh() const noexcept { return *query_.NavMesh; }
  template <class Step>
  void ForEachWalking(Step step);

  void CheckPlace(Agent& agent, double seconds);
  void SearchPath(Agent& agent);
  void SearchQueuedPaths();
  void OptimizeTopology(double seconds);
  void FindNeighbors();
  bool KeepsCorners(const Agent& agent) const;
  void FindCorners(Agent& agent);
  void StartAnimation(Agent& agent);
  bool FollowPath(Agent& agent, const Pathfinding::PolyPath& path, bool extend);
  void Steer(Agent& agent, double seconds);
  void Separate(Agent& agent);
  void PlanVelocity(Agent& agent);
  void ResolveCollisions();
  void MoveOnSurface(Agent& agent);
  void Animate(Agent& agent, double seconds);

  std::vector<Agent> agents_;
  std::vector<int32_t> active_;  // in the order in which they came
  const Vector3 halfSizes_;      // of the search for a lost agent's polygon
  NavMeshQuery query_, pathQuery_;

  std::vector<Request> requests_;  // the first is being searched
  int32_t requestCount_ = 0, searched_ = 0;
  Pathfinding::PolyPath path_, longPath_;  // scratch space
  std::vector<Place> places_;              // of all agents, by X
  VelocitySampler sampler_;
  std::vector<ObstacleCircle> circles_;
  std::vector<Vector3> pushes_;
};

}  // namespace Meshwalk::Crowds
