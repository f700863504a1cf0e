#include "frontend/house/RoomFigures.h"

#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/RAND.h"
#include "frontend/actors/Actor.h"
#include "frontend/actors/Heroes.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/effects/AnimationEventBehaviour.h"
#include "frontend/rules/Voices.h"
#include "frontend/sound/SoundManager.h"

using engine::GameObject, IES::IESTableManager::GetClass;

namespace {

constexpr int32_t kToPlayer = 45;

Str Rests(EActorType type) { return type == EActorType::Vidaru ? "std" : "stand"; }

}  // namespace

Actor& RoomFigures::Put(EActorType type, int32_t key, const Str& name) {
  Remove(type, key);
  Actor& actor = GameObject::Create(name).AddComponent<Actor>();
  actor.isInBarrack = type != EActorType::Vidaru;
  actor.applyLightMap = false;
  actor.buildCallbacks.onControllerBuildFinish.SubscribeForever([type](Actor& built) { built.PlayAnimation(Rests(type)); });
  actor.buildCallbacks.onBuildFinish.SubscribeForever([](Actor& built) {
    ReusableActorQueue::GetShadow(built);
    built.Is2D(false);
    built.ResetFaceLook();
  });
  all_.push_back({.Type = type, .Key = key, .Shown = &actor});
  return actor;
}

void RoomFigures::PutHero(const Hero& hero, bool isSelected) {
  Actor& actor = Put(EActorType::PC, hero.Slot, Format("{0}", hero.Slot));
  if (!BuildHero(actor, hero)) {
    all_.pop_back();
    return actor.Object().Destroy();
  }
  RoomProxy::AddRoomMessage(ToRoomMessage_AddActor{.ActorType = EActorType::PC,
                                                   .MappingKey = hero.Slot,
                                                   .Actor = &actor.Object(),
                                                   .X = -2,
                                                   .Y = -2,
                                                   .Angle = isSelected || hero.Deleted ? kToPlayer : 45 * Util::RAND::RangeInt(0, 8),
                                                   .Selected = isSelected,
                                                   .Locked = hero.Deleted});
}

bool RoomFigures::PutPartner(EActorType type, int32_t classId) {
  const auto row = GetClass(type == EActorType::Fellow ? "Fellow" : "Vidaru", classId);
  const Str preset = row ? row->GetStringOrDefault("ActorPresetBarrack") : Str("");
  if (preset.empty()) return false;
  Actor& actor = Put(type, classId, IES::GetName(*row));
  actor.BuildActorViaPresetName(preset);
  RoomProxy::AddRoomMessage(ToRoomMessage_AddActor{.ActorType = type,
                                                   .MappingKey = classId,
                                                   .Actor = &actor.Object(),
                                                   .Scale = type == EActorType::Fellow ? 1 : actor.DefaultScale,
                                                   .Selectable = false,
                                                   .Interactable = false});
  return true;
}

void RoomFigures::Remove(EActorType type, int32_t key) {
  const auto found = std::ranges::find_if(all_, [&](const Figure& each) { return each.Type == type && each.Key == key; });
  if (found == all_.end()) return;
  RoomProxy::AddRoomMessage(ToRoomMessage_RemoveActor{found->Handle});
  if (found->Handle == -1 && found->Shown) found->Shown->Object().Destroy();  // the room hasn't taken him over yet
  all_.erase(found);
}
void RoomFigures::Clear() {
  while (!all_.empty()) Remove(all_.back().Type, all_.back().Key);
}

Ptr<RoomFigures::Figure> RoomFigures::Find(EActorType type, int32_t key) {
  const auto found = std::ranges::find_if(all_, [&](const Figure& each) { return each.Type == type && each.Key == key; });
  return found == all_.end() ? nullptr : &*found;
}
Ptr<RoomFigures::Figure> RoomFigures::Find(int32_t handle) {
  const auto found = std::ranges::find(all_, handle, &Figure::Handle);
  return handle == -1 || found == all_.end() ? nullptr : &*found;
}

bool RoomFigures::IsLoading() const {
  return std::ranges::any_of(all_, [](const Figure& each) { return each.Shown && each.Shown->IsInLoadingOperation(); });
}

void RoomFigures::Step(float seconds) {
  for (Figure& figure : all_) {
    if (!figure.Shown || figure.Shown->IsInLoadingOperation()) continue;
    figure.Shown->Update_Animation(seconds);
    if (!figure.Once.empty() && figure.Shown->IsFinishedAnimation(figure.Once)) {
      figure.Once = "";
      figure.Shown->PlayAnimation(Rests(figure.Type));
    }
  }
}

void RoomFigures::ChangeActorPose(int32_t handle, const Str& state, int32_t loop, const Str& clip) {
  const auto figure = Find(handle);
  if (!figure || !figure->Shown || !figure->Shown->ModelControllerBehavior()) return;
  Actor& actor = *figure->Shown;
  constexpr float kClip = 4;  // seconds
  if (!clip.empty()) actor.ChangeAnimationClip(state, clip, kClip, true);
  Str shown = state;
  if (state == "talk")
    shown = figure->Type == EActorType::Vidaru ? Str("emotion_cute") : Str(Format("interact_actor_00{0}", Util::RAND::RangeInt(1, 4)));
  figure->Once = state == "select" ? shown : Str("");
  actor.animationSpeed = 1;
  actor.ModelControllerBehavior()->Loop = loop;
  actor.PlayAnimation(shown);
  actor.ResetFaceLook();
}

void RoomFigures::StopActorVoice(int32_t handle) {
  if (const auto figure = Find(handle)) SOUND::StopPelbrinVoice(std::exchange(figure->Voice, -1), true);
}
void RoomFigures::StopAllActorsVoice() {
  for (Figure& figure : all_) SOUND::StopPelbrinVoice(std::exchange(figure.Voice, -1), true);
}

int32_t PlayHeroVoice(const RoomFigures::Hero& hero, const Str& voice, float volume) {
  const auto job = GetClass("Job", hero.JobId);
  return job ? PlayPCVoice(voice, job->Category(), job->ClassName(), hero.Gender, volume) : -1;
}

// Messages from the room.

void RoomFigures::On(const FromRoomMessage_AddActor& message) {
  if (const auto figure = Find(message.ActorType, message.Key)) figure->Handle = message.RoomHandle;
}
void RoomFigures::On(const FromRoomMessage_MoveActor& message) {
  const auto figure = Find(message.Handle);
  if (!figure) return;
  if (message.IsFirst) return ChangeActorPose(message.Handle, figure->Type == EActorType::Vidaru ? "run" : "walk", -1);
  if (message.IsArrived) ChangeActorPose(message.Handle, Rests(figure->Type));
}
void RoomFigures::On(const FromRoomMessage_InteractActor& message) {
  const auto figure = Find(message.Handle);
  if (!figure) return;
  ChangeActorPose(message.Handle, message.TargetHandle == -1 ? Rests(figure->Type) : Str("talk"));
  ChangeActorPose(message.TargetHandle, "talk");
}
void RoomFigures::On(const FromRoomMessage_InteractItem& message) {
  using enum InteractState;
  if (message.State == Enter || message.State == Exit) ChangeActorPose(message.Handle, "walk", -1);
  if (message.State == Doing) ChangeActorPose(message.Handle, "interact_item", message.Loop, message.Animation);
  if (message.State == End) ChangeActorPose(message.Handle, "stand");
}
