// Follows the states of an actor's animator, and lets happen what the table of its controller says for them: effects, sounds, colours.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "engine/Figures/Animator.h"

class Actor;
class EventPlayer;
namespace ovkAnimation {
struct EventInfo;
struct EventList;
}  // namespace ovkAnimation
namespace ovk2DFrame {
struct FrameList;
}

class AnimationEventBehaviour : public engine::Component, public engine::Animator::Listener {
 public:
  AnimationEventBehaviour();
  ~AnimationEventBehaviour() override;

  engine::Live<Actor> actor;

  Str currentStateName, currentStateClipName;
  float currAnimElapsedTime_s = 0, currAnimLength_s = 0;  // by the animator
  // In the time that events follow. The actor moves it.
  float realTimeElapsedTime_s = 0, realTimeLength_s = 0, prevRealTime_s = 0;
  bool IsForward = true;
  float LastEventPlayElapsedTime = 0;  // what is due before is passed over at the beginning of the next state

  int32_t frame = 0, maxFrame = 0;       // 30 a second
  Ref<ovk2DFrame::FrameList> frameList;  // null: at an even pace
  bool IsLoopState = false;
  int32_t Loop = 1;  // rounds that are left, -1 without an end
  int32_t LoopCount = 0;
  bool IsLoop() const { return originalLoop_ > 1 || originalLoop_ == -1; }

  // Events that were started go on by themselves, or end with the animation.
  void LetGo();

  void Enter(engine::Animator& animator, const engine::AnimatorState& state) override;
  void Update(engine::Animator& animator, const engine::AnimatorState& state) override;
  void Exit(engine::Animator& animator, const engine::AnimatorState& state) override;

 private:
  using Component::Update;
  void OnDestroy() override { LetGo(); }
  bool IsItsRound(const ovkAnimation::EventInfo& event);
  void Fire(const ovkAnimation::EventInfo& event, float late);

  int32_t originalLoop_ = 1;
  Ref<ovkAnimation::EventList> eventList_;
  std::vector<engine::Live<EventPlayer>> generatedEvents_;
  OrderedMap<int32_t, int32_t> lastEventsLoopCount_;  // the round in which an event was last due, by its row's id
  bool isSeenOutside_ = false;                        // of a cutscene's actor: its effects are, in the first round
  bool hasChangedModel_ = false;                      // it has hidden the actor, or given it something to hold
};
