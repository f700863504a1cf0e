// What an NPC that stands still can do besides: it is there for some players only.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IStaticNpc {
 public:
  // By the player's quests.
  virtual bool IsVisible(Ptr<IPC> pc) { return {}; }

 protected:
  ~IStaticNpc() = default;
};

}  // namespace ZoneServerLib::Contracts
