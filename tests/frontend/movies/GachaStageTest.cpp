// What loot boxes' scenes are made of: sequences, places and the camera.
#include <gtest/gtest.h>

#include "base/Format.h"
#include "engine/Curves.h"
#include "engine/Device/Screen.h"
#include "frontend/movies/GachaStage.h"
#include "frontend/movies/SequencePlayer.h"

using namespace engine;

namespace {

struct Host {
  std::string Told;
  void Light(float seconds, float strength) { Told += Format("Light {0} {1}, ", seconds, strength); }
  void Dark() { Told += "Dark, "; }
  void Sound() { Told += "Sound, "; }
  void Fails() { throw std::runtime_error("broken"); }
  HANDLERS(Light, Sound, Fails)
};

struct SequencesTest : testing::Test {
  SequencePlayer& player = GameObject::Create("Sequences").AddComponent<SequencePlayer>();
  Host host;

  SequencesTest() {
    host.handlers(player);
    player.Handler("Light", &host, &Host::Dark, true);
  }
  ~SequencesTest() override { Scene::Clear(); }
  // What was told in a frame of half a second.
  std::string Frame() {
    Scene::RunFrame(.5f);
    return std::exchange(host.Told, "");
  }
  Func<void()> Tell(const char* what) {
    return [this, what] { host.Told += what; };
  }
};

TEST_F(SequencesTest, EventsBeginAndEndInTheirTime) {
  player.Add("Show", "Sound@1 Light(0.5)@0-1 Fails@0.5 Unknown Light@1.5-1.5");
  EXPECT_TRUE(player.PlaySequence("Show", Tell("end")));
  EXPECT_EQ(host.Told, "");
  EXPECT_EQ(Frame(), "Light 1 0.5, ");
  player.Pause();
  EXPECT_EQ(Frame(), "");
  player.Resume();
  EXPECT_EQ(Frame(), "Sound, Dark, ");
  EXPECT_EQ(Frame(), "Light 0 0, Dark, end");
  EXPECT_TRUE(player.IsPlayingSequence("Show"));
  EXPECT_EQ(Frame(), "");
  EXPECT_FALSE(player.IsPlayingSequence("Show"));
  EXPECT_FALSE(player.PlaySequence("Nothing"));
}

TEST_F(SequencesTest, WhoWaitsHearsOfEachEndOnce) {
  player.Add("Show", "Sound Sound@1");
  player.PlaySequence("Show", Tell("first"));
  Frame();
  player.PlaySequence("Show", Tell("second"));
  EXPECT_EQ(Frame(), "firstSound, ");
  player.ForceStopSequence("Show");
  player.ForceStopSequence("Show");
  EXPECT_EQ(Frame(), "second");
  player.PlaySequence("Show", Tell("third"));
  player.AbortSequence("Show");
  EXPECT_EQ(Frame(), "");
}

TEST_F(SequencesTest, AnEndMayPlayItAgainOrCloseThePlayer) {
  player.Add("Show", "Sound");
  player.Add("Other", "Sound@0.5");
  int rounds = 0;
  const Func<void()> again = [&] {
    if (++rounds == 3) return player.Close();
    player.PlaySequence("Show", [&] { ++rounds, player.Close(); });
  };
  player.PlaySequence("Other", Tell("other"));
  player.PlaySequence("Show", again);
  EXPECT_EQ(Frame(), "Sound, Sound, other");
  EXPECT_EQ(Frame(), "Sound, ");
  EXPECT_EQ(rounds, 2);
  EXPECT_EQ(Frame(), "");
}

TEST(GachaCameraTest, SeesAsMuchInNarrowWindows) {
  GachaCamera& camera = GameObject::Create("Camera").AddComponent<GachaCamera>();
  camera.UpdateView("Nowhere", 0);
  EXPECT_EQ(camera.GetView().fov, 60);
  struct {
    float Width, Size;
  } constexpr kWindows[] = {{1280, 2.5f}, {960, 10 / 3.f}, {1680, 2.5f}};
  const Vector2 before = Screen::Size();
  for (const auto& window : kWindows) {
    Screen::Size({window.Width, 720});
    camera.ApplyAspect();
    EXPECT_NEAR(camera.Eye->FlatSize, window.Size, 1e-4f) << window.Width;
  }
  Screen::Size(before);
  Scene::Clear();
}

TEST(GachaGradesTest, FollowTheTables) {
  using namespace Gacha;
  const Grade grades[] = {Grade::R, Grade::R, Grade::R, Grade::SR, Grade::SR, Grade::SSR, Grade::UR, Grade::UR};
  for (int32_t i = 0; i < 8; ++i) EXPECT_EQ(GachaUtil::ConvertGrade(i), grades[i]) << i;
  const VarezazGrade balls[] = {VarezazGrade::C, VarezazGrade::S, VarezazGrade::A, VarezazGrade::B, VarezazGrade::C, VarezazGrade::C};
  for (int32_t i = 0; i < 6; ++i) EXPECT_EQ(GachaUtil::ConvertVarezazGrade(i), balls[i]) << i;
}

}  // namespace
