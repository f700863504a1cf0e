// The script of a card in a piece of equipment.
#pragma once

#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class ICardScript : public ScriptOf<CardInstance> {
 public:
  using Interface = ICardScript;
  static constexpr std::string_view Category = "card";

  // The piece of equipment that has the card.
  Ptr<ItemInstance> Parent() const { return parent_; }
  virtual void Parent(Ptr<ItemInstance> value) { parent_ = value; }

  virtual void OnEquip() {}
  virtual void OnUnequip() {}
  virtual void OnEnteredMap() {}
  virtual void OnUpdate(double dt) {}
  // The battle events that the script handles; it needn't get others.
  virtual BattleEvents Events() const { return ~BattleEvents(); }
  // A battle event, one of ApplyMsg, with the other party. The script may change the body.
  virtual void OnApply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) {}

 private:
  Ptr<ItemInstance> parent_;
};

}  // namespace ZoneServerLib::Scripting
