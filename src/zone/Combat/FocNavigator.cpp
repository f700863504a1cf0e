/*
 * Ties a field object to an agent on its map's navigation mesh. The agent is made when the object
 * enters a map and removed when it leaves, and in between the methods here pass moves, positions
 * and settings on to it. A target goes to the agent at once, while a velocity is stored and waits
 * for UpdateRequestMoveVelocity, so the two kinds of request must not override each other by
 * accident.
 */
#include "zone/Combat/FocNavigator.h"

#include <cmath>

#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/Crowd.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"
#include "zone/Console/FocTraceLogCollector.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using PathFinder::NavigationPoint;

FocNavigator::FocNavigator() = default;
FocNavigator::~FocNavigator() = default;

void FocNavigator::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::enteredMap) {
    OnEnteredMap(As<EnteredMapMessage>(msgBody));
  } else if (msgId == ServerMsg::leavedMap) {
    mapName_ = nullptr;
    RemoveAgent();
  }
}

void FocNavigator::OnEnteredMap(Ptr<const EnteredMapMessage> message) {
  FieldObject& fo = *Parent();
  FieldMap& map = *fo.CurrentMap();
  mapName_ = map.ClassName();
  // Forgets what the former agent was told, so that the first call of Enabled on this map isn't
  // taken for a repeat.
  isEnabled_.reset();

  auto params = PathFinder::NavInfo::GetDefaultAgentParam();
  const bool isPlayer = fo.HasTag(EFOTag::PC);
  if (isPlayer) {
    // Players and other objects get different limits; for the others the query range is also tied
    // to their size, so a radius of 0.5 gives a range of 1.
    params.iterationLimit = -1;
  } else {
    params.iterationLimit = 50;
    params.CollisionQueryRange = params.Radius * 2;
  }
  NavigationPoint place(fo.Position(), 0);
  // The message, if there is one, supplies the height and the polygon. Otherwise the object's own
  // position is used with polygon 0.
  if (message) place = {place.Point.SetY(message->posYToAdd), message->polyIdToAdd};
  pathAgent_ = map.NavInfo()->CreatePathAgent(place, params);
  if (pathAgent_) return;

  // CreatePathAgent gave no agent. The object couldn't move on this map, so after the log entry it
  // is removed by Suicide.
  constexpr auto limit = PathFinder::NavInfo::MaxFieldObjectCount;
  if (isPlayer) {
    Logger::Log::Error("FocNavigator", "Fail initialize PathAgent (user:{0}). Fieldmap({1}) object count over {2}",
                       fo.Client() ? fo.Client()->FamilyName() : Str(), mapName_, limit);
  } else {
    Logger::Log::Error("FocNavigator", "Fail initialize PathAgent ({0}). Fieldmap({1}) object count over {2}", fo.ClassName(), mapName_,
                       limit);
  }
  fo.Suicide();
}

void FocNavigator::RemoveAgent() {
  // The member is emptied before the agent is removed, so a second call does nothing.
  if (const auto agent = std::exchange(pathAgent_, nullptr)) agent->RemoveAgent();
}

void FocNavigator::Enabled(bool enabled) {
  // An empty optional equals neither true nor false, so the first call after entering a map gets
  // past this check.
  if (isEnabled_ == enabled) return;
  isEnabled_ = enabled;
  const auto agent = pathAgent_ ? pathAgent_->Agent() : nullptr;
  // Sleep is the opposite of enabled, so equal values mean that the agent is in the wrong state.
  // For example, enabled true with Sleep true wakes it, while a sleeping agent that is to be
  // disabled is left alone.
  if (agent && agent->Sleep == enabled) pathAgent_->NavInfo->crowd->Sleep(agent->agentId, !enabled);
}

// Requests.

NavigationPoint FocNavigator::RequestMoveTarget(const NavigationPoint& targetPos, std::string_view debugMsg) {
  if (!pathAgent_) {
    Logger::Log::Warn("FocNavigator", "RequestMoveTarget : path agent is null. request ignored");
    return {};
  }
  const Vec3& point = targetPos.Point;
  Trace(Parent(), "ReqMove POS:{0:F2},{1:F2},{2:F2}, POLY:{3} - {4}", {point.X, point.Y, point.Z, targetPos.PolyId, debugMsg});
  // Drops a velocity that still waits; otherwise the next UpdateRequestMoveVelocity would replace
  // this target.
  isRequest_ = false;
  return pathAgent_->RequestMoveTarget(targetPos, mapName_);
}

void FocNavigator::ResetMove(std::string_view debugMsg) {
  // The agent is reset at once, but the zero velocity only waits here and reaches it with the next
  // update.
  SetMoveVelocity({}, debugMsg);
  if (pathAgent_) pathAgent_->ResetMove();
}

void FocNavigator::SetMoveVelocity(Vec2 velocity, std::string_view debugMsg) {
  // Nothing is sent yet. If this is called several times before the next update, only the last
  // velocity counts.
  moveVelocity_ = velocity;
  isRequest_ = true;
  reqMoveVelocityDebugMsg_ = debugMsg;
}

void FocNavigator::UpdateRequestMoveVelocity() {
  // Taking the request clears it, so a velocity is passed on once, and one that finds no agent is
  // dropped.
  if (!std::exchange(isRequest_, false)) return;
  if (pathAgent_) pathAgent_->RequestMoveVelocity(moveVelocity_);
  Trace(Parent(), "ReqMove VEL:{0:F2}, {1:F2} - {2}", {moveVelocity_.X, moveVelocity_.Y, reqMoveVelocityDebugMsg_});
}

void FocNavigator::MoveBy(Vec2 by) {
  if (!pathAgent_) return;
  auto& agent = *pathAgent_->Agent();
  const auto velocity = agent.Vel, newVelocity = agent.NVel;
  // Borrows the agent's velocity for a single step: over a time of 1, a velocity of (3, 0) asks
  // for a shift of (3, 0). Both velocities are put back afterwards, so the agent's own movement
  // goes on as before.
  agent.Vel = agent.NVel = PathFinder::Helper::ToVector3(by);
  agent.Integrate(1);
  agent.Vel = velocity;
  agent.NVel = newVelocity;
  // The object takes the place that the agent reached, which keeps the two together.
  Parent()->Position(pathAgent_->AgentPos());
}

NavigationPoint FocNavigator::SetPosition(const NavigationPoint& posToSet) {
  return pathAgent_ ? pathAgent_->SetPosition(posToSet) : posToSet;
}
NavigationPoint FocNavigator::SetPositionWithoutReset(const NavigationPoint& posToSet) {
  return pathAgent_ ? pathAgent_->SetPositionWithoutReset(posToSet) : posToSet;
}

// The agent.

Ptr<PathFinder::PathAgent> FocNavigator::PathAgent() { return pathAgent_; }
Vec3 FocNavigator::AgentDest() const { return pathAgent_ ? pathAgent_->AgentDest() : Vec3(); }
// Without an agent this is false at any range, so code that waits for arrival must handle that
// case itself.
bool FocNavigator::IsArrived(double range) const { return pathAgent_ && pathAgent_->IsArrived(range); }
int32_t FocNavigator::PolyId() { return pathAgent_ ? pathAgent_->FirstPolyId() : 0; }
Vec2 FocNavigator::AgentVel() { return pathAgent_ ? pathAgent_->AgentVel() : Vec2(); }
Vec3 FocNavigator::AgentPos() { return pathAgent_ ? pathAgent_->AgentPosToVec3() : Vec3(); }
NavigationPoint FocNavigator::CurrentNavigationPoint() { return pathAgent_ ? pathAgent_->CurrentNavigationPoint() : NavigationPoint(); }
Meshwalk::Pathfinding::NavPoint FocNavigator::CurrentNavPoint() {
  return pathAgent_ ? pathAgent_->CurrentNavPoint() : Meshwalk::Pathfinding::NavPoint::Null;
}

void FocNavigator::SetMaxSpeed(float speed) {
  if (pathAgent_) pathAgent_->SetMaxSpeed(speed);
}
void FocNavigator::SetSeparation(double s) {
  if (!pathAgent_) return;
  // Only a value close to zero turns separation off; a negative one leaves it on. When it is
  // turned off, the old weight stays in the agent's parameters.
  const bool isOn = std::abs(s) > Util::Constants::EpsilonDouble;
  pathAgent_->EnableSeparation(isOn);
  if (isOn) pathAgent_->Agent()->Parameters.SeparationWeight = s;
}
void FocNavigator::SetMaxAccel(double a) {
  if (pathAgent_) pathAgent_->Agent()->Parameters.MaxAcceleration = a;
}
void FocNavigator::SetObstacleAvoidance(bool b) {
  if (pathAgent_) pathAgent_->EnableObstacleAvoidance(b);
}

}  // namespace ZoneServerLib::Components::Basic
