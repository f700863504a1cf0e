// What flies and lies where skills strike, with its effects.
#include <gtest/gtest.h>

#include <set>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Drawing/Particles.h"
#include "foundation/Util/RAND.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/effects/SkillObjectEvents.h"
#include "frontend/effects/ZelkorSkillObjectManager.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

using engine::GameObject, engine::Vector3;
using namespace ZelkorSkillObjectManager;

namespace {

struct SkillObjectsTest : testing::Test {
  Tests::Tables tables{R"x(<idspace id="SkillObject">
      <class ClassId="1" ClassName="Arrow" EventName="Arrow" MoveType="arrive" Speed="10" ParabolaRatio="(0,0.2,0)"/>
      <class ClassId="2" ClassName="Bolt" EventName="Arrow" MoveType="fire" Speed="10" LifeTime="2"/>
      <class ClassId="3" ClassName="Blaze" EventName="Blaze" MoveType="none" TargetType="ground"/>
      <class ClassId="4" ClassName="Beam" EventName="Beam" MoveType="chain"/>
      <class ClassId="5" ClassName="Lost" EventName="Lost" MoveType="arrive" Speed="10"/>
      <class ClassId="6" ClassName="Unseen" EventName="Unseen" MoveType="arrive" Speed="10"/></idspace>)x",
                       R"x(<idspace id="SkillObjectEvent">
      <category name="Arrow"><class ClassId="1" EventType="Effect" EffectName="region" EffectPos="(0,1,0)"/>
        <class ClassId="2" EventType="HitTime" HitEffectName="stab"/><class ClassId="3" EventType="HitFail" HitEffectName="dust"/></category>
      <category name="Blaze"><class ClassId="4" EventType="Effect" EffectName="region"/>
        <class ClassId="5" EventType="Effect" EffectType="End" EffectName="dust" EventTime="0.5" LifeTime="1"/></category>
      <category name="Beam"><class ClassId="6" EventType="Effect" EffectType="Chain" EffectName="region"/>
        <class ClassId="7" EventType="Effect" EffectType="ChainEnd" EffectName="region" EffectPos="(0,2,0)"/></category>
      <category name="Lost"><class ClassId="8" EventType="Effect" EffectName="a|b|c"/><class ClassId="9" EventType="HitTime" HitEffectName="a|b|c"/></category>
      <category name="Unseen"><class ClassId="10" EventType="HitTime"/><class ClassId="11" EventType="Sound"/></category></idspace>)x"};
  Tests::MainScene main;
  Actor& caster = GameObject::Create("Caster").AddComponent<Actor>();
  Actor& target = GameObject::Create("Target").AddComponent<Actor>();

  SkillObjectsTest() {
    EffectSystem::Clear(1000);  // what a whole game has loaded
    target.Object().Position({0, 0, 10});
    ovkSkillObject::EventManager::Load();
    ovkSkillObject::EventManager::Reserve(true);
    for (int frames = 0; EffectSystem::IsReserveLoading() && frames < 50; ++frames) engine::Scene::RunFrame(0);
  }
  ~SkillObjectsTest() override {
    EffectSystem::Clear(1000);
    engine::Scene::Clear();
  }

  static void Spawn(const char* name, Ptr<Actor> caster, Ptr<Actor> target, Vector3 ground = {}) {
    SpawnedSkillObject(*IES::IESTableManager::GetClass("SkillObject", name), caster, target, {}, ground);
  }
  // Where effects are to be seen: "stab 0,1,10".
  static std::string Seen() {
    std::set<std::string> seen;
    for (const EffectLifeManager* effect : engine::Scene::FindAll<EffectLifeManager>()) {
      const Vector3 at = effect->Object().Position();
      const auto rounded = [](float value) { return static_cast<int>(std::lround(value)); };
      if (effect->IsActive()) seen.insert(Format("{0} {1},{2},{3}", effect->Object().Name, rounded(at.x), rounded(at.y), rounded(at.z)));
    }
    return Join(" ", seen);
  }
  static size_t Busy() {
    size_t count = 0;
    if (const auto root = engine::Scene::Find("ZelkorSkillObjectManager"))
      for (const auto& object : root->Children()) count += object->Active();
    return count;
  }
};

TEST_F(SkillObjectsTest, ArrowsFlyInAnArcToTheirTarget) {
  Util::RAND::Inst() = Util::Random(7);  // where on the target's body they are aimed
  Spawn("Arrow", &caster, &target);
  EXPECT_EQ(Seen(), "region 0,1,0");
  main.Run(.6f);
  EXPECT_EQ(Seen(), "region 0,2,6");  // a fifth of the way high
  target.Object().Position({0, 0, 20});
  main.Run(.4f);
  EXPECT_EQ(Seen(), "stab 0,0,10");  // the target has moved on
  DisableSkillObjects();
  main.Run(1);
  EXPECT_EQ(Seen(), "");
  EXPECT_EQ(Busy(), 0u);

  Spawn("Arrow", &caster, nullptr);
  main.Run(.6f);
  EXPECT_EQ(Seen(), "dust 0,1,5");
  Spawn("Bolt", &caster, &target);
  main.Run(1.9f);
  EXPECT_EQ(Seen(), "region 0,1,19");
  main.Run(.2f);
  EXPECT_EQ(Seen(), "dust 0,1,20");

  // Its target goes while it flies.
  Spawn("Arrow", &caster, &target);
  main.Run(1);
  target.Object().Destroy();
  main.Run(1.1f);
  EXPECT_EQ(Seen().substr(0, 4), "dust");
}

TEST_F(SkillObjectsTest, WhatLiesOnTheGroundStaysUntilItIsTakenAway) {
  Spawn("Blaze", &caster, nullptr, {3, 0, 4});
  main.Run(5);
  EXPECT_EQ(Seen(), "region 3,0,4");
  DisableSkillObjects();
  main.Run(.3f);
  EXPECT_EQ(Seen(), "region 3,0,4");  // fades
  main.Run(.3f);
  EXPECT_EQ(Seen(), "dust 3,0,4 region 3,0,4");
  main.Run(3);
  EXPECT_EQ(Seen(), "");
  EXPECT_EQ(Busy(), 0u);

  Spawn("Beam", &caster, &target);
  EXPECT_EQ(Seen(), "region 0,0,0 region 0,2,10");
  EXPECT_EQ(engine::Scene::Find("SkillObject")->GetComponentsBelow<engine::Particles>().at(0)->Target, (Vector3{0, 0, 10}));
}

TEST_F(SkillObjectsTest, AreSixteenAtMost) {
  Spawn("Unseen", &caster, &target);
  EXPECT_EQ(Busy(), 0u);
  // An effect that nobody has keeps none of them.
  Spawn("Lost", &caster, &target);
  main.Run(2);
  EXPECT_EQ(Busy(), 0u);
  for (int i = 0; i < 20; ++i) Spawn("Blaze", &caster, nullptr);
  EXPECT_EQ(Busy(), 16u);
  DisableSkillObjects();
  main.Run(3);
  EXPECT_EQ(Busy(), 0u);
  Spawn("Blaze", &caster, nullptr);
  EXPECT_EQ(engine::Scene::Find("ZelkorSkillObjectManager")->Children().size(), 16u);
}

}  // namespace
