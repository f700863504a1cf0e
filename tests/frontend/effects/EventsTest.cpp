// What events of animations and cutscenes start.
#include <gtest/gtest.h>

#include "engine/Curves.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/EffectEvent.h"
#include "frontend/effects/EventContainer.h"
#include "frontend/movies/CameraEvents.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

using engine::GameObject, engine::Live, engine::Vector3;

namespace {

struct EventsTest : testing::Test {
  Tests::Tables tables;
  Tests::MainScene main;
  const Ptr<IES::IESTable> rows = tables.Add(R"x(<idspace id="Rows">
    <class ClassId="1" ClassName="Fire" PrefabName="fire" EffectPos="(0,1,0)" Attach="True" EventHandle="A"/>
    <class ClassId="2" ClassName="Short" PrefabName="fire" LifeTime="1" EventHandle="A"/>
    <class ClassId="3" ClassName="End" EventHandle="A"/>
    <class ClassId="4" ClassName="EndNone" EventHandle="None"/>
    <class ClassId="5" ClassName="Drift" PrefabName="fire" EffectPos="(8,1,0)" LifeTime="2"/></idspace>)x");

  ~EventsTest() override {
    EffectSystem::Clear(1000);
    engine::Scene::Clear();
  }
  Live<EventPlayer> Fire(const Str& kind, const char* row, Ptr<Actor> actor = nullptr, float late = 0) {
    const Live<EventPlayer> player = EventContainer::AddComponent(kind);
    player->actor = actor;
    player->Fire(rows->Get(row), late);
    for (int frames = 0; frames < 5; ++frames) engine::Scene::RunFrame(0);
    return player;
  }
};

TEST_F(EventsTest, PlayersGoOnAfterTheirOwner) {
  EXPECT_FALSE(EventContainer::AddComponent("Actor"));
  GameObject& hero = GameObject::Create("Hero");
  Actor& actor = hero.AddComponent<Actor>();
  const auto fire = Fire("Effect", "Fire", &actor), brief = Fire("Effect", "Short", &actor);
  ASSERT_TRUE(fire->instanceGo);
  hero.Position({5, 0, 0});
  EXPECT_EQ(fire->instanceGo->Position(), (Vector3{5, 1, 0}));
  EXPECT_EQ(brief->instanceGo->Position(), Vector3{});
  const Live<GameObject> effect = fire->instanceGo;
  main.Run(3);
  EXPECT_TRUE(brief);  // nobody steps it
  fire->LetGo(), brief->LetGo();
  EXPECT_FALSE(fire);
  EXPECT_FALSE(effect);
  main.Run(.9f);
  EXPECT_TRUE(brief);
  main.Run(.3f);
  EXPECT_FALSE(brief);
}

TEST_F(EventsTest, EndOthersByTheirHandle) {
  const auto a = Fire("Effect", "Fire"), b = Fire("Effect", "Short");
  const Live<EventPlayer> other = EventContainer::CreateEffect("fire", nullptr, false, "B", nullptr, {}, {}, {1, 1, 1});
  EXPECT_FALSE(Fire("Delete", "EndNone"));
  EXPECT_TRUE(a && b);
  EXPECT_FALSE(Fire("Delete", "End"));
  EXPECT_FALSE(a || b);
  EXPECT_TRUE(other);
  EventContainer::RemoveEvent("B");
  EXPECT_FALSE(other);
}

TEST_F(EventsTest, ForcesDriftToWhatWasStruck) {
  const auto drift = Fire("ForceEvent", "Drift");
  ASSERT_TRUE(drift->instanceGo);
  drift->OnUpdate(1);
  EXPECT_EQ(drift->instanceGo->Position(), (Vector3{4, 1, 0}));
  drift->OnUpdate(1.1f);
  EXPECT_FALSE(drift);
}

TEST_F(EventsTest, ActorsKeepTheirEffectsUntilTheyAreCleared) {
  GameObject& hero = GameObject::Create("Hero");
  hero.AddComponent<Actor>();
  const auto events = hero.GetComponent<EffectEvent>();
  auto& effects = events ? *events : hero.AddComponent<EffectEvent>();
  EffectSystem::Reserve("region");
  while (EffectSystem::IsReserveLoading()) engine::Scene::RunFrame(0);
  EffectInfo info;
  info.effectName = "region", info.handle = "A", info.isAttached = true;
  const auto shown = [&] {
    size_t count = 0;
    for (const auto& child : hero.Children()) count += child->Name == "region" && child->Active();
    return count;
  };
  effects.Create(info, 0, 8), effects.Create(info, 0, 8);
  EXPECT_EQ(shown(), 2u);
  EXPECT_FALSE(effects.Delete(*rows->Get("EndNone")));
  EXPECT_TRUE(effects.Delete(*rows->Get("End")));
  EXPECT_EQ(shown(), 1u);
  effects.Clear();
  EXPECT_EQ(shown(), 0u);
}

TEST(CameraShakes, FollowTheirCurve) {
  using namespace CameraShakeManager;
  Stop();
  const auto after = [](float seconds) {
    engine::Scene::RunFrame(seconds);
    return ShakeOffset();
  };
  ShakePower(true);
  EXPECT_NEAR(after(.0125f).x, 1, 1e-3f);
  ShakeDialog();  // waits for none
  EXPECT_NEAR(after(.0875f + .4f / 12).x, 1 - 1 / 12.f, 1e-2f);
  EXPECT_EQ(after(.4f), Vector3{});
  ShakeZoomIn(true);
  EXPECT_GT(after(.1f).z, 0);
  ShakeVibration(true);
  EXPECT_GT(std::abs(after(.0125f).x), .1f);
  Apply({.amplitude = {1, 1, 1}, .duration = 1}, true);  // swings never: it ends the last one
  EXPECT_EQ(after(.01f), Vector3{});
}

TEST(CameraZooms, AddWhatHasChanged) {
  engine::Scene::RunFrame(.25f);
  auto& zoom = GameObject::Create("Zoom").AddComponent<CameraZoomEvent>();
  zoom.ZoomSetting(1, 4);
  zoom.CameraZoomStart();
  std::vector<float> added{zoom.IncrementValue()};
  for (int frames = 0; frames < 5; ++frames) {
    engine::Scene::RunFrame(.25f);
    added.push_back(zoom.IncrementValue());
  }
  EXPECT_EQ(added, (std::vector<float>{0, 1, 1, 1, 0, 0}));
  zoom.ZoomSetting(1, 4);  // it's there
  zoom.CameraZoomStart();
  engine::Scene::RunFrame(.5f);
  EXPECT_EQ(zoom.IncrementValue(), 0);
  engine::Scene::Clear();
}

}  // namespace
