#include "frontend/effects/CastBehaviour.h"

#include "base/Format.h"

void CastBehaviour::Update(engine::Animator& animator, const engine::AnimatorState& state) {
  if (animator.Share() < state.Length) return;
  if (SkillAnimIdx_Loop >= 1) {
    animator.Play(Sym(Format("loop_{0}", SkillAnimIdx_Loop)));
  } else if (SkillAnimIdx_Charge >= 1) {
    animator.Play(Sym(Format("charge_{0}", SkillAnimIdx_Charge)));
  }
}
