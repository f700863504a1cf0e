// Beside what holds something new, and what holds something to be taken: then its dot is the red one.
#pragma once

#include "frontend/kit/View.h"

class DotComponent final : public View {
 public:
  Use<GameObject> RedDot, NewDot;
  FIELDS(RedDot, NewDot)

  void ActiveRedDot(bool active) { Draw(active, hasNew_); }
  void ActiveNewDot(bool active) { Draw(hasRed_, active); }
  bool HasDot() const { return hasRed_ || hasNew_; }

 private:
  void Awake() override { Draw(hasRed_, hasNew_); }
  void Draw(bool hasRed, bool hasNew) {
    hasRed_ = hasRed;
    hasNew_ = hasNew;
    if (RedDot) RedDot->Active(hasRed);
    if (NewDot) NewDot->Active(hasNew && !hasRed);
  }

  bool hasRed_ = false, hasNew_ = false;
};
