// For other threads, such as those of downloads and of the platform.
#pragma once

#include "base/Func.h"

namespace engine {

// The work runs at the beginning of the next frame, in the order in which it came. Any thread may call; the work's own values have to be
// its alone.
void RunOnMainThread(Func<void()> work);
void RunWaitingWork();  // by the scene

}  // namespace engine
