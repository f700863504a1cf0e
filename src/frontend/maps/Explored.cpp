#include "frontend/maps/Explored.h"

#include <algorithm>

#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/MapFogInventory.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Scene.h"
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
  for (const auto& goal : GoalsOf(zone))
    for (const Str& name : TargetsOf(*goal)) all.push_back({GoalOf(*goal), name});
  return all;
}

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
