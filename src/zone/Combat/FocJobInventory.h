// A character's jobs.
#pragma once

#include "zone/Contracts/IJobInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocJobInventory : public FOComponent, public IJobInventory {
 public:
  // What the service confirmed.
  void SyncJobExpByWeb(int32_t exp) {}
};

}  // namespace ZoneServerLib::Components::Basic
