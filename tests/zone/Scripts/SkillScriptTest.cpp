/*
 * Runs skill scripts on the player of a small fight and checks what a use costs, changes and
 * answers. The fixture loads its skill and buff rows first, then Add puts a skill into the
 * player's inventory and Use sends it a use message and returns the MP left. The buff script reads
 * a static price at each use, so a test sets the price after applying the buff and before the next
 * use.
 */
#include <gtest/gtest.h>

#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Buff/BuffCommon.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace ZoneServerLib::Scripting::Buff {

static double price;
BUFF(TestPrice) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    m.ConsumeMP = price;
    m.RegenSPUseSkill = 3;
  }
};

namespace {

constexpr std::string_view kSkills = R"(<idspace id='Skill' partial='true'>
  <class ClassId='201' ClassName='Volley' Extend='Smash' Script='WalkAttack'/>
  <class ClassId='202' ClassName='Arrow' Extend='Smash' Script='ChangeSkillObject' CreateSkillObjectAngle='{10, 20}'/>
  <class ClassId='203' ClassName='Gate' Extend='Hit' Script='Warp' BonusTpToSpend='5'/>
</idspace>)";
constexpr std::string_view kBuffs = R"(<idspace id='Buff' partial='true'>
  <class ClassId='201' ClassName='Price' Script='TestPrice' BuffType='Buff'/>
</idspace>)";

struct SkillScripts : testing::Test {
  Fight fight;
  Tables tables{kSkills, kBuffs};
  FieldObject& player = fight.Player;

  SkillInstance& Add(std::string_view name) {
    const auto skill = SkillFactory::CreateInstance(fight.Engine, name);
    player.SkillInventory()->AddSkill(skill, false);
    // The local pointer ends here, so callers rely on the inventory to keep the skill alive.
    return *skill;
  }
  // The MP that are left of 20 after a use.
  double Use(SkillInstance& skill) {
    player.MP(20);
    SkillUseMessage use;
    skill.UseSkillMessage(&use);
    return player.MP();
  }
};

TEST_F(SkillScripts, CostMP) {
  SkillInstance &smash = Add("Smash"), &hit = Add("Hit");
  // Smash costs 10, and exactly 10 is enough while 9 is not. Hit is free: it passes with 9 MP and
  // leaves all 20.
  player.MP(10);
  EXPECT_TRUE(smash.CheckUseSkill());
  player.MP(9);
  EXPECT_FALSE(smash.CheckUseSkill());
  EXPECT_TRUE(hit.CheckUseSkill());
  EXPECT_EQ(Use(hit), 20);
  EXPECT_EQ(player.LastSPRegenTime(), 0);
  EXPECT_EQ(Use(smash), 10);
  // Only the paid use moves the regeneration time; after the free one it was still 0.
  EXPECT_EQ(player.LastSPRegenTime(), player.Time_Total() + 4);

  // The user's buffs may change the price. A price above the user's MP isn't taken.
  BuffHelper::AddWithApply(&player, "Price", {.applyType = "Force"});
  price = 5.9;
  // The fraction of the price is dropped, so 5.9 takes 5, and the buff's 3 come back: 18.
  EXPECT_EQ(Use(smash), 20 - 5 + 3);
  price = 21;
  // The 3 are given even when the price of 21 isn't taken, which leaves 23.
  EXPECT_EQ(Use(smash), 20 + 3);
}

TEST_F(SkillScripts, MonstersAndFellowsHaveNoKindOfMP) {
  const auto smash = SkillFactory::CreateInstance(fight.Engine, "Smash");
  fight.Wolf.SkillInventory()->AddSkill(smash, false);
  LogLines log;
  SkillUseMessage use;
  smash->UseSkillMessage(&use);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(SkillScripts, GiveBackTheSpeedThatTheyTook) {
  SkillInstance& volley = Add("Volley");
  volley.Set("MulMoveSpeed", 20);
  // An end without a use before it must leave the 20 alone, as no speed has been taken yet.
  volley.OnEnd();
  EXPECT_EQ(volley.Get("MulMoveSpeed"), 20);
  Use(volley);
  EXPECT_EQ(volley.Get("MulMoveSpeed"), -50);
  volley.OnEnd();
  // The old value comes back, not zero: 20 becomes -50 during the use and 20 again after it.
  EXPECT_EQ(volley.Get("MulMoveSpeed"), 20);
}

TEST_F(SkillScripts, WarpTheirUser) {
  using Warped = Packet::Message::PKS_ZC_FIELDOBJECT_WARP;
  SkillInstance& warp = Add("Gate");
  // The check itself sends the refusal to the client.
  EXPECT_FALSE(warp.CheckUseSkill());
  auto answers = fight.Client.Take<Warped>();
  ASSERT_EQ(answers.size(), 1u);
  EXPECT_EQ(answers[0].result, Warped::RESULT::FAIL_NOT_ENOUGH_BONUS_TP);
  warp.Set("BonusTpToSpend", 0);
  EXPECT_TRUE(warp.CheckUseSkill());

  EXPECT_EQ(Use(warp), 20);
  EXPECT_TRUE(fight.Client.Take<Warped>().empty());  // no destination

  Add("Warp_Start");
  Add("Warp_End");
  ScriptLib::Util::WarpDestPlayAni(player, {5, -3}, {0, 1}, true, false, false, "test_field");
  fight.Run(3);
  EXPECT_EQ(player.Position(), Vec2(5, -3));
  EXPECT_EQ(player.LookDirection(), Vec2(0, 1));
  answers = fight.Client.Take<Warped>();
  ASSERT_EQ(answers.size(), 1u);
  EXPECT_EQ(answers[0].result, Warped::RESULT::SUCCESS_STOP_AUTO);
  EXPECT_EQ(player.CurrentAction(), GameCommon::ACTIONFSMSTATE::IDLE);
}

TEST_F(SkillScripts, MayCreateOtherObjects) {
  SkillInstance& arrow = Add("Arrow");
  EXPECT_FALSE(arrow.CreateCustomSkillObjects());
  // The property's name ends in the skill's class name and its value names the object to create.
  // The angles still come from the skill's row, which gives no distances.
  player.Set("ChangeSkillObj_Arrow", "Cry");
  const auto objects = arrow.CreateCustomSkillObjects();
  ASSERT_TRUE(objects);
  EXPECT_EQ(objects->Names, Seq<Str>({"Cry"}));
  EXPECT_EQ(objects->Angles, Seq<int32_t>({10, 20}));
  EXPECT_TRUE(objects->Dists.IsNull());
}

}  // namespace
}  // namespace ZoneServerLib::Scripting::Buff
