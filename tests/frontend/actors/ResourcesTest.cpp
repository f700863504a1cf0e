#include <gtest/gtest.h>

#include "engine/Assets/StandIns.h"
#include "engine/Log.h"
#include "frontend/actors/ActorResourceManager.h"

using namespace engine;
using namespace ActorResourceManager;

namespace {

struct ResourcesTest : testing::Test {
  ResourcesTest() {
    AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
    AssetBundleManager::Initialize();
    Scene::RunFrame(0);
  }
  ~ResourcesTest() override {
    StandIns::AreOn = true;
    Log::Sink({});
    ActorResourceManager::Clear(INT32_MAX);
    AssetBundleManager::Clear();
  }
  static Lent TakeLoaded(const Str& key) {
    for (int frames = 0; frames < 10 && StateOf(Kind::Part, key) < LoadState::Completed; ++frames) Scene::RunFrame(0);
    return Take(Kind::Part, key);
  }
};

TEST_F(ResourcesTest, OneLoadBeginsInAFrame) {
  const char* keys[] = {"actor/part|wolf", "no bundle", "a|b|c", "|wolf", "actor/part|boar", "actor/part|slime"};
  for (const char* key : keys) Reserve(Kind::Part, key);
  std::string states;
  for (int frames = 0; IsReserveLoading() && frames < 10; ++frames) {
    Scene::RunFrame(0);
    for (const char* key : keys) states += std::to_string(static_cast<int>(StateOf(Kind::Part, key)));
    states += ' ';
  }
  EXPECT_EQ(states, "211111 344421 344432 344433 ");
  EXPECT_EQ(StateOf(Kind::Part, ""), LoadState::NotFound);
}

TEST_F(ResourcesTest, WhatIsMissingIsToldOnce) {
  std::string log;
  Log::Sink([&](Log::Severity severity, std::string_view text) {
    if (text.starts_with("[NotFound]")) log += std::string(text) + "\n";
  });
  StandIns::AreOn = false;
  EXPECT_FALSE(TakeLoaded("actor/part|wolf"));
  EXPECT_FALSE(TakeLoaded("actor/part|wolf"));
  EXPECT_EQ(log, "[NotFound] Part : actor/part|wolf\n");
  StandIns::AreOn = true;
  EXPECT_FALSE(TakeLoaded("actor/part|wolf"));
  Clear();
  AssetBundleManager::Clear(), AssetBundleManager::Initialize();
  EXPECT_TRUE(TakeLoaded("actor/part|wolf"));
}

TEST_F(ResourcesTest, UnusedCopiesGoOneAfterAnother) {
  Lent copies[3];
  for (Lent& copy : copies) copy = TakeLoaded("actor/part|wolf");
  const Live<GameObject> first = copies[0].Object;
  for (Lent& copy : copies) Return(copy), Return(copy);
  Lent again = Take(Kind::Part, "actor/part|wolf");
  EXPECT_EQ(again.Object.get(), first.get());
  Return(again);

  std::string left;
  for (int seconds = 0; seconds < 100; seconds += 10) {
    Scene::RunFrame(10);
    left += std::to_string(CountsOf(Kind::Part).Copies);
  }
  EXPECT_EQ(left, "3322211100") << "the key goes with the last one";
  EXPECT_EQ(CountsOf(Kind::Part).Keys, 0u);
}

TEST_F(ResourcesTest, ThePlayersOwnOutlivesAClear) {
  Lent mine = TakeLoaded("actor/part|warrior_m"), wolf = TakeLoaded("actor/part|wolf"), worn = Take(Kind::Part, "actor/part|wolf");
  const Live<GameObject> body = worn.Object;
  Return(mine, 100), Return(wolf, 40);
  Clear(50);
  EXPECT_EQ(StateOf(Kind::Part, "actor/part|warrior_m"), LoadState::Completed);
  EXPECT_EQ(CountsOf(Kind::Part).Keys, 1u);
  EXPECT_TRUE(body) << "what is worn stays";
  Return(worn);
  EXPECT_FALSE(body);
}

}  // namespace
