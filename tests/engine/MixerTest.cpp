#include <gtest/gtest.h>

#include <cmath>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "engine/Sound/Mixer.h"
#include "engine/Sound/Output.h"

namespace engine {

struct MixerTest : testing::Test {
  const SoundEvent coins{"event:/se/coins", "bus:/se", 1};

  ~MixerTest() override {
    Mixer::StopAll();
    Mixer::ForgetHistory();
    Scene::Clear();
  }
};

TEST_F(MixerTest, SoundsEndInTheTimeOfTheFrames) {
  GameObject& purse = GameObject::Create("purse");
  purse.Position({1, 2, 3});
  const int32_t one = Mixer::Play(coins, {.On = &purse, .Volume = 0.5f}), two = Mixer::Play(coins);
  EXPECT_EQ(two, one + 1);
  Mixer::Step(0.9f);
  EXPECT_TRUE(Mixer::IsPlaying(one));
  EXPECT_EQ(Mixer::Milliseconds(one), 900);
  Mixer::Milliseconds(two, 0);
  Mixer::Step(0.1f);
  EXPECT_FALSE(Mixer::IsPlaying(one));
  EXPECT_TRUE(Mixer::IsPlaying(two));
  Mixer::Stop(two);  // it fades, but nobody can do anything with it any more
  EXPECT_FALSE(Mixer::IsPlaying(two));
  EXPECT_FALSE(Mixer::Parameter(two, "Volume", 1));

  ASSERT_EQ(Mixer::History().size(), 2u);
  EXPECT_EQ(Mixer::History()[0].Name, "coins");
  EXPECT_EQ(Mixer::History()[0].Place, (Vector3{1, 2, 3}));
}

// Renders the game's own sounds, without a device.
TEST(Output, MixesWhatIsToBeHeard) {
  using sound::Role;
  sound::Output output(sound::Sounds::OfGame());
  const auto play = [&](std::vector<sound::Heard> all, float seconds) {
    output.Play(all);
    output.Wait();
    std::vector<float> samples(static_cast<size_t>(seconds * sound::kRate) * 2);
    output.Mix(samples);
    float left = 0, right = 0;
    for (size_t i = 0; i < samples.size(); i += 2)
      left = std::max(left, std::abs(samples[i])), right = std::max(right, std::abs(samples[i + 1]));
    return std::pair(left, right);
  };
  const sound::Heard coins{1, "coins", Role::Effect, false, 1, 0.5f, 0, 0}, town{2, "town", Role::Music, true, 0.5f, 0.5f, 0, 0},
      unknown{3, "no such file xyz", Role::Effect, false, 1, 1, 0, 0};
  const auto [left, right] = play({coins}, 0.2f);
  EXPECT_GT(left, 0.05f);
  EXPECT_NEAR(right, left / 2, 0.001f);
  EXPECT_GT(play({unknown}, 0.2f).first, 0.01f);
  EXPECT_GT(play({town}, 1).first, 0.01f);
  EXPECT_GT(play({{4, "ann_hello", Role::Voice, false, 1, 1, 0, 0}}, 0.2f).first, 0.01f);
  play({}, 0.05f);  // fades within one round
  EXPECT_EQ(play({}, 0.1f).first, 0);
  // However many there are, nothing is cut off.
  std::vector<sound::Heard> many;
  for (int32_t i = 10; i < 60; ++i) many.push_back({i, "coins", Role::Effect, false, 1, 1, 0, 0});
  EXPECT_LE(play(many, 0.3f).first, 1);
}

}  // namespace engine
