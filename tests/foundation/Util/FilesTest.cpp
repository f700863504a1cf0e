/*
 * Writes real files into a temporary folder and checks which names a watcher hands to its
 * callback, then parses version texts and converts text to a stream and back. The watcher tests
 * drive time by hand through OnUpdate and collect the names in one string, so each expectation
 * depends on all updates before it.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "foundation/Util/FileSystemWatcherGroup.h"
#include "foundation/Util/StreamUtil.h"
#include "foundation/Util/VersionHelper.h"

namespace fs = std::filesystem;

namespace {

class Watcher : public testing::Test {
 protected:
  Watcher() {
    fs::create_directories(folder / "sub");
    group.ResolveAction = [this](std::string_view path) { seen += fs::path(path).filename().string() + " "; };
    const Str folders[] = {folder.string()};
    group.Init(folders, "*.xml", true);
  }
  ~Watcher() override { fs::remove_all(folder); }
  void Write(const char* name) { std::ofstream(folder / name) << "x"; }

  // The process number keeps test processes that run at once out of each other's folder.
  const fs::path folder = fs::temp_directory_path() / ("watcher" + std::to_string(getpid()));
  Util::FileSystemWatcherGroup group;
  std::string seen;
};

TEST_F(Watcher, HandsOverOneChangedFileAtATime) {
  Write("a.xml");
  Write("a.xml");
  Write("a.txt");
  Write("sub/b.xml");
  // One step of 0.06 is too short, two make 0.12 and release a single file. The double write of
  // a.xml counts once, and b.xml has to wait for the next interval.
  group.OnUpdate(0.06);
  EXPECT_EQ(seen, "");
  group.OnUpdate(0.06);
  EXPECT_EQ(seen, "a.xml ");
  // Made before the update, while its file comes after it, so c.xml is seen only if new folders
  // are watched too.
  fs::create_directory(folder / "new");
  group.OnUpdate(0.1);
  EXPECT_EQ(seen, "a.xml b.xml ");
  Write("new/c.xml");
  group.OnUpdate(1);
  EXPECT_EQ(seen, "a.xml b.xml c.xml ");
}

TEST_F(Watcher, WaitsForOpenFilesAndForgetsDeletedOnes) {
  Write("a.xml");
  Write("b.xml");
  {
    // While this stream is open even b.xml, which is closed, is held back.
    std::ofstream writer(folder / "a.xml", std::ios::app);
    group.OnUpdate(1);
    EXPECT_EQ(seen, "");
  }
  group.ResolveAction = [&](std::string_view) { throw std::runtime_error("unreadable"); };
  // No more time is needed, as the second passed above still counts.
  EXPECT_THROW(group.OnUpdate(0), std::runtime_error);
  fs::remove(folder / "a.xml");
  group.ResolveAction = [this](std::string_view path) { seen += fs::path(path).filename().string(); };
  group.OnUpdate(0);
  EXPECT_EQ(seen, "b.xml");
}

TEST(VersionHelper, ReadsTwoToFourNumbers) {
  Util::Version version;
  EXPECT_TRUE(Util::VersionHelper::TryParse(" 1.+2", version));
  EXPECT_EQ(version, (Util::Version{1, 2}));
  EXPECT_TRUE(Util::VersionHelper::TryParse("1.2.3.4", version));
  EXPECT_EQ(version, (Util::Version{1, 2, 3, 4}));
  // Too few or too many numbers, empty parts, a minus sign, letters and a number beyond 32 bits
  // all fail and reset the result.
  for (const char* text : {"", "1", "1.", "1..2", "1.-2", "1.x", "1.2.3.4.5", "1.99999999999"}) {
    EXPECT_FALSE(Util::VersionHelper::TryParse(text, version)) << text;
    EXPECT_EQ(version, Util::Version());
  }
}

TEST(StreamUtil, TextThereAndBack) {
  auto stream = Util::StreamUtil::StringToStream("\xEF\xBB\xBF가\nb");
  // Moves the read position on; the full text below shows that reading starts over from the
  // beginning and that the byte order mark is dropped.
  stream.get();
  EXPECT_EQ(Util::StreamUtil::StreamToText(stream), "가\nb");
}

}  // namespace
