// Effects of the scene: their pool, how long they stay, what they sound like.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Format.h"
#include "engine/Assets/StandIns.h"
#include "engine/Drawing/Particles.h"
#include "engine/Sound/Mixer.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/sound/EffectSound.h"
#include "frontend/tools/EffectStudio.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

using EffectSystem::Create, EffectSystem::Return, EffectSystem::StateOf;
using engine::GameObject, engine::Live, engine::Vector3;

namespace {

struct EffectsTest : testing::Test {
  Tests::Tables tables{R"(<idspace id="EffectSound"><category name="fire">
    <class Time="0" Sound="fire" Volume="1"/>
    <class Time="0.35" Sound="hit" Volume="0.5" Loop="3" Interval="0.4"/>
    <class Time="0.5" Sound="ice" Volume="1" Loop="5" Interval="0"/>
    <class Time="0.6" Sound="wind" Volume="1" Loop="0" Interval="1"/></category></idspace>)"};
  Tests::MainScene main;

  EffectsTest() { EffectSystem::Clear(1000); }  // what a whole game has loaded
  ~EffectsTest() override {
    EffectSystem::Clear(1000);
    engine::Scene::Clear();
  }
  void Load(const Str& name, int32_t priority = 0) {
    EffectSystem::Reserve(name, priority);
    for (int frames = 0; EffectSystem::IsReserveLoading() && frames < 10; ++frames) engine::Scene::RunFrame(0);
    ASSERT_EQ(StateOf(name), LoadState::Completed);
  }
};

TEST_F(EffectsTest, ComeOnceTheirPresetIsThere) {
  EXPECT_FALSE(Create("None", {}));
  EXPECT_EQ(StateOf("None"), LoadState::NotFound);
  EXPECT_FALSE(Create("fire", {}));
  EXPECT_EQ(StateOf("fire"), LoadState::Waiting);
  for (int frames = 0; frames < 5; ++frames) engine::Scene::RunFrame(0);
  const auto fire = Create("fire", {.Position = {1, 2, 3}, .Layer = 10});
  ASSERT_TRUE(fire);
  EXPECT_TRUE(fire->IsPlaying());
  EXPECT_EQ(fire->go->Position(), (Vector3{1, 2, 3}));
  EXPECT_EQ(fire->go->Layer, 10);

  EXPECT_FALSE(Create("nowhere|fire|2|3", {}));  // the whole key names it
  engine::StandIns::AreOn = false;
  EXPECT_FALSE(Create("lost", {}));
  for (int frames = 0; frames < 5; ++frames) engine::Scene::RunFrame(0);
  engine::StandIns::AreOn = true;
  EXPECT_EQ(StateOf("lost"), LoadState::NotFound);
  EXPECT_FALSE(Create("lost", {}));
}

// The user of an effect that ended may still hold it when another user has got it.
TEST_F(EffectsTest, BelongToTheirLastUserAlone) {
  Load("hit");
  const auto first = Create("hit", {});
  const Live<GameObject> object = first->go;
  main.Run(1);
  EXPECT_FALSE(first->IsPlaying());
  const auto second = Create("hit", {});
  EXPECT_EQ(second->go.get(), object.get());
  EXPECT_FALSE(first->go);
  Return(first, true);
  EffectSystem::AttachToTarget(*first, {.Position = {9, 9, 9}});
  EXPECT_TRUE(second->IsPlaying());
  EXPECT_EQ(object->Position(), Vector3{});

  second->reusable = false;
  main.Run(1);
  const auto third = Create("hit", {}), flat = Create("hit", {.Is2D = true});
  EXPECT_NE(third->go.get(), object.get());
  Return(second), Return(second);
  Return(third, true);
  EXPECT_EQ(Create("hit", {})->go.get(), object.get());  // the oldest one
  EXPECT_NE(Create("hit", {})->go.get(), flat->go.get());
}

TEST_F(EffectsTest, AreForgottenWhenNobodyNeedsThem) {
  Load("hit"), Load("fire", 100);
  const auto kept = Create("hit", {}), hit = Create("hit", {});
  kept->reusable = false;
  const Live<GameObject> idle = hit->go;
  Return(hit, true);
  main.Run(29.9f);
  EXPECT_TRUE(idle);
  main.Run(.3f);
  EXPECT_FALSE(idle);
  EXPECT_TRUE(kept->go);

  const auto fire = Create("fire", {});
  EffectSystem::Clear();
  EXPECT_FALSE(kept->go);
  EXPECT_FALSE(fire->go);
  Return(fire);
  EXPECT_EQ(StateOf("hit"), LoadState::Nothing);
  EXPECT_EQ(StateOf("fire"), LoadState::Completed);
}

TEST_F(EffectsTest, GoAlongWithTheirTarget) {
  Load("fire");
  GameObject& target = GameObject::Create("Target");
  target.Position({10, 0, 0}), target.Rotation(engine::Quaternion::Euler(0, 90, 0));
  const auto attached = Create("fire", {.Position = {0, 0, 1}, .Target = &target, .IsAttached = true});
  const auto upright = Create("fire", {.Target = &target, .IsAttached = true, .HasOwnRotation = true});
  const auto placed = Create("fire", {.Position = {0, 0, 1}, .Target = &target});
  EXPECT_NEAR(placed->go->Position().x, 11, 1e-4f);
  target.Position({0, 0, 5}), target.Rotation({});
  engine::Scene::RunFrame(0);
  EXPECT_EQ(attached->go->Position(), (Vector3{0, 0, 6}));
  EXPECT_NEAR(placed->go->Position().x, 11, 1e-4f);
  EXPECT_EQ(upright->go->Rotation(), engine::Quaternion());

  // Its target is hidden, or gone: nothing of it comes back elsewhere.
  const Live<GameObject> object = attached->go;
  target.Active(false);
  Return(attached);
  EXPECT_FALSE(object->Active());
  EXPECT_EQ(object->Position(), (Vector3{0, 0, 6}));
  target.Destroy();
  EXPECT_FALSE(upright->go);
  Return(upright);
}

TEST_F(EffectsTest, EndWhenNothingOfThemPlays) {
  Load("fire"), Load("region"), Load("effect/deadparts|wolf");
  const auto ring = Create("region", {}), timed = Create("region", {}), calm = Create("region", {});
  timed->lifeManager->duration = 1;
  calm->lifeManager->SetParticleLooping(false);
  main.Run(10);
  EXPECT_TRUE(ring->IsPlaying());
  EXPECT_FALSE(timed->IsPlaying());
  EXPECT_FALSE(calm->IsPlaying());
  calm->go->Active(true);
  EXPECT_TRUE(calm->go->GetComponent<engine::Particles>()->Loops());

  const Live<GameObject> object = ring->go;
  Return(ring);
  engine::Scene::RunFrame(.1f);
  EXPECT_TRUE(object->Active());
  main.Run(4);
  EXPECT_FALSE(object->Active());

  // A burst goes on to its end, even if it is to be stopped at once.
  const auto pieces = Create("effect/deadparts|wolf", {});
  const Live<GameObject> burst = pieces->go;
  ASSERT_GT(burst->Children().size(), 5u);
  const float height = burst->Children()[0]->Position().y;
  Return(pieces, true);
  main.Run(.2f);
  EXPECT_TRUE(burst->Active());
  EXPECT_GT(burst->Children()[0]->Position().y, height + .5f);
  float way = 0;  // of all pieces: a single one may fly aside
  for (const auto& piece : burst->Children()) way += piece->Position().z;
  EXPECT_LT(way, 0);  // backwards
  main.Run(8);
  EXPECT_FALSE(burst->Active());
}

TEST_F(EffectsTest, SoundByTheirTable) {
  const auto times = [&](float frame) {
    GameObject& object = GameObject::Create("Fire");
    auto& sound = object.AddComponent<ovkEffect::EffectSound>();
    sound.effectName = "fire";
    engine::Mixer::ForgetHistory();
    std::string played;
    size_t known = 0;
    for (int i = 1; i <= static_cast<int>(3.05f / frame); ++i) {
      engine::Scene::RunFrame(frame);
      for (const auto& all = engine::Mixer::History(); known < all.size(); ++known)
        played += Format("{0}:{1:0.000} ", all[known].Name, static_cast<double>(static_cast<float>(i) * frame));
    }
    object.Destroy();
    return played;
  };
  EXPECT_EQ(times(.125f), "fire:0.125 hit:0.375 ice:0.500 wind:0.625 hit:0.750 hit:1.250 wind:1.625 wind:2.625 ");
  EXPECT_EQ(engine::Mixer::History()[1].Volume, .5f);
  // Whatever the frames are, none comes twice and none is missed.
  for (const float frame : {.1f, 1 / 60.f, .0137f, .007f}) {
    const std::string played = times(frame);
    const auto count = [&](std::string_view name) {
      int found = 0;
      for (size_t at = played.find(name); at != played.npos; at = played.find(name, at + 1)) ++found;
      return found;
    };
    EXPECT_EQ(count("fire:"), 1) << frame;
    EXPECT_EQ(count("hit:"), 3) << frame;
    EXPECT_EQ(count("ice:"), 1) << frame;
    EXPECT_EQ(count("wind:"), 3) << frame;
  }
}

// The developers' tool writes what the game reads.
TEST_F(EffectsTest, HaveSoundsThatToolsChange) {
  using namespace ovkEffect;
  const std::filesystem::path file = testing::TempDir() + "EffectSound.xml";
  const auto table = IES::IESTableManager::GetTable("EffectSound");
  table->FileName = file.string();
  SoundManager::GetSoundList("fire");
  EXPECT_FALSE(SoundManager::Save());
  EffectStudio::Globals::enabled = true;
  SoundManager::RemoveSoundInfo("fire", 3), SoundManager::RemoveSoundInfo("fire", 2), SoundManager::RemoveSoundInfo("fire", 1);
  SoundManager::AddSoundInfo("ice")->infoList.back().name = "ice";
  EXPECT_TRUE(SoundManager::Save());
  EffectStudio::Globals::enabled = false;
  std::ifstream in(file);
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  EXPECT_NE(text.find(R"(	<category name="fire">
		<class Time="0.0" Sound="fire" Volume="1.0" Loop="1.0" Interval="1.0"/>
	</category>
	<category name="ice">
		<class Time="0.0" Sound="ice" Volume="1.0" Loop="1.0" Interval="1.0"/>
	</category>
</idspace>)"),
            text.npos)
      << text;
  SoundManager::Delete("ice");
  EXPECT_EQ(SoundManager::GetSoundList("ice")->infoList.size(), 1u);
  std::filesystem::remove(file);
}

}  // namespace
