// Receives the messages of a fight; the ids are those of FieldBattleMsg.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IBattleCompReceiver {
 public:
  virtual void OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

 protected:
  ~IBattleCompReceiver() = default;
};

}  // namespace ZoneServerLib::Contracts
