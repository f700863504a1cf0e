#include "frontend/effects/CastBehaviour.h"

#include "base/Format.h"

void CastBehaviour::Update(engine::Animator& animator, const engine::AnimatorState& state) {
  static const Sym kLoop{"SkillAnimIdx_Loop"}, kCharge{"SkillAnimIdx_Charge"};
  if (!state.IsCast || animator.Share() < state.Length) return;
  if (const int32_t loop = animator.Value(kLoop); loop >= 1) {
    animator.Play(Sym(Format("loop_{0}", loop)));
  } else if (const int32_t charge = animator.Value(kCharge); charge >= 1) {
    animator.Play(Sym(Format("charge_{0}", charge)));
  }
}
