#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "services/LocalServices/HttpServer.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/GrpcPoolModule.h"
#include "zone/Engine/LatencyLogCollector.h"
#include "zone/Engine/ReportLogProvider.h"
#include "zone/Engine/ServerMsgTreeApender.h"

using namespace ZoneServerLib;
namespace fs = std::filesystem;

namespace {

// A folder that is the working folder while the object exists.
struct TempFolder {
  const fs::path before = fs::current_path(), path = fs::temp_directory_path() / ("engine" + std::to_string(getpid()));
  TempFolder() {
    fs::create_directories(path);
    fs::current_path(path);
  }
  ~TempFolder() {
    fs::current_path(before);
    fs::remove_all(path);
  }
};

std::string ReadAll(const fs::path& path) {
  std::stringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

}  // namespace

TEST(PerformanceCollector, KeepsExtremesAndAverage) {
  TimeStatistics frames;
  for (int ticks : {20, 10, 31}) frames.Add(TimeSpan(ticks));
  EXPECT_EQ(frames.Count, 3);
  EXPECT_EQ(frames.TimeMin.Ticks(), 10);
  EXPECT_EQ(frames.TimeMax.Ticks(), 31);
  EXPECT_EQ(frames.TimeAvg.Ticks(), 20);
}

TEST(LatencyLogCollector, WritesItsFileWhenTheEngineExits) {
  TempFolder folder;
  HeldClock clock(DateTime(2024, 3, 4, 5, 6, 7));
  const auto collector = std::make_shared<Modules::LatencyLogCollector>("");
  GameEngine engine(0, {collector});
  engine.BeforeExit();
  EXPECT_TRUE(fs::is_empty(folder.path));

  const DateTime start = DateTime::UtcNow();
  clock.Advance(TimeSpan(0, 0, 2));
  collector->Collect("login", start);
  collector->Collect("login", TimeSpan(0, 0, 1));
  engine.BeforeExit();
  const fs::path file = fs::directory_iterator(folder.path)->path();
  EXPECT_EQ(file.filename().string().substr(0, 11), "latencylog-");
  EXPECT_EQ(ReadAll(file), "name,count,timeMin,timeMax,timeAvg\r\nlogin,2,1,2,1.5\n");
  EXPECT_TRUE(collector->CollectData().empty());
}

TEST(ReportLogProvider, KeepsLinesBetweenStartAndStop) {
  ReportLogger::TestMode::ReportLogProvider log;
  log.Log("lost", "", "");
  EXPECT_FALSE(log.LogStop());
  log.LogStart("dropped", "");
  log.LogStart("dungeon", "1");
  log.Log("DungeonStart", "Cave", "");
  const auto data = log.LogStop();
  EXPECT_EQ(data->type, "dungeon");
  EXPECT_EQ(data->logs, Seq<Str>{"DungeonStart/Cave/"});
  EXPECT_EQ(log.GetLogDataList().size(), 1u);
}

TEST(ServerMsgTreeApender, EndsItsWaitWithTheEngine) {
  Tests::EngineTables tables;
  GameEngine engine(0, {std::make_shared<Modules::ServerMsgTreeApender>()});
  engine.AfterInit();
  const auto start = std::chrono::steady_clock::now();
  engine.BeforeExit();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST(GrpcPoolModule, FollowsTheServicesList) {
  LogLines log;
  std::atomic<int> requests = 0;
  std::string path;
  LocalServices::HttpServer server([&](const auto& request) -> LocalServices::HttpServer::Answer {
    switch (requests++) {
      case 0:
        path = request.Path;
        return {200, R"({"GrpcList":["b:1","c:1"]})"};
      case 1:
        return {200, "nonsense"};
      case 2:
        return {500, "{}"};
      case 3:
        return {200, R"({"GrpcList":["a:1","b:1"]})"};
      default:
        return {200, R"({"GrpcList":[]})"};
    }
  });
  GameEngine engine;
  Modules::GrpcPoolModule pool(server.Url(), "World1", true, {.refresh = 0.01, .retry = 0.01});
  pool.OnAdded(engine);
  while (requests < 6) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  EXPECT_EQ(path, "/daemon/grpc/World1");
  EXPECT_EQ(pool.GrpcList(), (std::vector<std::string>{"a:1", "b:1"}));
  EXPECT_EQ(log.Take(), "E GrpcPoolModule: config server response invalid.\nE GrpcPoolModule: config server response invalid.\n");
}

TEST(FileSystemProvider, ReadsBelowItsRoot) {
  TempFolder folder;
  fs::create_directories("data/ies/sub");
  std::ofstream("data/ies/b.xml") << "text";
  std::ofstream("data/ies/sub/a.xml");
  std::ofstream("data/ies/a.txt");
  Modules::Basic::FileSystemProvider files("data/x/..");
  EXPECT_EQ(files.ReadFile("ies/b.xml"), "text");
  EXPECT_TRUE(files.ReadFile("ies/missing.xml").IsNull());
  const Str root = (folder.path / "data/ies").string();
  EXPECT_EQ(files.GetAbsPath("ies"), root);
  EXPECT_EQ(files.GetFiles("ies", "*.xml"), (Seq<Str>{std::string(root) + "/b.xml", std::string(root) + "/sub/a.xml"}));
  EXPECT_EQ(files.GetFiles("ies", "*.xml", false).size(), 1u);
  EXPECT_THROW(files.GetFiles("missing", "*"), fs::filesystem_error);
}
