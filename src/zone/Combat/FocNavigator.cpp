#include "zone/Combat/FocNavigator.h"

#include "navigation/PathFinder/PathAgent.h"

namespace ZoneServerLib::Components::Basic {

FocNavigator::FocNavigator() {}
FocNavigator::~FocNavigator() = default;
Vec3 FocNavigator::AgentDest() const { return {}; }
void FocNavigator::SetMaxSpeed(float speed) {}
PathFinder::NavigationPoint FocNavigator::RequestMoveTarget(const PathFinder::NavigationPoint& targetPos, std::string_view debugMsg) {
  return {};
}
bool FocNavigator::IsArrived(double range) const { return {}; }
void FocNavigator::ResetMove(std::string_view debugMsg) {}
void FocNavigator::SetMoveVelocity(Vec2 velocity, std::string_view debugMsg) {}
void FocNavigator::UpdateRequestMoveVelocity() {}
PathFinder::NavigationPoint FocNavigator::SetPosition(const PathFinder::NavigationPoint& posToSet) { return {}; }
PathFinder::NavigationPoint FocNavigator::SetPositionWithoutReset(const PathFinder::NavigationPoint& posToSet) { return {}; }
void FocNavigator::RemoveAgent() {}
Ptr<PathFinder::PathAgent> FocNavigator::PathAgent() { return {}; }
int32_t FocNavigator::PolyId() { return {}; }
Vec2 FocNavigator::AgentVel() { return {}; }
Vec3 FocNavigator::AgentPos() { return {}; }
PathFinder::NavigationPoint FocNavigator::CurrentNavigationPoint() { return {}; }
Meshwalk::Pathfinding::NavPoint FocNavigator::CurrentNavPoint() { return {}; }
void FocNavigator::MoveBy(Vec2 by) {}
void FocNavigator::Enabled(bool enabled) {}
void FocNavigator::SetSeparation(double s) {}
void FocNavigator::SetMaxAccel(double a) {}
void FocNavigator::SetObstacleAvoidance(bool b) {}
void FocNavigator::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib::Components::Basic
