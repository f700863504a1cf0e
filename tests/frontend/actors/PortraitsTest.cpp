#include <cstdlib>

#include "engine/Assets/StandIns.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Picture.h"
#include "tests/support/ActorScene.h"
#include "tests/support/Tables.h"

using namespace engine;

struct PortraitsTest : Tests::ActorScene {
  Window window{"Test", {64, 36}};
  Tests::Tables tables{
      R"(<idspace id="ActorPresetList"><class ClassId="1" ClassName="Mine" Root="actor/root/mon|slime" Part0="actor/part/mon|slime"/></idspace>)",
      R"(<idspace id="Npc"><class ClassId="1" ClassName="Jelly" ActorPreset="Mine"/></idspace>)"};
};

TEST_F(PortraitsTest, ShowWhoeverTheRowMeans) {
  const auto asset = StandIns::Make(AssetKind::Picture, "ui/icon/mon", "Jelly");
  const Ref<Picture> picture = asset->ToPicture();
  for (int frames = 0; frames < 20 && !picture->IsDrawn; ++frames) Run(.1f);
  const auto at = [&](int x, int y) { return picture->Pixels()[static_cast<size_t>(y * picture->Width() + x)]; };
  const auto green = [](uint32_t pixel) { return static_cast<int>(pixel >> 8 & 255) - static_cast<int>(pixel & 255); };
  EXPECT_EQ(at(2, 2) >> 24, 255u);
  EXPECT_GT(green(at(190, 140)), 60) << "a green slime";
  EXPECT_LT(green(at(128, 4)), 40) << "before its ground";

  // What has a sign of its own keeps it.
  EXPECT_TRUE(StandIns::Make(AssetKind::Picture, "ui/icon/mon", "icon_beast")->ToPicture()->IsByName);
}

// How somebody feels is to be seen on his face, not elsewhere.
TEST_F(PortraitsTest, PeopleLookAsTheyFeel) {
  tables.Add(R"(<idspace id="AssetList_Controller"><category name="anim"><class ClassId="1" ClassName="A"/></category></idspace>)");
  tables.Add(R"(<idspace id="Emotion"><class ClassId="1" ClassName="Startled" Eye="3" Mouth="3"/></idspace>)");
  tables.Add(R"(<idspace id="ActorPresetList"><class ClassId="2" ClassName="Ann" Animator="A" Root="actor/root/npc|villager_f"
                Part0="actor/part/npc|villager_f" Face="actor/attachment/pc/face/face|face_f"/></idspace>)");
  const auto take = [](const char* name, float frame = .1f) {
    const Ref<Picture> picture = StandIns::Make(AssetKind::Picture, "quorra/Ann", name)->ToPicture();
    for (int frames = 0; frames < 20 && !picture->IsDrawn; ++frames) Scene::RunFrame(frame);
    return picture->Pixels();
  };
  // How many pixels differ from the usual ones: all of them, and those below the head.
  const std::vector<uint32_t> usual = take("Ann");
  ASSERT_EQ(usual.size(), 640u * 640u);
  const auto changed = [&](const std::vector<uint32_t>& other) {
    std::pair<int, int> count;
    for (size_t i = 0; i < usual.size(); ++i) {
      const auto red = [i](const auto& pixels) { return static_cast<int>(pixels[i] & 255); };
      if (std::abs(red(usual) - red(other)) >= 60) ++count.first, count.second += i / 640 > 400;
    }
    return count;
  };
  const auto [all, below] = changed(take("Ann@Startled"));
  EXPECT_GT(all, 1000);
  EXPECT_LT(below, 100);
  for (const float frame : {.02f, .15f, .3f, .6f}) EXPECT_LT(changed(take("Ann", frame)).first, 100) << "blinks in frames of " << frame;
}
