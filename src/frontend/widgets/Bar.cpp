#include "frontend/widgets/Bar.h"

#include <cmath>

#include "engine/Drawing/Camera.h"

using engine::Time::time;

void UIBar::SetValue(float target, bool setDefault) {
  if (setDefault) {
    changes_.clear();
    value_ = targetValue_ = target;
  } else if (target != targetValue_) {
    changes_.push_back({time(), target - targetValue_, 0});
    targetValue_ = target;
  }
}

void UIBar::Update() {
  if (changes_.empty()) value_ = targetValue_;
  std::erase_if(changes_, [this](DelayEventEntry& change) {
    const auto since = static_cast<float>(time() - change.time) - delay;
    if (since <= 0) return false;
    const float step = std::fmin(since, 1.f) * (change.delta - change.applied);
    change.applied += step;
    value_ += step;
    return Easing::Ease(easing, since, 0, 1, duration * std::fabs(change.delta)) >= 1;
  });
  if (const auto sprite = Object().GetComponent<Sprite>()) sprite->Fill = value_;
}

namespace {
std::vector<const UIMenuBlur*> blurring;
engine::Live<engine::Camera> blurred;

void SetMenuBlur(bool isOn) {
  if (blurred) blurred->Blur = 0;
  blurred = isOn ? engine::Camera::Main() : nullptr;
  if (blurred) blurred->Blur = 0.5f;
}
}  // namespace

void UIMenuBlur::OnShown() {
  blurring.push_back(this);
  SetMenuBlur(true);
}
void UIMenuBlur::OnHidden() {
  std::erase(blurring, this);
  if (blurring.empty()) SetMenuBlur(false);
}

// Layouts name them.
LAYOUT_CLASS(UIBar);
LAYOUT_CLASS(UIMenuBlur);
