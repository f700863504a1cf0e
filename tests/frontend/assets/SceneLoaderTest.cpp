#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Text.h"
#include "engine/Assets/Scenes.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

namespace {

using namespace WrappedSceneManager;
using ClientLib::ServerMode;

TEST(SceneLoader, KeepsWhatBothModesNeed) {
  const Tests::Tables tables{R"(<idspace id="SceneData">
      <class ClassId="1" ClassName="a" ServerMode="none" SceneName="X" Cached="False"/><class ClassId="2" ClassName="b" ServerMode="NONE" SceneName="Y" Cached="True"/>
      <class ClassId="3" ClassName="c" ServerMode="NONE" SceneName="Z" Cached="False"/><class ClassId="4" ClassName="d" ServerMode="ZONE" SceneName="X" Cached="false"/>
      <class ClassId="5" ClassName="e" ServerMode="ZONE" SceneName="W" AssetBundleName="scenes/w" Cached="False"/>
      <class ClassId="6" ClassName="f" ServerMode="SEA" SceneName="V"/></idspace>)"};
  Tests::MainScene main;
  const auto loaded = [] { return Join(" ", engine::Scenes::Loaded()); };
  const auto change = [&] {
    float before = 0;
    for (int frames = 0; IsLoading() && frames < 50; ++frames) {
      main.Run(0.1f);
      EXPECT_GE(Progress(), before);
      before = Progress();
    }
    EXPECT_EQ(Progress(), 1);
  };
  GenerateSceneList();
  LoadSceneByServerMode(ServerMode::NONE);
  change();
  LoadSceneByServerMode(ServerMode::ZONE);
  LoadSceneByServerMode(ServerMode::NONE);  // on second thoughts
  change();
  EXPECT_EQ(loaded(), "Main X Y Z");

  const SceneData cave{"Cave", "scenes/cave"}, sea{"Sea", "scenes/sea"};
  Ref<Load> map;
  LoadSceneByServerMode(ServerMode::ZONE, &cave, {{"light", "maps", AssetKind::Picture, [&](const auto& load) { map = load; }}});
  change();
  EXPECT_EQ(loaded(), "Main X Y W Cave");
  EXPECT_TRUE(map->GetAsset());
  EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded("scenes/cave"));

  LoadSceneByServerMode(ServerMode::ZONE, &sea);
  main.Run(0.2f);
  EXPECT_THROW(LoadSceneByServerMode(ServerMode::ZONE_ENTERING), InvalidOperationError);
  RestartGame_LoginScene();  // while the sea is on its way
  change();
  EXPECT_EQ(loaded(), "Main X Y Z");
  EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("scenes/cave"));
  EXPECT_FALSE(LoadSceneAsync("X"));
  EXPECT_FALSE(UnloadScene("Sea"));
  for (const char* scene : {"X", "Y", "Z"}) UnloadScene(scene);
  main.Run(0.1f);
}

}  // namespace
