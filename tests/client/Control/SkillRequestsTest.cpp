/*
 * Checks how a chosen skill becomes an attack request, a chase or a refusal, and how the
 * automation holds and releases the buttons for it. Fighting sets up four skills on four buttons:
 * a plain hit, one aimed at the ground, a charged one and a channelled one. The aiming tests go
 * through Use, which clears earlier waits, asks for the skill and turns the outcome into a short
 * text. The automation tests press through BindBtnAndUseSkill, put the player into the caster
 * state by hand and then let time pass. Settings, targets and MP live in the shared client, so
 * steps within a test build on each other.
 */
#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Combat.h"

namespace ClientLib {
namespace {

using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::EIdspace;
using Packet::Message::PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY;
using Tests::Info;
using Util::Vec2;
using InputMode = VirtualInput::InputMode;

struct Fighting : Tests::Meadow {
  SkillManager& skills = *client.SkillManager;
  AutoCombatSetting& settings = *client.PlayerAutoCombatSetting;

  // Bomb, Bolt and Beam build on Hit through Extend. The numbers the tests lean on are Hit's range
  // of 3 and ChaseSight of 6, Bomb's price of 5 MP, Bolt's charge times of 0.5 and 1, and the
  // limit of three for Beam in BT_SkillSet.
  Fighting()
      : Meadow{
            R"(<idspace id="Skill">
      <class ClassId="1" ClassName="Hit" SkillType="NormalAttack" ActiveType="Shot" ActiveCondition="target" SkillTargetRelation="Enemy"
        MaxTargetRange="3" ChaseSight="6" AutoUseTargetRange="[0,2]"/>
      <class ClassId="2" ClassName="Bomb" Extend="Hit" SkillType="ActiveSkillAttack" ActiveCondition="ground" ConsumeMP="5" UsableStance="{Bow,Sword}"/>
      <class ClassId="3" ClassName="Bolt" Extend="Hit" ActiveType="Charge" StartTimesByLevelOfCharge="{0.5,1}" ChargeCountOnShot="1"/>
      <class ClassId="4" ClassName="Beam" Extend="Hit" ActiveType="Channeling" ChannelingActiveType="hold"/></idspace>)",
            R"(<idspace id="SkillSlot"><category name="Fighter">
      <class ClassId="1" ClassName="a" SkillName="Hit" UnlockJobLv="0" KeyBinding="Attack"/>
      <class ClassId="2" ClassName="b" SkillName="Bomb" UnlockJobLv="0" KeyBinding="Skill1"/>
      <class ClassId="3" ClassName="c" SkillName="Bolt" UnlockJobLv="0" KeyBinding="Skill2"/>
      <class ClassId="4" ClassName="d" SkillName="Beam" UnlockJobLv="0" KeyBinding="Skill3"/></category></idspace>)",
            R"(<idspace id="BT_SkillSet"><category name="Fight"><class ClassId="1" ClassName="a" SkillName="Beam" Channeling_MaxCount="3"/>
      </category></idspace>)"} {
    // Links the job to the Fight category above, which is where Beam's Channeling_MaxCount comes
    // from.
    Player().JobClass->ReplaceProperty("BT_SkillSet", "Fight");
    client.Mode(ServerMode::ZONE);
    client.Character->AddJob(JobFactory::CreateInstance(1, 500));
    // Handles are the class id plus 100, so 101 to 104, which keeps the two kinds of number apart.
    for (const int32_t classId : {1, 2, 3, 4}) skills.Add(SkillFactory::CreateInstance(classId, classId + 100));
    Player().Set("MP", 10);
    Run(0.01);
    Requests();
  }
  // Where the attack goes, or whether it has to wait.
  std::string Use(int32_t classId) {
    // Both steps are needed before each use, since the same skill asked for again at once is
    // refused.
    client.Clock->Advance(1);
    client.SkillRequests->EndWaits();
    Requests();
    const Ref<SkillInstance> skill = skills.FindSkillByClassID(classId);
    // A false result has two meanings: the player is walking up to the target first, or the skill
    // can't be used. A chase left over from an earlier use would make a plain refusal read as
    // "chase", so tests call EndChase before going on.
    if (!OnChangeSkillKv7(client, skill)) return client.Targets->ChaseSkillId() ? "chase" : "no";
    const auto& attack = zone.LastRequest<PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY>();
    return Format("{0} at {1} {2} to {3:0.#} {4:0.#}", attack.mainTargetHandle, attack.skillPosX, attack.skillPosY, attack.dx, attack.dy);
  }
  // Stands in for the server's answer to a cast. The skill is set after the change of state, so it
  // is the current one whatever entering ATTACK does.
  void Attack(int32_t classId, CasterState state) {
    const Ref<SkillInstance> skill = skills.FindSkillByClassID(classId);
    Player().ActionFSM->ChangeState(GameCommon::ACTIONFSMSTATE::ATTACK);
    Player().CurrentAttackInstance = skill;
    Player().CasterState(state);
  }
};

TEST(SkillRequests, WhereASkillIsAimed) {
  Fighting field;
  field.settings.EnableAutoTargeting = field.settings.EnableSkillChase = true;
  field.Player().LookDir({1, 0});
  EXPECT_EQ(field.Use(1), "0 at 0 0 to 1 0");
  EXPECT_EQ(field.Use(2), "0 at 0 0 to 1 0");  // on the player, which keeps looking ahead

  // At distance 2 the wolf is within range 3. Hit names him as target and turns to him but leaves
  // the position at 0 0, whereas Bomb also sends the spot where he stands.
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2, 2, {0, 2}));
  field.client.Targets->Choose(2);
  EXPECT_EQ(field.Use(1), "2 at 0 0 to 0 1");
  EXPECT_EQ(field.Use(2), "2 at 0 2 to 0 1");
  // Distance 5 is beyond the range of 3 but within ChaseSight 6, so the player follows. At 9 he is
  // beyond both, and the attack goes out from where the player stands.
  wolf.Position({0, 5});
  EXPECT_EQ(field.Use(1), "chase");
  EXPECT_EQ(field.client.Targets->ChasedHandle(), 2);
  field.client.Targets->EndChase();
  wolf.Position({0, 9});
  EXPECT_EQ(field.Use(1), "2 at 0 0 to 0 1");  // too far to follow
  EXPECT_EQ(field.Use(2), "2 at 0 9 to 0 1");

  // The player aims by hand.
  field.settings.EnableGroundSkillAutoMode = false;
  field.client.VirtualPlayerInput->CurrentInputMode(InputMode::TouchMode);
  // In touch mode, with the automatic ground mode off, the skill's own Position decides the spot
  // and the direction. The chosen wolf is still sent as the main target.
  field.skills.FindSkillByClassID(2)->Position = {4, 0};
  EXPECT_EQ(field.Use(2), "2 at 4 0 to 1 0");

  // The friend stands at {1, 0}, so a direction of 1 0 would fit him as well. It is the handle 0
  // that shows he was not taken as a target.
  field.Enter(Info(EIdspace::Npc, 3, 1, {1, 0}));  // a friend
  field.client.Targets->Choose(3);
  EXPECT_EQ(field.Use(1), "0 at 0 0 to 1 0");
  field.client.Targets->Choose(2);
  // Without auto targeting even a chosen enemy is left out of the request.
  field.settings.EnableAutoTargeting = false;
  EXPECT_EQ(field.Use(1), "0 at 0 0 to 1 0");
}

TEST(SkillRequests, WhoeverIsNearIsStruckWhereTheTargetHasFallen) {
  Fighting field;
  field.settings.EnableAutoTargeting = field.settings.EnableSkillChase = true;
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2, 2, {0, 9}));
  field.Enter(Info(EIdspace::Npc, 3, 2, {0, -2}));
  field.client.Targets->Choose(2);
  EXPECT_EQ(field.Use(1), "2 at 0 0 to 0 1") << "however far he is";
  // The fallen wolf stays in the field and stays chosen, so the skill itself has to pass him over.
  // The other enemy is 2 away in the opposite direction, hence 0 -1.
  wolf.Set("HP", 0);
  EXPECT_EQ(field.Use(1), "3 at 0 0 to 0 -1");
  field.settings.TargetLock = true;
  // The last argument is the target's handle. With TargetLock on, the 0 replaces the wolf as main
  // target instead of being ignored.
  RequestSkillUse(field.client, field.skills.FindSkillByClassID(1), {1, 0}, 0);
  EXPECT_EQ(field.client.Targets->MainHandle(), 0) << "the last skill's target, also if there was none";
}

TEST(SkillRequests, WhenNoSkillIsCast) {
  Fighting field;
  EXPECT_NE(field.Use(1), "no");
  const Ref<SkillInstance> hit = field.skills.FindSkillByClassID(1);
  // Called directly and not through Use, so neither the clock nor the waits have moved since the
  // cast before.
  EXPECT_FALSE(OnChangeSkillKv7(field.client, hit));  // the same again at once
  EXPECT_FALSE(OnChangeSkillKv7(field.client, nullptr));
  field.Player().Set("MP", 4);
  EXPECT_EQ(field.Use(2), "no");
  // The price is 5, so 4 MP is too little and exactly 5 is enough.
  field.Player().Set("MP", 5);
  EXPECT_NE(field.Use(2), "no");
  // Bomb lists Bow and Sword as its stances, and a player without a stance matches neither.
  field.Player().Stance = nullptr;
  EXPECT_EQ(field.Use(2), "no");
  field.Attack(4, CasterState::Channeling);
  EXPECT_EQ(field.Use(1), "no");
}

TEST(SkillRequests, WhatTheAutomationMayChoose) {
  Fighting field;
  const auto isAvailable = [&](int32_t classId) { return CheckAvailableSkill(field.client, field.skills.FindSkillByClassID(classId)); };
  EXPECT_TRUE(isAvailable(1) && isAvailable(2));
  EXPECT_FALSE(isAvailable(9));
  field.Player().Set("MP", 4);
  EXPECT_FALSE(isAvailable(2));
  // A price of -1 is all that the player can have.
  field.skills.FindSkillByClassID(2)->Set("ConsumeMP", -1);
  // The price of -1 becomes 5 here: the 4 MP from before fall short, and 5 just cover it.
  field.Player().Set("MaxMP", 5);
  EXPECT_FALSE(isAvailable(2));
  field.Player().Set("MP", 5);
  EXPECT_TRUE(isAvailable(2));
}

TEST(SkillRequests, TheAutomationPressesAndLetsGo) {
  Fighting field;
  field.client.AutoPlay->Mode(PlayerAutoMode::AutoCombat);
  VirtualInput& input = *field.client.VirtualPlayerInput;
  const auto press = [&](int32_t classId) {
    BindBtnAndUseSkill(field.client, field.Player(), *field.skills.FindSkillByClassID(classId), false);
  };
  // A shot is pressed and released within the one call, so the request is out and no button stays
  // down. The charged skill below keeps its button pressed until the automation lets go.
  press(1);
  EXPECT_EQ(field.Requests(), "ATTACKSTART_NOTIFY ");
  EXPECT_FALSE(input.AnyButtonPressed());
  field.client.SkillRequests->EndWaits();

  press(3);
  EXPECT_TRUE(input.IsButtonPressed(ButtonType::Skill2));
  field.Attack(3, CasterState::Charge);
  press(1);
  EXPECT_FALSE(input.IsButtonPressed(ButtonType::Attack));  // one after the other
  // The attack's time moves first, so that the two checks judge the new time. Both run each time,
  // though only one skill is being cast.
  const auto runFor = [&](double seconds) {
    field.Player().ActionFSM->Update(seconds);
    AutoCancelChargeSkill(field.client);
    AutoCancelChannelingSkill(field.client);
  };
  runFor(1);
  EXPECT_TRUE(input.IsButtonPressed(ButtonType::Skill2));
  // The last charge level starts at 1. After exactly 1 second the button is still held, and at 1.1
  // it is let go, so the time has to pass the level and not merely reach it.
  runFor(0.1);
  EXPECT_FALSE(input.IsButtonPressed(ButtonType::Skill2));

  // A channelled skill goes on while enemies are near, three times at most.
  field.Enter(Info(EIdspace::Npc, 2, 2, {0, 3.4}));
  const auto channels = [&](int32_t useCount) {
    field.Attack(4, CasterState::Channeling);
    field.skills.FindSkillByClassID(4)->Set("SkillUseCount", useCount);
    // The button is pressed anew for each case, because the case before may have released it. A
    // use count of 2 is below the limit of 3 and goes on, while 3 reaches it and stops.
    input.SetButtonPressed(ButtonType::Skill3, true, InputMode::AIMode);
    runFor(0.1);
    return input.IsButtonPressed(ButtonType::Skill3);
  };
  EXPECT_TRUE(channels(2));
  EXPECT_FALSE(channels(3));
  // The count of 2 passed while the enemy was there, so the release that follows is due to his
  // absence.
  field.client.RemoveFieldObject(2);
  EXPECT_FALSE(channels(2));
}

TEST(SkillRequests, WhatAutomaticPlayHasChargedIsUsedAsItEnds) {
  for (const bool isHeldByPlayer : {false, true}) {
    Fighting field;
    VirtualInput& input = *field.client.VirtualPlayerInput;
    field.client.AutoPlay->Mode(PlayerAutoMode::AutoCombat);
    BindBtnAndUseSkill(field.client, field.Player(), *field.skills.FindSkillByClassID(3), false);
    field.Attack(3, CasterState::Charge);
    // The touch takes over a button that the automation pressed. From then on it is the player's,
    // and stopping the automation must neither release it nor send anything.
    if (isHeldByPlayer) input.SetButtonPressed(ButtonType::Skill2, true, InputMode::TouchMode);
    // Drops what the press sent, so that the check below sees just the requests caused by Stop.
    field.Requests();
    field.client.AutoPlay->Stop();
    EXPECT_EQ(input.IsButtonPressed(ButtonType::Skill2), isHeldByPlayer);
    EXPECT_EQ(field.Requests(), isHeldByPlayer ? "" : "CANCEL_SKILL ");
  }
}

}  // namespace
}  // namespace ClientLib
