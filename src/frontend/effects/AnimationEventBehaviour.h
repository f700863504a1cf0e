// Follows the states of an actor's animator, and lets happen what the table of its controller says for them: effects, sounds, colours.
#pragma once

#include "base/Str.h"
#include "engine/Figures/Animator.h"

class Actor;

class AnimationEventBehaviour : public engine::Component, public engine::Animator::Listener {
 public:
  engine::Live<Actor> actor;

  Str currentStateName, currentStateClipName;
  float currAnimElapsedTime_s = 0, currAnimLength_s = 0;  // by the animator
  // In the time that events follow. The actor moves it.
  float realTimeElapsedTime_s = 0, realTimeLength_s = 0, prevRealTime_s = 0;
  bool IsForward = true;
  float LastEventPlayElapsedTime = 0;  // what is due before is passed over at the beginning of the next state

  int32_t frame = 0, maxFrame = 0;  // 30 a second
  bool IsLoopState = false;
  int32_t Loop = 1;  // rounds that are left, -1 without an end
  int32_t LoopCount = 0;
  bool IsLoop() const { return originalLoop_ > 1 || originalLoop_ == -1; }

  void UpdateEventList(const Str& controller, const Str& state);
  void Update2DFrameList(const Str& controller);

  void Enter(engine::Animator& animator, const engine::AnimatorState& state) override;
  void Update(engine::Animator& animator, const engine::AnimatorState& state) override;
  void Exit(engine::Animator& animator, const engine::AnimatorState& state) override;

 private:
  using Component::Update;
  int32_t originalLoop_ = 1;
};
