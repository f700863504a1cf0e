/*
 * Moves agents and skips clips in step with their animator's states. Add looks at the agent above
 * a figure's root and gives the animator a listener: one for players' warps, one for StaticNpc
 * objects. The animator then calls Enter, Update and Exit. In the warp listener Enter decides
 * whether the state matters, and the agent it stores is what lets Update and Exit act.
 */
#include "frontend/field/AnimatorBehaviours.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Figures/Animator.h"
#include "frontend/effects/AnimationEventBehaviour.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/field/Agent.h"
#include "frontend/tools/ActorStudio.h"

using namespace engine;

namespace {

// The height of a warp, and how close to the ground counts as landed.
constexpr float kRise = 1.5f, kLanded = .02f;

// A figure's root serves one agent after another.
Ptr<Agent> AgentOf(const Animator& animator) { return animator.Object().GetComponentAbove<Agent>(); }

// "warp_start" lifts the agent off the ground, "warp_end" lets it fall there, both faster and faster.
class WarpBehaviour final : public Component, public Animator::Listener {
  void Enter(Animator& animator, const AnimatorState& state) override {
    pc_ = AgentOf(animator);
    const std::string_view name = state.Name.view();
    isStart_ = Contains(name, "warp_start"), isEnd_ = Contains(name, "warp_end");
    // Forgetting the agent here makes Update and Exit do nothing for all other states.
    if (!pc_ || ActorStudio::Globals::actorEnable || !(isStart_ || isEnd_)) {
      pc_ = nullptr;
      return;
    }
    ground_ = ClientUtil::GetGroundPosition(pc_->Position());
    velocity_ = 0;
    // The distance over the state's length, or kRise if the length is 0, which can't be divided
    // by. A start of 1 s gives 1.5, an end of 1 s gives 1.48.
    speed_ = state.Length > 0 ? (isEnd_ ? kRise - kLanded : kRise) / state.Length : kRise;
    pc_->Object().Position(ground_ + Vector3{0, isEnd_ ? kRise : 0, 0});
  }

  void Update(Animator&, const AnimatorState&) override {
    if (!pc_) return;
    const Vector3 place = pc_->Position();
    const float frame = Time::deltaTime();
    if (isStart_) {
      if (place.y > ground_.y + kRise) return;
      // The factor grows by 2 a second, so the height is about speed_ times the square of the
      // time: at speed 1.5 the full 1.5 is reached after 1 s, as the state ends. The fall grows by
      // 3 and lands sooner.
      velocity_ += 2 * frame;
      return pc_->Object().Position(place + Vector3{0, speed_ * velocity_ * frame, 0});
    }
    if (pc_->Info->IsMyPlayer() && pc_->Info->Client().IsInWarp) return;  // it hovers until the zone is there
    if (place.y < ground_.y + kLanded) {
      pc_->Object().Position(ground_);
      pc_->actor->PlayAnimation("ajump_landing");
      return;
    }
    velocity_ += 3 * frame;
    pc_->Object().Position(place - Vector3{0, speed_ * velocity_ * frame, 0});
  }

  void Exit(Animator&, const AnimatorState&) override {
    const Live<Agent> pc = std::exchange(pc_, {});
    if (!pc) return;
    if (isStart_) {
      pc->Info->Client().IsInWarp = false;
      return;
    }
    // Only the height is corrected, in case the state ended before the agent had landed; x and z
    // stay where it has walked to.
    pc->Object().Position({pc->Position().x, ground_.y, pc->Position().z});
    const bool moves = pc->Info->CurrentAction() == GameCommon::ACTIONFSMSTATE::MOVE;
    pc->actor->SetAnimationTrigger(moves ? Kv7AnimatorParameters::RUN : Kv7AnimatorParameters::IDLE);
  }

  using Component::Update;
  Live<Agent> pc_;
  bool isStart_ = false, isEnd_ = false;
  Vector3 ground_;
  float velocity_ = 0, speed_ = 0;
};

// A state whose clip is called as the state is shows its end when it's first entered, and plays the next time.
class StaticNpcBehaviour final : public AnimationEventBehaviour {
  void Enter(Animator& animator, const AnimatorState& state) override {
    AnimationEventBehaviour::Enter(animator, state);
    const auto agent = AgentOf(animator);
    const bool isSkipped = agent && agent->Idspace() == "StaticNpc" && !state.Clip.empty() && state.Clip == state.Name.view() &&
                           std::find(skipped_.begin(), skipped_.end(), state.Name) == skipped_.end();
    // Any entry that isn't skipped empties the list. Entering "open" twice in a row skips the
    // first and plays the second, and a third would be skipped again.
    if (!isSkipped) return skipped_.clear();
    skipped_.push_back(state.Name);
    // The event clock is put at the clip's end together with the animator, so that both agree.
    realTimeElapsedTime_s = prevRealTime_s = realTimeLength_s;
    frame = maxFrame;
    animator.Step(state.Length);
  }

  std::vector<Sym> skipped_;
};

template <class T>
void AddTo(GameObject& root, Animator& animator) {
  // A root is reused for other agents, so the same listener must not be added twice.
  if (!root.GetComponent<T>()) animator.Listeners.push_back(&root.AddComponent<T>());
}

}  // namespace

void AnimatorBehaviours::Add(GameObject& root) {
  const auto animator = root.GetComponent<Animator>();
  const auto agent = root.GetComponentAbove<Agent>();
  if (!animator || !agent) return;
  if (agent->Info->IsPlayer()) AddTo<WarpBehaviour>(root, *animator);
  // StaticNpcBehaviour runs the base's Enter as well, so it isn't put beside an existing one.
  if (agent->Idspace() == "StaticNpc" && !root.GetComponent<AnimationEventBehaviour>()) AddTo<StaticNpcBehaviour>(root, *animator);
}
