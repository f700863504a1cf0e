// Of an actor's animator: once a skill's cast has played, the loop or the charge follows that "SkillAnimIdx_Loop" or "SkillAnimIdx_Charge"
// names: "loop_2", "charge_1".
#pragma once

#include "engine/Figures/Animator.h"

struct CastBehaviour final : engine::Animator::Listener {
  void Update(engine::Animator& animator, const engine::AnimatorState& state) override;
};
