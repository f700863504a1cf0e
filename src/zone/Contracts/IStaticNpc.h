// An NPC that stands still and is there for some players only.
#pragma once

#include "zone/Contracts/IFieldObject.h"

namespace ZoneServerLib::Contracts {

class IStaticNpc : public IFieldObject {
 public:
  // By the player's quests.
  virtual bool IsVisible(Ptr<IPC> pc) { return {}; }
};

}  // namespace ZoneServerLib::Contracts
