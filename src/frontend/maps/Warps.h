// Travelling by the statues that the family has found.
#pragma once

#include <optional>

#include "base/Str.h"
#include "foundation/Util/Vec2.h"

// Asks whether to travel to the zone's statue and pay for it, or says why that can't be. Once there, the hero walks up to what stands at
// that place.
void OfferWarp(const Str& zone, std::optional<Util::Vec2> then = {});

// As a tap on a map: he stops whatever he does by himself.
void WalkTo(Util::Vec2 place);
// To this side of whoever or whatever stands there.
void WalkUpTo(Util::Vec2 thing);
