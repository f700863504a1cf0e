// The characters of a player's family.
#pragma once

#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCharInventory : public FOComponent {
 public:
  using BasicCharInfo = WebGameService::Contracts::Models::Persistency::BasicCharInfo;

  // The list may include the player itself, whose level is read anew each time.
  void Load(const Seq<BasicCharInfo>& characters);
  int32_t HighestLevel();

 private:
  int32_t highestOfOthers_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic
