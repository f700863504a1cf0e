#include <gtest/gtest.h>
#include <unistd.h>

#include <map>

#include "base/Errors.h"
#include "base/Format.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Wait.h"
#include "frontend/assets/Downloader.h"

namespace {

using namespace engine;

// Answers in the next frame, with what the map has; each fault spoils one answer, each break ends one in the middle.
struct Server final : IDownloadMethod {
  std::map<Str, Str> files;
  std::map<Str, int32_t> faults, breaks;
  int32_t asked = 0, most = 0, now = 0;

  static Routine<Wait> Answer(Server* self, Ref<DownloadTextRequest> request) {
    self->most = std::max(self->most, ++self->now);
    ++self->asked;
    auto wait = Wait::Frame();
    co_yield wait;
    --self->now;
    const std::string_view file = self->files[request->resource], rest = file.substr(request->bytes.size());
    const bool isBroken = self->breaks[request->resource]-- > 0;
    if (isBroken) request->error = "broken off";
    request->bytes = file.substr(0, file.size() - (isBroken ? rest.size() - rest.size() / 2 : 0));
    if (self->faults[request->resource]-- > 0) request->bytes = "spoilt";
    request->isDone = true;
  }
  Routine<Wait> Download(const Ref<DownloadTextRequest>& request) override { return Answer(this, request); }
  void Cleanup() override {}
};

struct DownloaderTest : testing::Test {
  const Str before = std::exchange(Application::SavedPath, Str(testing::TempDir() + "device" + std::to_string(getpid())));
  Server server;
  AssetBundleDownloader& downloader = GameObject::Create("downloader").AddComponent<AssetBundleDownloader>();
  std::vector<AssetDownloadInfo> list;

  DownloaderTest() { downloader.Method = &server; }
  ~DownloaderTest() override {
    downloader.Object().Destroy();
    Files::Delete(Application::SavedPath);
    Application::SavedPath = before;
  }
  void Offer(const Str& name, const Str& text, uint32_t version) {
    server.files[name] = text;
    list.push_back({name, version, Files::Crc32(text), text.view().size()});
  }
  void Run(int32_t workers = 3) {
    BundleVersions held = ReadSavedList();
    const auto outdated = FindOutdated(list, held);
    server.asked = server.most = 0;
    downloader.Download("", outdated, held, workers);
    for (int frames = 0; frames < 100 && downloader.Status == DownloaderStatus::Started; ++frames) Scene::RunFrame(0.1f);
  }
};

TEST_F(DownloaderTest, FetchesWhatTheDeviceLacks) {
  Files::Write(Format("{0}a/b", BundleFolder()), "a file where a folder has to stand");
  Offer("a/b/c", "deep", 1);
  for (int i = 0; i < 5; ++i) Offer(Format("f{0}", i), Format("text {0}", i), 1);
  server.faults["f2"] = 2;  // the third try succeeds
  Run(5);
  EXPECT_EQ(downloader.Status, DownloaderStatus::Done);
  EXPECT_EQ(server.asked, 8);
  EXPECT_EQ(server.most, 3);
  EXPECT_EQ(downloader.CurrentDownloadedBytes, 4u + 5 * 6);
  EXPECT_EQ(Files::Read(Format("{0}a/b/c", BundleFolder())), "deep");

  list.pop_back();  // the server has it no more
  list[0].Crc = 2;
  Run();
  EXPECT_EQ(server.asked, 1);
  EXPECT_EQ(ReadSavedList().size(), 5u);
}

TEST_F(DownloaderTest, EndsWithTheThirdFailureAndKeepsWhatCame) {
  Offer("good", "text", 1);
  Offer("bad", "text", 1);
  server.faults["bad"] = 3;
  Run(0);
  EXPECT_EQ(downloader.Status, DownloaderStatus::Error);
  EXPECT_EQ(downloader.ErrMsg, "invalid checksum");
  EXPECT_EQ(server.most, 1);
  EXPECT_EQ(ReadSavedList().size(), 1u);
  Run();
  EXPECT_EQ(server.asked, 1);
  EXPECT_EQ(downloader.Status, DownloaderStatus::Done);
}

TEST_F(DownloaderTest, WhatIsDamagedOrLostIsFetchedAnew) {
  for (const char* name : {"whole", "cut", "changed", "lost"}) Offer(name, "12345678", 1);
  Run();
  Files::Write(Format("{0}cut", BundleFolder()), "1234");
  Files::Write(Format("{0}changed", BundleFolder()), "12345679");
  Files::Delete(Format("{0}lost", BundleFolder()));
  Run();
  EXPECT_EQ(server.asked, 3);
  for (const char* name : {"whole", "cut", "changed", "lost"}) EXPECT_EQ(Files::Read(Format("{0}{1}", BundleFolder(), name)), "12345678");
}

TEST_F(DownloaderTest, AFolderMayBecomeABundle) {
  Offer("a/b", "1", 1);
  Run();
  list.clear();
  Offer("a", "2", 1);
  Run();
  EXPECT_EQ(downloader.Status, DownloaderStatus::Done);
  EXPECT_EQ(Files::Read(Format("{0}a", BundleFolder())), "2");
}

TEST_F(DownloaderTest, ListsAreReadAndNamesStayInTheFolder) {
  const auto read = ReadBundleList(R"(<Root><x><Info BundleName="a/b" Version="7" Checksum="4294967295" ByteLength="5000000000"/></x>
      <Info Version="1"/><Info BundleName="../../x"/><Info BundleName="/etc/x"/>
      <Info BundleName="SavedData.xml/x"/></Root>)");
  ASSERT_EQ(read.size(), 1u);
  EXPECT_EQ(read[0].Checksum, 4294967295u);
  EXPECT_EQ(read[0].ByteLength, 5000000000u);
  EXPECT_THROW(ReadBundleList(R"(<Info BundleName="a" Version="new"/>)"), FormatError);
  EXPECT_THROW(ReadBundleList("<Info"), FormatError);
}

}  // namespace
