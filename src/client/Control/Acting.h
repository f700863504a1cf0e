// Acting on a target over many frames: walk there, then fight, gather, talk or open. Each call is one step.
#pragma once

#include "behavior/BehaviorTree/BehaviorContext.h"
#include "client/Session/Client.h"
#include "client/Session/Subject.h"
#include "foundation/Util/Clock.h"

namespace ClientLib {

using BehaviorTree::ReturnCode;

class Acting final : public Subject {
 public:
  using Subject::Subject;

  // Enemies are fought with the player's running skill, else with the given one; 0 for none.
  ReturnCode ActOn(int32_t targetHandle, int32_t skillClassId, double deltaTime);
  // The player has reached the NPC to talk to, or the object to use.
  void Trigger(FieldObject& target);

  // The action button: ends the dialogue that is shown, else acts on the most fitting object nearby.
  void PressButton();
  // If the target lives. Out of reach, the player walks there first.
  void Kill(int32_t targetHandle, int32_t skillClassId);
  // The player has come to where it was sent by this request.
  void OnArrived(int32_t reqHandle);
  // In each frame: a charge that the action button holds ends when the player does something else.
  void Update(double elapsedTime);
  void CancelCharge();

  void Forget(Ended what) override;

 private:
  template <class Place>
  bool WalkUpTo(FieldObject& target, bool isThere, double deltaTime, Place placeToStand);
  ReturnCode Visit(FieldObject& target, double deltaTime);
  ReturnCode Collect(FieldObject& target, double deltaTime);
  ReturnCode Fight(Ptr<FieldObject> target, SkillInstance& skill, double deltaTime);

  struct OnArrival {
    int32_t reqHandle = 0, targetHandle = 0, skillClassId = 0;
  };
  Util::Clock walkClock_{0.1}, fightClock_{0.2};  // when to look for a new way
  OnArrival onArrival_;
  bool isCharging_ = false;
  double sinceUpdate_ = 0;
};

}  // namespace ClientLib
