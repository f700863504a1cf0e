// A player's main quests, which follow each other: the web game service chooses the next one.
#pragma once

#include "zone/Fwd.h"
#include "zone/Quests/FocQuestCommon.h"

namespace ZoneServerLib::Components {

class FocQuestMain : public FocQuestCommon {
 public:
  void LoadProgressChecker(const Seq<DbIESObject>& checkers);
  void StartQuestByWeb(std::string_view questName);
  void OnRemoveProgressChecker(int32_t classId) override { removeList.push_back(classId); }
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

  // For operators.
  void Cheat_ResetQuest(const Seq<DbIESObject>& dbObjs);
  void QuestTruncate();

 protected:
  void SetNextQuest(const Seq<int32_t>& startedQuests) override;
  void OnCompletionFailed() override { RefreshMainQuest(); }

 private:
  // A step that is created in the next update.
  struct AddQuest {
    Ptr<IESClass> baseClass;
    int32_t value;
    ProgressCheckerState state;  // as stored
    bool isLoad;
  };

  void RemoveListProcess();
  void AddListProcess();
  bool GetOnGoingQuest();
  // Refreshes the main quests if none is under way although the last one names a next.
  void GuaranteeMainQuest();
  // Requests all quests from the service again. Until the answer comes nothing changes.
  void RefreshMainQuest();
  void Restore(const Seq<DbIESObject>& quests);

  std::vector<int32_t> removeList;
  std::vector<AddQuest> addQuestList;
  bool isRestoring_ = false;
};

}  // namespace ZoneServerLib::Components
