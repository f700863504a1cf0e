// A step of a main or sub-quest that a player has taken: it counts what the player does,
// knows when it is done, and has the web game service complete it.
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
  // The quests that belong to the step end with it.
  void Dispose();

  Ptr<IProgressCheckerExtender> Extender() override;
  Str QuestType() const;
  // Whether the service knows of the step.
  bool SaveDB() const;
  // Whether the player has all that the service will take away.
  bool HasRemoveItem() const;
  DbIESObject GetDbIESObject();

  // False if it can't start; a script that refuses leaves it started, but unknown to the client.
  bool Start(bool toLoad);
  // Does nothing to a step that is cancelled or done.
  void UpdateProgressValue(Sym key, int32_t value);
  void Update(double elapsedTime);
  // Messages that quests count, and all of them.
  void OnRecvMessage(Ptr<IMessageTarget> sender, std::string_view triggerType, Ptr<MessageBase> msgBody);
  void OnRecvMessageEx(std::string_view msgId, Ptr<MessageBase> msgBody);
  // The client believes that the player, or whom it escorts, has arrived.
  void RegionQuestCheck();
  void CheckWaitLeaveDungeonForCompleteQuest();

  // The step is done. In a dungeon that may not complete it, it waits at first. False if nothing changed.
  bool ChangeStateToWaitingForCompletion1();
  void BeginCompleteProgress() { State(ProgressCheckerState::WaitingForCompletion_2); }
  void RollbackStateToStart() { State(ProgressCheckerState::Started); }
  void ResetStateByForced() { State(ProgressCheckerState::WaitingForStart); }
  void Cancel(Ptr<Components::FocQuestCommon> caller);

  // Null for a step that the service doesn't know, and for a cancelled one. Rejected if the service refuses, which
  // begins the count anew, or doesn't answer, which leaves the step as it is.
  Promise<Ref<CompleteResult>> OnComplete();
  // The end. The client hears of it if `complete` is set.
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
  double _updateDelay = 0;  // seconds since the last check of what isn't checked every frame
};

class ProgressCheckerMain final : public ProgressChecker {
 public:
  ProgressCheckerMain(IESClass& row, FieldObject& owner, const Script& script) : ProgressChecker(row, owner, script) {}
};

class ProgressCheckerSub final : public ProgressChecker {
 public:
  // The properties take the place of the row's.
  ProgressCheckerSub(IESClass& row, FieldObject& owner, const Script& script, const Dict<Str, int32_t>& startProps);
};

}  // namespace NonFieldObjects
}  // namespace ZoneServerLib
