// The hero who stands for the family: others see him in lists of friends and of the guild.
#pragma once

#include "base/Func.h"
#include "base/Str.h"

// Asks whether that hero is to take the place of the present one, and tells what became of it. `then` is called once he has.
void AskToRepresent(const Str& hero, Func<void()> then);
