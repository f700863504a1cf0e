// The condition of a quest's step, by the quest's "QuestType": progress from before
// the start, and the events that count.
#pragma once

#include "base/Seq.h"
#include "foundation/Util/RAND.h"
#include "zone/Contracts/Scripting/IProgressCheckerScript.h"

namespace ZoneServerLib::Scripting {

class ProgressCheckerBase final : public IProgressCheckerScript {
 public:
  // Sends the player the events that have happened before. "WaitTime" and "ProtectTime" of the step become the UTC ticks
  // of the time for which it waits.
  bool OnStart(Ptr<FieldObject> pc, Ptr<ProgressCheckerCommon> progressChecker) override;
  bool OnNext(Ptr<FieldObject> pc, Ptr<IESClass> questClass, std::string_view triggerType, Ptr<MessageBase> msgBody) override;
  // A killed NPC may drop the item that a "GatherQuestItem" quest asks for.
  void OnReceiveMsg(Ptr<FieldObject> pc, Ptr<IESClass> questClass, std::string_view triggerType, Ptr<MessageBase> msgBody) override;

 private:
  Util::RANDInstance generator;
};

// All values of "QuestType".
Seq<Str> KindsOfQuests();

namespace BoardQuestStart_Check {
// The quests that a board offers, by name.
Seq<Str> GetQuestBoardQuests(const Str& questBoardName);
}  // namespace BoardQuestStart_Check

}  // namespace ZoneServerLib::Scripting
