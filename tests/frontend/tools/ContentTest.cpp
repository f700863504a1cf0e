#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <string>

#include "base/Files.h"
#include "base/Format.h"
#include "base/ProjectDir.h"
#include "base/Text.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "data/IES/Columns.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESCallback.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/ReportLog.h"
#include "foundation/Util/MATH.h"
#include "frontend/tools/Unmet.h"
#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "tests/support/Stage.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/TreeProviders.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;

namespace {

// Here all is linked that knows names: scripts, signs, stats.
TEST(Content, HasNoFaultInItsTables) {
  const Tests::Tables tables;
  const IES::ReportLog reports;
  IES::ParseTablesBelow(Format("{0}/content/resources/ies", ProjectDir).c_str());  // of the first screens
  IES::ParseDataFolder(Format("{0}/content", ProjectDir));
  IES::Columns::Check([](std::string_view fault) { IES::IESCallback::Error("Columns", fault); });
  EXPECT_GT(IES::IESTableManager::Tables().size(), 100u);
  EXPECT_EQ(Join("\n", reports.Faults()), "");
}

// What no column can ask for.
TEST(Content, HasTheRowsThatBelongTogether) {
  const Tests::Tables tables;
  IES::ParseDataFolder(Format("{0}/content", ProjectDir));
  using IES::IESTableManager::GetTable;
  std::set<Str> kept;  // the quests that a family's wiki remembers
  for (const auto& page : GetTable("QuestWiki")->Rows())
    for (const int32_t i : {1, 2, 3, 4, 5}) kept.insert(page->GetStringOrDefault(Format("SelectName{0}", i)));
  for (const auto& music : GetTable("Jukebox")->Rows())
    for (const Str& quest : IES::GetStringArray(*music, "UnlockQuest"))
      EXPECT_TRUE(kept.contains(quest)) << Format("{0} stays locked: no row of QuestWiki has {1}", music->ClassName(), quest);
  for (const auto& furniture : GetTable("Furniture")->Rows()) {
    const char* table = furniture->GetBoolOrDefault("Surface") ? "CustomizeRoomSurface" : "CustomizeRoomItem";
    EXPECT_TRUE(IES::IESTableManager::GetClass(table, furniture->ClassName())) << Format("no room can show {0}", furniture->ClassName());
  }
  for (const auto& event : GetTable("SkillObjectEvent")->Rows()) {
    const Str effect = event->GetStringOrDefault("EffectName");
    const bool isSeen = event->GetStringOrDefault("EventType") == "Effect" && event->GetStringOrDefault("EffectType").empty();
    EXPECT_TRUE(!isSeen || GetTable("EffectSound")->HasCategory(effect)) << Format("nobody hears the skill's {0}", effect);
  }
  for (const auto& item : GetTable("Item")->Rows()) {
    const Str base = item->GetStringOrDefault("Extend");
    EXPECT_TRUE(item->GetStringOrDefault("BoxKind") != "Choice" || base.view().starts_with("Box"))
        << Format("no panel opens for {0}", item->ClassName());
    EXPECT_TRUE(item->GetStringOrDefault("Group") != "Consume" || item->ContainsKey("UseSound")) << item->ClassName().c_str();
    // What is eaten for minutes isn't lost at the next gate.
    const auto buff = GetTable("Buff")->TryGet(item->GetStringOrDefault("Arg1String"));
    EXPECT_TRUE(!buff || buff->GetOrDefault("LifeTime") < 300 || buff->GetBoolOrDefault("Save")) << item->ClassName().c_str();
  }
  // Whoever looks at what can be made is told one durability for all.
  const auto wear = IES::IESTableManager::GetClass("ItemReinforceCost", "Durability");
  const int32_t least = wear->GetInt("DefaultValue"), most = least + wear->GetIntOrDefault("AddedMax");
  for (const auto& item : GetTable("Item")->Rows()) {
    const int32_t own = item->GetIntOrDefault("Durability", least);
    EXPECT_TRUE(own >= least && own <= most) << item->ClassName().c_str();
  }
  // The player's own fields have drops of their own.
  for (const auto& beast : GetTable("Npc")->Rows())
    for (const char* drops : {"DropItemName", "DropEquipItemRate", "DropItemMaterialRate", "DropItemTranscendenceRate",
                              "DropItemEnchantRate", "DropAbilityLevelUpRate", "DropItemReinforceRate"})
      EXPECT_TRUE(!beast->ContainsKey(drops) || beast->ContainsKey(Format("{0}_Local", drops)))
          << Format("{0} leaves nothing here: it has {1} and no {1}_Local", beast->ClassName(), drops);
  // Without a price for its grade nothing can be refined; without a measure it is at its highest level at once.
  for (const auto& item : GetTable("Item")->Rows()) {
    const int32_t grade = item->GetIntOrDefault("Grade");
    const Str kind = PureFormula::ItemUtil::ConvertToCategory(item->GetStringOrDefault("Group"));
    if (!IES::GetStringArray(*item, "ReinforceProp").empty()) {
      for (const int32_t step : {0, 9})
        EXPECT_TRUE(GetTable("ItemReinforceCost")->TryGet(PureFormula::ItemUtil::GetItemReinforceCostClassName(kind, grade, step)))
            << item->ClassName().c_str();
    }
    if (!IES::GetStringArray(*item, "LevelUpProp").empty()) {
      EXPECT_GT(IES::IESTableManager::GetByCategory("ItemEXPTable", kind)[0]->GetIntOrDefault(Format("Grade{0}", grade)), 0)
          << item->ClassName().c_str();
    }
  }
}

// What a map's table wants elsewhere never comes.
TEST(Content, HasItsPlacesOnTheGround) {
  const Tests::Tables tables;
  const Str content = Format("{0}/content", ProjectDir);
  IES::ParseDataFolder(content);
  for (const auto& zone : IES::IESTableManager::GetTable("Zone")->Rows()) {
    PathFinder::NavInfo ground;
    const Str file = Format("{0}/shared_client_zone/zone_navmesh/{1}.bytes", content, zone->GetStringOrDefault("Scene"));
    if (!std::filesystem::exists(file.c_str()) || !ground.Initialize(file, 512)) continue;
    for (const auto& anchor : IES::IESTableManager::GetByCategory(zone->ClassName(), "Anchor")) {
      const auto place = IES::GetVec3(*anchor, "AnchorPos");
      PathFinder::NavigationPoint nearest;
      EXPECT_TRUE(ground.CalcNearNavPointUnsafe({place, 0}, nearest, true))
          << Format("{0}: {1} {2}", zone->ClassName(), anchor->Group(), place);
    }
  }
}

// Who is spoken to reads, and looks at nothing else.
TEST(Content, HasNoDenInSightOfWhoeverTalks) {
  const Tests::Tables tables;
  const Str content = Format("{0}/content", ProjectDir);
  IES::ParseDataFolder(content);
  using IES::IESTableManager::GetClass;
  const auto farthest = [](const std::string& mind, const char* task) {
    const std::regex distance(Format("{0}\\w*\" arg=\"([0-9.]+)", task).c_str());
    double far = 0;
    for (std::sregex_iterator found(mind.begin(), mind.end(), distance), end; found != end; ++found)
      far = std::max(far, std::stod((*found)[1]));
    return far;
  };
  // Calls for each place of a row that the map's table has in that category.
  const auto forEach = [](const Str& zone, const char* category, const auto& call) {
    for (const auto& spawn : IES::IESTableManager::GetTable(zone)->TryGetByCategory(category))
      for (const Str& group : IES::GetStringArray(*spawn, "AnchorList"))
        for (const auto& anchor : IES::IESTableManager::GetTable(zone)->GetByGroup(group))
          if (const auto who = GetClass(category, spawn->GetStringOrDefault("SpawnClassName")))
            call(*spawn, *who, IES::GetVec3(*anchor, "AnchorPos").XZ());
  };
  int32_t people = 0;
  for (const auto& zone : IES::IESTableManager::GetTable("Zone")->GetByCategory("Zone")) {
    const Str map = zone->ClassName();
    if (!IES::IESTableManager::Contains(map)) continue;
    forEach(map, "StaticNpc", [&](const IES::IESClass&, const IES::IESClass& person, Util::Vec2 place) {
      if (!person.ContainsKey("DialogQuorra") && !person.ContainsKey("ClickDialog")) return;
      ++people;
      forEach(map, "Npc", [&](const IES::IESClass& den, const IES::IESClass& beast, Util::Vec2 middle) {
        const std::string mind =
            ReadFile(Format("{0}/shared_client_zone/load_when_boot/server_bt/{1}.xml", content, beast.GetStringOrDefault("BTFileName")));
        const double sight = farthest(mind, "CollectPCs");
        if (sight == 0) return;
        EXPECT_GE(place.DistanceTo(middle), sight + farthest(mind, "WalkAroundGenPos") + den.GetOrDefault("SpawnRange"))
            << Format("{0}: {1} at {2}, {3} at {4}", map, person.ClassName(), place, beast.ClassName(), middle);
      });
    });
  }
  EXPECT_GT(people, 20);
}

// They aren't part of the ground, so who is on his way would walk through them.
TEST(Content, HasWhatStandsAboutBesideAllWays) {
  using PathFinder::Helper::ToVec2, Meshwalk::Pathfinding::NavPoint;
  const Tests::Tables tables;
  const Str content = Format("{0}/content", ProjectDir);
  IES::ParseDataFolder(content);
  PathFinder::FindStraightPathParam way;
  struct Case {
    const char *Zone, *Thing;
    double Room;
  };
  for (const auto& [zone, thing, room] :
       {Case{"c_dadidura", "cart", 1.5}, {"c_dadidura", "villager", 1}, {"high_snow", "cart", 1.8}, {"high_snow", "innboard", 1.2}}) {
    PathFinder::NavInfo ground;
    const Str scene = IES::IESTableManager::GetClass("Zone", zone)->GetStringOrDefault("Scene");
    ASSERT_TRUE(ground.Initialize(Format("{0}/shared_client_zone/zone_navmesh/{1}.bytes", content, scene), 512));
    std::map<Str, NavPoint> places;
    const auto add = [&](const Str& name, Util::Vec2 at) {
      PathFinder::NavigationPoint place;
      ASSERT_TRUE(ground.CalcNearNavPoint({at, 0}, place, true));
      places[name] = {Meshwalk::Pathfinding::PolyId(place.PolyId), PathFinder::Helper::ToVector3(place.Point)};
    };
    for (const auto& anchor : IES::IESTableManager::GetByCategory(zone, "Anchor"))
      add(anchor->Group(), IES::GetVec3(*anchor, "AnchorPos").XZ());
    for (const auto& gate : IES::IESTableManager::GetTable("StaticNpc")->Rows())
      if (gate->GetStringOrDefault("DestZone") == zone)
        add(gate->ClassName(), {gate->GetOrDefault("DestPosX"), gate->GetOrDefault("DestPosZ")});
    const Util::Vec2 middle = ToVec2(places.at(thing).Position);
    places.erase(thing);
    for (const auto& [from, start] : places) {
      for (const auto& [to, end] : places) {
        if (from == to || !way.Find(*ground.navMeshQuery, start, end)) continue;
        for (const bool isWalked : {false, true}) {  // as the player's client shows the way, and as all walk it
          if (isWalked)
            ground.navMeshQuery->FindStraightPath(start.Position, end.Position, way.pathPolyIds, way.pathVerts, way.pathFlags, way.pathRefs,
                                                  way.numOfVerts, Meshwalk::Pathfinding::PathBuildFlags::None);
          for (int32_t i = 1; i < way.numOfVerts; ++i)
            EXPECT_FALSE(Util::MATH::IntersectSegment(middle, room, ToVec2(way.pathVerts[i - 1]), ToVec2(way.pathVerts[i])))
                << Format("{0}: {1} is on the way from {2} to {3}", zone, thing, from, to);
        }
      }
    }
  }
}

// The names that stand in the code as columns and that no schema declares: who fills such a one would be told off. Scripts read rows of
// their own kind; which table others read isn't seen there, so any will do.
Seq<Str> UndeclaredColumns() {
  using IES::IESTableManager::GetTable;
  const std::map<std::string, const char*> tables{{"Abilities", "Ability"},
                                                  {"Buff", "Buff"},
                                                  {"Cards", "Item"},
                                                  {"Item", "Item"},
                                                  {"Job", "Job"},
                                                  {"Npc", "Npc"},
                                                  {"PC", "PC"},
                                                  {"Skill", "Skill"},
                                                  {"Stance", "Stance"},
                                                  {"StaticNpc", "StaticNpc"},
                                                  {"CollectingResource", "CollectingResource"}};
  const std::regex kind(R"(^namespace ZoneServerLib::Scripting::(\w+))"),
      write(R"re((?:Set|Sym|Add|Put)\w*\((?:[^"()]*, )?"([A-Za-z]\w*)"|\{"([A-Za-z]\w*)",)re"),
      read(R"re((Self(?:\(\))?->)?\b(?:Get(?:(?:Int|Long|Bool|String|Enum|Double|Vec|DateTime)\w*)?|GetOrDefault|ContainsKey|IsInPhase))re"
           R"re((?:<\w+>)?\((\*?Self(?:\(\))?, )?(?:[^"()]*, )?"([A-Za-z]\w*)")re");
  std::set<std::string> written;  // values that objects have of their own
  std::set<std::pair<std::string, std::string>> found;
  for (const auto& file : std::filesystem::recursive_directory_iterator(std::string(Format("{0}/src", ProjectDir)))) {
    if (!file.is_regular_file()) continue;
    const std::string code = ReadFile(file.path().string());
    std::string table;
    for (const std::string_view text : Split(code, '\n')) {
      if (!Contains(text, "\"") && !text.starts_with("namespace")) continue;
      const std::string line(text);
      std::smatch match;
      if (std::regex_search(line, match, kind)) table = tables.contains(match[1]) ? tables.at(match[1]) : "";
      if (Contains(line, "EKeyType")) continue;  // what the device keeps
      for (std::sregex_iterator it(line.begin(), line.end(), write), end; it != end; ++it) written.insert((*it)[(*it)[1].matched ? 1 : 2]);
      for (std::sregex_iterator it(line.begin(), line.end(), read), end; it != end; ++it)
        found.emplace((*it)[1].matched || (*it)[2].matched ? table : "", (*it)[3]);
    }
  }
  Seq<Str> undeclared{base::empty};
  for (const auto& [table, name] : found) {
    const auto has = [column = Sym(name)](const auto& each) { return IES::Columns::Has(*each, column); };
    if (written.contains(name) || (table.empty() ? std::ranges::any_of(IES::IESTableManager::Tables(), has) : has(GetTable(table))))
      continue;
    undeclared.Add(table.empty() ? Str(name) : Str(Format("{0}.{1}", table, name)));
  }
  return undeclared;
}

// What stays unmet, and why: reasons, each followed by lines such as "script buff: Curse BossCard_*".
struct Reasons {
  std::string Text = ReadFile(Format("{0}/content/unmet.txt", ProjectDir));
  std::map<std::string, std::set<std::string_view>> Names;  // those that end with * stand for many
  std::set<std::string_view> Used;

  Reasons() {
    for (const std::string_view line : Split(Text, '\n')) {
      const size_t colon = line.find(": ");
      if (line.starts_with('#') || colon == std::string_view::npos) continue;
      for (const std::string_view name : Split(line.substr(colon + 2), ' ', true)) Names[std::string(line.substr(0, colon))].insert(name);
    }
  }
  bool Has(const std::string& kind, std::string_view name) {
    for (const std::string_view known : Names[kind])
      if (known == name || (known.ends_with('*') && name.starts_with(known.substr(0, known.size() - 1)))) return Used.insert(known), true;
    return false;
  }
};

// A hero on an empty field, where everything is as it is in the game.
struct World : Tests::Stage {
  static constexpr char kTrees[] = "shared_client_zone/load_when_boot/server_bt";
  Tests::FakeClient& Client;

  World()
      : Stage("test_field", {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
                             std::make_shared<Scripting::InterfacedScriptProvider>(),
                             std::make_shared<AI::Modules::FileSystemBTProvider>(std::vector<AI::Modules::FileSystemBTProvider::LoadToken>{
                                 {kTrees, "*.xml", false, {&BehaviorLib::BehaviorLibrary::Library}}})}),
        Client(AddPlayer()) {}
  // The monsters of other tests stand still.
  ~World() {
    for (const auto& tree : std::filesystem::directory_iterator(Format("{0}/content/{1}", ProjectDir, kTrees).c_str()))
      BehaviorTree::BTObjectManager::DeregisterPrototype(ToLower(tree.path().stem().string()));
  }
};

TEST(Content, HasAReasonForAllThatNobodyMeets) {
  const std::string data = Format("{0}/content", ProjectDir);
  Reasons reasons;
  std::string unexplained, met;
  const auto compare = [&](const std::string& kind, const Seq<Str>& names) {
    std::string open;
    for (const Str& name : names)
      if (!reasons.Has(kind, name)) open += Format(" {0}", name);
    if (!open.empty()) unexplained += Format("{0}:{1}\n", kind, open);
  };
  {
    World world;
    for (const auto& [column, rows] : Unmet::MissingValues(world.Client.Player(), [&](double seconds) { world.Run(seconds); }))
      compare(Format("row {0}", column), rows);
  }
  const Tests::Tables tables;
  IES::ParseDataFolder(data);
  for (const auto& [of, names] : Unmet::Scripts()) compare(Format("script {0}", of), names);
  for (const auto& [of, names] : Unmet::Tasks(data)) compare(Format("task {0}", of), names);
  compare("quest", Unmet::KindsOfQuests());
  for (const char* first : {"resources/ies", "Opening/IES"}) IES::ParseTablesBelow(Format("{0}/{1}", data, first).c_str());
  compare("column", UndeclaredColumns());
  for (const auto& [kind, names] : reasons.Names)
    for (const std::string_view name : names)
      if (!reasons.Used.contains(name)) met += Format("{0}: {1}\n", kind, name);
  EXPECT_EQ(unexplained, "")
      << "no row asks for these, these rows lack what is read of them, or no schema declares these columns: mend that, or give a reason "
         "in content/unmet.txt";
  EXPECT_EQ(met, "") << "these are met now: take them out of content/unmet.txt";
}

TEST(Content, LeavesUnmetWhatNothingNames) {
  const Tests::Tables tables{
      R"(<idspace id="Buff"><schema><Property Name="{LifeTime,Script,Tag}" Type="Type" ValueType="string"/>
                         <Property Name="Script" Type="Reference" ForeignProperty="code.script.buff"/></schema>
           <class ClassName="Cut" Script="Bleeding"/><class ClassName="Deep" Extend="Cut" LifeTime="3"/></idspace>)",
      R"(<idspace id="Quest"><class ClassName="Hunt" QuestType="Kill"/></idspace>)"};
  EXPECT_EQ(Unmet::Columns(), (Unmet::Lists{{"Buff", {"Tag"}}}));
  const auto scripts = Unmet::Scripts();
  EXPECT_FALSE(scripts.Find("buff")->Contains("Bleeding"));
  EXPECT_TRUE(scripts.Find("buff")->Contains("Burning"));
  EXPECT_FALSE(Unmet::KindsOfQuests().Contains("Kill"));
  EXPECT_TRUE(Unmet::KindsOfQuests().Contains("KillGroup"));
}

}  // namespace
