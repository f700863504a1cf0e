// Moves a piece of furniture while it is used, at the pace of the tables that flat figures have.
#pragma once

#include "engine/Figures/Animator.h"

namespace engine {
class Picture;
}
namespace ovk2DFrame {
struct FrameList;
}

class RoomAnimator final : public engine::Component, engine::Animator::Listener {
 public:
  // So many times; -1 is without an end. Afterwards it is "idle".
  void Play(const Str& state, int32_t loop);
  void Stop();
  bool IsStateName(std::string_view state) const;
  float Length() const { return length_; }  // of one time, in seconds

 private:
  using Listener::Update;
  void Awake() override;
  void Update() override;
  void Enter(engine::Animator& animator, const engine::AnimatorState& state) override;
  void Exit(engine::Animator& animator, const engine::AnimatorState& state) override;
  bool IsLoop() const { return loop_ > 1 || loop_ == -1; }

  Ptr<engine::Animator> animator_;
  Ref<ovk2DFrame::FrameList> frameList_;
  float length_ = 0, elapsed_ = 0;
  int32_t loop_ = -1;
  bool isIdle_ = true;
};

// Shows a picture on furniture, turned to the player.
class RoomBillboard final : public engine::Component {
 public:
  void ChangeTexture(const Ref<engine::Picture>& picture);

 private:
  void LateUpdate() override;
};
