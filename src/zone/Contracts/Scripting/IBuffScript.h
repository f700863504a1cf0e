// The script of a buff.
#pragma once

#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IBuffScript : public ScriptOf<BuffInstance> {
 public:
  using Interface = IBuffScript;
  static constexpr std::string_view Category = "buff";

  virtual void OnInitialize(double level) {}
  // The buff is in its owner's list now.
  virtual void OnAdded() {}
  // Seconds since the buff began; false ends it.
  virtual bool OnUpdate(double timeElapsed) { return true; }
  virtual void OnRemove() {}
  virtual void OnLevelUp() {}
  // Whether its updates look for others around the owner. The updates of many owners are then spread over several frames.
  virtual bool SearchesAround() const { return {}; }
  // The battle events that the script handles; it needn't get others.
  virtual BattleEvents Events() const { return ~BattleEvents(); }
  // A battle event, one of ApplyMsg, with the other party. The script may change the body.
  virtual void OnApply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // 0 if another message may not add a stack.
  virtual int32_t IsAbleToAddStack(Ptr<MessageBase> msgBody) { return {}; }
};

}  // namespace ZoneServerLib::Scripting
