#include "frontend/effects/AnimationEventBehaviour.h"

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Figures/Figure.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/AnimationEvents.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/EventContainer.h"
#include "frontend/effects/FrameTables.h"
#include "frontend/hud/SkillCutIn.h"
#include "frontend/shell/Shared.h"
#include "frontend/shell/ZelkorUtil.h"

using engine::Animator, engine::AnimatorState, ovkAnimation::EventInfo;
namespace Tables = IES::IESTableManager;

namespace {

constexpr int32_t kLayer = 8, kMovieLayer = 30;

Ptr<IES::IESClass> RowIn(const char* table, const Str& name) { return Tables::Contains(table) ? Tables::GetClass(table, name) : nullptr; }
float Number(const IES::IESClass& row, const char* column) { return static_cast<float>(row.GetOrDefault(column)); }
engine::Vector3 Vector(const IES::IESClass& row, const char* column) { return ZelkorUtil::ToVector3(IES::GetVec3(row, column, {})); }

void AddColor(Actor& actor, const IES::IESClass& row) {
  const auto type = row.GetEnumOrDefault<Colorize::Type>("SubType", static_cast<Colorize::Type>(-1));
  if (static_cast<int32_t>(type) < 0) return;
  engine::Color color = ZelkorUtil::ToColor(IES::GetVec3(row, "Color", {}));
  if (const float grey = Number(row, "Grayscale"); type == Colorize::Type::Grayscale) color = {grey, grey, grey, grey};
  if (type == Colorize::Type::Fresnel) color.a = Number(row, "Fresnel");
  actor.ColorizeBody(type, row.GetIntOrDefault("EventHandle"), color, Number(row, "Duration"), Number(row, "FadeTime"), false);
}
void HideWeapon(Actor& actor, const IES::IESClass& row) {
  const Str target = row.GetStringOrDefault("Target");
  const bool isBoth = target.empty() || target == "All";
  actor.HideWeapon(isBoth || target == "Main", isBoth || target == "Sub");
}
void AttachModel(Actor& actor, const IES::IESClass& row) {
  const Str model = row.GetStringOrDefault("PrefabName");
  OVK::Shared::IsNone(model) ? actor.DetachModel() : actor.AttachModel(model, row.GetStringOrDefault("DummyName"), Vector(row, "Rotation"));
}
void CutIn(Actor&, const IES::IESClass& row) {
  const Str quorra = row.GetStringOrDefault("QuorraName");
  const float seconds = Number(row, "LifeTime");
  if (quorra.empty() || seconds <= 0) return;
  const auto skill = RowIn("Skill", row.GetStringOrDefault("SkillClassName"));
  PlaySkillCutIn(skill ? IES::GetName(*skill) : Str(""), quorra, seconds);
}

using Does = void (*)(Actor& actor, const IES::IESClass& row);
constexpr std::pair<std::string_view, Does> kKinds[] = {
    {"PelbrinSound", [](Actor& actor, const IES::IESClass& row) { actor.PlaySound(row); }},
    {"PelbrinVoice", [](Actor& actor, const IES::IESClass& row) { actor.PlayVoice(row); }},
    {"Colorize", AddColor},
    {"ClearColorize",
     [](Actor& actor, const IES::IESClass& row) { actor.ClearColoring(true, false, false, row.GetBoolOrDefault("Immediate")); }},
    {"Footstep",
     [](Actor& actor, const IES::IESClass& row) {
       if (actor.IsVisible()) actor.PlayFootstep(row.GetStringOrDefault("State"));
     }},
    {"DeadParts", [](Actor& actor, const IES::IESClass&) { actor.PlayDeadParts(); }},
    {"Delete",
     [](Actor& actor, const IES::IESClass& row) {
       if (const auto effects = actor.effectEvent()) effects->Delete(row);
     }},
    {"ShowModel", [](Actor& actor, const IES::IESClass&) { actor.ShowActor(); }},
    {"HideModel", [](Actor& actor, const IES::IESClass&) { actor.HideActor(); }},
    {"Face", [](Actor& actor, const IES::IESClass& row) { actor.ShowFace(row); }},
    {"FaceState",
     [](Actor& actor, const IES::IESClass& row) { actor.faceState = row.GetEnumOrDefault<ActorFace::FaceState>("FaceState", {}); }},
    {"HideWeapon", HideWeapon},
    {"ShowWeapon", [](Actor& actor, const IES::IESClass&) { actor.ShowWeapon(true, true); }},
    {"ChangeHead",
     [](Actor& actor, const IES::IESClass& row) {
       const Str head = row.GetStringOrDefault("PrefabName");
       actor.ChangeHead(OVK::Shared::IsNone(head) ? Str("") : head);
     }},
    {"AttachModel", AttachModel},
    {"DetachModel", [](Actor& actor, const IES::IESClass&) { actor.DetachModel(); }},
    {"Face3D",
     [](Actor& actor, const IES::IESClass& row) {
       actor.ChangeFace3D(row.GetStringOrDefault("FaceName"), row.GetIntOrDefault("Eyebrow", 1), row.GetIntOrDefault("EyeRight"),
                          row.GetIntOrDefault("EyeLeft"), row.GetIntOrDefault("Mouth", 1));
     }},
    {"StopBlink", [](Actor& actor, const IES::IESClass&) { actor.EnableBlink(false); }},
    {"CameraShake",
     [](Actor&, const IES::IESClass& row) {
       CameraShakeManager::Apply(
           {.amplitude = Vector(row, "EffectPos"), .duration = Number(row, "LifeTime"), .count = row.GetIntOrDefault("ShakeCount")}, false);
     }},
    {"Sound", [](Actor&, const IES::IESClass&) {}},
    {"SkillCutIn", [](Actor& actor, const IES::IESClass& row) { CutIn(actor, row); }}};

}  // namespace

AnimationEventBehaviour::AnimationEventBehaviour() = default;
AnimationEventBehaviour::~AnimationEventBehaviour() = default;

void AnimationEventBehaviour::Enter(Animator& animator, const AnimatorState& state) {
  LetGo();  // also of a state whose controller was taken away
  currentStateName = Str(state.Name.view());
  currentStateClipName = state.Clip.empty() ? currentStateName : state.Clip;
  LoopCount = 0, frame = 0;
  lastEventsLoopCount_.clear();
  currAnimElapsedTime_s = realTimeElapsedTime_s = 0;
  prevRealTime_s = std::exchange(LastEventPlayElapsedTime, 0.f);
  currAnimLength_s = realTimeLength_s = state.Length;
  maxFrame = static_cast<int32_t>(state.Length * 30) - 1;
  IsLoopState = state.Loops;
  const bool hasOwnFrames = actor && !actor->frameListName.empty();
  frameList = ovk2DFrame::FrameManager::GetFrameList(hasOwnFrames ? actor->frameListName : animator.Controls()->Name, currentStateClipName);
  if (frameList) maxFrame = frameList->maxFrame, realTimeLength_s = frameList->realTimeLength;
  if (actor && actor->isInBarrack) {
    originalLoop_ = Loop;
    animator.Set(Kv7AnimatorParameters::LOOP, IsLoop());
  }

  const bool isEmotion = actor && !actor->emotionEventName.empty() && Contains(currentStateName, "emotion");
  eventList_ = ovkAnimation::EventManager::GetEventList(
      isEmotion ? actor->emotionEventName : animator.Controls()->Name,
      isEmotion && !actor->emotionPrefix.empty() ? Str(Replace(currentStateClipName, actor->emotionPrefix, "")) : currentStateName,
      !actor || actor->IsShowEffect());
  if (!actor) return;
  isSeenOutside_ = std::exchange(actor->ignoreAniEffect, false) && actor->isMovieActor;
  actor->ResetFaceLook();
  actor->faceState = {};
  const bool hidesBoth = RowIn("HideWeapon", currentStateName) != nullptr;
  const bool hidesMain = hidesBoth || (eventList_ && eventList_->hideMainWeapon);
  const bool hidesSub = hidesBoth || (eventList_ && eventList_->hideSubWeapon);
  actor->ShowWeapon(!hidesMain, !hidesSub);
  actor->HideWeapon(hidesMain, hidesSub);
  const auto figure = actor->ModelRoot() ? actor->ModelRoot()->GetComponent<engine::Figure>() : nullptr;
  if (figure) figure->Blow = -1;
  if (!eventList_) return;
  for (const EventInfo& event : eventList_->infoList) {
    if (event.Type == "HideModel" && event.AniTime <= 0) Fire(event, 0);
    if (event.Type == "HitTime" && figure && figure->Blow < 0) figure->Blow = event.AniTime;
  }
}

void AnimationEventBehaviour::Update(Animator& animator, const AnimatorState&) {
  currAnimElapsedTime_s = animator.Seconds();
  const float from = std::exchange(prevRealTime_s, realTimeElapsedTime_s), to = realTimeElapsedTime_s;
  const bool hasWrapped = IsForward && to < from && (IsLoopState || IsLoop());
  const float seconds = to - from + (hasWrapped ? realTimeLength_s : 0);

  std::erase_if(generatedEvents_, [](const auto& player) { return !player || player->selfUpdate; });
  for (const auto& player : std::vector(generatedEvents_))
    if (player) player->OnUpdate(seconds);
  if (actor && actor->effectEvent()) actor->effectEvent()->OnUpdate(seconds);

  const auto list = eventList_;
  if (!list || seconds == 0 || !IsForward) return;
  for (const EventInfo& event : list->infoList) {
    if (!actor) return;
    const float at = event.AniTime;
    const bool isOfLastRound = hasWrapped && at >= from;
    if ((isOfLastRound || (at < to && (hasWrapped || at >= from))) && IsItsRound(event))
      Fire(event, to - at + (isOfLastRound ? realTimeLength_s : 0));
  }
}

bool AnimationEventBehaviour::IsItsRound(const EventInfo& event) {
  if (!IsLoopState || event.LoopInterval == 1) return true;
  const int32_t id = event.iesClass->ClassId();
  const int32_t* last = lastEventsLoopCount_.Find(id);
  if (last && (event.LoopInterval == 0 || (LoopCount - *last) % event.LoopInterval != 0)) return false;
  lastEventsLoopCount_[id] = LoopCount;
  return true;
}

void AnimationEventBehaviour::Fire(const EventInfo& event, float late) {
  hasChangedModel_ |= event.Type == "HideModel" || event.Type == "AttachModel";
  if (event.effectInfo) {
    const bool isElsewhere = actor->IsUI || actor->isInBarrack || actor->isInCreate || actor->isInGacha;
    const bool isOfMovie = actor->isMovieActor && !(isSeenOutside_ && LoopCount == 0);
    if (const auto effects = actor->effectEvent())
      effects->Create(*event.effectInfo, late, isElsewhere ? actor->Object().Layer : isOfMovie ? kMovieLayer : kLayer);
    return;
  }
  for (const auto& [type, does] : kKinds)
    if (event.Type == type) return does(*actor, *event.iesClass);
  const auto player = EventContainer::AddComponent(event.Type);
  if (!player) return;
  player->actor = actor.get();
  generatedEvents_.push_back(player);
  player->Fire(event.iesClass, late);
}

void AnimationEventBehaviour::LetGo() {
  for (const auto& player : std::exchange(generatedEvents_, {}))
    if (player) player->LetGo();
}
void AnimationEventBehaviour::Exit(Animator&, const AnimatorState&) {
  LetGo();
  const bool hasChangedModel = std::exchange(hasChangedModel_, false);
  if (!actor) return;
  if (hasChangedModel && !actor->isMovieActor && !actor->IsInLoadingOperation()) {
    if (!actor->IsVisible()) actor->ShowActor();
    actor->DetachModel();
  }
  actor->EndSlide();
  if (const auto effects = actor->effectEvent()) effects->Clear();
  actor->CancelSound();
}
