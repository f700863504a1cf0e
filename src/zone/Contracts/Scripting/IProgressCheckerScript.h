// The condition of a quest's step. The trigger type is one of QuestMsg.
#pragma once

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

class IProgressCheckerScript {
 public:
  // False refuses the start.
  virtual bool OnStart(Ptr<FieldObject> pc, Ptr<ProgressCheckerCommon> progressChecker) { return {}; }
  // True if the step advanced.
  virtual bool OnNext(Ptr<FieldObject> pc, Ptr<IESClass> questClass, std::string_view triggerType, Ptr<MessageBase> msgBody) { return {}; }
  virtual void OnReceiveMsg(Ptr<FieldObject> pc, Ptr<IESClass> questClass, std::string_view triggerType, Ptr<MessageBase> msgBody) {}

 protected:
  ~IProgressCheckerScript() = default;
};

}  // namespace ZoneServerLib::Scripting
