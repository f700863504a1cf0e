#include "zone/Combat/FocFieldCharMove.h"

namespace ZoneServerLib::Components::Basic {

void FocFieldCharMove::OnReceiveMoveDirMsg(const MoveDirMsg& m) {}
void FocFieldCharMove::OnReceiveMoveDestMsg(const MoveDestMsg& m, int32_t reqHandle) {}
bool FocFieldCharMove::MoveRequest(int32_t polyId, Vec3 point) { return {}; }
void FocFieldCharMove::MoveDirection(Vec2 value) {}
bool FocFieldCharMove::SetDestination(const NavigationPoint& targetDest, bool syncCheck) { return {}; }
void FocFieldCharMove::StartMoveDest(double speed, std::string_view debugMsg) {}
void FocFieldCharMove::UpdateMove() {}
void FocFieldCharMove::OnStopMoveDest() {}
void FocFieldCharMove::MoveDestCancel(int32_t reqHandle) {}
double FocFieldCharMove::EvaluateAttackRangeBySkill(float distanceUnit, ISkill& skill) { return {}; }
Vec2 FocFieldCharMove::InitKnockBack(double& duration) { return {}; }
bool FocFieldCharMove::UpdateKnockBack(double deltaTime) { return {}; }
Vec2 FocFieldCharMove::Position() { return {}; }
MovementRequestType FocFieldCharMove::CurrentMovementType() { return {}; }
PathFinder::NavigationPoint FocFieldCharMove::Destination() { return {}; }
Vec2 FocFieldCharMove::MoveDirection() { return {}; }
void FocFieldCharMove::SetSpeed(double speed) {}
void FocFieldCharMove::StopMove() {}
void FocFieldCharMove::MoveViaDest(Vec2 dest) {}
void FocFieldCharMove::MoveViaDest(const PathFinder::NavigationPoint& dest) {}
void FocFieldCharMove::MoveViaDest(const MoveDestRequest& req) {}
MoveDestRequest FocFieldCharMove::MakeDefaultMoveDestRequest(const PathFinder::NavigationPoint& dest) { return {}; }
void FocFieldCharMove::LookWhereYouAreGoing(Ptr<IMobility> m) {}
MoveRequestResult FocFieldCharMove::MoveForAttack(int32_t targetHandle, float distanceUnit, double speed) { return {}; }
MoveRequestResult FocFieldCharMove::MoveForSkill(int32_t targetHandle, float distanceUnit, Ptr<ISkill> skill, double speed) { return {}; }
void FocFieldCharMove::SetPosition(const PathFinder::NavigationPoint& posToSet) {}
void FocFieldCharMove::WarpToDest(Vec2 dest, Vec2 lookDir) {}
void FocFieldCharMove::SetWarp(double range, Vec2 targetPosition, Vec2 warpDest, Vec2 lookDir) {}
void FocFieldCharMove::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocFieldCharMove::SetSubDest(int32_t reqHandle) {}

}  // namespace ZoneServerLib::Components::Basic
