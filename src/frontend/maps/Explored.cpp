#include "engine/Scene.h"
#include "frontend/maps/Explored.h"

#include <algorithm>

#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/MapFogInventory.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"

using IES::IESClass, IES::IESTableManager::GetClass;

namespace {

constexpr struct {
  FieldGoal Goal;
  std::string_view Type, Category;  // of the goal's row; of the discoveries
} kGoals[] = {{FieldGoal::FindStatue, "FindWarpStatue", "WarpStatueWiki"},
              {FieldGoal::MainQuest, "MainQuest", "QuestWiki"},
              {FieldGoal::SubQuest, "SubQuest", "QuestWiki"},
              {FieldGoal::SubQuest, "RepeatableQuest", "QuestWiki"},
              {FieldGoal::FindNpc, "FindNpc", "NpcWiki"},
              {FieldGoal::FindMonster, "FindMonster", "MonsterWiki"},
              {FieldGoal::FindCollectingResource, "FindCollectingResource", "CollectingResourceWiki"},
              {FieldGoal::FindDistrictObj, "FindDistrictObj", "DistrictObjWiki"},
              {FieldGoal::MapFog, "MapFog", ""}};

constexpr double kAsksAgain = 10;  // seconds, if there was no answer

// Some people come or go with a quest.
bool IsThereByNow(const IESClass& person, std::string_view zone) {
  const auto first = IES::GetStringBoolDictionary(person, "DefaultVisibleState");
  const bool* isThereAtFirst = first.Find(zone);
  bool isThere = !isThereAtFirst || *isThereAtFirst;
  for (const char* column : {"EndQuestVisibleState", "EndSubQuestVisibleState"})
    for (const auto& [where, quest, isThereThen] : IES::GetStringBoolTupleArray(person, column))
      if (where == zone && client().Quests->IsCompleted(quest)) isThere = isThereThen;
  return isThere;
}

}  // namespace

IES::RowList GoalsOf(std::string_view zone) {
  const auto goals = IES::IESTableManager::Contains("FieldAchievement") ? IES::IESTableManager::GetTable("FieldAchievement") : nullptr;
  return goals ? goals->GetByCategory(zone) : IES::RowList();
}
FieldGoal GoalOf(const IESClass& goal) {
  const Str type = goal.GetStringOrDefault("Type");
  const auto* found = std::ranges::find(kGoals, type.view(), [](const auto& each) { return each.Type; });
  if (found != std::end(kGoals)) return found->Goal;
  Logger::Log::WarnN("Exploration", 10, "{0} is a goal of the unknown kind \"{1}\".", goal.ClassName(), type);
  return FieldGoal::FindFieldBoss;  // which isn't counted
}
Seq<Str> TargetsOf(const IESClass& goal) { return IES::GetStringArray(goal, "Value"); }

std::vector<Findable> FindablesOf(std::string_view zone) {
  std::vector<Findable> all;
  const auto goals = GoalsOf(zone);
  for (const auto& goal : goals)
    for (const Str& name : TargetsOf(*goal)) all.push_back({GoalOf(*goal), name});
  if (!goals.empty() || !IES::IESTableManager::Contains(zone)) return all;
  if (const auto statue = StatueOf(zone)) all.push_back({FieldGoal::FindStatue, statue->ClassName()});
  for (const auto& spawn : IES::IESTableManager::GetByCategory(zone, "StaticNpc")) {
    const Str name = spawn->GetStringOrDefault("SpawnClassName");
    const auto who = name.empty() ? nullptr : FindRow("StaticNpc", name);
    if (who && who->GetStringOrDefault("ObjectAttribute") == "human" && IsThereByNow(*who, zone)) all.push_back({FieldGoal::FindNpc, name});
  }
  return all;
}

Str SpawnOf(std::string_view zone, const Str& person) {
  const auto who = IES::IESTableManager::TryGetClass("StaticNpc", person);
  const Str speaker = who && !IsThereByNow(*who, zone) ? who->GetStringOrDefault("DialogQuorra") : Str("");
  if (speaker.empty()) return person;
  for (const auto& spawn : IES::IESTableManager::GetByCategory(zone, "StaticNpc")) {
    const auto other = IES::IESTableManager::TryGetClass("StaticNpc", spawn->GetStringOrDefault("SpawnClassName"));
    if (other && other->GetStringOrDefault("DialogQuorra") == speaker && IsThereByNow(*other, zone)) return other->ClassName();
  }
  return person;
}

bool IsPersonKnown(std::string_view zone, std::string_view name) { return GoalsOf(zone).empty() || IsFound(FieldGoal::FindNpc, name); }
bool IsFound(FieldGoal goal, std::string_view name) {
  const auto* kind = std::ranges::find(kGoals, goal, [](const auto& each) { return each.Goal; });
  return kind != std::end(kGoals) && client().PlayWikiMgr->IsFind(kind->Category, name);
}

Explored ExploredOf(const IESClass& goal) {
  const FieldGoal kind = GoalOf(goal);
  if (kind == FieldGoal::MapFog) {
    const auto zone = FindRow("Zone", goal.Category());
    return zone && zone->GetBoolOrDefault("UseMapFog") ? FogOf(*zone) : Explored();
  }
  Explored explored;
  for (const Str& name : TargetsOf(goal)) {
    ++explored.All;
    explored.Found += IsFound(kind, name);
  }
  return explored;
}
float ExploredOfZone(std::string_view zone) {
  const auto goals = GoalsOf(zone);
  float sum = 0;
  for (const auto& goal : goals) sum += ExploredOf(*goal).Share();
  return goals.empty() ? 0 : sum / static_cast<float>(goals.size());
}

Ptr<IESClass> StatueOf(std::string_view zone) {
  for (const auto& statue : IES::IESTableManager::GetByCategory("StaticNpc", "Warp_statue"))
    if (statue->GetStringOrDefault("Zone") == zone) return statue;
  return nullptr;
}
bool IsStatueFound(std::string_view zone) {
  const auto statue = StatueOf(zone);
  return statue && IsFound(FieldGoal::FindStatue, statue->ClassName());
}

// Fog.

Explored FogOf(const IESClass& zone) {
  const auto size = GetClass(Format("{0}_mapfog", zone.ClassName()), 10001);
  if (!size) return {};
  Explored explored{0, size->GetIntOrDefault("GroupCount")};
  const auto& fog = *client().MapFogInventory;
  if (fog.IsLoadedMapFog(zone.ClassId())) {
    for (int32_t group = 0; group < explored.All; ++group) explored.Found += fog.IsZoneGroupState(zone.ClassId(), group);
  } else {
    static OrderedMap<int32_t, double> asked;  // when
    const double now = engine::Time::realtime();
    if (const double* last = asked.Find(zone.ClassId()); last && now - *last < kAsksAgain) return explored;
    asked[zone.ClassId()] = now;
    ReqMapfogLoad(client(), zone.ClassId());
  }
  return explored;
}
bool IsFogGone(const IESClass& zone) {
  return !zone.GetBoolOrDefault("UseMapFog") || client().MapFogInventory->IsCompletedMapFog(zone.ClassId());
}
