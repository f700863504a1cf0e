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

// Lasts for the animation of the object's appearance.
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

// The reaction to a hit, for the sum of the hits' delays. Not again within half a second.
class State_FieldCharFlinch final : public StandingState {
 public:
  bool OnCheckChangeStateCondition(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;
  void OnEnd(FieldObject& fo, const State& next) override;

 private:
  static constexpr double IGNOREFLINCHDELAY = 0.5;
  double stateEndTime_ = 0;  // in the object's time
};

// Attached to another object.
class State_FieldCharAttached final : public StandingState {
 public:
  void OnUpdate(FieldObject& fo, double step) override;
};

// Thrown along the ground, no farther than the border of the mesh.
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

// The base of states in which the object can walk, by the requests of its movement component.
class WalkingState : public ActionState {
 protected:
  static void StartWalk(FieldObject& fo, std::string_view debugMsg);
  // One step in the requested direction.
  static void WalkAhead(FieldObject& fo, std::string_view debugMsg, bool look = true);
  // One step towards the requested place.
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

// A walk that can't be left before its time: the zone knows no heights.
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

// Rewards the killers; then the body is removed.
class State_NonPlayerCharDead final : public StandingState {
 public:
  void OnStart(FieldObject& fo, const State& previous) override;
  void OnUpdate(FieldObject& fo, double step) override;

 private:
  double delayTime_ = 2;
  bool isRemoved_ = false;
};

// The resource was hit by a collector.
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
