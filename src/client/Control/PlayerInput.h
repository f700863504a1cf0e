// What the player's buttons and stick do.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Binds the virtual input; once.
inline void InitInput(Client& client) {}
inline void SetInputPressed(Client& client, int32_t skillClassId, bool pressed) {}
inline bool IsInputPressed(const Client& client, int32_t skillClassId) { return {}; }
inline void ResetInputPressed(Client& client) {}
// The player gave input a moment ago: the automation keeps out.
inline bool IsPlayerInputMode(const Client& client) { return {}; }
inline bool IsInputActive(const Client& client) { return {}; }
inline void StopInputMoving(Client& client) {}
// Where the player looks; zero without a player.
Util::Vec2 LookDir(const Client& client);
void LookDir(Client& client, Util::Vec2 value);

}  // namespace ClientLib
