// Effects that the table "UIEffectTable" names, below a part of a screen.
#pragma once

#include "engine/Ui/Effects.h"

// Plays at once, again whenever it is switched on. Null without such a row.
Ptr<engine::UiParticles> LoadUIEffect(std::string_view name, engine::GameObject& parent);
