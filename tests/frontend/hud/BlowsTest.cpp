// The numbers over the targets of blows, as they are read.
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Ui/Pictures.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/hud/HudState.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/Game.h"
#include "tests/support/MainScene.h"

using namespace engine;
using GameCommon::HitType;

namespace {

struct BlowsTest : Tests::Game {
  BlowsTest() : Game(false, true) {
    using enum IES::IESParseOptions::ResolveAction;
    IES::IESTableManager::ParseFromString(R"(<idspace id="SkillObjectEvent">
      <category name="Thrice">
        <class ClassId="9001" ClassName="A" EventTime="0" Ratio="0.3"/>
        <class ClassId="9002" ClassName="B" EventTime="0.1" Ratio="0.3"/>
        <class ClassId="9003" ClassName="C" EventTime="0.2" Ratio="0.4"/>
      </category>
      <category name="Once"><class ClassId="9004" ClassName="D" EventTime="0" Ratio="1"/></category>
      <category name="Odd"><class ClassId="9005" ClassName="E" EventTime="0" Ratio="1" AttackType="odd_blow"/></category>
      <category name="Bright">
        <class ClassId="9006" ClassName="F" EventTime="0" Ratio="1" AttackType="bright_blow" HitEffectName="bright_spark"/>
      </category></idspace>)",
                                          {Merge, Merge, Replace});
    UIGlobal::ZoneUIInit();
    play->Run(0.2);
    AgentOf(client.PlayerHandle);
    hudState().damageList.clear();
  }
  void Strike(int32_t damage, int32_t type = 0, const char* events = "Once") {
    UI_DamageInfo blow;
    blow.target_handle = client.PlayerHandle;
    blow.damage = damage, blow.hitType = HitType{type};
    blow.DamageEventList = IES::IESTableManager::GetByCategory("SkillObjectEvent", events);
    blow.hitCount = static_cast<int32_t>(blow.DamageEventList.size());
    blow.UnscaledTime = client.Clock->Now();
    hudState().damageList.push_back(blow);
  }
  // Sign and number of each one that is seen.
  static std::string Read() {
    std::string seen;
    for (const auto& entry : Scene::Find("damageText")->Children()) {
      if (!entry->Active()) continue;
      for (const char* part : {"Label_ImageLabel", "Label_MainDamage"}) seen += entry->Find(part)->GetComponent<Label>()->Text;
      seen += ' ';
    }
    return seen;
  }
};

TEST_F(BlowsTest, NumbersAddUpToTheWholeAndGo) {
  Strike(10, 0, "Thrice");
  play->Frame();
  EXPECT_EQ(Read(), "") << "figures are shown a moment late, too";
  play->Run(0.6);
  EXPECT_EQ(Read(), "3 3 4 ");
  play->Run(1.5);
  EXPECT_EQ(Read(), "");
  EXPECT_TRUE(hudState().damageList.empty());
  for (int i = 0; i < 60; ++i) Strike(5);
  play->Run(0.4);
  EXPECT_EQ(Read().size(), 50 * 2u);
}

TEST_F(BlowsTest, EachKindIsReadAsWhatItIs) {
  using enum HitType;
  const struct {
    int32_t damage;
    HitType type;
    const char* seen;
  } kCases[] = {{25, HEAL, "+25 "},    {-10, MPHEAL, "10 "},         {12, BLOCK, "Blocked-12 "},  {0, MISS, "Missed "},
                {0, DODGE, "Dodged "}, {30, CRITICAL, "[b]30[/b] "}, {7, ACCURACY, "Sure hit7 "}, {0, SKILL, "+0 "}};
  for (const auto& each : kCases) {
    Strike(each.damage, static_cast<int32_t>(each.type));
    play->Run(0.4);
    EXPECT_EQ(Read(), each.seen);
    play->Run(2);
  }
}

TEST_F(BlowsTest, EachIsHeardOnce) {
  Tests::MainScene main;
  main.Played();
  Strike(5, static_cast<int32_t>(HitType::CRITICAL));
  play->Run(0.4);
  EXPECT_EQ(main.Played(), "hit critical");
}

TEST_F(BlowsTest, AnUnknownKindIsAnEffectItselfAndFeltToo) {
  const auto isAsked = [](const char* effect) { return EffectSystem::StateOf(effect) != LoadState::Nothing; };
  auto& hero = *AgentOf(client.PlayerHandle).actor;
  for (const auto& [events, effect] : {std::pair{"Odd", "odd_blow"}, {"Bright", "bright_spark"}}) {
    EXPECT_FALSE(isAsked(effect));
    bool flinched = false;
    hero.hitDuration = 0;
    OnFrame = [&] { flinched |= hero.hitDuration > 0; };
    Strike(5, 0, events);
    play->Run(0.6);
    OnFrame = {};
    EXPECT_TRUE(flinched && isAsked(effect)) << events;
  }
  EXPECT_FALSE(isAsked("bright_blow"));
}

TEST_F(BlowsTest, OnlyWhatTouchesThePlayerShakesTheCamera) {
  const auto shakes = [&](int32_t victim) {
    Strike(30, static_cast<int32_t>(HitType::CRITICAL));
    hudState().damageList.back().target_handle = victim;
    bool shook = false;
    OnFrame = [&] { shook |= !(CameraShakeManager::ShakeOffset() == Vector3{}); };
    play->Run(0.6);
    OnFrame = {};
    return shook;
  };
  EXPECT_TRUE(shakes(client.PlayerHandle));
  EXPECT_FALSE(shakes(AgentOf("Villager").Handle()));
}

}  // namespace
