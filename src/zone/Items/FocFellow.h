// What makes an NPC a player's fellow.
#pragma once

#include "zone/Contracts/IFellowComponent.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFellow : public FOComponent, public IFellowComponent {
 public:
  // 0 on an ordinary NPC.
  int32_t FellowId() const { return {}; }
  // The player has won it, or it got better.
  void Recruited(int32_t ownerHandle, int32_t fellowId, int32_t rank) {}
  void RankUp(int32_t rank) {}
  void LevelUp(int32_t level) {}
};

}  // namespace ZoneServerLib::Components::Basic
