// Pictures in widgets, and those of the speakers.
#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "engine/Ui/Widget.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/assets/QuorraResourceManager.h"
#include "frontend/assets/UITextureManager.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

namespace {

using namespace engine;

struct PicturesTest : testing::Test {
  Tests::MainScene main;
  GameObject& parent = GameObject::Create("parent", &Root::Window());
  Texture &one = GameObject::Create("one", &parent).AddComponent<Texture>(),
          &two = GameObject::Create("two", &parent).AddComponent<Texture>();

  ~PicturesTest() override { parent.Destroy(); }
  static bool IsLoaded(const char* bundle) { return UITextureManager::Ins()->IsLoaded(bundle); }
};

TEST_F(PicturesTest, ComeOnceForAllAndStayAMinuteLonger) {
  SetTpIcon(&one);
  SetTpIcon(&two);
  EXPECT_FALSE(one.Picture());
  main.Run(0.1f);
  ASSERT_TRUE(one.Picture());
  EXPECT_EQ(one.Picture().get(), two.Picture().get());
  EXPECT_EQ(one.Name, "ic_mo_TP");

  const char* bundle = "ui/icon/goods/ic_mo_tp";
  two.Object().Destroy();
  main.Run(70);
  EXPECT_TRUE(IsLoaded(bundle));  // one shows it still
  parent.Active(false);
  EXPECT_FALSE(one.Picture());
  main.Run(50);
  parent.Active(true);
  main.Run(70);
  EXPECT_TRUE(one.Picture());
  EXPECT_TRUE(IsLoaded(bundle));
  parent.Active(false);
  main.Run(61);
  EXPECT_FALSE(IsLoaded(bundle));
  EXPECT_TRUE(IsLoaded("ui/inprefab/window_worldmap"));  // never goes
}

TEST_F(PicturesTest, OnlyTheNewestIsShown) {
  RequestTexture("a", "old", &one);
  RequestTexture("b", "new", &one);
  main.Run(0.2f);
  EXPECT_EQ(one.Name, "new");
  main.Run(62);
  EXPECT_FALSE(IsLoaded("a/old"));
  EXPECT_TRUE(IsLoaded("b/new"));
}

TEST_F(PicturesTest, ItemsLookByJobAndGender) {
  Tests::Tables tables{
      R"(<idspace id="Job"><category name="Cleric"><class ClassId="1" ClassName="Cleric1" Icon="cleric" TexturePath="jobs"/>
                            <class ClassId="2" ClassName="Priest"/></category></idspace>)"};
  EXPECT_EQ(FillIconName("{job}_{gender}_hat{x}", "Priest", 2), "cleric_f_hat");
  EXPECT_EQ(FillIconName("hat", "Priest", 1), "hat");
  SetBaseJobIcon(&one, 2);
  SetDungeonKeyIcon("Unknown", &two);
  main.Run(0.1f);
  EXPECT_EQ(one.Name, "cleric");
  EXPECT_EQ(two.Name, "ickey_memory");
}

TEST_F(PicturesTest, FiguresAreKeptForTenSeconds) {
  using State = QuorraResourceManager::State;
  QuorraResourceManager& figures = QuorraResourceManager::instance();
  figures.Clear();  // of other tests
  QuorraResourceManager::Instance first, second;
  EXPECT_EQ(figures.GetQuorraFromAssetBundle("npc/ann", parent, first), State::Loading);
  EXPECT_EQ(figures.GetQuorraFromAssetBundle("", parent, second), State::NotFound);
  main.Run(0.1f);
  EXPECT_EQ(figures.GetQuorraFromAssetBundle("npc/ann", parent, first), State::Completed);
  EXPECT_EQ(figures.GetQuorraFromAssetBundle("npc/ann", parent, second), State::Completed);
  EXPECT_EQ(first->GetComponent<Texture>()->Picture()->Name, "ann");
  figures.ReturnQuorraFromAssetBundle("npc/ann", first);
  EXPECT_FALSE(first);
  main.Run(11);
  EXPECT_EQ(figures.FromAssetBundleCount(), 1u);
  figures.ReturnQuorraFromAssetBundle("npc/ann", second);
  main.Run(9);
  EXPECT_EQ(figures.GetQuorraFromAssetBundle("npc/ann", parent, first), State::Completed);
  figures.ReturnQuorraFromAssetBundle("npc/ann", first);
  main.Run(11);
  EXPECT_EQ(figures.FromAssetBundleCount(), 0u);
}

}  // namespace
