// A step of a main or sub-quest that a player has taken: it counts the player's events,
// and has the web game service complete it when it is done.
#pragma once

#include "base/Dict.h"
#include "base/Promise.h"
#include "services/WebGameService/QuestNames.h"
#include "zone/Quests/ProgressCheckerCommon.h"

namespace ZoneServerLib {
namespace Components {
class FocQuestCommon;
}
namespace NonFieldObjects {

namespace Quest {
class ProgressCheckerExtender;
}

// A step may end during one of its own calls, so callers hold a shared pointer to it.
class ProgressChecker : public ProgressCheckerCommon, public std::enable_shared_from_this<ProgressChecker> {
 public:
  // Quests that the service started and cleared with the completion; either may be absent.
  struct CompleteResult {
    Seq<int32_t> startedQuests, skippedQuests;
  };

  // The object that finished the step, as a rule the NPC that ends it.
  int32_t TriggerSenderHandle = 0;

  ~ProgressChecker();
  // Also ends the step's group of quests.
  void Dispose();

  Ptr<IProgressCheckerExtender> Extender() override;
  Str QuestType() const;
  // Whether the service stores the step.
  bool SaveDB() const;
  // Whether the player has all items that the completion takes.
  bool HasRemoveItem() const;
  DbIESObject GetDbIESObject();

  // False if the step can't start. If the script refuses, the step is started, but the client isn't told.
  bool Start(bool toLoad);
  // Does nothing if the step is cancelled or done.
  void UpdateProgressValue(Sym key, int32_t value);
  void Update(double elapsedTime);
  // OnProgressChange gets the messages that quests count, OnRecvMessage all of them.
  void OnRecvMessage(Ptr<IMessageTarget> sender, std::string_view triggerType, Ptr<MessageBase> msgBody);
  void OnRecvMessageEx(std::string_view msgId, Ptr<MessageBase> msgBody);
  // The client reports that the player, or the escorted NPC, has arrived.
  void RegionQuestCheck();
  void CheckWaitLeaveDungeonForCompleteQuest();

  // Marks the step as done. In a dungeon that may not complete it, it waits first. False if nothing changed.
  bool ChangeStateToWaitingForCompletion1();
  void BeginCompleteProgress() { State(ProgressCheckerState::WaitingForCompletion_2); }
  void RollbackStateToStart() { State(ProgressCheckerState::Started); }
  void ResetStateByForced() { State(ProgressCheckerState::WaitingForStart); }
  void Cancel(Ptr<Components::FocQuestCommon> caller);

  // Null for a step that the service doesn't store, and for a cancelled one. Rejected if the service refuses, which
  // resets the count, or doesn't answer, which leaves the step as it is.
  Promise<Ref<CompleteResult>> OnComplete();
  // Ends the step. `complete`: the client is told.
  void Complete(bool complete, bool skip);

 protected:
  ProgressChecker(IESClass& row, FieldObject& owner, const Script& script);

 private:
  struct Completion;

  bool IsConditionFulfilled(GameCommon::EPropId propId, double value) const override;
  bool HasRemoveItemKey() const;
  void NotifyIfOver(Sym time);
  void OnProgressChange(Ptr<IMessageTarget> sender, std::string_view triggerType, Ptr<MessageBase> msgBody);
  int32_t NextValue(std::string_view triggerType, Ptr<MessageBase> msgBody) const;
  void WarpDest();

  // The player's component for such quests.
  Ptr<Components::FocQuestCommon> Quests() const;
  void EndHeld();

  std::unique_ptr<Quest::ProgressCheckerExtender> m_extender;
  double _updateDelay = 0;  // seconds since the last of the checks that don't run in every frame
};

class ProgressCheckerMain final : public ProgressChecker {
 public:
  ProgressCheckerMain(IESClass& row, FieldObject& owner, const Script& script) : ProgressChecker(row, owner, script) {}
};

class ProgressCheckerSub final : public ProgressChecker {
 public:
  // The properties replace those of the row.
  ProgressCheckerSub(IESClass& row, FieldObject& owner, const Script& script, const Dict<Str, int32_t>& startProps);
};

}  // namespace NonFieldObjects
}  // namespace ZoneServerLib
