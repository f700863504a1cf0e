// The characters of a player's family.
#pragma once

#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Contracts/ICharInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCharInventory : public FOComponent, public ICharInventory {
 public:
  using BasicCharInfo = WebGameService::Contracts::Models::Persistency::BasicCharInfo;

  // The level is the player's own.
  void Load(int32_t parentLevel, const Seq<BasicCharInfo>& characters) {}
};

}  // namespace ZoneServerLib::Components::Basic
