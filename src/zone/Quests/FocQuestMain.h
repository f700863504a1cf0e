// A player's main quests, which form one line: the web game service says which comes next.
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

  // By operators.
  void Cheat_ResetQuest(const Seq<DbIESObject>& dbObjs);
  void QuestTruncate();

 protected:
  void SetNextQuest(const Seq<int32_t>& startedQuests) override;
  void OnCompletionFailed() override { RefreshMainQuest(); }

 private:
  // A step that the next update makes.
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
  // Has the service give all quests anew. Until it does, all stays as it is.
  void RefreshMainQuest();
  void Restore(const Seq<DbIESObject>& quests);

  std::vector<int32_t> removeList;
  std::vector<AddQuest> addQuestList;
  bool isRestoring_ = false;
};

}  // namespace ZoneServerLib::Components
