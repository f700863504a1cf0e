// The script of a skill object.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"

namespace ZoneServerLib::Scripting {

class IFieldSkillScript : public IFieldObjectScript {
 public:
  using Interface = IFieldSkillScript;
  static constexpr std::string_view Category = "skillobject";

  Ptr<IFieldSkill> FieldSkill() const { return fieldSkill_; }
  virtual void FieldSkill(Ptr<IFieldSkill> value) { fieldSkill_ = value; }

  // A hit message of its own for a target, if it wants one.
  virtual bool CreateCustomMessage(Ptr<IFieldChar> targetObj, Ref<MessageBase>& msg) { return {}; }
  // Characters in its area: one that came, all that stay, one that went.
  virtual void OnCollisionEnter(Ptr<IFieldChar> targetObj) {}
  virtual void OnCollisionStay(const Seq<Ptr<IFieldChar>>& targetObjs) {}
  virtual void OnCollisionLeave(Ptr<IFieldChar> targetObj) {}
  // A battle event, one of ApplyMsg, with the other party. The script may change the body.
  virtual void OnApply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  virtual void OnRecv_arrived() {}
  virtual void OnRecv_despawned() {}

 private:
  Ptr<IFieldSkill> fieldSkill_;
};

}  // namespace ZoneServerLib::Scripting
