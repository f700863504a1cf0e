// Handles the player's buttons and stick.
#pragma once

#include "client/Session/Client.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

// Binds the virtual input anew.
void InitInput(Client& client);
// Connected in a zone, and the player is there.
bool IsPlaying(const Client& client);
// The player gave input a moment ago: the automation keeps out.
bool IsPlayerInputMode(const Client& client);
// As if that moment had passed.
void EndPlayerInputMode(Client& client);
// False while a dungeon shows its result.
bool IsInputActive(const Client& client);
// The player's way and targets, and automatic play.
void StopInputMoving(Client& client);
// Where the player looks; zero without a player.
Util::Vec2 LookDir(const Client& client);
void LookDir(Client& client, Util::Vec2 value);

}  // namespace ClientLib
