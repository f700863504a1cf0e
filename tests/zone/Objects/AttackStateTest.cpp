/*
 * Runs skills through the attack state on a simulated clock and checks which phase the caster is
 * in, when and where skill objects appear, how far the user moves and what is logged for bad data.
 * The fixture loads skill and animation rows, then moves the player onto a map that writes down
 * skill objects. A test starts a skill with Use, lets time pass with Run or Frame, and reads the
 * result from Phase, CurrentAction or Ground::Take.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "navigation/PathFinder/NavInfo.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillUseInfo.h"

using namespace ZoneServerLib;
using namespace GameCommon;
using Tests::Fight;

namespace {

// A row holds what differs from the row it extends, so a change to Twice reaches nearly all the
// others. The lists in braces run in parallel: the second object takes angle 90 and distance 2,
// which puts Second at (0,2) for a user at the origin who looks along (1,0).
constexpr const char* kSkills = R"x(<idspace id="Skill" partial="true">
  <class ClassId="101" ClassName="Twice" Extend="Hit" SkillType="ActiveSkillAttack" AnimNameAtShot="{Swing}" SkillObject="{First,Second}"
         CreateSkillObjectAngle="{0,90}" CreateSkillObjectDist="{1,2}" CreateSkillObjectDirection="{0,45}"/>
  <class ClassId="102" ClassName="Prepared" Extend="Twice" AnimNameAtCast="{Lift}"/>
  <class ClassId="103" ClassName="Held" Extend="Twice" ActiveType="Charge" AnimNameAtLoop="{Lift}" StartTimesByLevelOfCharge="{0.25,0.65}"
         ChargeCountOnShot="1" AllowMoveOnCast="true"/>
  <class ClassId="104" ClassName="Storm" Extend="Twice" ActiveType="Channeling" AnimNameAtChanneling="{Swing}" BaseLoopInterval="0.5"
         BaseConsumeMP="10" SkillObject="{First}" CreateSkillObjectAngle="{0}"/>
  <class ClassId="105" ClassName="Dash" Extend="Twice" IsMovement="true" ActiveCondition="target" BaseMaxTargetRange="9" MoveAfterDelay="0.1" MoveDistDuration="0.5"
         MoveDistVector="(0,0,5)"/>
  <class ClassId="106" ClassName="Lunge" Extend="Dash" MoveDistVector="(0,0,0)"/>
  <class ClassId="108" ClassName="Beam" Extend="Storm" ChannelingActiveType="hold" BaseLoopInterval="0.1"/>
  <class ClassId="107" ClassName="Empty" Extend="Hit" SkillType="ActiveSkillAttack" SkillObject=""/>
</idspace>)x";

struct AttackState : testing::Test {
  // Notes the skill objects instead of creating them.
  struct Ground : FieldMap {
    std::string made;
    using FieldMap::FieldMap;
    Ptr<IESTable> GetGenTable() override { return nullptr; }
    Ptr<FieldObject> AddFieldSkill(Ptr<FieldObject> owner, const SkillData& skill, std::string_view name,
                                   const Ref<SkillUseInfo>& sui) override {
      made += Format("{0}@{1:0.0} ({2:0.0},{3:0.0}) ", name, owner->Time_Total(), sui->StartPos->X, sui->StartPos->Y);
      return nullptr;
    }
    // Empties the notes as well, so each check sees what was added since the last one.
    std::string Take() { return std::exchange(made, ""); }
  };

  Fight fight;
  FieldObject& player = fight.Player;
  // Set before the constructor body replaces fight.Map, so it keeps the first map, whose NavInfo
  // Ground is built with.
  const std::shared_ptr<FieldMap> before = fight.Map;  // has the mesh
  std::shared_ptr<Ground> ground;

  // The order matters: the animation rows and the ActorPreset have to be there before
  // InitAnimControllerInfo looks them up, and the player has to leave the first map before
  // entering Ground.
  AttackState() {
    fight.Data.Add(kSkills);
    // Swing lasts 1 s and Lift 0.4 s; the expected times in the tests follow from these lengths.
    fight.Data.Add(R"(<idspace id="AnimList"><class ClassId="101" ClassName="K" length_Swing="1" length_Lift="0.4"/></idspace>)");
    // The two HitTime events set when a skill creates its first and second object.
    fight.Data.Add(R"(<idspace id="event_K"><category name="Swing">
      <class ClassId="1" ClassName="a" Enable="true" Type="HitTime" AniTime="0.25"/>
      <class ClassId="2" ClassName="b" Enable="true" Type="HitTime" AniTime="0.65"/>
      <class ClassId="3" ClassName="c" Enable="true" Type="AttackHoldDuration" AniTime="0.9"/></category></idspace>)");
    fight.Data.Add(R"(<idspace id="ActorPresetList"><class ClassId="101" ClassName="Knight" Animator="K"/></idspace>)");
    player.Set("ActorPreset", "Knight");
    player.SkillCaster()->InitAnimControllerInfo();
    player.LookDirection({1, 0});
    fight.Map->Remove(player, false);
    ground = std::make_shared<Ground>(fight.Engine, Ref<PathFinder::NavInfo>(fight.Map->NavInfo()),
                                      *IES::IESTableManager::GetClass("Zone", "test_field"), 1);
    ground->Init();
    fight.Map = ground;
    fight.Client.State = ClientState::Loading;
    ground->SendMsg(&player, "_entering_map");
    ground->Add(player, nullptr);
    // Enough to pay Storm's BaseConsumeMP of 10 twice.
    player.Set("MP", 25);
  }
  // Adds the skill the first time and finds the same instance again later, so a test may use a
  // skill twice. Success means just that the use was accepted; the phases need Run to advance.
  SkillInstance& Use(const char* name) {
    auto& skills = *player.SkillInventory();
    if (!skills.FindSkillByClassName(name)) skills.AddSkill(SkillFactory::CreateInstance(fight.Engine, name), false);
    auto& skill = static_cast<SkillInstance&>(*skills.FindSkillByClassName(name));
    EXPECT_EQ(skills.UseSkill(&skill), UseSkillResult::Success);
    return skill;
  }
  CasterState Phase() { return player.CasterState(); }
};

}  // namespace

TEST_F(AttackState, CreatesItsObjectsWhenTheAnimationHits) {
  Use("Twice");
  fight.Run(0.2);
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::ATTACK);
  EXPECT_EQ(ground->Take(), "");
  fight.Run(0.6);
  // The notes show the frame that acted on an event, so the hits at 0.25 and 0.65 appear as 0.4
  // and 0.8.
  EXPECT_EQ(ground->Take(), "First@0.4 (1.0,0.0) Second@0.8 (0.0,2.0) ");
  fight.Run(0.6);
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::IDLE);
  EXPECT_EQ(Phase(), CasterState::None);
}

// The time counts from the start of the first animation.
TEST_F(AttackState, HitsAfterItsPreparation) {
  Use("Prepared");
  fight.Run(0.3);
  EXPECT_EQ(Phase(), CasterState::Cast);
  fight.Run(0.6);
  // Lift takes 0.4 s, so the hit at 0.25 is already past when Swing begins and First follows at
  // once. The hit at 0.65 is still ahead, and Second comes at 0.8 as it does without a
  // preparation.
  EXPECT_EQ(ground->Take(), "First@0.6 (1.0,0.0) Second@0.8 (0.0,2.0) ");
}

TEST_F(AttackState, ChargesUntilItIsReleased) {
  Use("Held");
  fight.Run(0.2);
  EXPECT_EQ(Phase(), CasterState::Charge);
  // Letting go before the first start time, 0.25, ends the skill without a shot.
  player.SkillCaster()->Canceled(true);
  fight.Run(0.2);
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::IDLE) << "too early";
  EXPECT_EQ(ground->Take(), "");

  Use("Held");
  fight.Run(0.5);
  // Half a second lies between the start times 0.25 and 0.65, hence level 1; letting go now leads
  // to the shot.
  EXPECT_EQ(player.SkillCaster()->LevelOfCharge, 1);
  player.SkillCaster()->Canceled(true);
  fight.Run(0.5);
  EXPECT_EQ(Phase(), CasterState::Shot);
  EXPECT_NE(ground->Take().find("First@"), std::string::npos);
}

TEST_F(AttackState, ChannelsAsLongAsItsUserCan) {
  SkillInstance& storm = Use("Storm");
  fight.Run(0.6);
  EXPECT_EQ(Phase(), CasterState::Channeling);
  EXPECT_EQ(storm.SkillUseCount(), 1);
  fight.Run(0.5);
  EXPECT_EQ(storm.SkillUseCount(), 2);
  // Less than the 10 that Storm consumes, so channeling gives way to the shot.
  player.Set("MP", 5);
  fight.Run(0.2);
  EXPECT_EQ(Phase(), CasterState::Shot);
  fight.Run(1.5);
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::IDLE);
}

TEST_F(AttackState, HoldingCostsNothingBeforeThereIsSomethingToHold) {
  SkillInstance& beam = Use("Beam");
  fight.Run(0.3);
  // Several loop intervals of 0.1 s fit into this time, yet nothing is counted until the first
  // object exists.
  EXPECT_EQ(Phase(), CasterState::Channeling);
  EXPECT_EQ(ground->Take(), "");
  EXPECT_EQ(beam.SkillUseCount(), 0);
  fight.Run(0.4);
  EXPECT_NE(ground->Take(), "");
  EXPECT_GT(beam.SkillUseCount(), 0);
}

TEST_F(AttackState, SkillsMoveTheirUser) {
  Use("Dash");
  fight.Run(0.4);
  // Halfway through the 0.5 s of movement; the wide bounds show that the user glides and doesn't
  // jump to the end.
  EXPECT_GT(player.Position().X, 0.5);
  EXPECT_LT(player.Position().X, 4.5);
  fight.Run(0.6);
  EXPECT_NEAR(player.Position().X, 5, 0.01);
  player.SkillInventory()->Reset();
  // Together with the 1 s before, this outlasts the 1 s Swing of Dash, so Lunge starts from a
  // finished attack.
  fight.Run(0.3);
  Use("Lunge");
  fight.Run(0.6);
  EXPECT_NEAR(player.Position().X, 5, 0.01) << "there is nobody to go to";
}

TEST_F(AttackState, OneObjectAFrame) {
  Use("Twice");
  fight.Frame(0.1);
  // Takes the clock from 0.1 to 1.0, past both hit times at once. The two short frames give a
  // waiting object its turn, and 1.00, 1.01 and 1.02 all read as 1.0 in the notes.
  fight.Frame(0.9);
  fight.Frame(0.01);
  fight.Frame(0.01);
  EXPECT_EQ(ground->Take(), "First@1.0 (1.0,0.0) Second@1.0 (0.0,2.0) ");
}

TEST_F(AttackState, BadDataIsReported) {
  LogLines log;
  // The use itself is accepted; the missing object is noticed when the state starts.
  Use("Empty");
  fight.Run(2);
  EXPECT_EQ(
      log.Take(),
      "E OnStart: SkillClassName:Empty - SkillObject가 없음 데이터 오류. No row of the table \"SkillObject\" belongs to the skill.\n");
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::IDLE);
  // Enters the state without UseSkill, so there is no skill instance to work with.
  player.SetStateTrigger(ACTIONFSMSTATE::ATTACK);
  fight.Run(0.3);
  EXPECT_EQ(log.Take(), "E ZoneServerLib: State_FieldCharAttack.OnStart - 스킬 인스턴스가 null입니다. No skill has been chosen.\n");
  EXPECT_EQ(player.CurrentAction(), ACTIONFSMSTATE::IDLE);
}
