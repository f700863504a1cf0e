/*
 * Settles the steps of crafting on the client: those that wait for materials and those that wait
 * for a craft quest to start. OnItemUpdate filters by the changed item and then runs
 * CheckHaveItemSteps, which compares the needs with the inventory. The two craft quest functions
 * find the craft by "CraftId", match it to waiting objectives by result item or by group, and keep
 * the selected craft up to date. The needs are worked out anew from the quest log at each call, so
 * there is no list here to keep in step.
 */
#include "client/Quests/HaveItems.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/CraftUtil.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

namespace CraftUtil = PureFormula::CraftUtil;

// A group step yields one entry for each craft of its group, all with the same ids: three crafts
// give three entries, and the materials of any one will do.
std::vector<HaveItemStep> StepsThatWaitForItems(const Client& client) {
  std::vector<HaveItemStep> found;
  for (const auto& checker : client.Quests->Steps()) {
    const bool isGroup = checker->QuestType == "CraftGroupHaveItem";
    if (!isGroup && checker->QuestType != "CraftQuestHaveItem") continue;
    const auto crafts = IES::IESTableManager::GetTable("Craft");
    if (!crafts) break;
    const Str trigger = checker->Trigger();
    const auto add = [&](const IESClass& craft) {
      found.push_back({checker->ClassId(), checker->IdSpace(), CraftUtil::GetMaterialItem(*crafts, craft.ClassName())});
    };
    if (isGroup) {
      // A single step instead takes the one craft row that the table finds for the wanted result,
      // and adds nothing if there is none.
      for (const auto craft : crafts->GetByGroup(trigger)) add(*craft);
    } else if (const auto craft =
                   crafts->GetOrDefault([&](int32_t, IESClass& row) { return CraftUtil::HasCraftResultItem(row, trigger); }).second) {
      add(*craft);
    }
  }
  return found;
}

// Every material must be there in full: with needs of 5 and 2, holding 5 and 1 isn't enough. At
// most one step is cleared in a call, the first whose needs are met.
void CheckHaveItemSteps(Client& client) {
  const auto isHeld = [&](const auto& item) { return client.ItemInventory->GetStackCountByClassName(item.first) >= item.second; };
  for (const auto& step : StepsThatWaitForItems(client))
    if (std::ranges::all_of(step.ItemArr, isHeld)) return ClearLocalProgressChecker(client, step.idspace, step.classId, false);
}

void OnItemUpdate(Client& client, const Str& itemName) {
  const auto needsIt = [&](const HaveItemStep& step) {
    return std::ranges::any_of(step.ItemArr, [&](const auto& item) { return item.first == itemName; });
  };
  if (std::ranges::any_of(StepsThatWaitForItems(client), needsIt)) CheckHaveItemSteps(client);
}

// Craft quests.

namespace {

// Null, after a log entry with the caller's name, if the table lacks the craft. Both callers then
// return before they change anything.
Ptr<IESClass> CraftOf(const ProgressChecker& craftQuest, const char* caller) {
  const int32_t craftId = craftQuest.GetIntOrDefault("CraftId");
  const auto craft = IES::IESTableManager::GetClass("Craft", craftId);
  if (!craft) Logger::Log::Error("Client_ProgressChecker", "{0} - Can't find {1}", caller, craftId);
  return craft;
}

// The progress checkers that wait for this craft, or for one of its group.
std::vector<Ref<ProgressChecker>> WaitingFor(const IESClass& craft, const std::vector<Ref<ProgressChecker>>& checkers,
                                             std::string_view singleType, std::string_view groupType) {
  // The result is a list of its own that holds references, so callers can clear or refresh
  // objectives while they go through it.
  std::vector<Ref<ProgressChecker>> found;
  std::ranges::copy_if(checkers, std::back_inserter(found), [&](const auto& checker) {
    return (checker->QuestType == singleType && CraftUtil::HasCraftResultItem(craft, checker->Trigger())) ||
           (checker->QuestType == groupType && checker->Trigger() == craft.Group());
  });
  return found;
}

}  // namespace

void CheckCraftQuestStart_LocalProgressChecker(Client& client, const ProgressChecker& craftQuest) {
  const auto craft = CraftOf(craftQuest, "CheckerCraftQuestStart_LocalProgressChecker");
  if (!craft) return;
  for (const auto& step : WaitingFor(*craft, client.Quests->Steps(), "CraftQuestStart", "CraftGroupStart"))
    ClearLocalProgressChecker(client, step->IdSpace(), step->ClassId(), false);
  // The craft becomes the selected one even if no step waited for it.
  client.Quests->SelectedCraft({craft->ClassName(), craft->ClassId()});
}

void CheckRemoveCraftQuest_LocalProgressChecker(Client& client, const ProgressChecker& craftQuest) {
  const auto craft = CraftOf(craftQuest, "CheckRemoveCraftQuest_LocalProgressChecker");
  if (!craft) return;
  // Looks through the attached objectives, where the start of a craft quest looks through the
  // steps.
  const auto roots = WaitingFor(*craft, client.Quests->Attached(), "Craft", "CraftGroup");
  for (const auto& root : roots) RefreshLocalProgressCheckerByRootQuest(client, root->IdSpace(), root->ClassId());
  // Sent once after all refreshes, and not at all if nothing was refreshed.
  if (!roots.empty()) client.ReceiveVirtualPacket(Packet::Message::PKS_CC_REFRESH_QUEST_UI());

  // The selection stays as long as an attached objective has its craft; that includes craftQuest
  // itself if it is still attached. An objective without "CraftId" counts as -1, so it doesn't
  // pass for one with the id 0.
  const int32_t selected = client.Quests->SelectedCraft().ClassId;
  if (std::ranges::none_of(client.Quests->Attached(), [=](const auto& each) { return each->GetIntOrDefault("CraftId", -1) == selected; }))
    client.Quests->SelectedCraft({});
}

}  // namespace ClientLib
