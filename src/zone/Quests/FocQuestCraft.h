// A player's craft quests: what is still missing for a craft, one quest for each thing.
#pragma once

#include "base/Promise.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocQuestCraft : public FOComponent {
 public:
  using Quest = Packet::Message::PKS_CZ_CREATE_CRAFT_QUEST::QUEST;

  void LoadProgressChecker(const Seq<DbIESObject>& checkers) {}
  // Of the first quest that is under way; 0 if there is none.
  virtual int32_t CurrentCraftClassId() { return {}; }
  virtual bool ContainsProgressChecker(int32_t triggerId) { return {}; }
  virtual void CreateProgressChecker(int32_t craftClassId, const Quest& quest) {}
  // Resolved once the service knows, at once if there is nothing to cancel.
  virtual Promise<> CancelProgressChecker(int32_t triggerId) { return Promise<>::Resolved(); }
  // All but those of that craft.
  virtual Promise<> CancelProgressCheckersWithoutCertainRecipe(int32_t craftClassId) { return Promise<>::Resolved(); }
};

}  // namespace ZoneServerLib::Components
