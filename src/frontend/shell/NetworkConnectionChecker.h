// Whether the game's services can be reached at all.
#pragma once

namespace NetworkConnectionChecker {
bool Check();
}
