// What time of the day it looks like.
#pragma once

#include <string_view>

#include "engine/Drawing/Light.h"

// The light of that hour, where by day it is `day`. The hour is "sunset" or "night", or has one of them in its name.
engine::Surroundings DaylightAt(std::string_view hour, const engine::Surroundings& day);
