// A text for developers that hangs in the HUD, below whatever the player sees there.
#pragma once

#include "engine/Ui/Pictures.h"

namespace Overlays {

engine::Label& MakeText(const Str& name);

}  // namespace Overlays
