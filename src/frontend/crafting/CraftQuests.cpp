#include "frontend/crafting/CraftQuests.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "base/Text.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/QuestState.h"
#include "rules/GameCommon/Idspace.h"

using GameCommon::EIdspace;
using IES::IESClass, IES::GetStringArray;

namespace ViewModel {

namespace {

int32_t PlayerLevel() { return client().Player ? client().Player->Level() : 0; }
int32_t IdOf(Ptr<const IESClass> row) { return row ? row->ClassId() : 0; }
Str NameOf(Ptr<const IESClass> row) { return row ? IES::GetName(*row) : Str(""); }

// A dungeon, or a monster in a zone, that drops a material.
struct Source {
  int32_t Level = 0;
  Ptr<IESClass> Dungeon, Zone, Monster;
};
std::vector<Source> SourcesOf(const IESClass& itemInfo) {
  std::vector<Source> sources;
  for (const Str& name : GetStringArray(itemInfo, "DropDungeon"))
    if (const auto dungeon = FindRow("Dungeon", name)) sources.push_back({dungeon->GetIntOrDefault("DungeonLevel"), dungeon, {}, {}});
  for (const Str& name : GetStringArray(itemInfo, "DropMonsters")) {
    const auto info = FindRow("MonsterInfo", name), monster = FindRow("Npc", name);
    if (!info || !monster) continue;
    for (const Str& place : GetStringArray(*info, "Zone"))
      if (const auto zone = FindRow("Zone", place)) sources.push_back({info->GetIntOrDefault("Level"), {}, zone, monster});
  }
  return sources;
}

// Places that drop nothing.
struct Maker {
  const char *QuestType, *Picture;
  int32_t Name;
};
constexpr Maker kCraft{"HaveItemCraft", "icon_hammer", TextId(518)}, kShop{"HaveItemShop", "icon_shop", TextId(2030)};
constexpr char kDrops[] = "HaveItem";
std::vector<const Maker*> MakersOf(const IESClass& material) {
  std::vector<const Maker*> makers;
  for (const Str& place : GetStringArray(material, "ObtainPlace"))
    if (Contains(place, "Craft")) {
      makers.push_back(&kCraft);
    } else if (Contains(place, "Shop") && !Contains(place, "GuildShop")) {
      makers.push_back(&kShop);
    }
  return makers;
}

CraftQuest QuestFor(const IESClass& material, int32_t count, const char* type, const Source& source = {}) {
  return {.TriggerIdspace = EIdspace::Item,
          .TriggerId = material.ClassId(),
          .TriggerCount = count,
          .QuestTypeId = IdOf(FindRow("QuestType", type)),
          .TargetNpcId = IdOf(source.Monster),
          .ZoneId = IdOf(source.Zone),
          .DungeonId = IdOf(source.Dungeon)};
}

// Dungeons first, then what is made or sold, then monsters: whichever is nearest to the player's level, the easier one of two.
CraftQuest BestQuest(const IESClass& material, int32_t count) {
  const auto info = IES::IESTableManager::GetClass("ItemInfo", material.ClassName());
  const std::vector<Source> sources = info ? SourcesOf(*info) : std::vector<Source>();
  const auto nearest = [&](bool isDungeon) {
    const Source* best = nullptr;
    const auto distance = [](const Source& source) { return std::tuple(std::abs(source.Level - PlayerLevel()), source.Level); };
    for (const Source& source : sources)
      if (!!source.Dungeon == isDungeon && (!best || distance(source) < distance(*best))) best = &source;
    return best;
  };
  if (const Source* dungeon = nearest(true)) return QuestFor(material, count, kDrops, *dungeon);
  const auto makers = MakersOf(material);
  if (std::ranges::count(makers, &kCraft)) return QuestFor(material, count, kCraft.QuestType);
  if (!makers.empty()) return QuestFor(material, count, kShop.QuestType);
  const Source* monster = nearest(false);
  return QuestFor(material, count, kDrops, monster ? *monster : Source{});
}

}  // namespace

void CraftQuestChoice::TakeRunningQuests() {
  if (ChangedCraftQuest) return;
  CraftQuestList.clear();
  for (const auto& checker : client().Quests->Attached()) {
    if (!(checker->IdSpace() == "CraftQuest")) continue;
    const int32_t item = checker->GetIntOrDefault("trigger_id");
    if (!FindRow("Item", item)) continue;
    CraftQuestList[item] = {.TriggerIdspace = EIdspace::Item,
                            .TriggerId = item,
                            .TriggerCount = checker->GetIntOrDefault("trigger_count"),
                            .QuestTypeId = checker->GetIntOrDefault("QuestTypeId"),
                            .TargetNpcId = checker->GetIntOrDefault("TargetId"),
                            .ZoneId = checker->GetIntOrDefault("ZoneId"),
                            .DungeonId = checker->GetIntOrDefault("dungeonId")};
  }
}

void CraftQuestChoice::StartQuest(const IESClass& craft, const Str& itemName, const std::vector<CraftMaterial>& materials) {
  ChangedCraftQuest = false;
  if (CraftQuestList.empty())
    for (const auto& [item, count] : materials) CraftQuestList[item->ClassId()] = BestQuest(*item, count);
  Seq<CraftQuest> quests{empty};
  for (const auto& [item, quest] : CraftQuestList) quests.Add(quest);
  ReqCreateProgressChecker(client(), craft.ClassId(), quests);
  ResetCurrQuest(client());
  questState().IsUpdateQuestMsgList = {.reason = "StartCraftQuest", .updateRequested = true};
  Toast(Text(768, itemName));
}

void StopCraftQuest() {
  for (const auto& checker : std::vector(client().Quests->Attached()))
    if (checker->IdSpace() == "CraftQuest") ReqZoneCancelCraftQuest(client(), checker->ClassId());
}
int32_t RunningCraftQuest() {
  for (const auto& checker : client().Quests->Attached())
    if (checker->IdSpace() == "CraftQuest") return checker->GetIntOrDefault("CraftId");
  return 0;
}
bool IsCraftQuestFollowed(const Str& recipe) { return !recipe.empty() && client().Quests->SelectedCraft().ClassName == recipe; }

// The places of one material.

bool CraftRouteInfoPopupViewModel::InitPopup(IESClass& material, int32_t held, int32_t needed) {
  const auto info = FindRow("ItemInfo", material.ClassName());
  if (!info) return false;
  CurCount = held;
  RequestedCount = needed;
  TargetName = IES::GetName(material);
  ItemView = IconOf(&material);

  Seq<Ref<CraftObtainInfoViewModel>> places{empty};
  const auto add = [&](const char* type, const Source& source) -> CraftObtainInfoViewModel& {
    CraftObtainInfoViewModel& place = *places.Add(Ref<CraftObtainInfoViewModel>::New());
    place.Quest = QuestFor(material, needed, type, source);
    place.Level = source.Level;
    place.IsWarning = source.Level > PlayerLevel() + 5;
    place.Click = IfAlive([this, &place] { OnClickCraftQuest(place); });
    return place;
  };
  for (const Source& source : SourcesOf(*info)) {
    CraftObtainInfoViewModel& place = add(kDrops, source);
    if (source.Dungeon) {
      const auto entrance = IES::IESTableManager::GetClass("DungeonEntranceInfo", source.Dungeon->ClassName());
      const auto category = entrance ? IES::IESTableManager::GetClass("DungeonCategory", entrance->Category()) : nullptr;
      place.ZoneName = NameOf(category);
      place.MonsterName = NameOf(source.Dungeon);
      place.ObtainIconTextureName = source.Dungeon->Category() == "RankingDungeon" ? "icon_trophy" : "icon_skull";
    } else {
      place.ZoneName = NameOf(source.Zone);
      place.MonsterName = NameOf(source.Monster);
      place.IconViewModel = IconOf(source.Monster);
    }
  }
  for (const Maker* maker : MakersOf(material)) {
    CraftObtainInfoViewModel& place = add(maker->QuestType, {});
    place.MonsterName = Text(maker->Name);
    place.ObtainIconTextureName = maker->Picture;
  }
  if (places.empty()) return false;

  if (const CraftQuest* chosen = choice_->CraftQuestList.Find(material.ClassId()))
    for (const auto& place : places) {
      const CraftQuest& quest = place->Quest;
      const bool isIt = chosen->TargetNpcId ? quest.TargetNpcId == chosen->TargetNpcId && quest.ZoneId == chosen->ZoneId
                        : chosen->DungeonId ? quest.DungeonId == chosen->DungeonId
                                            : quest.QuestTypeId == chosen->QuestTypeId;
      if (!isIt) continue;
      place->IsProcess(true);
      break;
    }
  InfoList(places);
  return true;
}

void CraftRouteInfoPopupViewModel::OnClickCraftQuest(CraftObtainInfoViewModel& place) {
  if (place.IsProcess()) {
    choice_->CraftQuestList.Remove(place.Quest.TriggerId);
    place.IsProcess(false);
  } else if (!place.IsWarning) {
    Choose(place);
  } else {
    Ask(Text(1676), Text(1665), [this, place = Ref<CraftObtainInfoViewModel>(&place)] { Choose(*place); });
  }
}
void CraftRouteInfoPopupViewModel::Choose(CraftObtainInfoViewModel& place) {
  choice_->CraftQuestList[place.Quest.TriggerId] = place.Quest;
  choice_->ChangedCraftQuest = true;
  for (const auto& each : InfoList()) each->IsProcess(each.get() == &place);
  const bool isDropped = place.Quest.TargetNpcId || place.Quest.DungeonId;
  SystemNoticePopup(place.MonsterName.empty() ? Text(1698, place.ZoneName) : Text(isDropped ? 1699 : 2036, place.MonsterName), 0.7f);
}

}  // namespace ViewModel
