// Quests that wait until the player has certain items.
#pragma once

#include <vector>

#include "client/Session/Client.h"

namespace ClientLib {

struct Client::HaveItemInfo {
  int32_t classId = 0;  // of the checker
  Str questName, idspace;
  std::vector<std::pair<Str, int32_t>> ItemArr;  // class name and count
};

// An item of that class came, went or changed.
inline void OnItemUpdate(Client& client, const Str& className) {}

}  // namespace ClientLib
