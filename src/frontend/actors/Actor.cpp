/*
 * Runs an actor's life: it gets its helper components when enabled, is stepped each frame, is
 * shown or hidden, and is stripped for its next user. Update dresses it before moving and
 * colouring it; LateUpdate then applies looks and turns it. Clear takes off what it wears, and
 * Reset builds on Clear to restore the remaining state.
 */
#include "frontend/actors/Actor.h"

#include <algorithm>

#include "client/World/FieldObject.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/actors/Wears.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"

using namespace engine;

Actor::Actor() : wears_(Ref<Wears>::New()) {
  StepOrder = 5;  // after its owners
}
Actor::~Actor() = default;

// Takes a component that the object already has and adds one only if there is none, so enabling
// again makes no duplicates.
void Actor::OnEnable() {
  const auto own = [this]<class T>(Live<T>& component) {
    if (component) return;
    component = Object().GetComponent<T>();
    if (!component) component = &Object().AddComponent<T>();
  };
  own(colorizeBody_), own(effectEvent_);
  colorizeBody_->IsRoot = true;
}
void Actor::OnDestroy() {
  StopVoice();
  ReusableActorQueue::ReturnShadow(*this);
  Clear();
}

void Actor::Update() {
  Dress();
  // The actor may be destroyed by the time Dress returns, and then the rest of the step mustn't
  // run.
  if (IsDestroyed) return;
  // Elsewhere the owner steps the animation.
  if (IsUI) Update_Animation(Time::deltaTime());
  GoOnWithBuff();
  Slide();
  UpdateColors();
}
void Actor::LateUpdate() {
  UpdateLooks();
  Turn();
}

// The list names priorities to leave out, but any of the five flags overrules it: with 30 in the
// list, an actor of priority 30 is still shown in the barrack.
bool Actor::IsShown(const std::vector<int32_t>& exceptions) const {
  return IsUI || IsPopupUI || isInBarrack || isInCreate || isMovieActor || std::ranges::find(exceptions, priority) == exceptions.end();
}

void Actor::ShowActor() { Show(true); }
void Actor::HideActor() { Show(false); }
void Actor::Show(bool isShown) {
  isVisible_ = isShown;
  for (Renderer* renderer : wears_->Renderers({wears_->Parts.data(), wears_->Effects.data()})) renderer->Enabled(isShown);
  for (Worn& effect : wears_->Effects) {
    if (!effect.Object()) continue;
    effect.Effect->reusable = isShown;
    effect.Object()->Active(isShown);
  }
  if (isShown) colorizeBody_->CheckMaterials();
}

void Actor::Clear() {
  for (size_t i = std::size(wears_->All); i-- > 0;) {
    Worn& worn = wears_->All[i];
    worn.IsLoading = false;
    TakeOff(worn, worn.Kind == Worn::Is::Controller && isInBarrack ? 0 : priority);
    worn.Wish = {};
    // The walk runs backwards, so the first effect slot is the last one reached: by now all worn
    // effects are off.
    if (&worn == wears_->Effects.data()) ClearAnimationEffects(true);
  }
  ActorResourceManager::Return(wears_->HairTexture, priority);
  wears_->HasEnded = false;
  look_.HidesFace = false;
}
void Actor::ClearAnimationEffects(bool immediate) {
  if (effectEvent_) effectEvent_->Clear(immediate);
}

void Actor::Reset() {
  StopVoice(), CancelSound();
  shadow = {};
  // Has to come before the build fields are reset, because Clear reads isInBarrack to choose the
  // controller's priority.
  Clear();
  static_cast<ActorBuild&>(*this) = {};
  look_ = {}, going_ = {};
  ChangeVoice("");
  dummies_ = {};
  isVisible_ = false;
  Is2D(false), EnableSilhouette(false);
  // Otherwise the last user's callbacks would run for the next one's build.
  buildCallbacks.onRootBuildFinish.Clear(), buildCallbacks.onControllerBuildFinish.Clear();
  buildCallbacks.onBuildFinish.Clear(), buildCallbacks.onDisposableBuildFinish.clear();
  if (colorizeBody_) colorizeBody_->Reset();
  Object().LocalPosition = {}, Object().LocalScale = {1, 1, 1};
}

void Actors::Talk(int32_t handle, bool isTalking) {
  const auto agent = FieldObjectGenerator::GetAgent(handle);
  if (!agent) return;
  // Turns only when talk begins, and the player's own agent doesn't turn to itself.
  if (const auto player = FieldObjectGenerator::GetPlayerAgent(); isTalking && player && player != agent)
    agent->LookAtTarget(player->Handle());
  if (agent->actor) agent->actor->ChangeAnimationParameter(Kv7AnimatorParameters::TALK, isTalking);
}
