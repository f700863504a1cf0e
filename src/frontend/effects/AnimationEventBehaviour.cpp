#include "frontend/effects/AnimationEventBehaviour.h"

using engine::Animator, engine::AnimatorState;

void AnimationEventBehaviour::UpdateEventList(const Str&, const Str&) {}
void AnimationEventBehaviour::Update2DFrameList(const Str&) {}

void AnimationEventBehaviour::Enter(Animator&, const AnimatorState& state) {
  currentStateName = Str(state.Name.view());
  currentStateClipName = state.Clip.empty() ? currentStateName : state.Clip;
  LoopCount = 0, frame = 0;
  currAnimElapsedTime_s = realTimeElapsedTime_s = prevRealTime_s = 0;
  currAnimLength_s = realTimeLength_s = state.Length;
  maxFrame = static_cast<int32_t>(state.Length * 30) - 1;
  IsLoopState = state.Loops;
  originalLoop_ = Loop;
}
void AnimationEventBehaviour::Update(Animator& animator, const AnimatorState&) { currAnimElapsedTime_s = animator.Seconds(); }
void AnimationEventBehaviour::Exit(Animator&, const AnimatorState&) {}
