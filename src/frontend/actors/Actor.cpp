#include "frontend/actors/Actor.h"

#include <algorithm>

#include "frontend/effects/AnimationEventBehaviour.h"
#include "frontend/effects/EffectEvent.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"

Actor::Actor() = default;
Actor::~Actor() = default;

bool Actor::IsShown(const std::vector<int32_t>& exceptions) const {
  return IsUI || IsPopupUI || isInBarrack || isInCreate || isMovieActor || std::ranges::find(exceptions, priority) == exceptions.end();
}

void Actor::Clear() {}
void Actor::Reset() {}
void Actor::ShowActor() { isVisible_ = true; }
void Actor::HideActor() { isVisible_ = false; }
void Actor::ClearAnimationEffects(bool) {}
Ptr<EffectEvent> Actor::effectEvent() const { return Object().GetComponent<EffectEvent>(); }

void Actors::Talk(int32_t handle, bool isTalking) {
  const auto agent = FieldObjectGenerator::GetAgent(handle);
  if (agent && agent->actor) agent->actor->ChangeAnimationParameter(Kv7AnimatorParameters::TALK, isTalking);
}
