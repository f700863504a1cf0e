// Automatic play: fights on its own, or follows a quest.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

inline Client::PlayerAutoMode AutoMode(const Client& client) { return client.autoMode; }
inline void AutoMode(Client& client, Client::PlayerAutoMode value) { client.autoMode = value; }
inline void StopAutoMode(Client& client) { AutoMode(client, Client::PlayerAutoMode::None); }
// Around the player, or a place.
inline void SetAutoCombatMode(Client& client) {}
inline void SetAutoCombatMode(Client& client, Util::Vec2 autoCombatCenterPos) {}
inline bool IsInAutoMode(const Client& client) { return client.autoMode != Client::PlayerAutoMode::None; }
inline bool IsInAutoCombatMode(const Client& client) { return client.autoMode == Client::PlayerAutoMode::AutoCombat; }
inline bool IsInAutoProgressMode(const Client& client) { return client.autoMode == Client::PlayerAutoMode::AutoProgress; }
// The step that it follows, or null.
inline Ptr<AutoProgressStatus> AutoStatus(const Client& client) { return {}; }
inline bool NeedToContinueAuto(Client& client) { return {}; }
// Asks to equip a better item; whether there was one.
inline bool AutoItemEquip(Client& client) { return {}; }
inline void ClearAIInfo(Client& client) {}

}  // namespace ClientLib
