#pragma once

#include "base/Str.h"

// The page of an episode's end, after the talk, film or screen of the moment. Talks that follow wait until it is closed.
void TellOfEpisode(const Str& episode);
// It comes at once.
bool IsEpisodeDue();
bool IsEpisodePopupOpen();
