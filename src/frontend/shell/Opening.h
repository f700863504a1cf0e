// The short story that new players see on phones while the game's data comes. Its scene tells how far it is.
#pragma once

#include "base/Str.h"

namespace GameManager {

// Seen to its end; there is none on the desktop.
bool IsOverOpeningMovie();
inline bool IsOpeningSceneLoaded = false;
// False if it is over or loaded already, unless it's forced.
bool StartOpening(bool force = false);

// From the scene. The last step is "Finished".
void OnOpenningStarted();
void OnOpeningNextStep(const Str& step);
void OnOpeningFinished();

}  // namespace GameManager
