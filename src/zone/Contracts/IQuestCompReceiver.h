// Receives what may advance a player's quests; the ids are those of QuestMsg.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IQuestCompReceiver {
 public:
  virtual void OnReceiveQuestMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

 protected:
  ~IQuestCompReceiver() = default;
};

}  // namespace ZoneServerLib::Contracts
