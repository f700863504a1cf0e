// A word that rises and fades.
#pragma once

#include "base/Str.h"
#include "engine/Math.h"
#include "engine/Scene.h"

// About that high over its parent, a little to one side or the other. It goes by itself.
void ShowFloatingText(engine::GameObject& parent, const Str& text, float height, float seconds, engine::Color color);
