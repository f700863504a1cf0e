// Whether the game's services can be reached at all.
#pragma once

namespace NetworkConnectionChecker {
bool Check();
void Update(float seconds, bool (*isReachable)() = Check);  // says so while they can't
}  // namespace NetworkConnectionChecker
