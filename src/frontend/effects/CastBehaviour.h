// Of states in which a skill is cast: what they lead to, once they have played.
#pragma once

#include "engine/Figures/Animator.h"

struct CastBehaviour final : engine::Component, engine::Animator::Listener {
  int32_t SkillAnimIdx_Loop = 0, SkillAnimIdx_Charge = 0;  // the state "loop_2" or "charge_2"; 0: none

  void Update(engine::Animator& animator, const engine::AnimatorState& state) override;

 private:
  using Component::Update;
};
