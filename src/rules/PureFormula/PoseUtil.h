// Who may strike a pose, a row of the table "Emotion".
#pragma once

#include "base/Func.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace PureFormula::PoseUtil {

// Some are only for players with one of these buffs of the family, or with a piece of equipment of one of these categories.
bool MayStrike(const IES::IESClass& pose, const Func<bool(const Seq<Str>& buffs)>& hasBuff,
               const Func<bool(const Seq<Str>& categories)>& wears);

}  // namespace PureFormula::PoseUtil
