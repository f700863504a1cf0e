/*
 * Writes the dependency graphs of the live objects' properties to files in one folder. The three
 * commands share a walk that brings each object up to date and then passes it to the command's own
 * dump function. They differ in how much they fold together: a file for each object, a file for
 * each distinct graph of a kind, or one merged graph per kind, written as C# dictionary source. An
 * object that throws is reported, and the walk goes on with the next.
 */
#include "zone/Console/DependencyDumps.h"

#include <algorithm>
#include <filesystem>

#include "base/Files.h"
#include "base/OrderedMap.h"
#include "data/IES/DependencyGraph.h"
#include "data/IES/IESObject.h"
#include "zone/Console/CommandHandler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

namespace {

constexpr char kFolder[] = "cp_defs";
constexpr std::string_view kRecalculations[] = {ScriptMsg::recalcStat, ScriptMsg::recalcStat, ScriptMsg::recalcSkillBase};

void Write(const Str& name, std::string_view text) {
  constexpr bool waitsForDisk = false;  // there are thousands of files
  WriteFile(Format("{0}/{1}", kFolder, name).c_str(), text, waitsForDisk);
}

// Reads all properties of each object first, which updates them.
void Walk(GameEngine& engine, ICommandOutput& output, bool isQueued, const Func<void(FieldMap&, FieldObject&)>& dump) {
  // The folder must exist before the first file is written. The path is relative, so it lies under
  // the process's working directory.
  std::filesystem::create_directories(kFolder);
  std::vector<std::shared_ptr<FieldMap>> maps;
  for (const auto& [code, map] : engine.FieldMapManager().Maps()) maps.push_back(map);
  for (const auto& map : maps)
    for (const auto& fo : std::vector(map->Objects())) try {
        for (const std::string_view id : kRecalculations) isQueued ? fo->RecalcByQueue({id}) : fo->OnReceiveScriptMsg(id);
        fo->RefreshAbilities();
        fo->RefreshSkill();
        fo->Update(0, true);
        // Runs inside the try as well, so an exception from a dump ends the work on this object
        // only.
        dump(*map, *fo);
      } catch (const std::exception& error) {
        output.WriteLine("FO.Update error: {0} - {1}\n{2}", map->ClassName(), fo->ClassName(), error.what());
      }
}

}  // namespace

void DumpEachObject(GameEngine& engine, const Seq<Str>&, ICommandOutput& output) {
  Walk(engine, output, true, [](FieldMap& map, FieldObject& fo) {
    // The handle tells apart objects of one kind on a map: map "a", id space "Monster" and handle
    // 42 give "a_Monster_42.digraph".
    const Str name = Format("{0}_{1}_{2}", map.ClassName(), fo.IES()->IdSpace(), fo.Handle());
    Write(Format("{0}.digraph", name), fo.IES()->DumpGraph());
    for (const auto& child : fo.IES()->GetChildren())
      Write(Format("{0}_{1}_{2}.digraph", name, child->IdSpace(), child->ClassName()), child->DumpGraph());
  });
  output.WriteLine(Str("done."));
}

void DumpEachKind(GameEngine& engine, const Seq<Str>&, ICommandOutput& output) {
  OrderedMap<Str, std::vector<Str>> graphs;
  const auto writeNew = [&](const Str& kind, const IESObject& object) {
    const Str graph = object.DumpGraph();
    auto& known = graphs[kind];
    // Graphs are compared by their full text, so objects with equal graphs share one file.
    if (std::ranges::find(known, graph) != known.end()) return false;
    known.push_back(graph);
    // The size is read after the push, so numbering starts at 1: three distinct graphs of
    // "Monster" end up in Monster_1 to Monster_3.
    Write(Format("{0}_{1}.digraph", kind, known.size()), graph);
    return true;
  };
  Walk(engine, output, false, [&](FieldMap&, FieldObject& fo) {
    const Str kind = fo.IES()->IdSpace();
    // Children are visited only when the object's own graph is new, which spares the work for
    // repeated objects.
    if (!writeNew(kind, *fo.IES())) return;
    for (const auto& child : fo.IES()->GetChildren()) writeNew(Format("{0}_{1}", kind, child->IdSpace()), *child);
  });
  output.WriteLine(Str("done."));
}

void DumpMerged(GameEngine& engine, const Seq<Str>&, ICommandOutput& output) {
  OrderedMap<Str, IES::DependencyGraph> merged;
  const auto merge = [&](const Str& name, const Ref<IES::IDependencyGraph>& graph) {
    // Creates an empty graph at the first use of a name, so a graph without edges still gets an
    // entry; the loop at the end skips those.
    IES::DependencyGraph& all = merged[name];
    for (const Sym from : graph->GetKeys())
      for (const Sym to : graph->GetDependents(from)) all.Add(from, to);
  };
  const auto mergeBoth = [&](const Str& kind, const IESObject& object) {
    merge(Format("{0}_inner", kind), object.InnerDependencyGraph());
    merge(Format("{0}_child", kind), object.ChildDependencyGraph());
  };
  Walk(engine, output, false, [&](FieldMap&, FieldObject& fo) {
    mergeBoth(fo.IES()->IdSpace(), *fo.IES());
    for (const auto& child : fo.IES()->GetChildren()) mergeBoth(Format("{0}_{1}", fo.IES()->IdSpace(), child->IdSpace()), *child);
  });
  // Runs after the walk, because a merged graph is complete only when every object has been
  // visited.
  for (const auto& [name, graph] : merged) {
    if (graph.GetKeys().empty()) continue;
    std::string text =
        "public static IReadOnlyDictionary<string, string[]> " + std::string(name) + " = new Dictionary<string, string[]> {\n";
    for (const Sym from : graph.GetKeys()) {
      std::string dependents;
      // Puts a comma before each name but the first, so B and C become "B", "C".
      for (const Sym to : graph.GetDependents(from)) dependents += (dependents.empty() ? "\"" : ", \"") + std::string(to.view()) + '"';
      text += "    [\"" + std::string(from.view()) + "\"] = new [] { " + dependents + " },\n";
    }
    Write(Format("{0}.txt", name), text + "};\n");
  }
  output.WriteLine(Str("done."));
}

}  // namespace ZoneServerLib
