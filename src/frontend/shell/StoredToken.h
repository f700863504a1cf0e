// The access token of the last session, with which the next one needn't wait in the queue. It lies encrypted among the settings, and its
// key in a file that only the player can read.
#pragma once

#include "base/Str.h"

namespace StoredToken {

// Empty if there is none, or if it can't be read.
Str Load();
void Save(const Str& token);
void Delete();

// When it was last good, and two minutes more: later it isn't used again. In UTC ticks; 0 without one.
int64_t ExpiresAt();
void ExpiresAt(int64_t ticks);

}  // namespace StoredToken
