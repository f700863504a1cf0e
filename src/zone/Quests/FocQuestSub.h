// A player's sub-quests.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "zone/Contracts/IFocQuestSub.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestSub : public FOComponent, public IFocQuestSub {
 public:
  void LoadProgressChecker(const Seq<DbIESObject>& checkers) {}
  // Which NPCs of the zone the quests under way show or hide.
  virtual Seq<std::pair<Str, bool>> GetNpcVisibleData(std::string_view zoneName) { return {}; }
  // What tells the client of the quests.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() { return {}; }
  void StartTempQuest(IESClass& quest) {}
  // Null if the quest isn't under way.
  Ptr<IProgressChecker> GetProgressChecker(std::string_view className) { return {}; }
  bool IsUnlockedButNotStartQuest(int32_t classId) { return {}; }
  // Those that aren't stored.
  void RemoveTempQuests() {}
};

}  // namespace ZoneServerLib::Components
