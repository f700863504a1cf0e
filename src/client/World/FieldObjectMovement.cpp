// How an object walks and turns between the zone's reports: towards a goal, at its own speed. Those with a path agent
// follow it; the zone's word only corrects the agent.
#include "client/Control/SkillInstance.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"
#include "wire/Packet/Message/Movement.h"

namespace ClientLib {

using GameCommon::CasterState;
using Models::MoveInfo;
using PathFinder::NavigationPoint;
using Util::Vec2;

namespace {

// How far an agent may stray from the zone's word.
constexpr double kMaxAgentError = 3;

}  // namespace

// Path agents.

void FieldObject::InitPathAgent(Vec2 pos) {
  // An agent from before is given up first. Without NavInfo none is made here, and the Predict
  // methods then do nothing without an agent while MoveTo takes positions as they come.
  ResetPathAgent();
  if (client_.NavInfo) PathAgent = client_.NavInfo->CreatePathAgent({pos, 0}, PathFinder::NavInfo::GetDefaultAgentParam());
}

// Uses PathAgent without a test, so a caller makes sure that there is one.
void FieldObject::StopAgentAt(Vec2 pos) {
  PathAgent->ResetMove();
  PathAgent->SetPosition({pos, 0});
}

// With an agent the object takes the point that SetPosition hands back, not pos itself, so that
// object and agent stand at the same place.
void FieldObject::MoveTo(Vec2 pos) { Position(PathAgent ? PathAgent->SetPosition({pos, 0}).Point2D() : pos); }

// A zero direction stops the agent. An object that may not move stops it only if it is still
// going, so a stun that lasts doesn't reset the agent at each call.
void FieldObject::PredictMoveDir(Vec2 moveDir) {
  if (!PathAgent) return;
  const bool isAble = IsAbleToMove();
  if (isAble && moveDir != Vec2::zero) {
    // The direction isn't normalized here: a length of 1 at speed 5 asks for a velocity of 5, a
    // length of 0.5 for 2.5.
    PathAgent->RequestMoveVelocity(moveDir * MoveSpeed());
  } else if (isAble || !PathAgent->IsStop()) {
    StopAgentAt(Position());
  }
}

void FieldObject::PredictMoveDest(const NavigationPoint& point) {
  if (!PathAgent) return;
  if (IsAbleToMove()) {
    PathAgent->SetMaxSpeed(MoveSpeed());
    PathAgent->RequestMoveTarget(point, "");
  } else if (!PathAgent->IsStop()) {
    StopAgentAt(Position());
  }
}

void FieldObject::PredictMoveDestStop() {
  if (PathAgent) StopAgentAt(Position());
}

// The zone's reports.

void FieldObject::MoveEnqueue(const Packet::Message::PKS_ZC_FIELDOBJECT_MOVE_INFO& info) {
  const Vec2 pos(info.x, info.y);
  if (PathAgent) {
    // Small differences are left alone so that the object doesn't jerk. With the report at (10,
    // 0), an agent at (14, 0) is 4 off and is put back; one at (12, 0) is 2 off and keeps its
    // place.
    if (pos.DistanceTo(PathAgent->AgentPos()) > kMaxAgentError) {
      StopAgentAt(pos);
    } else if (!IsPlayer()) {
      if (info.dx == 0 || info.dy == 0) {
        StopAgentAt(pos);
      } else {
        // dx and dy serve as a point to walk to, not as a direction.
        PredictMoveDest({Vec2(info.dx, info.dy), 0});
      }
    }
  }
  // Set with or without an agent. ProcessMoveQueue replaces it with the agent's own place while
  // the object is able to move, so the reported goal counts for the others.
  GoalMoveInfo = {info.timestamp, pos, info.moveType};
}

// Takes one entry at most per call, and only once the shown time has reached its timestamp. Just
// the front is looked at, so a later entry waits for those before it.
void FieldObject::ChangeDirection() {
  if (LookQueue.empty() || LookQueue.front().timestamp > client_.Clock->Shown()) return;
  LookDir(LookQueue.front().look);
  LookQueue.erase(LookQueue.begin());
}

// The step of a frame.

bool FieldObject::IsAbleToMove() const {
  // For an attached object UnableToMove doesn't count. An attack holds the object only while
  // IsCurrentMoveHolding says so.
  return IsAlive() && !IsStun() && !IsFreeze() && (IsAttached() || !UnableToMove()) && !(IsInAttack() && IsCurrentMoveHolding());
}

void FieldObject::ProcessMoveQueue(double elapsedTime) {
  if (!ActionFSM) return;  // items and skill objects
  const bool isAble = IsAbleToMove();
  if (PathAgent && isAble) GoalMoveInfo = {client_.Clock->Shown(), PathAgent->AgentPos(), !PathAgent->IsStop()};

  // Two ways of not moving: stay leaves LastProcessed as it was, stand also records the present
  // place and time in it.
  const auto stay = [&] {
    moveDir_ = {};
    LastMoveLen = 0;
  };
  const auto stand = [&] {
    stay();
    LastProcessed = {client_.Clock->Now(), Position(), 0};
  };
  // Tested before isAble, so that a push or dash doesn't write LastProcessed even if the object is
  // stunned as well.
  if (IsInKnockback() || IsInQuickMove() || LastProcessed == MoveInfo::Null) return stay();
  if (!isAble) return stand();
  if ((IsInAttack() && !IsWalkingInAttack()) || GoalMoveInfo == MoveInfo::Null) return stay();
  const Vec2 way = GoalMoveInfo.pos - Position();
  const double length = way.magnitude();
  // Dividing by a length near zero would give no usable direction.
  if (length < 1e-6) return stand();

  LastMoveLen = length;
  moveDir_ = way / length;
  Ptr<const FieldObject> pace = this;
  // What is attached goes at the speed of its carrier, and stays where it is if the carrier isn't
  // found.
  if (IsAttached()) pace = client_.GetFieldObject(AttachInfo.AttachCasterHandle);
  if (!pace) return;
  const double step = elapsedTime * pace->MoveSpeed();
  // Never past the goal: with 2 left at speed 5, a frame of 0.1 s steps 0.5, while one of 0.5 s
  // would step 2.5 and lands on the goal instead.
  Position(step > length ? GoalMoveInfo.pos : Position() + moveDir_ * step);
  CurrentVelocity = way;
  // Comes after moveDir_ and the new position are set, since it reads both.
  LookAhead();
  LastProcessed = {client_.Clock->Now(), Position(), 1};
}

// Most casts keep the caster where it is.
bool FieldObject::IsWalkingInAttack() const {
  return PrevCasterState == CasterState::Walkshot || casterState_ == CasterState::Charge || casterState_ == CasterState::Channeling ||
         casterState_ == CasterState::Channelingshot || casterState_ == CasterState::Walkshot;
}

void FieldObject::LookAhead() {
  switch (CurrentAction()) {
    case ACTIONFSMSTATE::ATTACK:
      if (!CurrentAttackInstance || !CurrentAttackInstance->LookAt) {
        lookDir_ = moveDir_;
      } else if (const auto target = client_.GetFieldObject(CurrentAttackInstance->TargetHandle)) {
        LookDir(CalibratedDirection((target->Position() - Position()).Normalize()));
      } else {
        // The target is gone, so the way walked gives the direction.
        LookDir(CurrentAttackInstance->ActiveType == CasterState::Walkshot ? CalibratedDirection(moveDir_) : moveDir_);
      }
      break;
    case ACTIONFSMSTATE::JUMP:
      lookDir_ = moveDir_;
      if (jumpState_ == JumpState::None) SetStateTrigger(ACTIONFSMSTATE::MOVE);
      break;
    case ACTIONFSMSTATE::IDLE:
      // An idle object that has been moved asks for MOVE, and falls through to be turned in this
      // same frame.
      SetStateTrigger(ACTIONFSMSTATE::MOVE);
      [[fallthrough]];
    case ACTIONFSMSTATE::MOVE:
      lookDir_ = moveDir_;
      break;
    default:
      break;
  }
}

// Fixed moves: pushes, dashes, jumps.

void FieldObject::SetFixedMoveInfo(const Packet::Message::PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO& info) {
  LookDir({info.LookdirX, info.LookdirY});
  FixedMoveInfo = {Util::EasingType{info.EasingType}, Util::EasingFlag{info.EasingFlag}, info.Duration, info.DistY, 0,
                   {info.StartX, info.StartY},        {info.DistX, info.DistZ}};
  GoalMoveInfo = {client_.Clock->Now(), {}, 0};
  // The calculation reads FixedMoveInfo and writes its result into GoalMoveInfo.pos, so both are
  // filled in before.
  FixedMoveCalculation(client_.Clock->Now() + info.Duration, GoalMoveInfo.pos);
}

bool FieldObject::FixedMoveCalculation(double elapsedTime, Vec2& resultPos) const {
  const Models::FixedMoveInfo& move = FixedMoveInfo;
  resultPos = Util::Easing::PlayAction(move.Type, move.Flag, elapsedTime, move.StartPos, move.DistPos, move.Duration, true);
  return CutAtWall(move.StartPos, resultPos);
}

// Shortens the way to its free part and returns whether it was free all along. From (0, 0) to (10,
// 0) with 0.4 clear, end becomes (4, 0) and the result is false.
bool FieldObject::CutAtWall(Vec2 start, Vec2& end) const {
  const double clear = client_.NavInfo->SafetyDirectMove(start, end);
  if (clear >= 1) return true;
  end = start + (end - start) * clear;
  return false;
}

void FieldObject::StartFixedMove() {
  // Follows SetFixedMoveInfo, which replaces the whole struct and with it any start time.
  FixedMoveInfo.StartTime = client_.Clock->Now();
  StartMoveActionEvent();
}
void FieldObject::EndFixedMove() { EndMoveActionEvent(); }

}  // namespace ClientLib
