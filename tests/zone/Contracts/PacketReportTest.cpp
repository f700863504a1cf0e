#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "zone/Contracts/PacketReport.h"

using namespace ZoneServerLib::Contracts;
namespace fs = std::filesystem;

TEST(PacketReport, ListsPacketsOnceForEachState) {
  NormalReport report;
  report.Report(ClientState::Loading, "PKS_CZ_MOVE");
  report.Report(ClientState::Completed, "PKS_CZ_MOVE");
  report.Report(ClientState::Loading, "PKS_CZ_MOVE");
  ASSERT_EQ(report.History().size(), 1u);
  EXPECT_EQ(report.History()[0], "Loading\n\tPKS_CZ_MOVE\n-------------\nCompleted\n\tPKS_CZ_MOVE\n-------------\n");
  EXPECT_TRUE(PacketReport::StateHistory().empty());
}

TEST(PacketReport, DumpsEveryTenSeconds) {
  const fs::path before = fs::current_path(), folder = fs::temp_directory_path() / ("report" + std::to_string(getpid()));
  fs::create_directories(folder);
  fs::current_path(folder);
  HeldClock clock(DateTime(2024, 1, 1));
  DumpReport report;
  clock.Advance(TimeSpan(0, 0, 10));
  report.Report(ClientState::Loading, "A");
  EXPECT_FALSE(fs::exists("report.txt"));
  clock.Advance(TimeSpan(0, 0, 1));
  report.Report(ClientState::Loading, "B");
  std::stringstream text;
  text << std::ifstream("report.txt").rdbuf();
  EXPECT_EQ(text.str(), "Loading : \nA\nB\n----------------------------\nA : \nLoading\nB : \nLoading\n");
  fs::current_path(before);
  fs::remove_all(folder);
}
