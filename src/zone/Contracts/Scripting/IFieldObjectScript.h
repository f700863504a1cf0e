// The script of a field object. Times are in seconds.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

class IFieldObjectScript : public IES::IMessageHandler {
 public:
  virtual ~IFieldObjectScript() = default;

  Ptr<IMessageTarget> Owner() const { return owner_; }
  virtual void Owner(Ptr<IMessageTarget> value) { owner_ = value; }

  // Called when the object has all its components.
  virtual void OnInitialize() {}
  virtual void OnEnteredMap() {}
  virtual void OnUpdate(double elapsedTime) {}
  // The message is one of ScriptMsg. OnRecv gets the object's other messages.
  virtual void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody = {}) {}
  void OnRecv(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override {}

 private:
  Ptr<IMessageTarget> owner_;
};

}  // namespace ZoneServerLib::Scripting
