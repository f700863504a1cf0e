/*
 * Sends attack and cheer packets through the zone's packet dispatcher and checks the reply
 * together with its effect on player, skill and caster. Learn gives the player a skill and points
 * the shared request at it; Attack sends that request and returns the result of its one reply. The
 * request keeps its values from call to call, so a test changes only what it is about and has to
 * put back what the next call needs.
 */
#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Requests/ClientPacketDispatcher.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using GameCommon::ACTIONFSMSTATE;
using GameCommon::CasterState;
using enum PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT;

namespace {

// Skills without a button that are aimed in different ways; the wolf stands two steps away.
struct CombatRequestsTest : testing::Test {
  Tests::Fight fight;
  // References into fight, which therefore has to be declared first.
  FieldObject &player = fight.Player, &wolf = fight.Wolf;
  PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY request;

  CombatRequestsTest() {
    // The rows are added to the Skill table and inherit what they leave out: "Wave" and "Cone"
    // take the ground aiming and the range of 5 from "Rain".
    fight.Data.Add(R"(<idspace id="Skill" partial="true">
      <class ClassId="101" ClassName="Shout" Extend="Hit" ActiveCondition="lookdir"/>
      <class ClassId="102" ClassName="Rain" Extend="Hit" ActiveCondition="ground" GroundShape="circle" GroundShapeMin="1" BaseGroundShapeMax="5"/>
      <class ClassId="103" ClassName="Wave" Extend="Rain" GroundShape="circledir" GroundShapeMin="0" GroundShapeOffset="0.5"/>
      <class ClassId="104" ClassName="Cone" Extend="Rain" GroundShape="star"/>
      <class ClassId="105" ClassName="Odd" Extend="Hit" ActiveCondition="sometimes"/>
      <class ClassId="106" ClassName="Beam" Extend="Hit" ActiveType="channeling" ChannelingActiveType="repeatwait" ChannelingType="autotarget"/>
      </idspace>)");
    fight.Run(0.3);
    // By default the request names the wolf but points along (0, 1), away from it, so the look
    // direction afterwards tells which of the two was used.
    request.mainTargetHandle = wolf.Handle();
    request.dy = 1;
  }
  // The skill must be both in the inventory and in the cooldown manager before it is used. Each
  // call redirects the request to the newest skill, so after clearing the inventory a test has to
  // learn again.
  SkillInstance& Learn(const char* name) {
    auto& skills = *player.SkillInventory();
    const auto skill = SkillFactory::CreateInstance(fight.Engine, name);
    skills.AddSkill(skill, false);
    skills.CooldownGroupManager.Add(*skill);
    request.skillHandle = skill->Handle();
    return *skill;
  }
  void Ask(const auto& packet) { fight.Client.Zone->PacketDispatchInst().OnPacketReceive(packet); }
  // Expects exactly one reply, and one that names the skill asked for, so that a request left
  // unanswered or answered twice shows up in whichever test causes it.
  PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT Attack() {
    Ask(request);
    const auto replies = fight.Client.Take<PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL>();
    EXPECT_EQ(replies.size(), 1u);
    EXPECT_EQ(replies.at(0).skillHandle, request.skillHandle);
    return replies.at(0).result;
  }
};

}  // namespace

TEST_F(CombatRequestsTest, AHitTurnsThePlayerAndBeginsTheChase) {
  const auto& hit = Learn("Hit");
  EXPECT_EQ(Attack(), SUCCESS);
  // Turned towards the wolf, not along the (0, 1) of the request.
  EXPECT_EQ(player.LookDirection(), Vec2(1, 0));
  EXPECT_EQ(player.CurrentSkillInstance(), &hit);
  EXPECT_EQ(player.ChaseTargetHandle(), wolf.Handle());
  // The action changes only with the next frame, and the check below needs the attack to be under
  // way.
  fight.Frame();
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::ATTACK);

  PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED other;
  Ask(other);
  EXPECT_EQ(player.ChaseTargetHandle(), wolf.Handle()) << "not during an attack";
}

TEST_F(CombatRequestsTest, BothSidesAgreeAboutThePlace) {
  LogLines log;
  Learn("Hit");
  // The server has the player at 0, so the difference is 2.5 and the attack is refused. The
  // client's place is taken over all the same, which makes the next request, at -0.5, only 2 away
  // and acceptable.
  request.PlayerPosX = -2.5;
  EXPECT_EQ(Attack(), INVALID);
  EXPECT_EQ(player.Position(), Vec2(-2.5, 0));
  EXPECT_EQ(log.Take(), "W PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY: pos diff is 2.5. this request is skipped.\n");
  request.PlayerPosX = -0.5;
  EXPECT_EQ(Attack(), SUCCESS);
}

TEST_F(CombatRequestsTest, SkillsAreAimedAsTheirRowsSay) {
  // "Rain" reaches from 1 to 5, so 3 passes while 0.5 and 6 do not, and the player faces the
  // ground point even with a target named. "Wave" is asked for at 4 and placed at 2, its
  // GroundShapeOffset being 0.5. For "Cone" the range is not applied: 90 passes. An unknown
  // ActiveCondition, as in "Odd", is refused.
  const struct {
    const char* skill;
    bool hasTarget;
    Vec2 ground;
    PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT result;
    Vec2 look, place;
  } cases[] = {
      {"Shout", true, {}, SUCCESS, {0, 1}, {0, 0}},
      {"Hit", false, {}, SUCCESS, {0, 1}, {0, 0}},
      {"Rain", true, {0, -3}, SUCCESS, {0, -1}, {0, -3}},
      {"Rain", true, {0, -0.5}, INVALID, {}, {}},
      {"Rain", true, {0, 6}, INVALID, {}, {}},
      {"Wave", true, {0, 4}, SUCCESS, {0, 1}, {0, 2}},
      {"Cone", true, {0, 90}, SUCCESS, {0, 1}, {0, 90}},
      {"Odd", true, {}, INVALID, {}, {}},
  };
  for (const auto& c : cases) {
    // Skill, caster state and look direction are reset because the cases share one player. No case
    // expects (-1, 0), so a player who failed to turn is noticed.
    player.SkillInventory()->Clear();
    player.SkillCaster()->ResetCasterState();
    player.LookDirection({-1, 0});
    auto& skill = Learn(c.skill);
    request.mainTargetHandle = c.hasTarget ? wolf.Handle() : 0;
    request.skillPosX = static_cast<float>(c.ground.X);
    request.skillPosY = static_cast<float>(c.ground.Y);
    EXPECT_EQ(Attack(), c.result) << c.skill << ' ' << c.ground.Y;
    // The last two columns mean nothing for a refused attack.
    if (c.result != SUCCESS) continue;
    EXPECT_EQ(player.LookDirection(), c.look) << c.skill;
    EXPECT_EQ(skill.Position(), c.place) << c.skill;
  }
}

// Else a skill that the client sends off at its target is refused without a word.
TEST_F(CombatRequestsTest, GroundSkillsReachAsFarAsTheirTargets) {
  int count = 0;
  for (const auto& row : IES::IESTableManager::GetTable("Skill")->Rows()) {
    if (row->GetStringOrDefault("ActiveCondition") != "ground") continue;
    ++count;
    player.SkillInventory()->Clear();
    player.SkillCaster()->ResetCasterState();
    // Refilled for each row, so that MP spent on earlier skills cannot make a later one fail.
    player.MP(player.MaxMP());
    // Aims exactly at the far end of the skill's target range, the longest throw a client would
    // make at a target.
    request.skillPosY = static_cast<float>(Learn(row->ClassName().c_str()).MaxTargetRange());
    EXPECT_EQ(Attack(), SUCCESS) << row->ClassName().c_str() << ' ' << request.skillPosY;
  }
  // Without this the test would also pass if no row matched and the loop checked nothing.
  EXPECT_GT(count, 5);
}

TEST_F(CombatRequestsTest, RefusalsSayWhy) {
  // Nothing has been learned yet, so the handle in the request belongs to no skill.
  EXPECT_EQ(Attack(), FAILED_NO_INSTANCE);
  Learn("Hit");
  wolf.SetPosition({9, 0});
  EXPECT_EQ(Attack(), INVALID) << "too far";
  // On an auto field "Hit" needs a target. The same request with no target succeeds as soon as the
  // flag is off, which also shows that the wolf's distance no longer matters.
  fight.Map->IsAutoField = true;
  request.mainTargetHandle = 0;
  EXPECT_EQ(Attack(), INVALID);
  fight.Map->IsAutoField = false;
  EXPECT_EQ(Attack(), SUCCESS);
  player.HP(0);
  EXPECT_EQ(Attack(), INVALID);
}

TEST_F(CombatRequestsTest, ARepeatedSkillWaitsForItsTurn) {
  Learn("Beam");
  auto& caster = *player.SkillCaster();
  // The state is set by hand instead of playing the skill. While casting, a repeat is refused;
  // while channeling, it is accepted but only noted in WaitSkillUsed, so no skill becomes the
  // current one.
  caster.CasterState(CasterState::Casting);
  EXPECT_EQ(Attack(), FAILED_REST_COOLDOWN);
  caster.CasterState(CasterState::Channeling);
  EXPECT_EQ(Attack(), SUCCESS);
  EXPECT_TRUE(caster.WaitSkillUsed);
  EXPECT_FALSE(player.CurrentSkillInstance());
}

TEST_F(CombatRequestsTest, CheersGiveABuffAndAreHeardByAll) {
  // Row 92 has neither buff nor messages, and cheering with it fails.
  fight.Data.Add(
      R"(<idspace id="Cheer"><class ClassId="91" ClassName="Hurrah" TargetBuffName="AttackUp" PlayerMsg="Cheers" TargetMsg="Cheered"/>
    <class ClassId="92" ClassName="Boo"/></idspace>)");
  fight.Data.Add(
      R"(<idspace id="NoticeMsg"><class ClassId="1" ClassName="Cheers" ArgsCount="1"/><class ClassId="2" ClassName="Cheered" ArgsCount="1"/></idspace>)");
  FieldObject& friendly = fight.AddPlayer({1, 1}).Player();
  PKS_CZ_FIELDOBJECT_CHEER_REQUEST cheer;
  std::string results;
  // Target 0 is paired with a good row, so the first refusal can only come from the target; the
  // second keeps the good target and changes the row.
  for (const auto& [target, row] : {std::pair(0, 91), {friendly.Handle(), 92}, {friendly.Handle(), 91}}) {
    cheer.TargetHandle = target;
    cheer.CheerClassId = row;
    Ask(cheer);
    results += Format("{0} ", fight.Client.Take<PKS_ZC_FIELDOBJECT_CHEER_RESULT>().at(0).Result);
  }
  EXPECT_EQ(results, "Invalid_Target Failed Success ");
  EXPECT_TRUE(friendly.HasBuff("AttackUp"));
  const auto notices = fight.Client.Take<PKS_ZC_NPC_NOTICE>();
  // Both notices stem from the one success, one over each of the two players; the refused cheers
  // add none.
  ASSERT_EQ(notices.size(), 2u);
  EXPECT_EQ(notices[0].npc_handle, player.Handle());
  EXPECT_EQ(notices[1].npc_handle, friendly.Handle());
}
