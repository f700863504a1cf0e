// What tells of itself over the field, and when. Banners stand above the hero; what he has got, what somebody calls after him, and what he
// could do next stand below. One at a time has each place, the others wait for their turn; and all wait while the player reads, listens or
// chooses.
//
//   const bool isSeen = HasTurn(FieldPlace::Below, this);  // in each frame, as long as there is something to show
//   SetActive(widget, isSeen);
//   if (isSeen) left_ -= engine::Time::deltaTime();
#pragma once

#include <cstdint>

#include "base/Str.h"
#include "engine/Scene.h"

// Nobody talks or writes, and no screen, popup, film or darkness lies over the field's own windows.
bool IsFieldSeen();

// The player has time for what has to be read, such as recipes: nothing goes on, no time runs, and the hero is well.
bool IsTimeToRead();

enum class FieldPlace : uint8_t { Above, Below };

// Whoever asked first comes first. Who doesn't ask in a frame has given the place away. `shown` is what he shows there, if it would lie
// over what people say: these speak beside it, and below the hero it doesn't come up where somebody is still to be read.
bool HasTurn(FieldPlace place, const void* who, Ptr<engine::GameObject> shown = nullptr);
// Of what is seen there, in units of the window; without width if nothing is.
engine::Box BoundsOf(FieldPlace place);
// For hints, by their names: they have time, so they make way for all others, and wait while he fights or keeps watch. One that could be
// read is told, and comes again only after he has played for a long while.
bool HasHintTurn(const Str& hint, const void* who);
bool IsHintTold(const Str& hint);
// One is there, or comes next: the player may be reaching for it, so what would cover it waits.
bool HasHint();
// Somebody has it, or waits for it, who doesn't make way.
bool IsTaken(FieldPlace place);
// More than one of them.
bool HasQueue(FieldPlace place);
