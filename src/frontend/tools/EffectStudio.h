// The developers' tool for effects and their sounds.
#pragma once

namespace EffectStudio::Globals {

inline bool enabled = false;  // it runs

}  // namespace EffectStudio::Globals
