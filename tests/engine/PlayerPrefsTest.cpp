#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/Log.h"
#include "engine/PlayerPrefs.h"

namespace engine {

TEST(PlayerPrefs, StayOnDiskOnceSaved) {
  const std::filesystem::path folder = testing::TempDir() + "prefs" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  const std::string file = folder / "prefs.json";

  PlayerPrefs::Open(file);
  PlayerPrefs::SetInt("level", -7);
  PlayerPrefs::SetFloat("volume", 0.1f);
  PlayerPrefs::SetString("name", "새 \"이름\"");
  PlayerPrefs::Open(file);
  EXPECT_FALSE(PlayerPrefs::HasKey("level"));

  PlayerPrefs::SetInt("level", -7);
  PlayerPrefs::SetFloat("volume", 0.1f);
  PlayerPrefs::SetString("name", "새 \"이름\"");
  PlayerPrefs::SetInt("gone", 1);
  PlayerPrefs::DeleteKey("gone");
  EXPECT_TRUE(PlayerPrefs::Save());
  PlayerPrefs::Open(file);
  EXPECT_EQ(PlayerPrefs::GetInt("level", 1), -7);
  EXPECT_EQ(PlayerPrefs::GetFloat("volume"), 0.1f);
  EXPECT_EQ(PlayerPrefs::GetString("name"), "새 \"이름\"");
  EXPECT_EQ(PlayerPrefs::GetInt("name", 3), 3);
  EXPECT_FALSE(PlayerPrefs::HasKey("gone"));

  // A broken file is kept under another name, so that it can be mended.
  std::string log;
  Log::Sink([&](Log::Severity, std::string_view text) { log += text; });
  std::ofstream(file) << "{\"Ints\":";
  PlayerPrefs::Open(file);
  EXPECT_TRUE(PlayerPrefs::Save());
  Log::Sink(nullptr);
  EXPECT_NE(log, "");
  EXPECT_TRUE(std::filesystem::exists(file + ".bad"));
  PlayerPrefs::Open("");
  std::filesystem::remove_all(folder);
}

}  // namespace engine
