/*
 * Turns the tables into a directed graph of zones. Each zone with a generated table is an origin;
 * its rows name the NPCs placed there, and those of the category "Warp" become links to their
 * DestZone. Where tables come from is a parameter, so the same steps work on registered tables or
 * on a caller's own.
 */
#include "rules/ServiceCommon/ZoneLinkGraph.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"

namespace ServiceCommon {

static Ptr<const IES::IESTable> Registered(std::string_view name) { return IES::IESTableManager::GetTable(name); }

void ZoneLinkGraph::Initialize() { Build(false, Registered); }
void ZoneLinkGraph::InitOnlyGraph() { Build(true, Registered); }

void ZoneLinkGraph::Build(bool onlyStaticNpc, const FindTable& table) {
  static constexpr char name[] = "ZoneLinkGraph";
  using Logger::Log::Error, Logger::Log::Fatal;

  // Cleared before the checks, so a build that stops early leaves an empty graph and not the old
  // links.
  graph_.Clear();
  const auto zones = table("Zone"), npcs = table("StaticNpc");
  if (!zones) return Error(name, "not found ZoneTable in IESTableManager");
  if (!npcs) return Error(name, "not found StaticNpcTable in IESTableManager");
  OrderedMap<Str, Ptr<IES::IESClass>> all;
  for (const char* category : {"Zone", "Zone_keep"}) {
    // The categories overlap without harm: a class name that is already there keeps its first row.
    for (const auto zone : zones->GetByCategory(category)) all.TryAdd(zone->ClassName(), zone);
  }
  if (all.empty()) return Error(name, "Category Zone & Zone_Keep Count 0 in ZoneTable");

  for (const auto& [zoneName, zone] : all) {
    if (!zone->GetBoolOrDefault("UseGenTable")) continue;
    // A zone's own table goes by the zone's class name.
    const auto generated = table(zoneName);
    if (!generated) {
      Fatal(name, "UseGenTable이 true지만 IESTableManager에 존재하지 않음! - {0}. The zone says that it has a table of its own.", zoneName);
      continue;
    }
    for (const auto row : onlyStaticNpc ? generated->GetByCategory("StaticNpc") : generated->GetByCategoryContains("StaticNpc")) {
      const Str spawned = row->GetStringOrDefault("SpawnClassName");
      const auto npc = npcs->TryGet(spawned);
      if (!npc) {
        Fatal(name, "{0} GenTable {1}이(가) StaticNpcTable에 존재하지 않음. The zone's table places somebody who is no StaticNpc.",
              zoneName, spawned);
        continue;
      }
      // Other NPCs lead nowhere.
      if (npc->Category() != "Warp") continue;
      const Str destination = npc->GetStringOrDefault("DestZone");
      const Seq<Str> anchors = GetStringArray(*row, "AnchorList");
      if (destination.empty()) {
        // Only zones collected above can be destinations, so no link leads to an unknown zone.
        Error(name, "{0}[{1}]은 갈 수 있는 곳이 없습니다. A gate there has no DestZone.", zoneName, GetName(*zone));
      } else if (!all.contains(destination)) {
        Error(name, "Invalid DestZone, src: {0}, dst: {1}", zoneName, destination);
      } else if (anchors.empty()) {
        Error(name, "{0} GenTable의 AnchorList의 Count가 0. A gate there stands at no anchor.", zoneName);
      } else if (const auto places = generated->GetByGroup(anchors[0]); places.empty()) {
        Error(name, "{0} GenTable의 AnchorGroup이 없음 - {1}. A gate there stands at an anchor that doesn't exist.", zoneName, anchors[0]);
      } else {
        const auto real = [&](const char* column) { return static_cast<float>(npc->GetOrDefault(column)); };
        // The height is dropped, as links are positions on the ground plane.
        graph_.Add(zoneName, destination, {GetVec3(*places[0], "AnchorPos").XZ(), {real("DestPosX"), real("DestPosZ")}, npc->ClassId()});
      }
    }
  }
}

}  // namespace ServiceCommon
