// Crafts for quests: the steps that wait until the player has the materials, and the craft quests that bring them.
#pragma once

#include <vector>

#include "client/Session/Client.h"

namespace ClientLib {

// A local step, and what the player has to have for it.
struct HaveItemStep {
  int32_t classId = 0;  // of the local step
  Str idspace;
  std::vector<std::pair<Str, int32_t>> ItemArr;  // class name and count
};

std::vector<HaveItemStep> StepsThatWaitForItems(const Client& client);
// Reports the first of them that has all it waits for; the next one follows when that is gone.
void CheckHaveItemSteps(Client& client);
// An item of that class came or changed.
void OnItemUpdate(Client& client, const Str& itemName);

// The zone has begun or ended to follow the gathering of a craft's materials.
void CheckCraftQuestStart_LocalProgressChecker(Client& client, const ProgressChecker& craftQuest);
void CheckRemoveCraftQuest_LocalProgressChecker(Client& client, const ProgressChecker& craftQuest);

}  // namespace ClientLib
