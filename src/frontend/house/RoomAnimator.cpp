/*
 * Keeps an Animator at the pace of a frame table. Play chooses the state and its rounds, Enter
 * looks up the table and length for it, Update steps to the frame that is due, and Exit counts the
 * rounds down. Nothing plays before Awake has found the animator. A second component keeps a
 * picture turned like the main camera.
 */
#include "frontend/house/RoomAnimator.h"

#include <algorithm>
#include <cmath>

#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Meshes.h"
#include "frontend/effects/FrameTables.h"

using namespace engine;

namespace {
const Sym kIdle{"idle"}, kLoop{"Loop"};
}

void RoomAnimator::Awake() {
  animator_ = Object().GetComponent<Animator>();
  if (!animator_) return;
  animator_->Listeners.push_back(this);
  Stop();
}

void RoomAnimator::Play(const Str& state, int32_t loop) {
  if (!animator_ || state.empty()) return;
  loop_ = loop;
  animator_->Play(Sym(state));
  animator_->Step(0);
}
void RoomAnimator::Stop() { Play("idle", -1); }
bool RoomAnimator::IsStateName(std::string_view state) const {
  const auto now = animator_ ? animator_->State() : nullptr;
  return now && now->Name.view() == state;
}

// The table is found by the clip's name, or by the state's name if it has no clip. Without a
// table, the state's own length counts.
void RoomAnimator::Enter(Animator& animator, const AnimatorState& state) {
  isIdle_ = state.Name == kIdle;
  if (isIdle_) loop_ = -1;
  animator.Set(kLoop, IsLoop());
  const Str clip = state.Clip.empty() ? Str(state.Name.view()) : state.Clip;
  frameList_ = ovk2DFrame::FrameManager::GetFrameList(animator.Controls()->Name, clip);
  length_ = frameList_ ? frameList_->realTimeLength : state.Length;
  elapsed_ = 0;
}
// Of 3 rounds, two exits leave loop_ at 1: IsLoop is false and the last round runs.
void RoomAnimator::Exit(Animator&, const AnimatorState&) {
  if (IsLoop() && !isIdle_) --loop_;
}

void RoomAnimator::Update() {
  const float seconds = Time::deltaTime();
  if (!animator_ || length_ <= 0 || seconds == 0) return;
  elapsed_ += seconds;
  const bool isOver = elapsed_ >= length_;
  if (isOver && IsLoop()) elapsed_ = std::fmod(elapsed_, length_);
  if (!frameList_ || (isOver && !IsLoop())) return animator_->Step(seconds);

  // To the frame that is due by now; from the last one on to the first one again.
  constexpr float kFrame = 1 / 30.f;
  const float length = animator_->State()->Length, now = std::fmod(animator_->Seconds(), length);
  const float step = frameList_->FrameAt(elapsed_) * kFrame - now;
  // Length 1, now .9, frame due at .1: -.8 + 1 steps .2 forward over the end. Within a round it
  // may wait but doesn't go back.
  animator_->Step(isOver ? step + length : std::max(step, 0.f));
}

void RoomBillboard::ChangeTexture(const Ref<Picture>& picture) {
  const auto renderer = Object().GetComponent<MeshRenderer>();
  if (!renderer) return;
  renderer->Enabled(static_cast<bool>(picture));
  if (picture) renderer->Own.Set(Looks::Texture, picture);
}
void RoomBillboard::LateUpdate() {
  if (const auto camera = Camera::Main()) Object().Rotation(camera->Object().Rotation());
}
