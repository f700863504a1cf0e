// Moments of a skill: the picture that comes with a great one, and how far a buff has piled up. Both go by themselves.
#pragma once

#include "client/Fwd.h"
#include "engine/Scene.h"

// As the player wants to see it: whole, a still picture, or not at all. An empty name isn't shown.
void PlaySkillCutIn(const Str& skill, const Str& quorra, float seconds);
// Beside that one, which is the hero's plate. Buffs that don't pile up aren't shown.
void ShowSkillStack(engine::GameObject& parent, const ClientLib::BuffInstance& buff);
