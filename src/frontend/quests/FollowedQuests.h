// Which quests the player follows beside the current one, in the order in which the HUD lists them.
#pragma once

#include <vector>

#include "data/IES/IESClass.h"

namespace FollowedQuests {

struct QuestInfo {
  Ref<IES::IESClass> baseClass;  // of "Quest" or "CraftQuest"; a search may end while it is listed
  int32_t state = 0;             // a ProgressCheckerState
};
// Collects them anew.
const std::vector<QuestInfo>& UpdateQuestList();
// As last collected.
bool ContainQuest(int32_t classId);

}  // namespace FollowedQuests

// The HUD's list of them comes into sight again.
void SelectQuestTab();
// Goes on with that one, if the HUD lists it.
void OnChangeQuestSlot(int32_t classId);
