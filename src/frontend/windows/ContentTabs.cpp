/*
 * Works out which tabs a content shows and which one comes first. Most contents take their rows
 * from "UITabList" by name; a guild's depend on membership and grade, and a dungeon's on the
 * category that is chosen in the view model. TabsOf picks the way and returns nothing for contents
 * that have no tabs.
 */
#include "frontend/windows/ContentTabs.h"

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/ViewModels/ViewModel.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/kit/Client.h"

namespace ViewModel {

namespace {

void AddRows(std::vector<TabInfo>& tabs, const Str& category) {
  for (const auto& row : IES::IESTableManager::GetByCategory("UITabList", category)) tabs.push_back({row->ClassName(), IES::GetName(*row)});
}

// The tabs that a member sees depend on his grade.
void AddGuild(std::vector<TabInfo>& tabs) {
  using enum WebGameService::Contracts::Models::GuildMemberInfo::Grade;
  const auto& family = *client().FamilyData;
  if (family.Guild.Name.empty()) return AddRows(tabs, "Guild_Created");
  for (const auto& member : family.Guild.GuildMembers) {
    if (member.FamilyName != family.FamilyName) continue;
    AddRows(tabs, "Guild_Joined");
    // The rows are added first and then thinned out: a grade below Manager loses the first two,
    // one below Master loses "GuildManage".
    std::erase_if(tabs, [grade = member.MemberGrade](const TabInfo& tab) {
      return ((tab.Key == "GuildJoinRequest" || tab.Key == "GuildMasterShop") && grade < Manager) ||
             (tab.Key == "GuildManage" && grade < Master);
    });
    return;
  }
}

// The kinds of a dungeon's category: the one that was chosen before, else one that is open now.
std::optional<ContentTabs> Dungeons() {
  auto& dungeons = ClientLib::Globals::ViewModel().dungeonUI;
  const auto category = dungeons.CurCategory();
  if (!category) return {};
  ContentTabs tabs{.Title = category->Name};
  // With fewer than two kinds there is nothing to choose between.
  if (category->ClassName == "InfiniteDungeon" || category->DungeonSlotList.size() < 2) return {};
  // Index 0 counts as not chosen, so that the search below may find an open kind instead.
  tabs.First = dungeons.CurDungeonSlot() && dungeons.CurDungeonSlot()->Index > 0 ? dungeons.CurDungeonSlot()->Index : -1;
  for (const auto& slot : category->DungeonSlotList) {
    // The slot itself is added after this loop, so the size is its index: if only the second is
    // open, First becomes 1. If none is, it stays -1.
    for (const auto& dungeon : slot.DungeonDataList)
      if (tabs.First < 0 && dungeon.IsValidDayOfTheWeek() && dungeon.IsValidOpenEndTime())
        tabs.First = static_cast<int32_t>(tabs.Tabs.size());
    tabs.Tabs.push_back({slot.ClassName, slot.Name});
  }
  return tabs;
}

}  // namespace

std::optional<ContentTabs> TabsOf(UIContentName content) {
  using enum UIContentName;
  const auto row = IES::IESTableManager::TryGetClass("UI", EnumName(content));
  if (!row || content == FamilyStorage || content == ItemBundleSell) return {};
  if (content == UIContentName::Dungeon) return Dungeons();
  ContentTabs tabs{.Depth = row->GetIntOrDefault("Depth")};
  if (content == UIContentName::Guild) {
    AddGuild(tabs.Tabs);
    // Returned even without tabs, unlike below, where an empty list means none.
    return tabs;
  }
  AddRows(tabs.Tabs, EnumName(content));
  if (tabs.Tabs.empty()) return {};
  return tabs;
}

}  // namespace ViewModel
