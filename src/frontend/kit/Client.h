// The player's session, for all of the front end: client().Player.
#pragma once

#include "client/Session/Globals.h"

inline ClientLib::Client& client() { return ClientLib::Globals::Client(); }
