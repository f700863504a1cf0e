// When the animations of skills hit, and how long they hold, as client and zone read it.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "rules/GameCommon/Fwd.h"

namespace GameCommon {

struct AnimEvent;

// What the caster shows in that state.
EAnimEventType AnimEventOf(CasterState state);
// Adds the hits that the animation's rows have, and takes over how long it holds; all times are multiplied by the factor.
void ReadMoments(const IES::IESTable& table, const Str& animation, double factor, AnimEvent& event);

}  // namespace GameCommon
