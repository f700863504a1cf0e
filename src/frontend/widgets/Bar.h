// A gauge that follows its value after a while, so that one sees what was lost.
#pragma once

#include "frontend/kit/Easing.h"
#include "frontend/kit/View.h"

struct UIBar final : View {
  Easing::EasingType easing{};  // decides when a change is over
  float duration = 1;           // seconds for the whole range
  float delay = 0.5f;           // until it begins to move
  FIELDS(easing, duration, delay)

  void SetValue(float target, bool setDefault);  // at once, if `setDefault`
  void SetFillAmount(float value) { targetValue_ = value; }
  float GetFillAmount() const { return value_; }

 private:
  void Update() override;
  struct DelayEventEntry {
    double time;
    float delta, applied;
  };
  std::vector<DelayEventEntry> changes_;
  float targetValue_ = 0, value_ = 0;
};

// While one of these is in sight, the field behind is blurred.
struct UIMenuBlur final : View {
 private:
  void OnShown() override;
  void OnHidden() override;
};
