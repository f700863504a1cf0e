// Into the battleground and out again, as the player does it.
#include "client/Control/Movement.h"
#include "client/World/FieldObject.h"
#include "frontend/shell/FrameSteps.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

using Util::Vec2;

struct BattlegroundWalkTest : Tests::Game {
  BattlegroundWalkTest() {
    OnFrame = [] { GameManager::PlayerDeadCheck(); };
    Open("Dungeon", Str("Challenge"));
    play->Run(1);
    const auto gateway = Find("Dungeon");
    gateway.Row("The battleground").Click("m_button");
    play->Run(1);
    gateway.Click("EnterSingleDungeon");
    play->WaitUntil(
        "battleground", [&] { return client.IsDungeon() && play->IsPlayerReady(); }, 60);
    play->WaitUntil("team", [&] { return client.Player->Faction() == "GoddessSanctum" && !GameManager::IsZoneChanging(); });
  }
  static Tests::Seen Screen() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_SanctumWar")->Object()); }
  static bool IsOver() { return !!engine::Scene::Find("EndSanctumWarPopup"); }

  void WalkTo(Vec2 place) {
    play->WaitUntil("way", [&] {
      if (client.Player->Position().DistanceTo(place) < 3) return true;
      if (!client.Player->IsInMove()) client.Movement->GoTo({place - Vec2(0, 2), 0}, false);
      return false;
    });
  }
};

TEST_F(BattlegroundWalkTest, WhoWinsAllShrinesWinsTheBattle) {
  const DateTime day = DateTime::Now().Date();
  // Who guards them pays for help.
  ClickGround(client.Player->Position() + Vec2(-3, 3));
  for (int32_t kills = 0; kills < 2; ++kills) play->Fight(play->FindMonster("SandCrawler"));
  Screen().Click("Shop");
  Screen().Row("Spring water").Click("sprite_buy");
  play->WaitUntil("help", [&] { return popups.Take().find("You use: Spring water") != std::string::npos; });
  Screen().Click("CloseShop");

  for (const auto& [shrine, score] : {std::pair(Vec2(-13, -8), "100 1\n"), {{0, 16}, "200 2\n"}, {{13, -8}, "300 3\n"}}) {
    WalkTo(shrine);
    play->WaitUntil(
        "shrine", [&] { return Screen().Look().starts_with(score); }, 60);
  }
  WalkTo({0, 0});
  play->WaitUntil("end", IsOver, 60);
  EXPECT_NE(popups.Take().find("The Goddess wins with 410 points."), std::string::npos);
  const auto end = Find("EndSanctumWarPopup");
  for (const char* text : {"Won", "1 Rovers", "(icp_exp 80) (icp_jexp 80) (ic_mo_silver 200) (icon_hammer 3)"})
    EXPECT_NE(end.Look().find(text), std::string::npos) << text << end.Look();
  end.Click("Ok");
  play->WaitUntil(
      "field", [&] { return !client.IsDungeon() && play->IsPlayerReady() && !GameManager::IsZoneChanging(); }, 60);
  play->Frame();
  EXPECT_EQ(Screen().Look(), "");
  Open("Dungeon", Str("Challenge"));
  play->Run(1);
  const char* left = DateTime::Now().Date() == day ? "[d9bb82]4/[ffffff]5" : "[d9bb82]5/[ffffff]5";
  EXPECT_NE(Find("Dungeon").Look().find(left), std::string::npos) << Find("Dungeon").Look();
}

TEST_F(BattlegroundWalkTest, WhoFallsRisesInHisCamp) {
  UIGlobal::ZoneUIInit();  // the battle has begun before that
  play->Frame();
  EXPECT_NE(Screen().Look(), "");
  const Vec2 camp = client.Player->Position();
  WalkTo({-13, -8});
  WalkTo({0, 0});
  play->WaitUntil(
      "death", [] { return UIGlobal::IsOpen("UIWindow_Dead"); }, 250);
  play->Run(16);
  Find("OnDead").Click("FreeResurrection");
  play->WaitUntil("life", [&] { return client.Player->IsAlive() && client.Player->Position().DistanceTo(camp) < 3; });
  play->Frame();
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_Dead"));
}

}  // namespace
