// A player's main quests.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "zone/Contracts/IFocQuestMain.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestMain : public FOComponent, public IFocQuestMain {
 public:
  void LoadProgressChecker(const Seq<DbIESObject>& checkers) {}
  // Which NPCs of the zone the quests under way show or hide.
  virtual Seq<std::pair<Str, bool>> GetNpcVisibleData(std::string_view zoneName) { return {}; }
  // What tells the client of the quests.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() { return {}; }
  // Null if the quest isn't under way.
  Ptr<IProgressChecker> GetProgressChecker(std::string_view className) { return {}; }
};

}  // namespace ZoneServerLib::Components
