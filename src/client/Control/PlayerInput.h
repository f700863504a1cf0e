// What the player's buttons and stick do.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Binds the virtual input anew.
void InitInput(Client& client);
// Which skills' buttons are held.
inline void SetInputPressed(Client& client, int32_t skillClassId, bool pressed) { client.m_inputPressedMap[skillClassId] = pressed; }
bool IsInputPressed(const Client& client, int32_t skillClassId);
inline void ResetInputPressed(Client& client) { client.m_inputPressedMap.clear(); }
// Connected in a zone, and the player is there.
bool IsPlaying(const Client& client);
// The player gave input a moment ago: the automation keeps out.
bool IsPlayerInputMode(const Client& client);
// As if that moment had passed.
void EndPlayerInputMode(Client& client);
// Not while a dungeon shows how it ended.
bool IsInputActive(const Client& client);
// The player's way and targets, and automatic play.
void StopInputMoving(Client& client);
// Where the player looks; zero without a player.
Util::Vec2 LookDir(const Client& client);
void LookDir(Client& client, Util::Vec2 value);
inline double JumpElapsedCooltime(const Client& client) { return client.Timestamp - client.LastJumpUseTime; }

}  // namespace ClientLib
