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

  Ptr<FocFieldSkill> FieldSkill() const { return fieldSkill_; }
  virtual void FieldSkill(Ptr<FocFieldSkill> value) { fieldSkill_ = value; }

  // Creates the script's own hit message for a target. False for no hit.
  virtual bool CreateCustomMessage(Ptr<FieldObject> targetObj, Ref<MessageBase>& msg) { return {}; }
  // Characters in the object's area: one has entered, all that are inside, one has left.
  virtual void OnCollisionEnter(Ptr<FieldObject> targetObj) {}
  virtual void OnCollisionStay(const Seq<Ptr<FieldObject>>& targetObjs) {}
  virtual void OnCollisionLeave(Ptr<FieldObject> targetObj) {}
  // A battle event, one of ApplyMsg, with the other party. The script may change the body.
  virtual void OnApply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  virtual void OnRecv_arrived() {}
  virtual void OnRecv_despawned() {}

 private:
  Ptr<FocFieldSkill> fieldSkill_;
};

}  // namespace ZoneServerLib::Scripting
