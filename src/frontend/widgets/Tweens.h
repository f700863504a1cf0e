// What layouts do with the tweens of their parts.
#pragma once

#include "engine/Tween.h"
#include "frontend/kit/View.h"

// Pops up a little each time that it comes into sight.
struct UITweenAutoPop final : View {
  float MinScaleX = 0.95f, MinScaleY = 0.95f, Duration = 0.15f;
  FIELDS(MinScaleX, MinScaleY, Duration)

 private:
  void OnShown() override;
  engine::Live<engine::Tween> tween_;
};

// Plays all tweens of its object and of what is shown below it from their beginning, and tells when the longest has had its time.
struct UITweenControl final : View {
  void PlayAnimation();
  void Set(Func<void()> onEnd) { endAction_ = onEnd; }

 private:
  void Awake() override;
  void Update() override;
  void OnHidden() override;

  std::vector<engine::Live<engine::Tween>> tweens_;
  Func<void()> endAction_;
  float longest_ = 0, time_ = 0;
  bool isPlaying_ = false;
};
