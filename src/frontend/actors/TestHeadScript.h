// The head of a figure that is drawn from five sides: it shows the side that the camera sees, and moves as the body does.
#pragma once

#include "base/Fields.h"
#include "engine/Figures/Animator.h"
#include "engine/Ui/Layout.h"

struct TestHeadScript final : engine::Component {
  engine::Use<engine::GameObject> headRoot;
  engine::Uses<engine::GameObject, 5> heads;  // from the front to the back
  engine::Use<engine::Animator> headAnimator;
  FIELDS(headRoot, heads, headAnimator)

 private:
  void LateUpdate() override;
  void Follow(const engine::Animator& body);

  Sym clip_;
  float share_ = 9999;
};
