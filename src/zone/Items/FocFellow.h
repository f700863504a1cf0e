// Makes an NPC a player's fellow. Ordinary NPCs have the component, too, without an owner.
#pragma once

#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFellow : public FOComponent {
 public:
  // 0 on an ordinary NPC.
  int32_t FellowId() const { return fellowId_; }
  int32_t OwnerHandle() { return ownerHandle_; }
  void SetOwner(int32_t handle) { ownerHandle_ = handle; }
  // Called when the player has summoned the fellow, or it has gained a rank or level. The rank gives it abilities.
  void Recruited(int32_t ownerHandle, int32_t fellowId, int32_t rank);
  void RankUp(int32_t rank);
  void LevelUp(int32_t level);
  // Resurrects the fellow, but not before its owner.
  void Resurrect();

  void OnUpdate(double elapsedTime) override;

 private:
  void InitAbility(int32_t rank);
  void Revive();

  int32_t fellowId_ = 0, ownerHandle_ = 0;
  bool waitsForOwner_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
