// The script of an ability.
#pragma once

#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IAbilityScript : public ScriptOf<AbilityInstance> {
 public:
  using Interface = IAbilityScript;
  static constexpr std::string_view Category = "ability";

  virtual void OnInitialize() {}
  virtual void OnUpdate(double timeElapsed) {}
  virtual void OnChangedLevel() {}
  // The ability was activated or deactivated.
  virtual void OnChangedActivate() {}
  // The owner loses the ability.
  virtual void OnRemove() {}
  // The battle events that the script handles; it needn't get others.
  virtual BattleEvents Events() const { return ~BattleEvents(); }
  // A battle event, one of ApplyMsg, with the other party. The script may change the body.
  virtual void OnApply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) {}
};

}  // namespace ZoneServerLib::Scripting
