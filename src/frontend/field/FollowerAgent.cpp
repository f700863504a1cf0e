// Kupoles and companions, which only the client has.
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/Follower.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/field/Agent.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/HudState.h"
#include "frontend/rules/Voices.h"
#include "frontend/shell/Display.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ZelkorUtil.h"

using namespace engine;
using State = GameCommon::ACTIONFSMSTATE;

// The handler holds a bare pointer to this agent, which is why OnDestroy drops the subscription
// before anything else.
FollowerAgent::FollowerAgent(const Ref<ClientLib::Follower>& object) : Info(object) {
  if (Info->CharActionFSM)
    states_ = Info->CharActionFSM->ActionFSM.OnStateChangeEvent.Subscribe(
        [this](const auto&, const auto& change) { SetActionState(change.Prev, change.Next); });
}
void FollowerAgent::OnDestroy() {
  states_ = {};
  EffectSystem::Return(std::exchange(simple_, {}), true);
  ReusableActorQueue::ReturnActor(actor.get());
}

int32_t FollowerAgent::Handle() const { return Info->Handle; }
bool FollowerAgent::IsVidaru() const { return Info->IdSpace() == "Vidaru"; }

void FollowerAgent::BuildAgent() {
  // Goes first, because the spawn effect below is placed at Position().
  PutOnGround();
  const Str preset = Info->GetStringOrDefault("ActorPreset");
  TakeActor(Info->IsMine() ? 90 : 20);
  // A build can end after the agent has gone, so the callbacks hold a Live handle and test it.
  // Marking a change here makes Update start the animation of the current state on the new figure.
  actor->buildCallbacks.onControllerBuildFinish.SubscribeForever([self = Live<FollowerAgent>(this)](Actor&) {
    if (self) self->isChanged_ = true;
  });
  // The player's own follower is built at once and speaks when its figure is done. For others'
  // followers only the quality, the kind of turn they wait for and the scale are set here, and
  // BuildActor isn't called.
  if (Info->IsMine()) {
    BuildActor();
    actor->buildCallbacks.onDisposableBuildFinish.push_back([self = Live<FollowerAgent>(this)](Actor&) {
      if (self) self->PlayAccompanyVoice();
    });
  } else {
    actorQuality = GameManager::QualityOthersPartner();
    waits = IsVidaru() ? Turn::Vidaru : Turn::Companion;
    actor->ApplyScaleViaPresetName(preset);
  }
  CreateShadow();
  if (actor->IsShowEffect()) EffectSystem::Create("eff_spawn", {.Position = Position()});
  if (!preset.empty()) ReserveEffects(preset);
}
void FollowerAgent::BuildActor() {
  if (actor) actor->BuildActorViaPresetName(Info->GetStringOrDefault("ActorPreset"));
}
// A light in its place.
bool FollowerAgent::BuildSimple() {
  const Str effect = Info->GetStringOrDefault("LowQualityEffect");
  // True means that nothing is left to wait for: no light is named, it was made, or its effect
  // doesn't exist. False means that the effect may still come, so the caller can try again.
  if (effect.empty()) return true;
  simple_ = EffectSystem::Create(effect, {.Position = {0, .75f, 0}, .Target = &Object(), .IsAttached = true});
  return simple_ || EffectSystem::StateOf(effect) == LoadState::NotFound;
}
void FollowerAgent::ClearActor() {
  AgentBase::ClearActor();
  // The exchange empties simple_ before the light is returned, so OnDestroy doesn't give the same
  // one back a second time.
  EffectSystem::Return(std::exchange(simple_, {}), true);
}

// Reserves the effects that the follower may need later, from the animation events of type Effect
// and from its skill. A preset without an Animator, or a follower without an event table, ends
// this early, and then the skill's effects aren't reserved either.
void FollowerAgent::ReserveEffects(const Str& preset) const {
  const auto row = IES::IESTableManager::GetClass("ActorPresetList", preset);
  if (!row || !row->ContainsKey("Animator")) return;
  const auto events = Info->CharActionFSM ? Info->CharActionFSM->AnimEventTable : nullptr;
  if (!events) return Logger::Log::Error("", "AnimEventTable 없음. The follower's animations have no events.");
  for (const auto& event : events->Rows())
    if (event->GetStringOrDefault("Type") == "Effect") EffectSystem::Reserve(event->GetStringOrDefault("PrefabName"));
  std::vector<Str> names;
  AddSkillEffects(Info->GetStringOrDefault("SkillName"), names);
  for (const Str& name : names) EffectSystem::Reserve(name);
}

void FollowerAgent::PutOnGround() {
  // If there is no ground below, the object stays where it was.
  if (const Hit below = ClientUtil::GetGroundHitInfo(ZelkorUtil::ToVector3(Info->Position(), 0))) Object().Position(below.Point);
}

void FollowerAgent::Update() {
  // The ground is looked for only when the follower's place has changed, not in each frame.
  if (const Util::Vec2 at = Info->Position(); !(at == place_)) {
    place_ = at;
    PutOnGround();
  }
  TurnTo(ZelkorUtil::ToVector3(Info->LookDirection(), 0));
  if (!actor) return;
  // Stands after the test for an actor, so that a change noted while there is none is kept until
  // one exists. An empty name leaves the running animation alone.
  if (std::exchange(isChanged_, false))
    if (const Str name = Animation(); !name.empty()) actor->PlayAnimation(name);
  actor->Update_Animation(Time::deltaTime());
}

Str FollowerAgent::Animation() {
  // Picks the animation's name for the current action. A Vidaru has its own set: an emotion for
  // ATTACK, and "std" even when DEAD.
  const State state = Info->CurrentAction();
  const bool moves = state == State::MOVE, rests = state == State::IDLE;
  if (IsVidaru()) {
    if (state == State::ATTACK) return Emotion();
    return moves ? "run" : rests || state == State::DEAD ? "std" : "";
  }
  if (state == State::DEAD) return "dead";
  const bool isInTown = ZoneBuilder::IsTown();
  // Outside towns the names have an "a" in front: MOVE gives "run" in a town and "arun" elsewhere.
  // Other states, ATTACK among them, give an empty name.
  return moves ? isInTown ? "run" : "arun" : rests ? isInTown ? "std" : "astd" : "";
}

// While a screen lies over the field, it only shows what belongs to its skill.
Str FollowerAgent::Emotion() {
  const auto row = IES::IESTableManager::GetClass("VidaruEmotion", Info->GetIntOrDefault("EmotionClassId"));
  const Str type = row ? row->GetStringOrDefault("EmotionType") : Str("");
  const bool isSeen = GameManager::uiState() == GameManager::UIState::Main || Contains(type, "Skill");
  // A missing row leaves the type empty, and that test keeps the null row from being read here.
  // With no name the next line falls back to "std" and shows no balloon.
  const Str name = type.empty() || !isSeen ? Str("") : row->GetStringOrDefault("EmotionAnimName");
  if (name.empty()) return "std";
  // Asking for the name also puts a balloon on the list, so each further call would add another.
  // Update asks once for each change.
  if (const Str emoticon = row->GetStringOrDefault("Emoticon"); !emoticon.empty())
    hudState().chatBalloonList.push_back({Handle(), Format("{0}:", emoticon)});
  return name;
}

// Speaks only if the Vidaru's class differs from the one last noted, so the same one stays silent
// when it is built again. IsVidaru is tested first, so that a companion doesn't overwrite the
// noted id.
void FollowerAgent::PlayAccompanyVoice() {
  if (IsVidaru() && std::exchange(ZoneBuilder::myVidaruID, Info->ClassId()) != Info->ClassId())
    PlayVidaruVoice(Info->ClassId(), "partner_vidaru_accompany");
}
