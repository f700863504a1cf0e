#include <gtest/gtest.h>
#include <unistd.h>

#include <utility>

#include "engine/Assets/StandIns.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "frontend/assets/AssetBundleManager.h"
#include "tests/support/EmptyScene.h"

namespace {

using namespace engine;

struct AssetBundleManagerTest : testing::Test {
  const Str folder = testing::TempDir() + "bundles" + std::to_string(getpid());
  const bool standIns = std::exchange(StandIns::AreOn, false);
  std::string errors;

  AssetBundleManagerTest() {
    Tests::EmptyScene();
    Log::Sink([this](Log::Severity severity, std::string_view text) {
      if (severity == Log::Severity::Error) errors += std::string(text) + '\n';
    });
    // a needs b and c, b needs c.
    Write("Linux/AssetBundleManifest.txt", R"({"Dependencies": {"a": ["b"], "b": ["c"]}, "Variants": ["sky.low", "sky.hd"]})");
    for (const char* name : {"a/x.txt", "a/y.txt", "b/x.txt", "c/x.txt", "sky.low/x.txt", "sky.hd/x.txt"}) Write(name, name);
    AssetBundleManager::BaseDownloadingURL(folder);
    const auto load = AssetBundleManager::Initialize();
    Scene::RunFrame(0);
    EXPECT_TRUE(load->IsDone());
  }
  ~AssetBundleManagerTest() override {
    AssetBundleManager::Clear();
    Log::Sink(nullptr);
    StandIns::AreOn = standIns;
    Files::Delete(folder);
  }
  void Write(const char* name, const char* text) { Files::Write(std::string(folder) + "/" + name, text); }
  static Str Loaded() {
    std::string all;
    for (const Str& name : AssetBundleManager::LoadedAssetBundles()) all += std::string(name) + ' ';
    return all;
  }
};

TEST_F(AssetBundleManagerTest, CountsWhoNeedsABundle) {
  const auto one = AssetBundleManager::LoadAssetAsync("a", "x", AssetKind::Text),
             two = AssetBundleManager::LoadAssetAsync("a", "y", AssetKind::Text);
  EXPECT_FALSE(one->IsDone());
  EXPECT_FALSE(AssetBundleManager::LoadAssetAsync("b", "", AssetKind::Text));
  Scene::RunFrame(0);
  EXPECT_EQ(one->GetAsset()->Bytes, "a/x.txt");
  EXPECT_EQ(two->GetAsset()->Bytes, "a/y.txt");
  EXPECT_EQ(Loaded(), "Linux a b c ");
  AssetBundleManager::UnloadAssetBundle("a");
  EXPECT_EQ(Loaded(), "Linux a b c ");
  AssetBundleManager::UnloadAssetBundle("a");
  EXPECT_EQ(Loaded(), "Linux ");

  AssetBundleManager::LoadAssetAsync("a", "x", AssetKind::Text);
  AssetBundleManager::LoadAssetAsync("b", "x", AssetKind::Text);
  Scene::RunFrame(0);
  AssetBundleManager::UnloadAssetBundle("a", true);
  EXPECT_EQ(Loaded(), "Linux b c ");
}

TEST_F(AssetBundleManagerTest, WhatIsUnloadedBeforeItCameGoesWhenItComes) {
  const auto load = AssetBundleManager::LoadAssetAsync("a", "x", AssetKind::Text);
  AssetBundleManager::UnloadAssetBundle("a");
  Scene::RunFrame(0);
  Scene::RunFrame(0);
  EXPECT_EQ(Loaded(), "Linux ");
  EXPECT_TRUE(load->IsDone());
}

TEST_F(AssetBundleManagerTest, FailuresStayUntilAllIsCleared) {
  for (int i = 0; i < 2; ++i) {
    const auto load = AssetBundleManager::LoadAssetAsync("none", "x", AssetKind::Text);
    Scene::RunFrame(0);
    EXPECT_TRUE(load->IsDone());
    EXPECT_FALSE(load->GetAsset());
    EXPECT_TRUE(AssetBundleManager::IsFailedLoadAssetBundle("none"));
    EXPECT_NE(std::exchange(errors, "").find("Failed downloading bundle none from"), std::string::npos);
    Write("none/x.txt", "late");
  }
  const auto waiting = AssetBundleManager::LoadAssetAsync("a", "x", AssetKind::Text);
  AssetBundleManager::Clear();
  EXPECT_TRUE(waiting->IsDone());
  EXPECT_FALSE(AssetBundleManager::IsReady());
  EXPECT_TRUE(AssetBundleManager::LoadAssetAsync("a", "x", AssetKind::Text)->IsDone());  // nobody waits for ever
  EXPECT_NE(std::exchange(errors, ""), "");
  AssetBundleManager::Initialize();
  Scene::RunFrame(0);
  const auto again = AssetBundleManager::LoadAssetAsync("none", "x", AssetKind::Text);
  Scene::RunFrame(0);
  EXPECT_TRUE(again->GetAsset());
}

TEST_F(AssetBundleManagerTest, TakesTheBestVariant) {
  AssetBundleManager::ActiveVariants({"hd", "low"});
  const auto load = AssetBundleManager::LoadAssetAsync("sky", "x", AssetKind::Text);
  Scene::RunFrame(0);
  EXPECT_EQ(load->GetAsset()->Bytes, "sky.hd/x.txt");
  AssetBundleManager::ActiveVariants({});
}

TEST_F(AssetBundleManagerTest, FilesAreThereAtOnce) {
  EXPECT_TRUE(AssetBundleManager::LoadAssetBundleFromFile("c")->Get("x", AssetKind::Text));
  EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded("c"));
  EXPECT_FALSE(AssetBundleManager::LoadAssetBundleFromFile("none"));
  EXPECT_EQ(errors, "[AssetBundleManager] LoadAssetBundle. FileNotFound - none\n");
}

}  // namespace
