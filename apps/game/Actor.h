// Figures and things that do something, from one line of text.
#pragma once

#include "engine/Figures/Figure.h"

namespace engine {

// "warrior_m+face+hair_short+sword@HoldR:shot:.4": a look, a state, and how much of it is over: then it stands still. After ">" comes the
// rider. People are dyed by chance; with 0 they have their files' colours.
Figure& MakeActor(GameObject& parent, std::string_view line, int32_t dyes = 0);

}  // namespace engine
