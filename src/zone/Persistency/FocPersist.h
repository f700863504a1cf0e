// What the service has confirmed of a player's progress.
#pragma once

#include "base/Promise.h"
#include "zone/Contracts/IPersist.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocPersist : public FOComponent, public IPersist {
 public:
  int64_t OrgExp = 0;
  void SyncExpByWeb(int64_t exp) {}
  // The place that the client has cached.
  Promise<> SaveDest() { return Promise<>::Resolved(); }
};

}  // namespace ZoneServerLib::Components::Basic
