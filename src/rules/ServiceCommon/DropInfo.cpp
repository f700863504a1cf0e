/*
 * Builds three lookup tables by turning the game's data around: from what zones, dungeons and
 * monsters contain to where a thing is found. Spawn rows are first gathered into places and levels
 * per monster. The monster pass then writes monster rows and notes who drops what, which the item
 * pass needs together with dungeon rewards and collecting resources. Zones are summed up on their
 * own. Finished tables get their reference checks, are registered and, if asked for, saved.
 */
#include "rules/ServiceCommon/DropInfo.h"

#include <algorithm>
#include <vector>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "data/IES/ValidatorFactory.h"
#include "rules/ServiceCommon/TableNames.h"

namespace ServiceCommon::DropInfo {
namespace {

using namespace IESNames::TableNames;
using IES::IESTableManager::GetTable;
using ::Util::StringParserNew::ToStringArraySafe;

constexpr char kSpawnClassName[] = "SpawnClassName";

// Class names with their levels; of several entries for a name the first one stays.
using Levels = OrderedMap<Str, int32_t>;

// A zone or dungeon and what it spawns.
struct Place {
  Str name;
  Levels levels;
};

// Where a name occurs, in order.
using Occurrences = OrderedMap<Str, std::vector<Str>>;

// Who is given no level there has his own.
Levels Read(const IES::RowList& rows, const char* nameColumn = kSpawnClassName, const char* levelColumn = "Level") {
  Levels levels;
  for (const auto row : rows) {
    const Str name = row->GetStringOrDefault(nameColumn);
    const int32_t level = row->GetIntOrDefault(levelColumn);
    // Only a row with level 0 or none needs the monster's own level; if the monster is unknown
    // too, it stays 0.
    const auto npc = level ? nullptr : IES::IESTableManager::TryGetClass(Npc, name);
    levels.TryAdd(name, npc ? npc->GetIntOrDefault("Level") : level);
  }
  return levels;
}

template <class Names>
std::string List(const Names& names, std::string_view separator) {
  return "{" + Join(separator, names) + "}";
}
// A name that occurs nowhere gives "{}", so the column is filled in any case.
std::string ListOf(const Occurrences& occurrences, const Str& name) {
  const auto* places = occurrences.Find(name);
  return places ? List(*places, ";") : "{}";
}

// Null, without a report, if there is none.
Ptr<IES::IESTable> GeneratedTable(const Str& name) { return IES::IESTableManager::Contains(name) ? GetTable(name) : nullptr; }
// A table that is not loaded counts as empty, so the builders go on with what there is.
IES::RowList Rows(Sym table) { return IES::IESTableManager::Contains(table) ? GetTable(table)->Rows() : IES::RowList(); }

struct Column {
  const char* name;
  IES::IESProperty value;
};

// Ids follow the order of adding and start at 1, because the count is read before the row goes in.
void Add(IES::IESTable& table, const Str& className, std::initializer_list<Column> columns) {
  const auto row = Ref<IES::IESClass>::New(className, table.Count() + 1);
  for (const Column& column : columns) row->SetProperty(Sym(column.name), column.value);
  table.AddClass(row);
}

// A column of names, and what they name.
struct Reference {
  const char *column, *foreign;
};

void Register(const Ref<IES::IESTable>& table, bool save, std::initializer_list<Reference> references) {
  for (const Reference& reference : references) {
    // Both separators are passed since the lists are joined with ";" for places and "," for the
    // names in a zone.
    table->AddSchema(Sym(reference.column), IES::ValidatorFactory::CreateReferenceValidator(reference.foreign, {}, {}, ",;"));
  }
  table->ResolveSchema([](std::string_view) {});
  IES::IESTableManager::AddTable(table);
  if (save) table->Save(IES::IESTable::SaveSettings());
}

// The dungeons that give each item as a reward.
Occurrences DungeonRewardsOf(const IES::RowList& dungeons) {
  Occurrences rewards;
  for (const auto dungeon : dungeons) {
    if (!dungeon->ContainsKey("DungeonReward")) continue;
    const auto reward = IES::IESTableManager::GetClass(DungeonRewards, dungeon->GetStringOrDefault("DungeonReward"));
    if (!reward) continue;
    // A set, so that an item found both in the reward category and among the first clear rewards
    // names the dungeon once.
    OrderedSet<Str> items;
    if (const Str category = reward->GetStringOrDefault("RewardItemCategory"); !category.empty()) {
      for (const auto row : IES::IESTableManager::GetByCategory(DungeonRewardsCategory, category)) {
        for (const Str& item : ToStringArraySafe(row->GetStringOrDefault("RewardClassName"))) items.Add(item);
      }
    }
    for (const auto& [item, count] : GetStringIntDictionary(*reward, "FirstClearRewardItem")) items.Add(item);
    for (const Str& item : items) rewards[item].push_back(dungeon->ClassName());
  }
  return rewards;
}

// The rows of CollectingResource that yield each item.
Occurrences CollectedFrom() {
  Occurrences sources;
  for (const auto resource : Rows(CollectingResource)) {
    for (const auto& [item, count] : GetStringIntDictionary(*resource, "DropItem")) sources[item].push_back(resource->ClassName());
  }
  return sources;
}

// The places where each monster is spawned, and its level in the last of them.
struct Spawns {
  Occurrences places;
  Levels levels;

  void Add(const Str& place, const Levels& monsters) {
    for (const auto& [monster, level] : monsters) {
      places[monster].push_back(place);
      // The last place wins here, whereas Read keeps the first level within one place.
      levels[monster] = level;
    }
  }
};

}  // namespace

void InitDropInfo(bool save) {
  InitItemMonDropInfo(save);
  InitZoneInfo(save);
}

void InitItemMonDropInfo(bool save) {
  Spawns zones, dungeons;
  // Monsters from the "Npc" rows of zones and dungeons. Those known only from a dungeon's
  // "StaticNpc" rows are left out, so they get a row in MonsterInfo but are not listed as droppers
  // of items.
  OrderedSet<Str> spawned;
  const auto addNpcs = [&](Spawns& spawns, const Str& place, const IES::IESTable& generated) {
    const Levels monsters = Read(generated.GetByCategory("Npc"));
    spawns.Add(place, monsters);
    for (const auto& [monster, level] : monsters) spawned.Add(monster);
  };
  // A zone's spawn table bears the zone's class name; a dungeon names its own in "GenTable".
  for (const auto zone : Rows(Zone)) {
    if (const auto generated = GeneratedTable(zone->ClassName())) addNpcs(zones, zone->ClassName(), *generated);
  }
  for (const auto dungeon : Rows(Dungeon)) {
    const auto generated = GeneratedTable(dungeon->GetStringOrDefault("GenTable"));
    if (!generated) continue;
    addNpcs(dungeons, dungeon->ClassName(), *generated);
    // These rows keep name and level in other columns than the "Npc" rows. Added second, their
    // level replaces the one from there.
    dungeons.Add(dungeon->ClassName(), Read(generated->GetByCategory("StaticNpc"), "MonsterName", "MissionLevel"));
  }

  const auto monsterInfo = Ref<IES::IESTable>::New(MonsterInfo.Text(), "monsterinfo.xml");
  Occurrences droppedBy;
  for (const auto npc : Rows(Npc)) {
    if (!npc->ContainsKey("Name")) continue;
    const Str name = npc->ClassName();
    const Str drops = npc->GetStringOrDefault("DropItemName");
    const Seq<Str> items = ToStringArraySafe(drops);
    // A first entry of "0" stands for no drops, as an empty list does.
    const bool isDropping = !items.empty() && items[0] != "0";
    // A monster that is never spawned would be a useless hint, so its drops are not noted.
    if (isDropping && spawned.contains(name)) {
      for (const Str& item : items) droppedBy[item].push_back(name);
    }
    const int32_t *zoneLevel = zones.levels.Find(name), *dungeonLevel = dungeons.levels.Find(name);
    // Without a place there is nothing to tell, and the level below needs at least one of the two
    // pointers.
    if (!zoneLevel && !dungeonLevel) continue;
    // The dungeon level goes first: a monster of level 10 in a zone and 25 in a dungeon is shown
    // with 25.
    Add(*monsterInfo, name,
        {{"Name", npc->GetStringOrDefault("Name")},
         {"Level", dungeonLevel ? *dungeonLevel : *zoneLevel},
         {"Zone", ListOf(zones.places, name)},
         {"Dungeon", ListOf(dungeons.places, name)},
         {"DropItems", isDropping ? drops : "{}"},
         {"DropRateList", isDropping ? npc->GetStringOrDefault("DropItemNameRate") : "{}"}});
  }

  const auto itemInfo = Ref<IES::IESTable>::New(ItemInfo.Text(), "iteminfo.xml");
  const Occurrences rewardedBy = DungeonRewardsOf(Rows(Dungeon)), collectedFrom = CollectedFrom();
  // Must come after the monster loop, which fills droppedBy.
  for (const auto item : Rows(Item)) {
    if (!item->ContainsKey("Name")) continue;
    const Str name = item->ClassName();
    const Seq<Str> places = GetStringArray(*item, "ObtainPlace");
    const auto isObtained = [&](auto fits) { return std::any_of(places.begin(), places.end(), fits); };
    const auto isCraft = [](const Str& place) { return Contains(place, "Craft"); };
    // Craft goes before shop within one place: a text with both words counts as craft only, and
    // "GuildShop" as neither. An item with several places can still have both flags.
    const auto isShop = [&](const Str& place) { return Contains(place, "Shop") && !isCraft(place) && !Contains(place, "GuildShop"); };
    Add(*itemInfo, name,
        {{"Name", GetName(*item)},
         {"DropMonsters", ListOf(droppedBy, name)},
         {"DropDungeon", ListOf(rewardedBy, name)},
         {"DropCollecting", ListOf(collectedFrom, name)},
         {"DropShop", isObtained(isShop)},
         {"DropCraft", isObtained(isCraft)}});
  }
  Register(itemInfo, save, {{"ClassName", "Item.ClassName"}, {"DropMonsters", "Npc.ClassName"}, {"DropDungeon", "Dungeon.ClassName"}});
  Register(monsterInfo, save,
           {{"ClassName", "Npc.ClassName"}, {"Zone", "Zone.ClassName"}, {"Dungeon", "Dungeon.ClassName"}, {"DropItems", "Item.ClassName"}});
}

void InitZoneInfo(bool save) {
  const auto zoneInfo = Ref<IES::IESTable>::New(ZoneInfo.Text(), "zoneinfo.xml");
  for (const auto zone : Rows(Zone)) {
    const auto generated = GeneratedTable(zone->ClassName());
    if (!generated) continue;
    // Read drops repeated names, so each is listed once. An empty list becomes an empty text here,
    // not "{}" as in the other tables.
    const auto names = [&](const char* category) {
      std::vector<Str> all;
      for (const auto& [name, level] : Read(generated->GetByCategory(category))) all.push_back(name);
      return all.empty() ? std::string() : List(all, ",");
    };
    // The lowest level a zone can get, also when it has no monsters.
    int32_t highest = 1;
    // For a monster with several rows, the level of its first row counts, even if a later one is
    // higher.
    for (const auto& [name, level] : Read(generated->GetByCategory("Npc"))) highest = std::max(highest, level);
    Add(*zoneInfo, zone->ClassName(),
        {{"Name", zone->GetStringOrDefault("Name")},
         {"Level", highest},
         {"NpcList", names("StaticNpc")},
         {"MonList", names("Npc")},
         {"CollectingList", names("CollectingResource")}});
  }
  Register(zoneInfo, save, {{"ClassName", "Zone.ClassName"}, {"NpcList", "StaticNpc.ClassName"}, {"MonList", "Npc.ClassName"}});
}

}  // namespace ServiceCommon::DropInfo
