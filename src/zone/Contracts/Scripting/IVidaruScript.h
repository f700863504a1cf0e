// The script of a kupole.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IVidaruScript : public ScriptOf<VidaruInstance> {
 public:
  using Interface = IVidaruScript;
  static constexpr std::string_view Category = "kupoles";

  virtual void OnInitialize() {}
  virtual void OnEquip() {}
  // False skips the rest of the unequipping.
  virtual bool OnUnEquip() { return {}; }
  virtual void OnEnterMap() {}
  virtual void OnUpdate(double timeElapsed) {}
  virtual void OnRankUp() {}
  virtual void OnCelebrateEmotion() {}
  virtual void OnFailureEmotion() {}
  // A battle event, one of ApplyMsg, with the other party. The script may change the body.
  virtual void OnApply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // The player has the kupole now, so its options apply.
  virtual void OnPossess() {}
  virtual void ResetRemainCoolDown() {}
};

}  // namespace ZoneServerLib::Scripting
