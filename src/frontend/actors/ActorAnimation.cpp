#include "frontend/actors/Actor.h"
#include "frontend/effects/AnimationEventBehaviour.h"

void Actor::Update_Animation(float seconds) {
  if (const auto animator = ModelController()) animator->Step(seconds * animationSpeed);
}
void Actor::Update_AnimationTargetTime(float) {}
void Actor::Update_AnimationTargetFrame(int32_t) {}
void Actor::SkipToLastFrame() {}
void Actor::PlayAnimation(const Str& state, bool reset, float eventSkipTime) {
  const auto animator = ModelController();
  if (!animator) return;
  if (const auto events = ModelControllerBehavior()) events->LastEventPlayElapsedTime = eventSkipTime;
  reset ? animator->Play(Sym(state)) : animator->PlayOn(Sym(state));
  animator->Step(0);
}
bool Actor::IsFinishedAnimation(const Str& state) const {
  const auto animator = ModelController();
  return !animator || animator->HasEnded(Sym(state));
}
bool Actor::ChangeAnimationClip(const Str& state, const Str& clip, float length, bool loops) {
  const auto animator = ModelController();
  return animator && animator->Replace(Sym(state), clip, length, loops);
}
void Actor::ChangeAnimationParameter(Sym parameter, bool value) {
  if (const auto animator = ModelController()) animator->Set(parameter, value);
}
void Actor::SetAnimationTrigger(Sym trigger) { ChangeAnimationParameter(trigger, true); }
void Actor::ResetAnimationTrigger(Sym trigger) { ChangeAnimationParameter(trigger, false); }
void Actor::ChangeWeaponTarget(bool) {}
void Actor::PlayEmotion(Ptr<IES::IESClass>) {}
void Actor::PlayEmotion(const Str&) {}
void Actor::StopEmotion() {}
void Actor::PlayBuffAnimation(const ClientLib::BuffInstance&, BuffAnimState) {}
void Actor::Dead(engine::Vector3) { PlayAnimation("dead"); }
void Actor::PlayFootstep(const Str&) {}
void Actor::PlayStampEffect() {}
void Actor::PlayDeadParts() {
  const float scale = look_.DeadPartsScale;
  EffectSystem::Create(look_.DeadParts, {.Position = Object().Position(), .Scale = {scale, scale, scale}, .Layer = isMovieActor ? 30 : 8});
}
