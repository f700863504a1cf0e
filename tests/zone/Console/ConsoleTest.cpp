/*
 * Runs console commands and the queries of outside tools against a small engine with real content
 * files. Commands reach the console in two ways: as input lines that wait for the next frame, or
 * directly through the fixture, which returns what they printed. Queries answer at once, while
 * actions handed to GameQuery wait for a frame. The tests therefore run frames between asking and
 * looking.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "base/Files.h"
#include "base/Format.h"
#include "base/ProjectDir.h"
#include "data/IES/IESObject.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Console/CommandHandler.h"
#include "zone/Console/GameQuery.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;

namespace {

// The order of the members matters: the console is given the engine and the output, so both must
// exist before it and outlive it.
struct Console : testing::Test {
  struct Output : ICommandOutput {
    std::string Text;
    void WriteLine(const Str& text) override { Text += std::string(text) + '\n'; }
  } output;
  Tests::Stage stage{"test_field",
                     {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
                      std::make_shared<Scripting::InterfacedScriptProvider>()}};
  CommandHandler console{stage.Engine, &output};

  Console() { AddCommands(console); }
  std::string Run(std::string_view line) {
    // The output adds up over calls, so it is emptied to return the text of this command alone.
    output.Text.clear();
    console.ProcessCommand(console.Tokenizer.Tokenize(line));
    return output.Text;
  }
  // The stage's own map is not in the engine's list, so tests that look maps up open one here.
  std::shared_ptr<FieldMap> OpenField() { return stage.Engine.GetFieldMap(stage.Map->ClassId(), 0, true); }
};

TEST_F(Console, RunsTheLatestLineOfAFrame) {
  LogLines log;
  CommandHandler& engines = stage.Engine.CommandHandler();
  engines.ProcessInput("help");
  // Only one line is kept per frame: "uc" replaces "help". It reads the counter before the frame
  // raises it, hence the 1 taken off below.
  engines.ProcessInput("uc");
  stage.Frame();
  EXPECT_EQ(log.Take(), Format("I CommandHandler: update value is {0}\n", stage.Engine.UpdateCount - 1));
  engines.ProcessInput("UC");
  // A blank line also replaces the one before, so nothing runs.
  engines.ProcessInput(" ");
  stage.Frame();
  EXPECT_EQ(log.Take(), "");

  const int64_t frames = stage.Engine.UpdateCount;
  // An exception from a command is logged and the frame still completes: two frames later the
  // counter is exactly 2 higher.
  engines.ProcessInput("crash");
  stage.Frame();
  EXPECT_NE(log.Take().find("user exception!!"), std::string::npos);
  stage.Frame();
  EXPECT_EQ(log.TakeErrors(), "");
  EXPECT_EQ(stage.Engine.UpdateCount, frames + 2);
}

TEST_F(Console, ListsMapsAndWhatIsOnThem) {
  const auto field = OpenField();
  stage.Run(0.3);
  EXPECT_NE(Run("map list all").find(field->ClassName()), std::string::npos);
  EXPECT_EQ(Run("map list pc"), "");
  EXPECT_EQ(Run("map list dragons"), "");
  // Removing prints nothing, and the list is looked at again only after a frame.
  EXPECT_EQ(Run(Format("map rem test_field {0}", field->ChannelId())), "");
  stage.Frame();
  EXPECT_EQ(Run("map list all"), "");
}

TEST_F(Console, CommandsBearAnyWords) {
  OpenField();
  stage.AddPlayer();
  // The handlers are copied so that a command could not disturb the loop. Left out are "crash",
  // which throws on purpose, and the cp_defs commands, which write files into the current folder.
  for (const char* words : {"", "x", "1 2", "list all 3", "cli x on", "fo a b list", "add 1", "dup", "check", "size", "state"})
    for (const auto& [key, command] : std::vector(console.GetHandlers().begin(), console.GetHandlers().end()))
      if (key != "crash" && !key.view().starts_with("cp_defs")) Run(Format("{0} {1}", key, words));
  stage.Run(0.3);
}

struct Query : Console {
  Accessibility::GameQuery& query = stage.Engine.GameQuery();
  std::shared_ptr<FieldMap> field = OpenField();
  FieldObject* boar = nullptr;
  Accessibility::FOLocation place;

  Query() {
    // The stage adds objects to its current map, so the engine's map is put in its place first;
    // otherwise the queries would not find the boar.
    stage.Map = field;
    boar = &stage.Add("Npc", "test_boar", {3, 4});
    place = {field->ClassId(), field->ChannelId(), boar->Handle()};
  }
};

TEST_F(Query, AnswersForWhatIsThereAndWhatIsNot) {
  EXPECT_EQ(query.GetFieldObjectLocation(boar->Handle()), place);
  EXPECT_EQ(query.QueryFieldObjectPosition(place), boar->Position());
  EXPECT_EQ(query.QueryFieldObjectType(place), "Npc");
  const auto components = query.QueryFieldObjectComponents(place);
  EXPECT_NE(std::ranges::find(components, "FocNavigator"), components.end());
  EXPECT_EQ(query.QueryFieldObjectIES(place)->GetString("TypeName"), "FieldObject");
  const auto mesh = query.QueryNavMeshVizData(place.zoneId, place.channel);
  ASSERT_TRUE(mesh);
  // The indices come in threes, one triangle each. A vertex takes three numbers, so index 9 begins
  // at 27 and the list of vertices must be longer than that.
  EXPECT_EQ(mesh->ib.size() % 3, 0u);
  EXPECT_LT(static_cast<size_t>(*std::ranges::max_element(mesh->ib)) * 3, mesh->vb.size());

  // Channel 7 does not exist. Each query has its own empty answer for that, and none of them
  // throws.
  const Accessibility::FOLocation nowhere{place.zoneId, 7, 1};
  EXPECT_EQ(query.QueryDisplayName(nowhere), "[NULL]");
  EXPECT_TRUE(query.QueryFieldObjects(nowhere.zoneId, nowhere.channel).empty());
  EXPECT_EQ(query.QueryFieldObjectActionState(nowhere), "");
  EXPECT_FALSE(query.QueryNavMeshVizData(nowhere.zoneId, nowhere.channel));
  EXPECT_EQ(query.QueryRunningZoneAndChannels().size(), 1u) << "asking makes no map";
}

TEST_F(Query, ActionsWaitForTheNextFrame) {
  LogLines log;
  std::string order;
  // An action added while the actions run waits for the frame after. The one that throws is logged
  // and does not keep the next from running, so the first frame gives "now " and the second adds
  // "later ".
  query.BeginInvoke([&] {
    query.BeginInvoke([&] { order += "later "; });
    throw Error("broken");
  });
  query.BeginInvoke([&] { order += "now "; });
  query.Kill(place);
  // Killing the same object twice must do no harm, and it stays on the map until frames have run.
  query.Kill(place);
  EXPECT_TRUE(query.GetFieldObject(place));
  stage.Frame();
  EXPECT_EQ(order, "now ");
  EXPECT_NE(log.TakeErrors().find("broken"), std::string::npos);
  stage.Frame();
  EXPECT_EQ(order, "now later ");
  EXPECT_FALSE(query.GetFieldObject(place));
}

TEST_F(Query, FormulasAreWrittenDownByKind) {
  namespace fs = std::filesystem;
  const fs::path before = fs::current_path(), folder = fs::path(testing::TempDir()) / Format("dumps{0}", getpid()).c_str();
  fs::create_directories(folder);
  // The commands write to cp_defs below the current folder, so the test moves into one of its own.
  fs::current_path(folder);
  for (const char* command : {"cp_defs", "cp_defs2", "cp_defs3"}) EXPECT_EQ(Run(command), "done.\n");
  const std::string own = ReadFile(Format("cp_defs/test_field_Npc_{0}.digraph", boar->Handle()).c_str()),
                    all = ReadFile("cp_defs/Npc_inner.txt");
  // The first 12 characters are the whole opening line with its line break.
  EXPECT_EQ(ReadFile("cp_defs/Npc_1.digraph").substr(0, 12), "digraph G {\n");
  EXPECT_NE(own.find("->"), std::string::npos);
  EXPECT_TRUE(all.starts_with("public static IReadOnlyDictionary<string, string[]> Npc_inner = new")) << all.substr(0, 100);
  EXPECT_TRUE(all.ends_with("},\n};\n"));
  // The current folder belongs to the whole process, so it is put back, and before the temporary
  // one is deleted.
  fs::current_path(before);
  fs::remove_all(folder);
}

}  // namespace
