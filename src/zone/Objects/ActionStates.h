// The action states of players, NPCs and collecting resources. A state
// asks for the next one with SetStateTrigger and never changes the machine itself.
#pragma once

#include "foundation/Util/Vec2.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class ActionState : public FocActionAgent::StateMachine::StateBase {
 protected:
  using State = GameCommon::ACTIONFSMSTATE;
};

// Until the animation of its appearance is over.
class State_FieldCharBorn final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;

 private:
  double length_born = 0;
};

// Stands still until another state is requested from outside.
class StandingState : public ActionState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
};
class State_FieldCharIdle final : public StandingState {};
class State_FieldCharFreeze final : public StandingState {};
class State_FieldCharStun final : public StandingState {};

// Hit, for as long as the hits' delays add up to. Not again within half a second.
class State_FieldCharFlinch final : public StandingState {
 public:
  bool OnCheckChangeStateCondition(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;
  void OnEnd(FieldObject& fo, const State& next) override;

 private:
  static constexpr double IGNOREFLINCHDELAY = 0.5;
  double stateEndTime_ = 0;  // in the object's time
};

// Clings to another object.
class State_FieldCharAttached final : public StandingState {
 public:
  void OnUpdate(FieldObject& fo, double step) override;
};

// Thrown along the ground, at most to the border of the mesh.
class State_FieldCharKnockBack final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;
  void OnEnd(FieldObject& fo, const State& next) override;

 private:
  bool CutAtBorder(FieldObject& fo);

  Vec2 startPos_, endPos_;
  double duration_ = 0;
  bool updateKnockBack_ = false;
};

// A state in which the object can walk, as its movement component was asked to.
class WalkingState : public ActionState {
 protected:
  static void StartWalk(FieldObject& fo, std::string_view debugMsg);
  // A step in the wanted direction.
  static void WalkAhead(FieldObject& fo, std::string_view debugMsg, bool look = true);
  // A step to the wanted place.
  static void WalkToDest(FieldObject& fo, const MoveDestRequest& request, std::string_view debugMsg);
  static bool IsComplete(FieldObject& fo, const MoveDestRequest& request);
};

class State_FieldCharMove final : public WalkingState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;

 private:
  bool onCompleteInvoked_ = false;
};

// There are no heights: a jump is a walk that can't be left before its time.
class State_FieldCharJump final : public WalkingState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;
  void OnEnd(FieldObject& fo, const State& next) override;

 private:
  static constexpr double JumpDuration = 1.3;
};

// Waits for a resurrection.
class State_PlayerDead final : public StandingState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;

 private:
  bool isProcessDead_ = false;
};

// The killers get their due, then the body goes.
class State_NonPlayerCharDead final : public StandingState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;

 private:
  double delayTime_ = 2;
  bool isRemoved_ = false;
};

// Collected from once.
class State_ResourceHit final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;
};

class State_ResourceDead final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;

 private:
  bool isRemoved_ = false;
};

}  // namespace ZoneServerLib
