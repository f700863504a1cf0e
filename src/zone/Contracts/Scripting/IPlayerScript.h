// The script of a player.
#pragma once

#include "zone/Contracts/Scripting/IFieldObjectScript.h"

namespace ZoneServerLib::Scripting {

class IPlayerScript : public IFieldObjectScript {
 public:
  using Interface = IPlayerScript;
  static constexpr std::string_view Category = "pc";

  virtual void OnChangeLevel(double prev, double next) {}
  virtual void OnChangeStatusPoint() {}
  virtual void AfterResurrection() {}
  // Whether the item may go into the slot.
  virtual GameCommon::EquipResponse CheckEquip(int32_t slotId, Ptr<ItemInstance> item) { return {}; }
  // Updates the buffs for the items on display in the family's storage.
  virtual void UpdateDisplaySlotBuffs() {}
};

}  // namespace ZoneServerLib::Scripting
