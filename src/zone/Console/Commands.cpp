// The commands of the operator's console.
#include <algorithm>
#include <set>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "foundation/Util/TypeName.h"
#include "navigation/Meshwalk/Agent.h"
#include "navigation/PathFinder/PathAgent.h"
#include "wire/SocketLib/PacketStatistics.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Console/CommandHandler.h"
#include "zone/Console/DependencyDumps.h"
#include "zone/Console/FocTraceLogCollector.h"
#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Contracts/PacketReport.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/FileSystemIESProvider.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib {

namespace {

using IES::IESTableManager::GetClass;
using Output = ICommandOutput;
using Words = Seq<Str>;

// Gives an empty word for an index past the end, so callers can compare an optional word without
// first checking how many there are.
Str At(const Words& words, size_t index) { return index < words.size() ? words[index] : Str(""); }
bool IsNumber(const Str& word, int32_t& number) { return TryParse(word, number); }

// Copies the lists first, because the action may change them.
void ForEachMap(GameEngine& engine, const Func<void(FieldMap&)>& action) {
  // The shared pointers also keep a map alive while the action runs, even if the action takes it
  // out of the manager.
  std::vector<std::shared_ptr<FieldMap>> maps;
  for (const auto& [code, map] : engine.FieldMapManager().Maps()) maps.push_back(map);
  for (const auto& map : maps) action(*map);
}
void ForEachObject(GameEngine& engine, const Func<void(FieldMap&, FieldObject&)>& action) {
  ForEachMap(engine, [&](FieldMap& map) {
    // The copy of a map's objects is made when its turn comes, so it includes what the action has
    // changed on the maps before it.
    for (const auto& fo : std::vector(map.Objects())) action(map, *fo);
  });
}

// Maps.

int32_t CountOf(const FieldMap& map, EFOTag tag) {
  return static_cast<int32_t>(std::ranges::count_if(map.Objects(), [tag](const auto& fo) { return fo->HasTag(tag); }));
}

void ListMaps(GameEngine& engine, const Str& filter, Output& output) {
  // The filter chooses maps, not columns: "npc" lists the maps that have at least one object with
  // that tag, but still prints every count for them. "all" has no tag, so each map passes.
  static const std::pair<std::string_view, std::optional<EFOTag>> kFilters[] = {
      {"all", std::nullopt},     {"pc", EFOTag::PC},     {"npc", EFOTag::Npc},        {"snpc", EFOTag::StaticNpc},
      {"res", EFOTag::Resource}, {"warp", EFOTag::Warp}, {"item", EFOTag::FieldItem}, {"skill", EFOTag::FieldSkill}};
  const auto* kind = std::ranges::find(kFilters, filter.view(), &std::pair<std::string_view, std::optional<EFOTag>>::first);
  // A word that is not in the table ends the command with no output.
  if (kind == std::end(kFilters)) return;
  ForEachMap(engine, [&](FieldMap& map) {
    if (kind->second && CountOf(map, *kind->second) == 0) return;
    const auto& perf = map.Perf();
    // Each count walks the map's whole object list, so a printed map is walked seven times, and
    // once more when a tag filters it.
    output.WriteLine(
        "{0}[C:{1}](Z:{2}), FO:{3}, PC:{4}, NPC:{5}, SNPC:{6}, RES:{7}, WARP:{8}, FITEM:{9}, FSKILL:{10} S \n"
        "\tperf:avg:{11:F0}, min:{12:F0}, max:{13:F0}",
        map.ClassName(), map.ChannelId(), map.ClassId(), map.Objects().size(), CountOf(map, EFOTag::PC), CountOf(map, EFOTag::Npc),
        CountOf(map, EFOTag::StaticNpc), CountOf(map, EFOTag::Resource), CountOf(map, EFOTag::Warp), CountOf(map, EFOTag::FieldItem),
        CountOf(map, EFOTag::FieldSkill), perf.TimeAvg.TotalMilliseconds(), perf.TimeMin.TotalMilliseconds(),
        perf.TimeMax.TotalMilliseconds());
  });
}

void AddMap(GameEngine& engine, const Words& args, Output& output) {
  constexpr char kUsage[] = "map add [zoneName]";
  // Has a value from the start because the "not found" message prints it even when the word is a
  // name and not a number.
  int32_t id = 0;
  if (args.size() < 3) return output.WriteLine(kUsage);
  // The word is tried as a number first, so a zone whose class name consists of digits is looked
  // up by id and not by that name.
  const auto zone = IsNumber(args[2], id) ? GetClass("Zone", id) : GetClass("Zone", args[2]);
  if (!zone) return output.WriteLine("not found zone - classId: {0} or args[2]: {1}", id, args[2]);
  try {
    // Creating and initialising are two steps, and the map is checked for null between them. A
    // null map and an exception from either step both end in the usage text.
    const auto map = engine.FieldMapManager().CreateFieldMap(*zone);
    if (!map) return output.WriteLine(kUsage);
    engine.FieldMapManager().InitFieldMap(*map);
  } catch (const std::exception&) {
    output.WriteLine(kUsage);
  }
}

// Players on the map leave it as if their connections had ended, so all that they have won is saved. Then the map closes.
void RemoveMap(GameEngine& engine, const Words& args, Output& output) {
  int32_t channel;
  // With any number of words but four the zone is null, and the test below then stops before it
  // reads args[3] or the channel.
  const auto zone = args.size() == 4 ? GetClass("Zone", args[2]) : nullptr;
  if (!zone || !IsNumber(args[3], channel)) return output.WriteLine("map rem [zoneName] [channel]");
  const auto map = engine.FieldMapManager().TryGetByChannel(zone->ClassId(), channel);
  // With no client to wait for, the removal is done at once. A channel that is not found takes
  // this path too.
  if (!map || !map->AnyClient()) return (void)engine.FieldMapManager().Remove(zone->ClassId(), channel);
  // Loops over a copy of the client list, because ending a connection may change the list itself.
  for (const auto& client : std::vector(engine.ClientMng().Clients()))
    if (client->Player() && client->Player()->CurrentMap() == map.get()) {
      client->Disconnect("map rem", SocketLib::SocketError::Success);
      client->OnDisconnect(SocketLib::SocketError::Success);
    }
  // The map may go only when its last client has left, so the removal waits in a continuation and
  // the command does not block the frame. Until then the map can still appear in "map list". The
  // class id and channel are captured by value, because the locals are gone by the time the
  // continuation runs.
  engine.PromiseTimer.WaitWhile([map](const TimeData&) { return map->AnyClient(); }).Then([&engine, id = zone->ClassId(), channel] {
    engine.FieldMapManager().Remove(id, channel);
  });
}

// Passes the full list of words on, so in the helpers args[0] is still "map" and args[2] is the
// first real argument. An unknown second word prints nothing.
void Map(GameEngine& engine, const Words& args, Output& output) {
  if (args.size() < 2) return output.WriteLine(Str("map [list, add, rem, fo]"));
  if (args[1] == "add") return AddMap(engine, args, output);
  if (args[1] == "rem") return RemoveMap(engine, args, output);
  if (args[1] != "list") return;
  if (args.size() == 2) return output.WriteLine(Str("map list [all, pc]"));
  if (args.size() == 3) ListMaps(engine, args[2], output);
}

// Clients.

void Clients(GameEngine& engine, const Words& args, Output& output) {
  ClientManager& clients = engine.ClientMng();
  if (args.size() < 2) return output.WriteLine("cli [list, kick, FAMILY_NAME] - {0}", clients.ClientCount());
  int32_t index;
  if (args[1] == "list") {
    for (const auto& client : clients.Clients()) {
      // A client may be connected without a player, or have a player without a map. Both cases
      // print an empty map name.
      const auto map = client->Player() ? client->Player()->CurrentMap() : nullptr;
      output.WriteLine("{0} - FAMILY: {1}, MAP: {2}", client->SeqIndex, client->FamilyName(), map ? map->Name() : Str(""));
    }
  } else if (args[1] == "kick") {
    // The index is parsed only when there are exactly three words. Otherwise, or when the word is
    // no number, the client is null and nobody is disconnected.
    const auto client = args.size() == 3 && IsNumber(args[2], index) ? clients.FindBySeqIndex(index) : nullptr;
    if (client) client->Disconnect("kick", SocketLib::SocketError::Success);
  } else {
    // A number is taken as the sequence index and anything else as a family name. So "cli 12"
    // looks for index 12, even if some family is called 12.
    const auto client =
        IsNumber(args[1], index) ? clients.FindBySeqIndex(index) : clients.Find([&](Client& each) { return each.FamilyName() == args[1]; });
    if (client) output.WriteLine("{0}] - {1}", client->SeqIndex, client->EnterState());
  }
}

void Kick(GameEngine& engine, const Words& args, Output& output) {
  constexpr int32_t kReason = 1;
  if (args.size() != 2) return output.WriteLine(Str("Kick Command Form : Kick \"UserName\""));
  const ClientManager& clients = engine.ClientMng();
  // All family names are tried before any account name. If one client's family name equals
  // another's account name, the client with the family name is kicked.
  auto client = clients.Find([&](Client& each) { return each.FamilyName() == args[1]; });
  if (!client) client = clients.Find([&](Client& each) { return each.AccountName == args[1]; });
  if (!client) return output.WriteLine("There is no userName {0}. Check userName", args[1]);
  client->Kick(kReason);
}

void Create(GameEngine&, const Words& args, Output& output) {
  if (args.size() >= 2) return output.WriteLine("{0} - 커맨드를 찾을 수 없습니다. There is no such command.", args[1]);
  output.WriteLine("{0} - 아규먼트가 {1}개 더 필요합니다. It lacks an argument.", args[0], 1);
}

// Objects.

void CheckAgents(GameEngine& engine, Output& output) {
  ForEachMap(engine, [&](FieldMap& map) {
    // A new set for each map: agent ids are compared within one map, so the same id on two maps is
    // not reported.
    std::set<int32_t> ids;
    for (const auto& fo : map.Objects()) {
      const auto agent = fo->Navigator() ? fo->Navigator()->PathAgent() : nullptr;
      // The insert fails when the id is already in the set, so the first holder is not printed,
      // only the later ones. Three agents with id 7 give two lines.
      if (agent && !ids.insert(agent->Agent()->agentId).second)
        output.WriteLine("AgentId is invalid: [{0}] - {1}.{2} - {3}", map.ChannelCode(), fo->IES()->IdSpace(), fo->ClassName(),
                         agent->Agent()->agentId);
    }
  });
}

void Agent(GameEngine& engine, const Words& args, Output& output) {
  const Str what = At(args, 1);
  // Shared by "check" and "reset". Objects without a mobility component are passed over.
  const auto forEachMove = [&](const Func<void(FieldMap&, FieldObject&, FocFieldCharMove&)>& action) {
    ForEachObject(engine, [&](FieldMap& map, FieldObject& fo) {
      if (auto move = fo.Mobility()) action(map, fo, *move);
    });
  };
  if (what == "dup") {
    output.WriteLine(Str("Duplicated AgentId Check."));
    CheckAgents(engine, output);
    output.WriteLine(Str("Done."));
  } else if (what == "check") {
    output.WriteLine(Str("FieldCharMove Component Check."));
    forEachMove([&](FieldMap& map, FieldObject& fo, FocFieldCharMove& move) {
      output.WriteLine("[{0}] - {1}.{2} - SubDests.Count: {3}, MoveType:{4}", map.ChannelCode(), fo.IES()->IdSpace(), fo.ClassName(),
                       move.SubDestCount(), move.CurrentMovementType());
    });
    output.WriteLine(Str("Done."));
  } else if (what == "reset") {
    output.WriteLine(Str("PathAgent ResetMove."));
    forEachMove([](FieldMap&, FieldObject&, FocFieldCharMove& move) {
      move.StopMove();
      move.ClearSubDests();
    });
  } else {
    output.WriteLine(Str("agent [dup, reset]"));
  }
}

void Collider(GameEngine& engine, const Words& args, Output& output) {
  const Str what = At(args, 1);
  if (what == "enable" || what == "disable") {
    // Only "enable" and "disable" get here, so one comparison is enough to give the flag. It is
    // set on the maps that exist now; a map created later starts with its own value.
    ForEachMap(engine, [&](FieldMap& map) { map.CollisionEnabled = what == "enable"; });
  } else if (what == "list") {
    ForEachMap(engine, [&](FieldMap& map) { output.WriteLine("Collider: {0} = {1}", map.ChannelCode(), map.CollisionEnabled); });
  } else {
    output.WriteLine(Str("collider [enable, disable, list]"));
  }
}

void MoveSync(GameEngine& engine, const Words& args, Output& output) {
  if (args.size() < 2) return;
  int32_t period;  // milliseconds
  // A second word that is not a number selects 33 ms, about 30 times a second: "msync 100" sets
  // 100, "msync default" sets 33.
  if (!IsNumber(args[1], period)) period = 33;
  // The interval is stored in each object's own component, so objects that appear after the
  // command are not affected by it.
  ForEachObject(engine, [period](FieldMap&, FieldObject& fo) {
    if (auto sync = fo.Synchronize()) sync->MsMoveSyncInterval = period;
  });
  output.WriteLine("{0} - 이동 동기화 주기 변경 : {1}", args[0], period);
}

// Returns the first match on the map with this channel code, or null. The first map with the code
// settles the search, even when it has no such object.
Ptr<FieldObject> FindObject(GameEngine& engine, const Str& channelCode, const Str& name) {
  for (const auto& [code, map] : engine.FieldMapManager().Maps()) {
    if (map->ChannelCode() != channelCode) continue;
    int32_t handle;
    // A name that parses as a number is compared with handles only. An object whose name is made
    // of digits can therefore be found by its handle but not by that name.
    const bool isHandle = IsNumber(name, handle);
    for (const auto& fo : map->Objects())
      if (isHandle ? fo->Handle() == handle : fo->Name() == name || fo->ClassName() == name) return fo.get();
    return nullptr;
  }
  return nullptr;
}

// Works in two stages: "cli" or "fo" finds the target and says which word holds the action, then
// the action is applied in the same way to both. The action is the fourth word after "cli" and the
// fifth after "fo", since an object needs a channel code as well as a name.
void Tracer(GameEngine& engine, const Words& args, Output& output) {
  Ptr<FieldObject> target;
  Str action;
  if (At(args, 1) == "cli") {
    const Str name = At(args, 2);
    action = At(args, 3);
    if (name.empty() || action.empty()) return output.WriteLine(Str("tracer cli [FamilyName|AccountName|CharacterName] [on, off, list]"));
    const auto client = engine.ClientMng().Find(
        [&](Client& each) { return each.FamilyName() == name || each.AccountName == name || each.CharacterName == name; });
    // A client that has no player yet leaves the target null and is reported as not found.
    if (client) target = client->Player();
  } else if (At(args, 1) == "fo") {
    action = At(args, 4);
    if (At(args, 2).empty() || At(args, 3).empty() || action.empty())
      return output.WriteLine(Str("tracer npc [ChannelCode] [Handle|ClassName|Name] [on, off, list]"));
    target = FindObject(engine, args[2], args[3]);
  }
  // Also catches a missing or unknown second word, because the target is then never set.
  if (!target) return output.WriteLine(Str("tracer not found target"));
  if (action == "on") {
    // A second "on" keeps the collector that is already there, together with what it has
    // collected.
    if (!target->HasComp<FocTraceLogCollector>()) target->AddComp<FocTraceLogCollector>();
  } else if (action == "off") {
    target->RemoveComp<FocTraceLogCollector>();
  } else if (const auto tracer = target->TraceLog()) {
    // Reached by any action other than "on" and "off", not just "list". Without a trace log
    // nothing is printed.
    for (const std::string& line : tracer->EventMessages()) output.WriteLine(Str(line));
  }
}

// The engine and its services.

void ListModules(GameEngine& engine, const Words&, Output& output) {
  std::string text = "\n";
  for (const auto& module : engine.Modules()) {
    // The text begins with a line break, so a size above 1 means that a module has already been
    // added. Modules A and B give a line break, " * A", another line break and " * B".
    text += text.size() > 1 ? "\n * " : " * ";
    text += Util::TypeName(typeid(*module));
  }
  output.WriteLine(Str(text));
}

void Memory(GameEngine& engine, const Words& args, Output& output) {
  // Accepts "memory" alone or "memory report"; any other second word ends it without output.
  if (args.size() > 1 && args[1] != "report") return;
  int32_t fields = 0, dungeons = 0, used = 0;
  ForEachMap(engine, [&](FieldMap& map) {
    // The conditional picks which counter to raise, and the bool below adds 0 or 1. Two fields and
    // one dungeon, with players only in the dungeon, give fields 2, dungeons 1 and used 1.
    ++(map.IsInstanceZone() ? dungeons : fields);
    used += map.AnyClient();
  });
  const auto persistency = engine.PersistencyProvider();
  output.WriteLine("Client Count is {0}", engine.ClientMng().ClientCount());
  // Without a persistency provider the count is printed as 0, so the report still runs to its end.
  output.WriteLine("PersistencyClient Count is {0}", persistency ? persistency->PersistencyClients().size() : 0);
  output.WriteLine("Pending Promise Count is {0}", PromiseBase::AllPending().size());
  output.WriteLine("FindPathParamPool Count is {0}", 0);  // each thread has a buffer of its own
  output.WriteLine("FieldMap - Field Count is {0}", fields);
  output.WriteLine("FieldMap - Dungeon Count {0}", dungeons);
  output.WriteLine("FieldMap - Client has Count {0}", used);
}

void Persist(GameEngine& engine, const Words&, Output& output) {
  const auto persistency = engine.PersistencyProvider();
  output.WriteLine("client count : {0}\npersistecy count : {1}\n", engine.ClientMng().ClientCount(),
                   persistency ? persistency->PersistencyClients().size() : 0);
}

void Packets(GameEngine&, const Words& args, Output& output) {
  constexpr size_t kShown = 5;
  if (args.size() < 2) return output.WriteLine(Str("pks [size, state]"));
  if (args[1] == "size") {
    auto stats = SocketLib::StreamSocket::PacketStatistics::PacketStats();
    // Largest total first; entries of equal size keep the order in which the statistics gave them.
    std::ranges::stable_sort(stats, std::greater(), &SocketLib::StreamSocket::PacketStatInfo::TotalSize);
    // The minimum keeps the resize from growing the list with blank entries: 8 entries are cut to
    // 5, but 3 stay 3.
    stats.resize(std::min(stats.size(), kShown));
    for (const auto& each : stats) output.WriteLine("{0}, len: {1}, cnt: {2}", each.Name, each.TotalSize, each.Count);
  } else if (args[1] == "state") {
    for (const Str& line : PacketReport::StateHistory()) output.WriteLine(line);
  }
}

void Chrome(GameEngine&, const Words& args, Output& output) {
  namespace Profiler = ChromeProfileAspect::ChromeProfileManager;
  // Fewer than three words toggle the profiler, whatever the second word is. The state is read
  // again for the message, so it shows the new value.
  if (args.size() < 3) {
    Profiler::Enabled(!Profiler::Enabled());
    output.WriteLine("chrome log enabled : {0}", Profiler::Enabled());
  } else if (int32_t duration; args[1] == "skip" && IsNumber(args[2], duration)) {
    Profiler::SkipDuration = duration;
  }
}

void ReloadTables(GameEngine& engine, const Words&, Output&) {
  const auto tables = engine.ProbeForModule<Modules::Basic::FileSystemIESProvider>();
  const auto files = engine.ProbeForModule<FileSystemProvider>();
  // Both providers are checked before the tables are cleared. If one is missing, the tables that
  // are loaded stay as they are.
  if (!tables || !files) return;
  tables->Clear();
  tables->Load(*files);
}

}  // namespace

// The "help" command keeps a reference to the handler that stores it. This holds because the
// handler has a mutex and so can be neither copied nor moved, and the command lives no longer than
// its handler. "crash" relies on the handler not catching what a command throws: the exception
// must leave ProcessCommand to have its effect.
void AddCommands(CommandHandler& console) {
  const CommandBase commands[] = {
      {"map", "구동중인 모든 필드맵을 출력합니다", Map},
      {"uc", "GameEngine.Update() 누적 호출 카운트를 출력합니다",
       [](GameEngine& engine, const Words&, Output& output) { output.WriteLine("update value is {0}", engine.UpdateCount); }},
      {"help", "가능한 커맨드 목록을 출력합니다",
       [&console](GameEngine&, const Words&, Output& output) { output.WriteLine("\n{0}", console.BuildHelpMessage()); }},
      {"modules", "GameEngine에 붙은 모든 모듈들을 출력합니다", ListModules},
      {"reload_ies", "IES 리로드", ReloadTables},
      {"cli", "데몬의 모든 클라이언트를 출력합니다", Clients},
      {"kick", "유저를 추방합니다. kick [familyName]", Kick},
      {"create", "필드 오브젝트를 생성합니다", Create},
      {"pks", "패킷 관한 정보를 출력 합니다", Packets},
      {"chrome", "크롬 프로파일 로그를 활성화/ 비활성화 토글합니다", Chrome},
      {"msync", "이동 동기화 주기를 변경합니다.", MoveSync},
      {"crash", "서버를 크래쉬 시킵니다.", [](GameEngine&, const Words&, Output&) { throw Error("user exception!!"); }},
      {"promise", "펜딩된 프로미스 객체를 확인 합니다.",
       [](GameEngine&, const Words&, Output& output) {
         for (const auto& promise : PromiseBase::AllPending()) output.WriteLine("{0}] {1}", promise.Id, promise.Name);
       }},
      {"cp_defs", "모든 필드 오브젝트의 CP 참조성을 파일로 덤프 합니다. ./cp_defs/", DumpEachObject},
      {"cp_defs2", "모든 필드 오브젝트의 CP 참조성을 타입별로 파일 덤프 합니다. ./cp_defs/", DumpEachKind},
      {"cp_defs3", "모든 필드 오브젝트의 CP 참조성을 타입별로 파일 덤프 합니다. ./cp_defs/", DumpMerged},
      {"persist", "웹 요청 객체의 상태를 표기합니다.", Persist},
      {"memory", "존서버 메모리 관련 내용을 리포트합니다.", Memory},
      {"agent", "패스 에이젼트 ID 확인", Agent},
      {"collider", "콜라이더 ON/OFF", Collider},
      {"tracer", "필드오브젝트 추적 로그 ON/OFF", Tracer},
  };
  // The handler stores its own copies, so the local table may go when this function returns. Of
  // two entries with the same key the earlier one stays.
  for (const CommandBase& command : commands) console.AddCommand(command);
}

}  // namespace ZoneServerLib
