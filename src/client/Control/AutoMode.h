// Automatic play: fights on its own, or follows a quest or a dungeon's steps.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

inline Client::PlayerAutoMode AutoMode(const Client& client) { return client.autoMode; }
// Leaving a quest or a dungeon ends its step.
void AutoMode(Client& client, Client::PlayerAutoMode value);
inline void StopAutoMode(Client& client) { AutoMode(client, Client::PlayerAutoMode::None); }
// Around the player, or around a place, which holds only if automatic play was on.
void SetAutoCombatMode(Client& client);
void SetAutoCombatMode(Client& client, Util::Vec2 autoCombatCenterPos);
inline bool IsInAutoMode(const Client& client) { return AutoMode(client) != Client::PlayerAutoMode::None; }
inline bool IsInAutoCombatMode(const Client& client) { return AutoMode(client) == Client::PlayerAutoMode::AutoCombat; }
inline bool IsInAutoProgressMode(const Client& client) { return AutoMode(client) == Client::PlayerAutoMode::AutoProgress; }

// There is still somebody to fight or something to pick up.
bool NeedToContinueAuto(const Client& client);
// Asks to equip the first item that is better than what its slot holds; whether there was one.
bool AutoItemEquip(Client& client);
// The player goes; remembers the step that automatic play followed.
void ClearAIInfo(Client& client);

}  // namespace ClientLib
