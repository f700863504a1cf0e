// Time limits of a session.
#pragma once

#include "base/DateTime.h"

namespace ServiceCommon::ExpireTime {

// So long in the background, and a client that comes back saves its player and starts anew.
inline constexpr TimeSpan ApplicationPausedTimeout(0, 0, 30);
inline constexpr TimeSpan AwayFromKeyboard(0, 5, 0);
// Between two requests to the web game service about the session.
inline constexpr TimeSpan SessionUpdate(0, 0, 10);

}  // namespace ServiceCommon::ExpireTime
