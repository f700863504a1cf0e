// Base of the components for a player's main and sub-quests: the steps that are
// under way, and the records of all quests that the player ever took.
#pragma once

#include "base/OrderedMap.h"
#include "base/Promise.h"
#include "foundation/Util/Clock.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Quests/ProgressChecker.h"
#include "zone/Quests/ProgressCheckerRecord.h"

namespace ZoneServerLib::Components {

class FocQuestCommon : public FOComponent, public ILeaveWorldProcess {
 public:
  using ProgressChecker = NonFieldObjects::ProgressChecker;
  using CheckerPtr = std::shared_ptr<ProgressChecker>;

  FocQuestCommon();
  ~FocQuestCommon();

  // The NPCs of the zone that the running quests show or hide.
  virtual Seq<std::pair<Str, bool>> GetNpcVisibleData(std::string_view zoneName);
  // Packets that tell the client of the quests.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() { return _record.GetRecord(); }
  // Null if the quest isn't under way.
  Ptr<ProgressChecker> GetProgressChecker(int32_t classId) const;
  Ptr<ProgressCheckerCommon> GetProgressChecker(std::string_view className) const;
  // Whether exactly this step is under way.
  bool Holds(const ProgressChecker& checker) const { return GetProgressChecker(checker.ClassId()) == &checker; }
  bool TryGetStateFromRecord(int32_t classId, ProgressCheckerState& status) const { return _record.TryGetStateFromRecord(classId, status); }

  // The client reports that the player is in the region of the quest's step, or that its dialogue is due.
  virtual void RegionQuestCheck(int32_t questId);
  virtual void QuestDialogShow(int32_t questId, const Str& dialogName);

  // True if the step is one of this component's.
  bool OnUpdateProgressComplete(int32_t classId);
  virtual bool HasProgressChecker(int32_t classId);
  virtual void OnRemoveProgressChecker(int32_t classId) {}
  virtual bool HasRemoveItem(int32_t classId);
  virtual bool IsCompletedQuest(int32_t classId);
  // False for an unknown quest.
  virtual bool TryGetQuestStatus(std::string_view className, ProgressCheckerState& status);
  // The quest that the NPC could complete now, or null.
  virtual Ptr<IESClass> GetCompletableTriggerQuest(std::string_view npcName, std::string_view dialogEx, int32_t questId);

  // Sends the service the changes of the counts.
  Promise<> SaveCounts();
  Promise<> SaveData() override { return SaveCounts(); }
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnDispose() override;

  // For operators.
  void Cheat_SyncValue(const DbIESObject& dbObj);

 protected:
  // A step's count as the service knows it, and the change that is on its way there.
  struct Synced {
    int32_t value = 0;
    Promise<> sending = Promise<>::Resolved();
  };

  // Calls f for a copy of the list of steps, except for those that end meanwhile.
  template <class F>
  void ForEachChecker(const F& call) {
    std::vector<int32_t> ids;
    ids.reserve(ProgressCheckers.size());
    for (const auto& [id, checker] : ProgressCheckers) ids.push_back(id);
    for (const int32_t id : ids)
      if (const CheckerPtr checker = Find(id)) call(checker);
  }
  CheckerPtr Find(int32_t classId) const;

  void OnReceiveMsgEx(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody);
  // Null if the zone has no scripts.
  ProgressChecker::Script MakeScript() const;
  void ProgressChecker_Init(ProgressChecker& checker, int32_t value, ProgressCheckerState state, bool isLoad, bool isNew);
  void ProgressChecker_Start(const CheckerPtr& checker);
  // Sends the counts once a minute.
  void UpdateDb(double elapsedTime);
  void ProgressChecker_Update(double elapsedTime);
  Promise<> UpdateDb_Value(const CheckerPtr& checker);
  void SendEndDialogMsg(const IESClass& quest, int32_t npcHandle, const Seq<int32_t>& skipQuests);
  void AddDialog(int32_t npcHandle, const Str& dialog, const Str& movie, const Str& video, const Str& questName,
                 const Seq<int32_t>& skipQuests = {});

  // Has the service complete finished steps, but not the same quest again within 10 seconds of a failure.
  void CompleteListProcess();
  // The service started these quests with a completion.
  virtual void SetNextQuest(const Seq<int32_t>& startedQuests) {}
  virtual void OnCompletionFailed() {}
  // Ends all steps and forgets all records.
  void TruncateCommon();

  OrderedMap<int32_t, CheckerPtr> ProgressCheckers;
  OrderedMap<int32_t, Synced> ProgressPropSyncedInfos;
  Quest::ProgressCheckerRecord _record;

 private:
  void CompleteProgressChecker(const CheckerPtr& checker);

  Util::Clock m_dbUpdateClock{60};
  OrderedMap<int32_t, double> retryTimes_;  // engine time of the next try, for quests whose completion failed
};

}  // namespace ZoneServerLib::Components
