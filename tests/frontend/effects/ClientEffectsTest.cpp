#include <gtest/gtest.h>

#include "client/Quests/ClientMessages.h"
#include "client/Session/Client.h"
#include "engine/Drawing/Casts.h"
#include "frontend/effects/ClientLibEffectManager.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/terminal/Session.h"
#include "tests/support/MainScene.h"
#include "tests/support/Play.h"

using namespace ClientLib::Shared;
using engine::Vector3;

TEST(ClientEffects, AreShownUntilTheClientTakesThemBack) {
  Tests::Play play;
  play.Enter();
  Tests::MainScene main;
  const auto run = [&](float seconds) {
    for (; seconds > 0; seconds -= .1f) {
      ClientLibEffectManager::Update();
      main.Run(.1f);
    }
  };
  const auto effect = [&](const char* id, int32_t handle) {
    const auto message = Ref<EffectMessage>::New();
    message->msgId = id, message->effectHandle = handle, message->effectName = "region",
    message->effectPos = {static_cast<double>(handle), 0}, message->effectHeight = 1, message->scaleXZ = 2;
    play->Client.MsgQueue.push_back(message);
  };
  const auto quest = [&](const char* id) {
    const auto message = Ref<QuestMessage>::New();
    message->msgId = id, message->classId = 7, message->data = "(120,-45,3)";
    play->Client.MsgQueue.push_back(message);
  };
  const auto seen = [] {
    std::vector<Vector3> places;
    for (const EffectLifeManager* shown : engine::Scene::FindAll<EffectLifeManager>())
      if (shown->IsActive()) places.push_back(shown->Object().Position());
    return places;
  };

  effect(EffectMsgID::LoopEffect, 1), effect(EffectMsgID::LoopEffect, 1), effect(EffectMsgID::LoopEffect, 2);
  effect(EffectMsgID::LoopEffectRemove, 2);  // before it was there
  quest(QuestMsgID::ApproachQuestRegion), quest(QuestMsgID::ApproachQuestRegion);
  run(1);
  EXPECT_EQ(seen(), (std::vector<Vector3>{{120, 100, -45}, {1, 1, 0}}));  // no ground was made: the ring is above it
  quest(QuestMsgID::ClearQuest);
  run(5);
  EXPECT_EQ(seen(), (std::vector<Vector3>{{1, 1, 0}}));
  effect(EffectMsgID::LoopEffectRemove, 1);
  run(5);
  EXPECT_EQ(seen(), std::vector<Vector3>());
  EffectSystem::Clear(1000);
  engine::Scene::Clear();
}
