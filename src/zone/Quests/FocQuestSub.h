// A player's sub-quests. Events unlock them; the web game service is told of
// each one that is unlocked, started, cancelled or completed. Starts and cancellations go
// through one queue, so that they reach the service one after the other.
#pragma once

#include "base/Enum.h"
#include "zone/Fwd.h"
#include "zone/Quests/FocQuestCommon.h"
#include "zone/Quests/SubQuestEventChecker.h"

namespace ZoneServerLib::Components {

class FocQuestSub : public FocQuestCommon {
 public:
  // An entry of the queue.
  struct QuestProcess {
    // PreCancel_2 is a request of the player. CheatStart doesn't ask the service.
    ENUM(State, int32_t, Loaded, PreCancel, PreCancel_2, PreStart, CheatStart, Canceling, Starting, Finished, Error, Remove);

    int32_t classId;
    State state;
    CheckerPtr checker;  // of a loaded quest
    bool saveDb;
    Promise<> answer = Promise<>::Resolved();  // the service's answer

    bool IsOver() const { return state == State::Finished || state == State::Error; }
  };

  FocQuestSub();
  ~FocQuestSub();

  void LoadProgressChecker(const Seq<DbIESObject>& checkers);
  // Ends all steps and forgets all records.
  void QuestTruncate();

  // Starts a dungeon's quest, which lasts until the player leaves.
  void StartTempQuest(IESClass& quest);
  // Removes the quests of StartTempQuest, which aren't stored.
  void RemoveTempQuests();
  // Takes over quests that were completed as a reward of that quest.
  void SetQuestClearedBySkip(std::string_view questName, const Seq<DbIESObject>& dbObjs);

  virtual bool IsUnlockedQuest(int32_t classId) { return _record.Contains(classId); }
  virtual bool IsUnlockedButNotStartQuest(int32_t classId);
  // True also for a quest that is about to start.
  bool HasProgressChecker(int32_t classId) override;
  void OnRemoveProgressChecker(int32_t classId) override;

  // At the player's request. A quest that is only unlocked is offered first.
  virtual void CancelQuest(int32_t classId);
  virtual void OnStartQuestReceive(int32_t classId);

  Promise<> SaveData() override;
  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

  // For operators.
  void Cheat_QuestStart(std::string_view questName);

 private:
  using Process = std::shared_ptr<QuestProcess>;

  // The queue (FocQuestSub.cpp).
  Promise<> ProcessList(const Process& process);
  Promise<> PreStartProcess(const Process& process);
  Promise<> CheatStartProcess(const Process& process);
  Promise<> CancelProgressChecker(const Process& process, bool interaction);
  void LoadedProcess(QuestProcess& process);
  // Starts the step when `answer` has resolved.
  Promise<> StartWhen(const Promise<>& answer, const Process& process, const CheckerPtr& checker, std::string_view failure);
  void Enqueue(int32_t classId, QuestProcess::State state, bool saveDb = true, const CheckerPtr& checker = {});
  bool IsAddedToProcessList(int32_t classId) const;
  bool IsInProcessList(int32_t classId) const;
  bool ContainsCheckerByGroupName(const Str& groupName) const;
  CheckerPtr CreateProgressChecker(Ptr<IESClass> quest, Dict<Str, int32_t> props);
  void AddSubProgressChecker(const CheckerPtr& checker);
  void OnCheckerInPlace(const Str& className);

  // Unlocking (FocQuestSubUnlocking.cpp).
  void UnlockQuest(int32_t classId);
  void UnlockProcess();
  void OnUnlocked(const Seq<int32_t>& quests);
  void ProcessByStartType(const IESClass& quest, std::string_view startType, bool saveDb);
  void StartQuest(std::string_view questName, bool saveDb);
  void StartByDialog(std::string_view questName);
  void AcceptByDialog(std::string_view questName);
  bool IsUnlockedAndStartable(const IESClass& quest) const;
  void CancelGroupQuest(const Str& parentName, const Str& groupName, bool dispose);

  std::vector<Process> processList;
  std::unique_ptr<Quest::SubQuestEventChecker> _eventChecker;
  std::vector<Str> _initQuestList;  // loaded quests whose steps aren't created yet
  // Quests to unlock, and those in the request under way.
  Seq<int32_t> _unlockQuests{empty}, unlocking_{empty};
  double unlockTime_ = 0;  // engine time of the next request
};

}  // namespace ZoneServerLib::Components
