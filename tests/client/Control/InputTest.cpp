/*
 * Drives the client's controls through VirtualInput and checks what comes out, either as events or
 * as requests to the server. The first test collects the events in a string. The others build a
 * Playing field whose single skill gets its behaviour from the attributes each test passes in,
 * then press Skill1 or push the stick and compare the names that Requests() returns. Requests()
 * also empties its list, so an answer covers what was sent since the last call. The clock, the
 * waits after a skill and the boot time are moved by hand, and a test must do so before it expects
 * a second use.
 */
#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/WorldClock.h"
#include "client/World/DungeonRun.h"
#include "foundation/Util/Time.h"
#include "tests/client/Meadow.h"

namespace ClientLib {
namespace {

using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;
using InputMode = VirtualInput::InputMode;

TEST(VirtualInput, WhatAButtonTells) {
  Client client;
  VirtualInput& input = *client.VirtualPlayerInput;
  VirtualInput::ButtonInput& button = *input.GetButtonInput(ButtonType::Jump);
  std::string told;
  const Subscription triggered = button.OnTriggered.Subscribe([&](ButtonType, bool now) { told += now ? "trigger " : "untrigger "; });
  const Subscription pressed =
      button.OnPressed.Subscribe([&](ButtonType, bool before, bool now) { told += Format("{0}>{1} ", int(before), int(now)); });
  const Subscription taken = input.OnPlayerInput.Subscribe([&] { told += "player "; });
  // std::exchange hands back the events of this one call and leaves the string empty for the next.
  // Their order in the string is the order in which they were raised.
  const auto press = [&](bool isPressed, InputMode mode) {
    input.SetButtonPressed(ButtonType::Jump, isPressed, mode);
    return std::exchange(told, "");
  };
  client.Clock->Set(10);
  EXPECT_EQ(press(true, InputMode::JoystickMode), "trigger 0>1 ");
  // Pressing a held button again still raises OnPressed, as 1>1, but ends the trigger: a trigger
  // marks the change from up to down, not the holding.
  EXPECT_EQ(press(true, InputMode::TouchMode), "player untrigger 1>1 ");
  EXPECT_TRUE(input.AnyButtonPressed());
  client.Clock->Set(12);
  EXPECT_EQ(press(false, InputMode::AIMode), "1>0 ");
  // The last player input was at 10 and the release at 12 came in AIMode, so 12 - 10 = 2 remains.
  // Had the release counted, this would be 0.
  EXPECT_EQ(input.PlayerInputElapsedTime(), 2);  // the automation isn't the player
  EXPECT_EQ(press(true, InputMode::AIMode), "trigger 0>1 ");
  EXPECT_TRUE(input.AnyButtonTriggeredWithout({ButtonType::Attack}));
  EXPECT_FALSE(input.AnyButtonTriggeredWithout({ButtonType::Jump}));

  // A handler that lets go of the button itself.
  const Subscription release = button.OnPressed.Subscribe([&](ButtonType, bool, bool now) {
    // The check of now ends the recursion, because the release raises OnPressed again. The release
    // made in here must outlast the press that is still being reported, so the button ends up not
    // pressed, and the inner change is told as 0>0.
    if (now) input.SetButtonPressed(ButtonType::Jump, false, InputMode::AIMode);
  });
  input.ResetPressed();
  told.clear();
  press(true, InputMode::AIMode);
  EXPECT_FALSE(input.IsButtonPressed(ButtonType::Jump));
  EXPECT_EQ(press(true, InputMode::AIMode), "trigger 0>1 untrigger 0>0 ");

  // None yields a null pointer while Max throws, so a caller that may pass None has to check the
  // result.
  EXPECT_FALSE(input.GetButtonInput(ButtonType::None));
  EXPECT_THROW(input.GetButtonInput(ButtonType::Max), InvalidOperationError);
}

struct Playing : Tests::Meadow {
  VirtualInput& input = *client.VirtualPlayerInput;
  Ref<SkillInstance> skill;

  // The player knows a skill of class 1, which is on the button Skill1, and of handle 100.
  explicit Playing(std::string_view skillAttributes)
      : Meadow{
            Format("<idspace id='Skill'><class ClassId='1' ClassName='Slash' SkillTargetRelation='Enemy' {0}/></idspace>", skillAttributes),
            R"(<idspace id="SkillSlot"><category name="Fighter"><class ClassId="1" ClassName="a" SkillName="Slash" UnlockJobLv="0"
               KeyBinding="Skill1"/></category></idspace>)"} {
    client.Mode(ServerMode::ZONE);
    client.Character->AddJob(JobFactory::CreateInstance(1, 500));
    client.SkillManager->Add(skill = SkillFactory::CreateInstance(1, 100));
    // One short frame lets the client take in the job and the skill. The discarded Requests() then
    // drops what the setup sent, so that the first Press reports its own requests alone.
    Run(0.01);
    Requests();
  }
  // No frame runs between the change and the reading, so a request shows up here only if the
  // button's handlers send it at once. The stick tests differ: there a frame may have to pass
  // first.
  std::string Press(bool pressed) {
    input.SetButtonPressed(ButtonType::Skill1, pressed, InputMode::JoystickMode);
    return Requests();
  }
  // Puts the player into a channelled attack by hand, since no server answers the request. The
  // skill is set on both sides of the state change, so that it is current while ATTACK is entered
  // and also afterwards, whatever the change does to it.
  void Channel() {
    Player().CurrentAttackInstance = skill;
    Player().ActionFSM->ChangeState(GameCommon::ACTIONFSMSTATE::ATTACK);
    Player().CurrentAttackInstance = skill;
    Player().CasterState(CasterState::Channeling);
  }
};

TEST(PlayerInput, TheStickMovesAndStops) {
  Playing field("ActiveType='Shot' ActiveCondition='lookdir'");
  const auto push = [&](Vec2 direction) {
    field.input.SetDirection(direction, InputMode::JoystickMode);
    field.Run(0.01);
    return field.Requests();
  };
  EXPECT_EQ(push({1, 0}), "MOVEDIR_START ");
  EXPECT_TRUE(IsPlayerInputMode(field.client));
  EXPECT_EQ(push({0, 0}), "STOP_MOVEDEST ");
  // A stick that stays at rest must not repeat the stop request.
  EXPECT_EQ(push({0, 0}), "");
  field.client.CurrentMapType = GameCommon::FieldMapType::Dungeon;
  field.client.DungeonRun->Phase(Models::DungeonPopUpType::EndInfo);
  EXPECT_EQ(push({1, 0}), "");
  // Nothing touches the stick during this half second, and that is long enough for the player's
  // input mode to run out.
  field.Run(0.5);
  EXPECT_FALSE(IsPlayerInputMode(field.client));
}

TEST(PlayerInput, TheStickSwitchesTheTargetOfAChannelledSkill) {
  Playing field("ActiveType='Channeling' ActiveCondition='target' ChannelingType='autotarget' AutoAlignLimitAngle='-90'");
  // The boot time is global, so it is frozen here for repeatable results and must be set back to
  // nullptr at the end, or later tests would run on it.
  Util::Time::BootTimeSource = [] { return 1000.0; };
  // Seen along {0, 1}, handle 3 stands about 11 degrees to the right, 4 about 22 and 6 about 50,
  // while 5 is 11 degrees to the left. Pushing right therefore goes 2, 3, 4 and stops there, as 6
  // is too far aside.
  for (const auto& [handle, at] : {std::pair{2, Vec2(0, 5)}, {3, {1, 5}}, {4, {2, 5}}, {5, {-1, 5}}, {6, {6, 5}}})
    field.Enter(Info(EIdspace::Npc, handle, 2, at));
  field.Run(0.01);
  field.client.Targets->Choose(2);
  field.Channel();
  field.client.SkillRequests->Direction({0, 1});
  LookDir(field.client, {0, 1});
  const auto push = [&](double x) {
    field.input.SetDirection({x, 0}, InputMode::JoystickMode);
    return field.client.Targets->MainHandle();
  };
  EXPECT_EQ(push(1), 3);
  EXPECT_EQ(push(1), 3);  // too soon
  // 0.4 seconds after the last switch is enough for another. The look direction is restored before
  // each further push to the right, so that the angles stay as they were laid out.
  Util::Time::BootTimeSource = [] { return 1000.4; };
  LookDir(field.client, {0, 1});
  EXPECT_EQ(push(1), 4);
  Util::Time::BootTimeSource = [] { return 1001.0; };
  LookDir(field.client, {0, 1});
  EXPECT_EQ(push(1), 4);  // the next one stands outside the cone
  Util::Time::BootTimeSource = [] { return 1002.0; };
  EXPECT_EQ(push(-1), 3);
  Util::Time::BootTimeSource = nullptr;
}

TEST(PlayerInput, AButtonUsesItsSkill) {
  Playing field("ActiveType='Shot' ActiveCondition='lookdir' CooldownTime='1'");
  EXPECT_EQ(field.Press(true), "ATTACKSTART_NOTIFY ");
  EXPECT_TRUE(field.client.SkillRequests->IsHeld(1));
  EXPECT_EQ(field.Press(false), "");
  EXPECT_FALSE(field.client.SkillRequests->IsHeld(1));

  // The automation plays, but the player has just touched something.
  field.client.AutoPlay->Mode(PlayerAutoMode::AutoCombat);
  // Ending the waits and moving the clock gets the first use out of the way. What is left to hold
  // the skill back is the fresh player timestamp.
  field.client.SkillRequests->EndWaits();
  field.client.Clock->Advance(1);
  field.input.SetPlayerInputTimestamp(field.client.Clock->Now());
  field.input.GetButtonInput(ButtonType::Skill1)->SetPressed(true, InputMode::JoystickMode);
  EXPECT_EQ(field.Requests(), "");
}

TEST(PlayerInput, AimedSkillsAreUsedWhenTheButtonIsLetGo) {
  Playing field("ActiveType='Shot' ActiveCondition='ground'");
  // With the automatic mode off, a press merely starts the aiming and the request waits for the
  // release. With it on, as at the end of this test, the press sends the request and the release
  // sends nothing.
  field.client.PlayerAutoCombatSetting->EnableGroundSkillAutoMode = false;
  EXPECT_EQ(field.Press(true), "");
  EXPECT_TRUE(SkillUsage::IsAimingAtGroundSkill);
  EXPECT_EQ(field.Press(true), "");  // again in each frame
  EXPECT_TRUE(SkillUsage::IsAimingAtGroundSkill);
  EXPECT_EQ(field.Press(false), "ATTACKSTART_NOTIFY ");
  EXPECT_FALSE(SkillUsage::IsAimingAtGroundSkill);

  field.client.SkillRequests->EndWaits();
  field.client.Clock->Advance(1);
  // The skill now costs more than the player has, so the release casts nothing. It must still end
  // the aiming, whose flag belongs to no client and would otherwise stay set.
  field.skill->Set("ConsumeMP", 1000);
  field.Press(true);
  EXPECT_EQ(field.Press(false), "");
  EXPECT_FALSE(SkillUsage::IsAimingAtGroundSkill) << "it would keep taps and the stick from the field";
  field.skill->Set("ConsumeMP", 0);

  field.client.SkillRequests->EndWaits();
  field.client.Clock->Advance(1);
  field.client.PlayerAutoCombatSetting->EnableGroundSkillAutoMode = true;
  EXPECT_EQ(field.Press(true), "ATTACKSTART_NOTIFY ");
  EXPECT_EQ(field.Press(false), "");
}

TEST(PlayerInput, ASecondPressEndsARepeatedlyAimedSkill) {
  Playing field("ActiveType='Channeling' ActiveCondition='groundwait' ChannelingActiveType='repeatwait'");
  EXPECT_EQ(field.Press(true), "");
  EXPECT_EQ(field.Press(false), "ATTACKSTART_NOTIFY ");
  // Without this the wait left by the first cast could hold off the second press. That press finds
  // the skill channelling, so letting go cancels it instead of casting anew.
  field.client.SkillRequests->EndWaits();
  field.Channel();
  field.Press(true);
  EXPECT_EQ(field.Press(false), "CANCEL_SKILL ");
}

}  // namespace
}  // namespace ClientLib
