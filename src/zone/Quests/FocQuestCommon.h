// What the components of main and sub-quests have in common beyond IFocQuestCommon.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestCommon : public FOComponent {
 public:
  void LoadProgressChecker(const Seq<DbIESObject>& checkers) {}
  // Which NPCs of the zone the quests under way show or hide.
  virtual Seq<std::pair<Str, bool>> GetNpcVisibleData(std::string_view zoneName) { return {}; }
  // What tells the client of the quests.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() { return {}; }
  // Null if the quest isn't under way.
  Ptr<IProgressChecker> GetProgressChecker(std::string_view className) { return {}; }
  // The client believes that the player is where the quest's step wants it, or that it is time for the dialogue.
  virtual void RegionQuestCheck(int32_t questId) {}
  virtual void QuestDialogShow(int32_t questId, const Str& dialogName) {}
};

}  // namespace ZoneServerLib::Components
