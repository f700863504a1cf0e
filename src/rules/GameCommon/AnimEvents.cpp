/*
 * Links skills to their animations in two independent steps: one names the kind of animation event
 * for a caster state, the other collects the times of an animation from table rows into an
 * AnimEvent.
 */
#include "rules/GameCommon/AnimEvents.h"

#include "data/IES/IESTable.h"
#include "rules/GameCommon/SkillData.h"

namespace GameCommon {

EAnimEventType AnimEventOf(CasterState state) {
  switch (state) {
    case CasterState::Cast:
      return EAnimEventType::Cast;
    case CasterState::Charge:
    case CasterState::Casting:
      return EAnimEventType::Loop;
    case CasterState::Channeling:
      return EAnimEventType::Channeling;
    case CasterState::Shot:
    case CasterState::Channelingshot:
    case CasterState::Walkshot:
      return EAnimEventType::Shot;
    default:
      return EAnimEventType::None;
  }
}

// Hits are appended without clearing the arrays, so filling the same event twice doubles them. Of
// several rows for one hold, the last wins.
void ReadMoments(const IES::IESTable& table, const Str& animation, double factor, AnimEvent& event) {
  static const Sym type{"Type"}, enable{"Enable"}, aniTime{"AniTime"}, hitDelay{"HitDelay"};
  for (const auto row : table.GetByCategory(animation)) {
    if (!row->GetBoolOrDefault(enable)) continue;
    const double time = row->GetOrDefault(aniTime) * factor;
    const Str what = row->GetStringOrDefault(type);
    if (what == "HitTime") {
      // Both arrays grow together, so a hit and its delay share an index. AniTime 0.5 with factor
      // 2 is stored as 1.
      event.HitTimeArray.Add(time);
      event.HitDelayArray.Add(row->GetOrDefault(hitDelay) * factor);
    } else if (what == "AttackHoldDuration") {
      event.AttackHoldDuration = time;
    } else if (what == "MoveHoldDuration") {
      event.MoveHoldDuration = time;
    } else if (what == "JumpHoldDuration") {
      event.JumpHoldDuration = time;
    }
  }
}

}  // namespace GameCommon
