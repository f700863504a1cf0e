/*
 * Checks the life of a skill: its data, the reasons that forbid its use, cooldowns, channeling,
 * animation times, loading by job, slots on buttons and the combos of monsters. Skills extends
 * Fight with rows for a Knight and with references to the player's inventory and caster. The
 * inventory decides whether a skill may be used and which one is current, while the caster holds
 * the state and the animation times of that use. Several tests set these parts by hand, so they
 * have to reset both between two uses.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/StoredCharacter.h"
#include "tests/support/Fight.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"

using namespace ZoneServerLib;
using namespace GameCommon;
using namespace Packet::Message;
using namespace Tests;
using Result = UseSkillResult;

namespace {

// Bash extends Guard and so shares its cooldown group and its 30 seconds. Storm may loop twice,
// and its cooldown is set to begin at the end.
constexpr const char* kSkills = R"(<idspace id="Skill" partial="true">
  <class ClassId="101" ClassName="Guard" Extend="Hit" SkillType="ActiveSkillCommon" ActiveCondition="lookdir" SkillTargetRelation="Self"
         BaseCooldownTime="30" CooldownGroup="Shield" Priority="2"/>
  <class ClassId="102" ClassName="Bash" Extend="Guard" ActiveCondition="target" SkillTargetRelation="Enemy" Priority="0"/>
  <class ClassId="103" ClassName="Storm" Extend="Hit" SkillType="ActiveSkillAttack" ActiveType="channeling" ChannelingActiveType="holdnopressed"
         BaseChannelingLoopCount="2" BaseCooldownTime="10" CooldownActivateType="end" IsToggle="true"/>
</idspace>)";
// Bash and Smash share the button Skill1. Bash comes first but needs low HP, so Smash has the
// button while the player is healthy.
constexpr const char* kSlots = R"(<idspace id="SkillSlot">
  <category name="Knight">
    <class ClassId="101" ClassName="Knight_Bash" SkillName="Bash" UnlockJobLv="1" KeyBinding="Skill1" ActivateCondition_HP="lt:50"/>
    <class ClassId="102" ClassName="Knight_Smash" SkillName="Smash" UnlockJobLv="1" KeyBinding="Skill1"/>
    <class ClassId="103" ClassName="Knight_Guard" SkillName="Guard" UnlockJobLv="3" KeyBinding="Skill2"/>
  </category>
</idspace>)";

struct Skills : Fight {
  FocSkillInventory& inventory;
  FocSkillCaster& caster;

  Skills()
      : inventory(
            *(Data.Add(kSkills), Data.Add(kSlots),
              Data.Add("<idspace id='Job'><category name='Guards'><class ClassId='101' ClassName='Knight' SkillSlotCategory='Knight'/>"
                       "</category></idspace>"),
              Player.SkillInventory())),
        caster(*Player.SkillCaster()) {
    caster.InitAnimControllerInfo();
  }
  SkillInstance& Add(const char* name) {
    const auto skill = SkillFactory::CreateInstance(Engine, name);
    EXPECT_TRUE(inventory.AddSkill(skill, false));
    inventory.CooldownGroupManager.Add(*skill);
    return *skill;
  }
  // The names keep the inventory's order, so the tests that compare them check the order as well.
  std::string Names() {
    std::string names;
    for (const auto skill : inventory.GetEnumerator()) names += std::string(skill->ClassName().view()) + ' ';
    return names;
  }
};

TEST(Skill, DataKeepsTheRowAndTheNumbersOfItsUse) {
  Skills t;
  const auto row = IES::IESTableManager::GetClass("Skill", "Storm");
  const auto numbers = Ref<SkillPropertyInfo>::New();
  numbers->SplashCount = 3;
  SkillData data(*row, numbers), other(data);
  // Replaces the numbers of the copy alone: data still has its 3, while both go on sharing what
  // comes from the row.
  other.Info = Ref<SkillPropertyInfo>::New();
  EXPECT_EQ(data.ActiveType(), CasterState::Channeling);
  EXPECT_EQ(data.ChannelingData()->ChannelingActiveType, ChannelingData::EChannelingActiveType::holdnopressed);
  EXPECT_FALSE(data.ChargeData());
  EXPECT_EQ(data.BaseMulAttackPower(), 100);
  EXPECT_EQ(data.MulAttackPower(), 0);  // not the row's value
  EXPECT_EQ(data.SplashCount(), 3);
  EXPECT_EQ(other.SplashCount(), 0);
  EXPECT_EQ(other.ChannelingData(), data.ChannelingData());
  EXPECT_EQ(LookUpKey::Skill(data.ActiveType()), "Skill.Channeling");

  // GetUse copies the present numbers, which the shot keeps.
  SkillInstance& hit = t.Add("Hit");
  SkillData shot = hit.GetUse();
  // A change to the player after GetUse must not reach a shot that is already on its way.
  t.Player.Set("Hit_MulSkillMulAttackPower", 50);
  EXPECT_EQ(shot.MulAttackPower(), 1);
  EXPECT_EQ(shot.MaxTargetRange(), 3);
}

TEST(Skill, UseIsRefusedForTheFirstReasonThatApplies) {
  Skills t;
  SkillInstance &hit = t.Add("Hit"), &smash = t.Add("Smash"), &guard = t.Add("Guard");
  EXPECT_EQ(t.inventory.UseSkillByClassName("Bash"), Result::NoInstance);
  EXPECT_EQ(t.inventory.UseSkillByButtonType(ButtonType::Skill1), Result::NoInstance);

  // With full MP, a lack of it can't be the reason for the refusals that follow.
  t.Player.MP(t.Player.MaxMP());
  t.Player.ChaseTarget(&t.Wolf);
  // The wolf's radius is added to the range of 4. A distance of exactly that sum is still in
  // range, and 0.01 more is not.
  t.Wolf.Position({4 + t.Wolf.Radius() + 0.01, 0});
  EXPECT_EQ(t.inventory.UseSkill(&smash), Result::NotInRange);
  EXPECT_TRUE(t.inventory.IsInSkillRange(guard));  // on oneself
  t.Wolf.Position({4 + t.Wolf.Radius(), 0});
  EXPECT_EQ(t.inventory.UseSkill(&smash), Result::Success);
  EXPECT_EQ(t.inventory.CurrentSkillInstance(), &smash);

  // The animation forbids the next skill, except one that may cancel the current one.
  t.caster.DelayedAnimEvent.AttackHoldDuration = 5;
  EXPECT_EQ(t.inventory.UseSkill(&hit), Result::NotCancelable);
  EXPECT_TRUE(t.inventory.CanBeCancelCurrentSkill(guard));
  // Without both resets the skill still running would be the first reason, and the cooldown would
  // not be reached.
  t.inventory.Reset();
  t.caster.ResetCasterState();
  t.caster.SkillCooldown(&smash);
  EXPECT_EQ(t.inventory.UseSkill(&smash), Result::RestCooldown);
  t.inventory.NoCoolMode(true);
  EXPECT_EQ(t.inventory.UseSkill(&smash), Result::Success);
  t.inventory.Reset();
  t.Player.MP(0);
  EXPECT_EQ(t.inventory.UseSkill(&smash), Result::NotChangeable);
  // Hit can be used without MP, so the refusal of Smash comes from its cost.
  EXPECT_EQ(t.inventory.UseSkill(&hit), Result::Success);
}

TEST(Skill, CooldownThatBeginsAtTheEndCountsWhileTheSkillRuns) {
  Skills t;
  SkillInstance& storm = t.Add("Storm");
  t.Player.ActionAgent()->ActionFsm()->ChangeState(ACTIONFSMSTATE::ATTACK);
  ASSERT_EQ(t.Player.CurrentAction(), ACTIONFSMSTATE::ATTACK);
  storm.OnStart(0);
  EXPECT_TRUE(t.inventory.HasCooldown(storm));
  // Nothing but the action changes between the two checks, so the skill counts as cooling down as
  // long as the player is in ATTACK.
  t.Player.ActionAgent()->ActionFsm()->ChangeState(ACTIONFSMSTATE::IDLE);
  EXPECT_FALSE(t.inventory.HasCooldown(storm));
}

TEST(Skill, ChannelsAsOftenAsItMayAndTurnsOffAgain) {
  Skills t;
  SkillInstance& storm = t.Add("Storm");
  storm.OnStart(1);
  // BaseChannelingLoopCount is 2, so the third check is refused until OnEnd starts the count anew.
  for (int use = 0; use < 2; ++use) {
    EXPECT_TRUE(storm.CheckUseSkill());
    storm.UseSkillMessage(nullptr);
  }
  EXPECT_FALSE(storm.CheckUseSkill());
  storm.OnEnd();
  EXPECT_TRUE(storm.CheckUseSkill());

  EXPECT_TRUE(storm.IsReferenceToFieldSkill());
  t.inventory.CurrentSkillInstance(&storm);
  // The caster looks at the current skill when it is told to cancel: with Storm the request has no
  // effect, with Hit it is accepted.
  t.caster.Canceled(true);
  EXPECT_FALSE(t.caster.Canceled());  // the skill goes on without its button
  t.inventory.CurrentSkillInstance(&t.Add("Hit"));
  t.caster.Canceled(true);
  EXPECT_TRUE(t.caster.Canceled());
}

TEST(Skill, AnimationsKeepTheTimes) {
  Skills t;
  t.Data.Add(R"(<idspace id="AnimList"><class ClassId="101" ClassName="B" length_Swing="0.8" length_Cast="2"/></idspace>)");
  // The hit comes at 0.4 and is delayed by 0.2. The second event is disabled and must not add a
  // hit, and the hold of 9 is longer than the animation, so it is cut to the skill's length.
  t.Data.Add(R"(<idspace id="event_B"><category name="Swing">
    <class ClassId="1" ClassName="a" Enable="true" Type="HitTime" AniTime="0.4" HitDelay="0.2"/>
    <class ClassId="2" ClassName="b" Enable="false" Type="HitTime" AniTime="0.5"/>
    <class ClassId="3" ClassName="c" Enable="true" Type="AttackHoldDuration" AniTime="0.6"/>
    <class ClassId="4" ClassName="d" Enable="true" Type="MoveHoldDuration" AniTime="9"/></category></idspace>)");
  t.Data.Add(R"(<idspace id="ActorPresetList"><class ClassId="101" ClassName="Knight" Animator="B"/></idspace>)");
  t.Data.Add(R"(<idspace id="Skill" partial="true">
    <class ClassId="111" ClassName="Swing" Extend="Hit" AnimNameAtShot="{Swing}" AnimNameAtCast="{Cast}" BaseBoostSkillSpeed="1.25"/>
    <class ClassId="112" ClassName="Heavy" Extend="Swing" SkillType="ActiveSkillAttack"/>
    <class ClassId="113" ClassName="Unknown" Extend="Swing" AnimNameAtShot="{None}"/></idspace>)");
  const auto shotOf = [&](FieldObject& user, const char* name) {
    // The preset leads to the animator and thereby to the tables above, so it has to be set before
    // the controller info is read.
    user.Set("ActorPreset", "Knight");
    user.SkillCaster()->InitAnimControllerInfo();
    const auto skill = SkillFactory::CreateInstance(t.Engine, name);
    user.SkillInventory()->AddSkill(skill, false);
    user.Battle()->OverwriteAttackInstance(*user.SkillCaster(), *skill);
    // Cast has a length but no events, and the attack is then held for the whole length.
    EXPECT_DOUBLE_EQ(skill->GetAnimEvent(EAnimEventType::Cast).AttackHoldDuration, skill->GetAnimEvent(EAnimEventType::Cast).SkillLength);
    return skill->ApplyHitDelay(skill->GetAnimEvent(CasterState::Walkshot), 0);
  };
  // Heavy divides the player's times by the boost of 1.25: 0.8 becomes 0.64, the hit 0.32, its
  // delay 0.16 and the hold 0.48. The wolf's times are not divided. ApplyHitDelay then adds the
  // delay to all of them, so the player's Swing hits at 0.4 + 0.2 = 0.6.
  const struct {
    FieldObject& user;
    const char* skill;
    double length, skillLength, hit, delay, attackHold;
  } cases[] = {
      {t.Player, "Swing", 1, 0.8, 0.4, 0.2, 0.6},        // the attack speed decides, not the animation
      {t.Player, "Heavy", 0.8, 0.64, 0.32, 0.16, 0.48},  // shortened in proportion
      {t.Wolf, "Heavy", 0.8, 0.8, 0.4, 0.2, 0.8},        // a monster's attack lasts as long as the animation
  };
  for (const auto& c : cases) {
    const AnimEvent shot = shotOf(c.user, c.skill);
    EXPECT_DOUBLE_EQ(shot.AnimLength, c.length + c.delay) << c.skill;
    EXPECT_DOUBLE_EQ(shot.SkillLength, c.skillLength + c.delay);
    ASSERT_EQ(shot.HitTimeArray.size(), 1u);
    EXPECT_DOUBLE_EQ(shot.HitTimeArray[0], c.hit + c.delay);
    EXPECT_DOUBLE_EQ(shot.AttackHoldDuration, c.attackHold + c.delay);
    EXPECT_DOUBLE_EQ(shot.MoveHoldDuration, c.skillLength + c.delay);
  }
  EXPECT_EQ(shotOf(t.Player, "Unknown").SkillLength, 0);  // not NaN
}

TEST(Skill, PlayersLoadAndChangeTheirJobsSkills) {
  Skills t;
  const auto job = [&](const char* name) { return JobInstance(t.Engine, *IES::IESTableManager::GetClass("Job", name), 0); };
  JobInstance recruit = job("Recruit"), knight = job("Knight");
  WebGameService::Contracts::Models::Persistency::DbSkillInventory saved;
  saved.SkillList.Add({IES::IESTableManager::GetClass("Skill", "Smash")->ClassId(), 30});
  // Loading a second time must replace the skills and not double them.
  for (int twice = 0; twice < 2; ++twice) t.inventory.Load(saved, &recruit);
  EXPECT_EQ(t.Names(), "Warp_Start Warp_End GatherPlant Mining Hit Smash Cry ShieldBash ");
  auto& smash = static_cast<SkillInstance&>(*t.inventory.FindSkillByClassName("Smash"));
  EXPECT_EQ(smash.RemainCoolTime(), 30);
  // The saved 30 seconds count from time 0, so 20 are left at time 10.
  EXPECT_EQ(smash.GetRestCooldown(10), 20);
  t.Frame();
  EXPECT_EQ(t.inventory.FindSkillByButtonType(ButtonType::Skill1), &smash);

  // Another skill of the same group is cooling down.
  SkillInstance& guard = t.Add("Guard");
  guard.SetCooldownStamp(t.inventory.TimeTotal(), 12.5);
  t.Client.Received.clear();
  // Knight doesn't have Hit and Cry, which go, while Smash and ShieldBash stay in place. Bash is
  // new and comes last, behind the Guard added by hand.
  t.inventory.OnChangeJob(&recruit, &knight);
  EXPECT_EQ(t.Names(), "Warp_Start Warp_End GatherPlant Mining Smash ShieldBash Guard Bash ");
  auto& bash = static_cast<SkillInstance&>(*t.inventory.FindSkillByClassName("Bash"));
  // Bash takes over the rest of its group's cooldown in whole seconds, 12 of 12.5, and Guard keeps
  // its exact value.
  EXPECT_EQ(bash.RemainCoolTime(), 12);
  EXPECT_EQ(guard.GetRestCooldown(t.inventory.TimeTotal()), 12.5);
  const auto removed = t.Client.Take<PKS_ZC_IESOBJECT_REMOVE_LIST>();
  ASSERT_EQ(removed.size(), 1u);
  EXPECT_EQ(removed[0].RemoveList.Find(EIdspace::Skill)->size(), 2u);
  const auto added = t.Client.Take<PKS_ZC_IESOBJECT_ADD_LIST>();
  ASSERT_EQ(added.size(), 1u);
  EXPECT_EQ(added[0].objects[0].handle, bash.Handle());

  const auto rest = t.inventory.GetRemainCooldownSkillList(t.inventory.TimeTotal());
  // These are Smash with its saved cooldown, Guard, and Bash through its group.
  EXPECT_EQ(rest.size(), 3u);
  EXPECT_EQ(*rest.Find(bash.ClassId()), 12);
}

TEST(Skill, FirstActiveSlotOfAButtonHasIt) {
  Skills t;
  for (const char* name : {"Smash", "Bash", "Guard"}) t.Add(name);
  int changes = 0;
  const auto subscription = t.inventory.OnChangedSlotActivate.Subscribe([&](const auto&) { ++changes; });
  // The slots are read from this category, so it has to be set before DefaultActiveSkill.
  t.Player.Set("SkillSlot", "Knight");
  t.inventory.DefaultActiveSkill(false);
  const auto onButton = [&] { return t.inventory.FindSkillByButtonType(ButtonType::Skill1)->ClassName(); };
  EXPECT_EQ(onButton(), "Smash");
  EXPECT_EQ(t.inventory.UseSkillByButtonType(ButtonType::Skill2), Result::NoInstance);  // locked
  t.Player.HP(t.Player.MaxHP() * 0.4);
  t.inventory.UpdateActivatedSkillSlots(1);
  EXPECT_EQ(onButton(), "Smash");  // updated once a frame
  t.Frame();
  t.inventory.UpdateActivatedSkillSlots(3);
  EXPECT_EQ(onButton(), "Bash");
  EXPECT_EQ(changes, 2);
  // The 3 passed above meets Guard's UnlockJobLv, so the button that was locked before now has it.
  EXPECT_EQ(t.inventory.FindClassIdByButtonTpye(ButtonType::Skill2), 101);

  t.Player.HP(t.Player.MaxHP());
  t.Frame();
  t.inventory.UpdateActivatedSkillSlots(0);
  EXPECT_EQ(onButton(), "Bash");  // keeps it, but can't be used
  EXPECT_EQ(t.inventory.UseSkillByButtonType(ButtonType::Skill1), Result::NotSlot);
}

TEST(Skill, SetsOfMonstersFormCombos) {
  Skills t;
  auto& inventory = *t.Wolf.SkillInventory();
  t.Wolf.Set("Level", 3);
  inventory.Clear();
  // The number is the level a skill needs. At level 3 Smash with its 5 drops out, which leaves
  // Bite with key 0 and Bash with key 1.
  t.Wolf.Set("SkillSet", "{Bite:1,Smash:5,Bash:3}");
  inventory.DefaultActiveSkill(true);
  EXPECT_EQ(inventory.GetHighestTransitionKey(), 1);
  EXPECT_EQ(inventory.GetNextSkill(1)->ClassName(), "Bash");
  const auto bite = inventory.FindSkillByClassName("Bite");
  // A transition set on the skill itself takes precedence over the order of the set, so key 1
  // leads back to Bite and no longer to Bash.
  bite->Set("SkillTransition1", "Bite");
  inventory.CurrentSkillInstance(bite);
  EXPECT_EQ(inventory.GetNextSkill(1), bite);
  EXPECT_EQ(inventory.GetNextSkill(0), bite);
  EXPECT_EQ(inventory.FindNextSkillName(bite, 1), "Bite");
}

TEST(Skill, EndsWithItsAnimation) {
  Skills t;
  t.inventory.CurrentSkillInstance(&t.Add("Hit"));
  t.caster.CasterState(CasterState::Shot);
  // Stands in for an animation of 1 second: the skill is still current after 0.9 and has ended
  // after 1.2, when it remains known as the last one used.
  t.caster.DelayedAnimEvent.SkillLength = 1;
  t.Run(0.9);
  EXPECT_TRUE(t.inventory.CurrentSkillInstance());
  t.Run(0.3);
  EXPECT_FALSE(t.inventory.CurrentSkillInstance());
  EXPECT_TRUE(t.inventory.LastUsedSkillInstance());
}

}  // namespace
