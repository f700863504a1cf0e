// What the service has confirmed of a player's progress.
#pragma once

#include "zone/Contracts/IPersist.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocPersist : public FOComponent, public IPersist {
 public:
  int64_t OrgExp = 0;
  void SyncExpByWeb(int64_t exp) {}
};

}  // namespace ZoneServerLib::Components::Basic
