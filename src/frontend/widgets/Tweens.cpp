/*
 * Plays tweens when a view appears or on request. UITweenControl gathers its tweens once in Awake
 * and measures the time itself, by the longest of them.
 */
#include "frontend/widgets/Tweens.h"

#include <algorithm>

using engine::Tween;

void UITweenAutoPop::OnShown() {
  // Made once; later changes of the fields don't reach it.
  if (!tween_) {
    tween_ = &Object().AddComponent<Tween>();
    tween_->Changes = Tween::What::Scale;
    tween_->From = {MinScaleX, MinScaleY, 1};
    tween_->To = {1, 1, 1};
    tween_->Seconds = Duration;
  }
  tween_->Reset();
  tween_->Play();
}

void UITweenControl::Awake() {
  const auto collect = [this](const auto& self, GameObject& object) -> void {
    for (const auto& component : object.Components())
      if (auto* tween = dynamic_cast<Tween*>(component.get()); tween && tween->Changes != Tween::What::Nothing) {
        tweens_.push_back(tween);
        longest_ = std::max(longest_, tween->Seconds);
      }
    // Parts that are switched off during Awake are left out for good, even if they are shown
    // later.
    for (const auto& child : object.Children())
      if (child->Active()) self(self, *child);
  };
  collect(collect, Object());
}
void UITweenControl::PlayAnimation() {
  isPlaying_ = true;
  for (const auto& tween : tweens_) {
    if (!tween) continue;
    tween->Play();
    tween->Reset();
  }
}
void UITweenControl::Update() {
  if (!isPlaying_) return;
  time_ += engine::Time::deltaTime();
  if (time_ <= longest_) return;
  // Clears the state before the action runs, so that the action may call PlayAnimation again
  // without its start being undone.
  OnHidden();
  if (endAction_) endAction_();
}
void UITweenControl::OnHidden() {
  isPlaying_ = false;
  time_ = 0;
}

// Layouts name them.
LAYOUT_CLASS(UITweenAutoPop);
LAYOUT_CLASS(UITweenControl);
