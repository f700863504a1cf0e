// What cutscenes lay over their picture. Each opens its window, and closes it at its end.
#pragma once

#include "base/Func.h"
#include "base/Str.h"

// A page of the lore book is revealed; the cutscene waits that long.
void PlayRevelationEffect(const Str& revelation, float seconds);
void StopRevelationEffect();
// One effect in the middle of the window, by its name.
void SetUIEffect(const Str& effect);
void StopUIEffect();
// Red edges.
void StartHpWarningEffect(float seconds, float alpha);
void StopHpWarningEffect();

// A film over all of the window, by the screen "VideoPlayer". The end is told once, also if there is no such film.
void PlayVideo(const Str& video, Func<void()> onStart, Func<void()> onEnd);
