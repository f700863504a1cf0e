// What happens in an actor's animations, at their times.
#include <algorithm>

#include "frontend/actors/Actor.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/effects/AnimationEventBehaviour.h"
#include "frontend/effects/AnimationEvents.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/FrameTables.h"
#include "tests/support/ActorScene.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

using engine::Vector3;
namespace Scene = engine::Scene;

namespace {

struct AnimationEventsTest : testing::Test {
  Tests::Tables tables{
      R"(<idspace id="ActorPresetList"><class ClassId="1" ClassName="Guard" Root="actor/root/npc|warrior_m" Part2="actor/part/npc|warrior_m"
           Attach0="actor/attachment/weapon|sword" Attach0Parent="HoldR" Animator="A"/></idspace>)",
      R"(<idspace id="AssetList_Controller"><category name="actor/controller"><class ClassId="1" ClassName="A"/></category></idspace>)",
      R"(<idspace id="Sound"><class ClassId="1" ClassName="a" SoundName="swing"/><class ClassId="2" ClassName="b" SoundName="hit"/>
           <class ClassId="3" ClassName="c" SoundName="wolf"/><class ClassId="4" ClassName="d" SoundName="bow"/>
           <class ClassId="5" ClassName="e" SoundName="step_grass"/><class ClassId="6" ClassName="f" SoundName="rain"/></idspace>)",
      R"(<idspace id="GroundMaterial">
           <category name="Material"><class ClassId="1" ClassName="M" MaterialID="0" MaterialName="Grass"/></category>
           <category name="Default"><subcategory name="run"><class ClassId="2" ClassName="R" SoundName="step_grass"/></subcategory></category>
         </idspace>)",
      R"x(<idspace id="event_A">
           <category name="atk">
             <class ClassId="1" ClassName="a" Enable="true" Type="PelbrinSound" AniTime="0" SoundName="swing"/>
             <class ClassId="2" ClassName="b" Enable="true" Type="PelbrinSound" AniTime="0.5" SoundName="hit"/>
             <class ClassId="3" ClassName="c" Enable="false" Type="PelbrinSound" AniTime="0.5" SoundName="bow"/>
             <class ClassId="4" ClassName="d" Enable="true" Type="PelbrinSound" AniTime="1.2" SoundName="wolf"/>
           </category>
           <category name="std">
             <class ClassId="11" ClassName="e" Enable="true" Type="PelbrinSound" AniTime="0.05" SoundName="swing"/>
             <class ClassId="12" ClassName="f" Enable="true" Type="PelbrinSound" AniTime="0.95" SoundName="hit" LoopInterval="2"/>
             <class ClassId="13" ClassName="g" Enable="true" Type="Footstep" AniTime="0.5" State="run" LoopInterval="0"/>
           </category>
           <category name="skl">
             <class ClassId="21" ClassName="h" Enable="true" Type="HideWeapon" AniTime="0" Target="Main"/>
             <class ClassId="22" ClassName="i" Enable="true" Type="HideModel" AniTime="0.5"/>
             <class ClassId="23" ClassName="j" Enable="true" Type="Effect" AniTime="0.1" PrefabName="region" Attach="true"/>
             <class ClassId="24" ClassName="k" Enable="true" Type="CameraShake" AniTime="0.1" EffectPos="(1,0,0)" LifeTime="1" ShakeCount="1"/>
             <class ClassId="25" ClassName="l" Enable="true" Type="PelbrinSound" AniTime="0.1" SoundName="rain" Cancel="true"/>
             <class ClassId="26" ClassName="m" Enable="true" Type="HitTime" AniTime="0.1"/>
           </category>
         </idspace>)x"};
  Tests::MainScene main;
  Actor& actor = ReusableActorQueue::GetActor();

  AnimationEventsTest() {
    actor.BuildActorViaPresetName("Guard");
    for (int frames = 0; frames < 50 && actor.IsInLoadingOperation(); ++frames) Scene::RunFrame(0);
    main.Played();
  }
  ~AnimationEventsTest() override {
    CameraShakeManager::Stop();
    ReusableActorQueue::Clear();
    ActorResourceManager::Clear(INT32_MAX);
    EffectSystem::Clear(1000);
    Scene::Clear();
  }
  std::string After(float seconds) {
    actor.Update_Animation(seconds);
    return main.Played();
  }
};

TEST_F(AnimationEventsTest, HappenOnceAsTheirTimePasses) {
  actor.PlayAnimation("atk");
  EXPECT_EQ(main.Played(), "");
  EXPECT_EQ(After(.25f), "swing");
  EXPECT_EQ(After(.25f), "");
  EXPECT_EQ(After(-.1f), "");
  EXPECT_EQ(After(.2f), "hit");
  EXPECT_EQ(After(1), "wolf");  // although its animation has ended by then

  // One that comes in when it's half over.
  actor.PlayAnimation("atk", true, .5f);
  actor.Update_AnimationTargetTime(.5f);
  EXPECT_EQ(main.Played(), "");
  EXPECT_EQ(After(.1f), "hit");
}

TEST_F(AnimationEventsTest, ComeAgainInTheirRounds) {
  ASSERT_TRUE(actor.ChangeAnimationClip("std", "std", 1, true));
  actor.PlayAnimation("std");
  EXPECT_EQ(After(.9f), "swing step_grass");
  EXPECT_EQ(After(.2f), "swing hit");
  EXPECT_EQ(actor.ModelControllerBehavior()->LoopCount, 1);
  EXPECT_NEAR(actor.ModelController()->Seconds(), .1f, 1e-4f);
  EXPECT_EQ(After(.8f), "");
  EXPECT_EQ(After(.2f), "swing");
  EXPECT_EQ(After(.8f), "");
  EXPECT_EQ(After(.2f), "swing hit");
}

TEST_F(AnimationEventsTest, WhatGoesRoundDoesNotJumpWhereItBeginsAnew) {
  for (const float length : {.6f, 1.f}) {
    ASSERT_TRUE(actor.ChangeAnimationClip("run", "run", length, true));
    actor.PlayAnimation("run");
    Scene::RunFrame(1);
    const auto hand = [&](float time) {
      actor.Update_AnimationTargetTime(time);
      return actor.ModelTransform("HoldR")->LocalPosition;
    };
    const Vector3 first = hand(length * .01f), last = hand(length * .99f);
    EXPECT_LT((first - last).Length(), .04f);
    EXPECT_GT((first - hand(length * .25f)).Length(), .1f) << "it swings";
  }
}

TEST_F(AnimationEventsTest, FramesOfFlatFiguresStayAsLongAsTheirTableSays) {
  tables.Add(R"(<idspace id="2dframe_A"><category name="skl"><class ClassId="1" ClassName="a" time="0.1"/>
    <class ClassId="2" ClassName="b" time="0.5" inter="1"/><class ClassId="3" ClassName="c" time="0.6" inter="2"/></category></idspace>)");
  ovk2DFrame::FrameManager::Clear();
  actor.PlayAnimation("skl");
  const auto seen = [&](float time) {
    actor.Update_AnimationTargetTime(time);
    return actor.ModelController()->Seconds() * 30;
  };
  EXPECT_NEAR(seen(.05f), 0, .001f);
  EXPECT_NEAR(seen(.2f), 1.25f, .001f) << "on its way to the second one";
  EXPECT_NEAR(seen(.55f), 2, .001f) << "the third one comes at once";
  EXPECT_NEAR(seen(.3f), 1.5f, .001f);
  actor.SkipToLastFrame();
  EXPECT_EQ(actor.ModelControllerBehavior()->frame, 3);
  EXPECT_NEAR(actor.ModelControllerBehavior()->realTimeLength_s, .6f, 1e-6f);
  ovk2DFrame::FrameManager::Clear();
}

TEST_F(AnimationEventsTest, LeaveNothingBehind) {
  EffectSystem::Reserve("region");
  while (EffectSystem::IsReserveLoading()) Scene::RunFrame(0);
  const auto effects = [&] {
    return std::ranges::count_if(actor.Object().Children(), [](const auto& child) { return child->Name == "region" && child->Active(); });
  };
  const auto sword = actor.FindAttachment(0);
  ASSERT_TRUE(sword);
  actor.PlayAnimation("skl");
  EXPECT_FALSE(sword->Active());
  EXPECT_EQ(After(.2f), "rain");
  // Sounds are numbered one after another.
  const int32_t rain = engine::Mixer::Play({.Path = "event:/se/hit"}) - 1;
  EXPECT_TRUE(engine::Mixer::IsPlaying(rain));
  EXPECT_EQ(effects(), 1);
  Scene::RunFrame(.25f);
  EXPECT_GT(CameraShakeManager::ShakeOffset().Length(), .1f);
  EXPECT_TRUE(actor.IsVisible());
  After(.5f);
  EXPECT_FALSE(actor.IsVisible());

  actor.PlayAnimation("atk");
  EXPECT_TRUE(actor.IsVisible() && sword->Active());
  EXPECT_EQ(effects(), 0);
  EXPECT_FALSE(engine::Mixer::IsPlaying(rain));

  // Actors that others have hidden stay hidden.
  actor.HideActor();
  actor.PlayAnimation("std");
  EXPECT_FALSE(actor.IsVisible());
}

TEST_F(AnimationEventsTest, WhoFellStandsInHisPlaceAgain) {
  actor.Dead({0, 0, 1});
  for (int frames = 0; frames < 5; ++frames) Scene::RunFrame(.03f);
  EXPECT_EQ(actor.Object().LocalPosition, (Vector3{0, 0, 1}));
  actor.PlayAnimation("std");
  EXPECT_EQ(actor.Object().LocalPosition, Vector3());
}

TEST_F(AnimationEventsTest, PosesOfTheBarrackLastTheirRounds) {
  actor.isInBarrack = true;
  const auto events = actor.ModelControllerBehavior();
  events->Loop = 3;
  actor.PlayAnimation("atk");
  for (int steps = 0; steps < 5; ++steps) actor.Update_Animation(.5f);
  EXPECT_FALSE(actor.IsFinishedAnimation("atk"));
  for (int steps = 0; steps < 3; ++steps) actor.Update_Animation(.5f);
  EXPECT_TRUE(actor.IsFinishedAnimation("atk"));
  EXPECT_FLOAT_EQ(events->realTimeElapsedTime_s, 1);
}

TEST_F(AnimationEventsTest, ACastGoesOverIntoItsLoopOrItsCharge) {
  ASSERT_TRUE(actor.ChangeAnimationClip("cast", "cast", 1.5f, false));
  engine::Animator& animator = *actor.ModelController();
  const Sym loop("SkillAnimIdx_Loop"), charge("SkillAnimIdx_Charge");
  for (const auto& [loops, charges, next] : {std::tuple(2, 0, "loop_2"), {2, 1, "loop_2"}, {0, 1, "charge_1"}, {0, 0, "cast"}}) {
    animator.Set(loop, loops), animator.Set(charge, charges);
    actor.PlayAnimation("cast");
    actor.Update_Animation(2.2f);
    EXPECT_TRUE(animator.IsPlaying(Sym("cast"))) << "it plays one and a half times";
    for (int frames = 0; frames < 3; ++frames) actor.Update_Animation(.1f);
    EXPECT_EQ(animator.State()->Name.view(), next);
  }
}

}  // namespace
