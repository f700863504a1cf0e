// How dark a hero's skin is.
#pragma once

#include "foundation/Util/Vec3.h"

namespace PureFormula::SkinTone {

// Heroes are made with one of these: the first is the darkest.
inline constexpr int32_t kCount = 10;

// What the tone, from 0 for the darkest to 1 for the lightest, adds to the colour of a figure's skin.
Util::Vec3 Colorize(double tone);
// That of the index with which a hero was made.
inline Util::Vec3 ColorizeOf(int32_t index) { return Colorize((index + 1.) / kCount); }

}  // namespace PureFormula::SkinTone
