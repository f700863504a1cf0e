#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "base/Json.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"

using namespace ChromeProfileAspect;
namespace fs = std::filesystem;

namespace {

struct TraceEvent {
  int32_t pid = 0, tid = 0;
  Str ph, name;
  int64_t ts = 0, dur = 0;
  Dict<Str, Str> args;
  FIELDS(pid, tid, ph, name, ts, dur, args)
};
struct Trace {
  Seq<TraceEvent> traceEvents;
  FIELDS(traceEvents)
};

TEST(Profiler, WritesWhatWasCollectedSinceTheLastFile) {
  const fs::path folder = fs::temp_directory_path() / ("traces" + std::to_string(getpid()));
  ChromeProfileManager::OutputPath = folder.string();
  const auto save = [&](const char* name) {
    EXPECT_TRUE(ChromeProfileManager::SaveToFile(name));
    std::ifstream file(folder / name);
    Trace trace;
    Json::Decode(std::string(std::istreambuf_iterator<char>(file), {}), trace);
    return trace.traceEvents;
  };

  ChromeProfileManager::Collect("off", 1, 2, "", "");
  EXPECT_EQ(save("a.json").size(), 1u);  // the empty one that closes the list

  ChromeProfileManager::Enabled(true);
  ChromeProfileManager::Collect("Zone.Maps.FieldMap", "Update", 5, 3, "map", "the \"gate\"");
  std::thread([] { const ChromeProfileAttribute profile("FieldMap", "Remove"); }).join();
  ChromeProfileManager::Enabled(false);
  EXPECT_FALSE(ChromeProfileManager::SaveToFile("a.json"));
  const auto events = save("b.json");
  ASSERT_EQ(events.size(), 3u);
  EXPECT_EQ(events[0].name, "FieldMap.Update");
  EXPECT_EQ(events[0].ph, "X");
  EXPECT_EQ(events[0].dur, -2);
  EXPECT_EQ(events[0].args["map"], "the \"gate\"");
  EXPECT_EQ(events[0].pid, getpid());
  EXPECT_EQ(events[1].name, "FieldMap.Remove");
  EXPECT_NE(events[1].tid, events[0].tid);
  EXPECT_EQ(save("c.json").size(), 1u);
  ChromeProfileManager::OutputPath = "";
  fs::remove_all(folder);
}

}  // namespace
