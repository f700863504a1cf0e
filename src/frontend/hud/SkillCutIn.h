// Moments of a skill: the picture of the hero or partner that uses a great one, and how far a buff has piled up. Both go by themselves.
#pragma once

#include "client/Fwd.h"
#include "engine/Scene.h"

// As a name of a picture: whoever plays, in what he wears now.
constexpr std::string_view kHeroPicture = "Hero";
// As the player wants to see it: whole, a still picture, or not at all. An empty name isn't shown.
void PlaySkillCutIn(const Str& skill, const Str& quorra, float seconds);
// Beside that one, which is the hero's plate. Buffs that don't pile up aren't shown.
void ShowSkillStack(engine::GameObject& parent, const ClientLib::BuffInstance& buff);
