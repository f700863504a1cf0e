// The hero obeys the player, who is sometimes quick, and sometimes busy with something else.
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/SkillInstance.h"
#include "client/Control/SkillManager.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/FieldObject.h"
#include "engine/Device/Input.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Touch.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/shell/GameManager.h"
#include "tests/support/Start.h"

using engine::Key;
namespace Keys = engine::Keys;
namespace Touches = engine::Touches;

namespace {

struct SteeringTest : Tests::Start {
  SteeringTest() {
    Download(), Login(), Found(), MakeHero();
    Run(2);
  }
  // How far he goes meanwhile.
  double WayIn(double seconds) {
    const Util::Vec2 start = client.Player->Position();
    Run(seconds);
    return client.Player->Position().DistanceTo(start);
  }
  void WatchTheTale() {
    ClickAgent("Storyteller");
    Until("tale", [] { return TimeLinePlayer::IsPlay() && Shown("UIWindow_LetterBox"); });
  }
};

TEST_F(SteeringTest, WhoeverLetsGoAtOnceMakesAStep) {
  Keys::Press(Key::Left);
  Keys::Release(Key::Left);
  EXPECT_LT(WayIn(2), 1);

  const auto stick = Shown("Btn_Hold");
  Touches::Begin(engine::BoundsIn(*stick, &engine::Root::Window()).Center() + engine::Vector2{30, 0});
  Run(0.05);
  Touches::End();
  EXPECT_LT(WayIn(2), 1);
}

TEST_F(SteeringTest, WhoeverSteersTheHeroOffHisQuestHasHimFightThere) {
  using enum ClientLib::PlayerAutoMode;
  for (const auto mode : {None, AutoProgress}) {
    client.AutoPlay->Mode(mode);
    Keys::Press(Key::Left);
    Run(0.1);
    Keys::Release(Key::Left);
    EXPECT_EQ(client.AutoPlay->Mode(), mode == None ? None : AutoCombat);
  }
}

TEST_F(SteeringTest, KeysUseNoSkillsBelowAQuestion) {
  const auto isUsed = [this] {
    Keys::Press(Key::D1);
    Run(0.1);
    const bool isPressed = client.VirtualPlayerInput->GetButtonInput(ClientLib::VirtualInput::ButtonType::Skill1)->IsPressed;
    Keys::Release(Key::D1);
    Run(0.1);
    return isPressed;
  };
  GameManager::AskToReturnBarrack();
  Run(0.2);
  EXPECT_FALSE(isUsed());
  Back();
  EXPECT_TRUE(isUsed());
}

TEST_F(SteeringTest, WhoAimsOnTheWayToAnotherZoneCanTouchTheGroundThere) {
  const auto skill = client.SkillManager->FindSkillByInputButton(ClientLib::VirtualInput::ButtonType::Skill1);
  ASSERT_TRUE(skill);
  skill->ActiveCondition = "ground";
  client.PlayerAutoCombatSetting->EnableGroundSkillAutoMode = false;
  client.AutoPlay->Stop();
  Keys::Press(Key::D1);
  Until("aim", [] { return ClientLib::SkillUsage::IsAimingAtGroundSkill; });
  ReqWarpByZoneTable(client, 17002, false, {0, 0}, {1, 0});
  Until("way", [] { return GameManager::IsZoneChanging(); });
  Keys::Release(Key::D1);
  Until("hills", [this] { return client.ZoneId() == 17002 && client.Player && !GameManager::IsZoneChanging(); });
  Run(1);
  const Util::Vec2 start = client.Player->Position();
  Touches::Begin(engine::Camera::Main()->ToUi(ClientUtil::GetGroundPosition(start + Util::Vec2(3, 0))));
  Run(0.05);
  Touches::End();
  EXPECT_GT(WayIn(2), 1);
}

TEST_F(SteeringTest, ACutsceneIsWatchedInPeace) {
  WatchTheTale();
  Keys::Press(Key::Left);
  EXPECT_LT(WayIn(1.5), 0.5);
  Click("Btn_Skip");
  Until("its end", [] { return !TimeLinePlayer::IsPlay(); });
  EXPECT_GT(WayIn(1), 2);
  Keys::Release(Key::Left);
  Keys::Press(Key::Right);
  Run(1);
  Keys::Release(Key::Right);

  // A player who is taken away has the next zone before him.
  WatchTheTale();
  ReqWarpByZoneTable(client, 17002, false, {0, 0}, {1, 0});
  Until("hills", [this] { return client.ZoneId() == 17002 && client.Player && !GameManager::IsZoneChanging(); });
  Run(1);
  EXPECT_FALSE(TimeLinePlayer::IsPlay());
  EXPECT_TRUE(Shown("UIWindow_MainUI"));
}

}  // namespace
