#include "client/Quests/HaveItems.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/CraftUtil.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

namespace CraftUtil = PureFormula::CraftUtil;

namespace {

// Reports the first step that has all it waits for; the next one follows when that is gone.
void CheckHaveItemQuest(Client& client) {
  const auto isHeld = [&](const auto& item) { return client.ItemInventory->GetStackCountByClassName(item.first) >= item.second; };
  const auto& quests = client.haveItemQuestList;
  const auto ready = std::ranges::find_if(quests, [&](const auto& quest) { return std::ranges::all_of(quest.ItemArr, isHeld); });
  if (ready != quests.end()) ClearLocalProgressChecker(client, ready->idspace, ready->classId, false);
}

}  // namespace

void OnHaveItemInit(Client& client) {
  client.haveItemQuestList.clear();
  for (const auto& checker : client.LocalProgressCheckers) {
    const bool isGroup = checker->QuestType == "CraftGroupHaveItem";
    if (!isGroup && checker->QuestType != "CraftQuestHaveItem") continue;
    const auto crafts = IES::IESTableManager::GetTable("Craft");
    if (!crafts) return;
    const Str trigger = checker->Trigger();
    const auto add = [&](const IESClass& craft) {
      client.haveItemQuestList.push_back({checker->ClassId(), checker->IdSpace(), CraftUtil::GetMaterialItem(*crafts, craft.ClassName())});
    };
    if (isGroup) {
      for (const auto craft : crafts->GetByGroup(trigger)) add(*craft);
    } else if (const auto craft =
                   crafts->GetOrDefault([&](int32_t, IESClass& row) { return CraftUtil::HasCraftResultItem(row, trigger); }).second) {
      add(*craft);
    }
  }
  CheckHaveItemQuest(client);
}

void OnItemUpdate(Client& client, const Str& itemName) {
  const auto needsIt = [&](const auto& quest) {
    return std::ranges::any_of(quest.ItemArr, [&](const auto& item) { return item.first == itemName; });
  };
  if (std::ranges::any_of(client.haveItemQuestList, needsIt)) CheckHaveItemQuest(client);
}

// Craft quests.

namespace {

Ptr<IESClass> CraftOf(const ProgressChecker& craftQuest, const char* caller) {
  const int32_t craftId = craftQuest.GetIntOrDefault("CraftId");
  const auto craft = IES::IESTableManager::GetClass("Craft", craftId);
  if (!craft) Logger::Log::Error("Client_ProgressChecker", "{0} - Can't find {1}", caller, craftId);
  return craft;
}

// Those that wait for this craft, or for one of its group.
std::vector<Ref<ProgressChecker>> WaitingFor(const IESClass& craft, const std::vector<Ref<ProgressChecker>>& checkers,
                                             std::string_view singleType, std::string_view groupType) {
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
  for (const auto& step : WaitingFor(*craft, client.LocalProgressCheckers, "CraftQuestStart", "CraftGroupStart"))
    ClearLocalProgressChecker(client, step->IdSpace(), step->ClassId(), false);
  client.SelectedCraftQuest = {craft->ClassName(), craft->ClassId()};
}

void CheckRemoveCraftQuest_LocalProgressChecker(Client& client, const ProgressChecker& craftQuest) {
  const auto craft = CraftOf(craftQuest, "CheckRemoveCraftQuest_LocalProgressChecker");
  if (!craft) return;
  const auto roots = WaitingFor(*craft, client.AttachedProgressCheckers, "Craft", "CraftGroup");
  for (const auto& root : roots) RefreshLocalProgressCheckerByRootQuest(client, root->IdSpace(), root->ClassId());
  if (!roots.empty()) client.ReceiveVirtualPacket(Packet::Message::PKS_CC_REFRESH_QUEST_UI());

  const int32_t selected = client.SelectedCraftQuest.ClassId;
  if (std::ranges::none_of(client.AttachedProgressCheckers,
                           [=](const auto& each) { return each->GetIntOrDefault("CraftId", -1) == selected; }))
    client.SelectedCraftQuest = {};
}

}  // namespace ClientLib
