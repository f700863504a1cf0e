#include "frontend/effects/ZelkorSkillObject.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Particles.h"
#include "foundation/Util/RAND.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/shell/Shared.h"
#include "frontend/tools/ActorStudio.h"

using OVK::Shared::Chance;
using SkillEffect = ovkSkillObject::EffectInfo;
using namespace engine;

namespace {

constexpr float kUnaimed = 5;  // how far it flies ahead without a target

Vector3 Towards(Vector3 way) {
  const float length = way.Length();
  return length > 0 ? way * (1 / length) : Vector3{};
}
Vector3 InBall(float radius) {
  const float up = Chance(-1, 1), turn = Chance(0, 6.2831853), flat = std::sqrt(1 - up * up);
  return Vector3{flat * std::cos(turn), up, flat * std::sin(turn)} * (radius * std::cbrt(Chance(0, 1)));
}
// Pooled actors that are at rest are nobody's target.
bool IsThere(const Live<Actor>& actor) { return actor && actor->Object().IsActiveInTree(); }

}  // namespace

ZelkorSkillObject::ZelkorSkillObject() = default;

bool ZelkorSkillObject::Group::IsRunning() const {
  return std::any_of(Routines.begin(), Routines.end(), [](const RoutineHandle& routine) { return routine.IsRunning(); });
}
void ZelkorSkillObject::Group::Return(bool immediate) {
  for (RoutineHandle& routine : Routines) routine.Stop();
  Routines.clear();
  for (const auto& effect : std::exchange(Effects, {})) EffectSystem::Return(effect, immediate);
}

void ZelkorSkillObject::InitSkillEvent(const ClientLib::SkillObjectInfo& object, const Ref<const ovkSkillObject::EventList>& events,
                                       Ptr<Actor> caster, Ptr<Actor> target, Vector3 start, Vector3 ground) {
  info_.emplace(object), events_ = events, caster_ = caster, target_ = target;
  if (!caster || !caster->IsShowEffect()) return Disable();
  targetType_ = object.IESClass ? object.IESClass->GetStringOrDefault("TargetType") : Str("");
  if (object.MoveType == "fire" || object.MoveType == "arrive") {
    BeginFlight(start, ground);
  } else if (object.MoveType == "chain") {
    BeginChain(start);
  } else {
    Lie(start, ground);
  }
}

void ZelkorSkillObject::Face(Vector3 point) {
  const Vector3 way = point - Object().Position();
  Object().Rotation(way == Vector3{} ? Quaternion() : LookAlong(way));
}

// Flights.

void ZelkorSkillObject::BeginFlight(Vector3 start, Vector3 ground) {
  const GameObject& caster = caster_->Object();
  const float speed = static_cast<float>(info_->Speed);
  start_ = {start.x, caster.Position().y, start.z};
  if (!events_->effects.empty()) {
    const SkillEffect& first = events_->effects.front();
    if (const auto hand = caster_->ModelTransform(first.dummyName)) start_ = hand->Position();
    start_ = start_ + caster.Rotation() * first.position;
  }
  Object().Position(start_);

  const Vector3 ahead = caster.Rotation() * Vector3{0, 0, 1};
  const auto secondsFor = [&](float way) { return speed > 0 ? way / speed : 0; };
  if (targetType_ == "ground") {
    target_ = {};
    end_ = ClientUtil::GetGroundPosition(ground);
    duration_ = secondsFor((start_ - end_).Length());
  } else if (info_->MoveType == "fire" || targetType_ == "lookdir") {
    target_ = {};
    duration_ = static_cast<float>(info_->LifeTime);
    end_ = start_ + ahead * (speed * duration_);
  } else if (!target_) {
    duration_ = secondsFor(kUnaimed);
    end_ = start_ + ahead * kUnaimed;
  } else {
    const auto hit = target_->HitDummyTr();
    end_ = hit ? hit->Position() : target_->Object().Position();
    duration_ = secondsFor((end_ - caster.Position()).Length());
    aim_ = end_ + InBall(.5f);
    aim_.y = std::max(aim_.y, 2 * end_.y - aim_.y);
  }
  Face(end_);

  const float length = speed * duration_;
  const auto off = [&](double ratio, Vector3 axis) {
    return Object().Rotation() * axis * (static_cast<float>(std::clamp(ratio, -1.0, 1.0)) * length);
  };
  arc_ = off(info_->ParabolaRatio.X, {1, 0, 0}) + off(info_->ParabolaRatio.Y, {0, 1, 0}) + off(info_->ParabolaRatio.Z, {0, 0, 1});
  phase_ = Phase::Flies, elapsed_ = 0;
  for (const SkillEffect& effect : events_->effects) Play(Flight, effect, &Object(), {});
}

void ZelkorSkillObject::Fly(float seconds) {
  elapsed_ += seconds;
  if (elapsed_ >= duration_) return Arrive();
  if (IsThere(target_)) end_ = target_->Get2DPosition(aim_);
  const float share = elapsed_ / duration_;
  const auto eased = [&](float from, float to) {
    return Util::Easing::Calculation(info_->MoveEasingType, info_->MoveEasingFlag, elapsed_, from, to - from, duration_, true);
  };
  const Vector3 line{eased(start_.x, end_.x), eased(start_.y, end_.y), eased(start_.z, end_.z)};
  const Vector3 place = line + arc_ * (4 * share * (1 - share));
  if (!(place == Object().Position())) Face(place);
  Object().Position(place);
}

void ZelkorSkillObject::Arrive() {
  Object().Position(end_);
  groups_[Flight].Return(true);
  phase_ = Phase::Strikes;
  const bool isMet = IsThere(target_);
  Vector3 place = end_;
  if (const auto camera = Camera::Main(); isMet && camera) {
    Vector3 low, high;
    const auto hit = target_->HitDummyTr();
    const bool hasSize = hit && target_->GetBounds(low, high) && high.x > low.x && high.y > low.y && high.z > low.z;
    const float nearer = hasSize ? ((high - low) * .5f).Length() * .8f * hit->LocalScale.x : 1;
    place = place + Towards(camera->Object().Position() - end_) * nearer;
  }
  if (isMet && ActorStudio::Globals::actorEnable) {
    target_->hitDuration = .1f;
    target_->ColorizeBody(Colorize::Type::Additive, 0, {.5f, .5f, .5f, 1}, .1f, .1f, true);
  }
  const bool isHit = isMet || targetType_ == "ground";
  for (const SkillEffect& hit : events_->hits)
    if (hit.effectType == (isHit ? "HitTime" : "HitFail")) Play(Hit, hit, nullptr, place);
}

// What doesn't fly.

void ZelkorSkillObject::BeginChain(Vector3 start) {
  phase_ = Phase::Lies;
  if (!target_) return;
  start_ = ClientUtil::GetGroundPosition(start), end_ = ClientUtil::GetGroundPosition(target_->Object().Position());
  Object().Position(start_);
  Face(end_);
  for (const SkillEffect& effect : events_->effects) {
    const bool isAtEnd = effect.effectType == "ChainEnd";
    if (isAtEnd || effect.effectType == "ChainStart" || effect.effectType == "Chain")
      Play(Chain, effect, isAtEnd ? &target_->Object() : &Object(), effect.position);
  }
}

void ZelkorSkillObject::Lie(Vector3 start, Vector3 ground) {
  phase_ = Phase::Lies;
  start_ = caster_->Object().Position();
  const Vector3 place = targetType_ == "ground" ? ground : start;
  if (!ClientUtil::GetGroundPosition(place, end_)) end_ = {place.x, start_.y, place.z};
  Object().Position(end_);
  const Vector3 ahead{end_.x - start_.x, 0, end_.z - start_.z};
  Object().Rotation(info_->MoveType == "none" ? caster_->Object().Rotation() : ahead == Vector3{} ? Quaternion() : LookAlong(ahead));
  for (const SkillEffect& effect : events_->effects) Play(Hit, effect, &Object(), effect.position);
  for (const SkillEffect& effect : events_->endEffects) Play(End, effect, &Object(), effect.position);
}

// Effects.

void ZelkorSkillObject::Play(Kind kind, const SkillEffect& effect, Ptr<GameObject> parent, Vector3 position) {
  if (!OVK::Shared::IsNone(effect.effectName))
    groups_[kind].Routines.push_back(StartRoutine(Playing(this, kind, effect, parent, position)));
}

base::Routine<Wait> ZelkorSkillObject::Playing(Live<ZelkorSkillObject> object, Kind kind, SkillEffect effect, Live<GameObject> parent,
                                               Vector3 position) {
  Ref<EffectSystem::EffectInstance> shown;
  float waited = 0;
  while (!shown) {
    shown = EffectSystem::Create(effect.effectName, {.Position = position,
                                                     .Rotation = effect.rotation,
                                                     .Scale = effect.scale,
                                                     .Target = parent.get(),
                                                     .IsAttached = true,
                                                     .Is2D = kind == Chain && object->caster_ && object->caster_->Is2D()});
    if (shown) break;
    if (EffectSystem::StateOf(effect.effectName) == LoadState::NotFound) co_return;
    auto wait = Wait::Frame();
    co_yield wait;
    waited += Time::deltaTime();
  }
  object->groups_[kind].Effects.push_back(shown);
  if (effect.effectType == "Chain")
    for (Particles* beam : shown->go->GetComponentsBelow<Particles>()) {
      beam->Target = {object->end_.x, shown->go->Position().y, object->end_.z};
      shown->go->Rotation(LookAlong(beam->Target - shown->go->Position()));
    }

  float rest = effect.time - waited;
  if (kind == End || rest > 0) {
    shown->reusable = false;
    shown->go->Active(false);
    if (kind == End) {
      auto wait = Wait::While([object] { return !object->disable_; });
      co_yield wait;
      rest = effect.time;
    }
    if (rest > 0) {
      auto wait = Wait::Seconds(rest);
      co_yield wait;
    }
    if (shown->go) shown->go->Active(true);
  }
  if (effect.lifeTime <= 0 || !shown->lifeManager) co_return;
  shown->lifeManager->duration = effect.lifeTime;
  auto wait = Wait::Seconds(effect.lifeTime);
  co_yield wait;
}

// The end.

void ZelkorSkillObject::Disable() {
  if (!info_ || disable_) return;
  disable_ = true;
  for (const auto& effect : std::exchange(groups_[Flight].Effects, {})) EffectSystem::Return(effect, true);
}

void ZelkorSkillObject::Update() {
  if (!info_) return;
  if (phase_ == Phase::Flies) {
    Fly(Time::deltaTime());
  } else if (phase_ == Phase::Strikes && !groups_[Hit].IsRunning()) {
    Disable();
  }
  if (!disable_ || groups_[Flight].IsRunning() || groups_[Chain].IsRunning() || groups_[Hit].IsRunning()) return;
  groups_[Flight].Return(true), groups_[Chain].Return(false), groups_[Hit].Return(false);
  if (!groups_[End].IsRunning()) Recycle();
}

void ZelkorSkillObject::Recycle() {
  groups_[End].Return(false);
  info_.reset(), events_ = {}, caster_ = {}, target_ = {};
  phase_ = Phase::Lies, disable_ = false;
  Object().Active(false);  // its routines end with that
}
void ZelkorSkillObject::OnDestroy() {
  for (Group& group : groups_) group.Return(true);
}
