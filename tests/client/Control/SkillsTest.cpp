/*
 * Exercises the client's SkillManager, and the automatic combat that builds on it, with tables
 * written as text. The Skilled fixture adds a job of level 1 to a Meadow, and its helpers hand
 * skills and buffs to the client's own objects. Skills are then asked for by class id, by button
 * or through a condition, and the answers are compared as enum values or short strings. Time is
 * what the client's Clock or the argument of Update says, so cooldowns and animations end at exact
 * numbers. Within a test the steps build on one another: buffs, stamps and levels set early still
 * count later.
 */
#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/SkillCondChecker.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Session/WorldClock.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {
namespace {

using GameCommon::ButtonType;
using GameCommon::EIdspace;
using GameCommon::SkillUsageMessageType;
using GameCommon::UseSkillResult;
using Tests::Info;

constexpr std::string_view kBuffs = R"(<idspace id="Buff"><class ClassId="1" ClassName="Rage" Name="Rage!"/>
    <class ClassId="2" ClassName="Silence" Name="Silence" UnusableActiveSkill="true" IgnoreUnusableActiveSkill="{Free}"/></idspace>)";

struct Skilled : Tests::Meadow {
  SkillManager& skills = *client.SkillManager;
  // Kept so that a test can raise JobLevel and hand the job to Update.
  Ref<JobInstance> job;

  Skilled(std::initializer_list<std::string_view> moreTables) : Meadow(moreTables) {
    client.Character->AddJob(job = JobFactory::CreateInstance(1, 500));
    // Level 1 opens the slots with UnlockJobLv 1 and leaves one with 10 shut until a test raises
    // it.
    job->Set("JobLevel", 1);
  }
  // Its handle is 100 more than its class id.
  SkillInstance& Learn(int32_t classId) {
    // Learn each class once in a test: a second add would bring the same handle again, which the
    // inventory logs as a duplicate.
    skills.Add(SkillFactory::CreateInstance(classId, classId + 100));
    return *skills.FindSkillByHandle(classId + 100);
  }
  // The buff goes straight into the object's list, without a packet from the zone. The stacks
  // matter to conditions such as Rage:2.
  void AddBuff(FieldObject& fo, int32_t classId, int32_t stacks = 1) {
    const auto buff = BuffFactory::CreateInstance(classId, classId);
    buff->Set("StackCount", stacks);
    fo.BuffList.push_back(buff);
  }
  // Joins the kind of the answer and its text, as in "Success:Smash!", so that one comparison
  // checks both. An empty text leaves the bare colon.
  std::string Enabled(ButtonType button) {
    const auto [type, text] = skills.IsSkillEnable(button);
    return std::string(EnumName(type).view()) + ":" + std::string(text.view());
  }
};

// Cut is the current skill from second 100 on, held for 0.5 seconds and 1 second long. A skill of
// the same priority has to wait until 100.5, one of a higher priority does not.
TEST(Skills, WhatMayReplaceTheCurrentOne) {
  Skilled field{R"(<idspace id="Skill">
      <class ClassId="1" ClassName="Cut" ActiveType="Shot" ActiveCondition="lookdir" Priority="1" CooldownGroup="Blades" CooldownTime="4"/>
      <class ClassId="2" ClassName="Stab" ActiveType="Shot" ActiveCondition="lookdir" Priority="1" CooldownGroup="Blades" CooldownTime="4"/>
      <class ClassId="3" ClassName="Parry" ActiveType="Shot" ActiveCondition="lookdir" Priority="2"/></idspace>)"};
  SkillManager& skills = field.skills;
  const Ref<SkillInstance> cut = &field.Learn(1);
  SkillInstance &stab = field.Learn(2), &parry = field.Learn(3);
  std::string asked;
  // The handler notes the name and agrees, but changes nothing itself. So Cut stays the current
  // skill, and is the one remembered at the end.
  skills.SkillInven.OnChangeSkill = [&](SkillInventory&, Ptr<SkillInstance> skill) {
    asked += skill ? skill->ClassName().view() : "none";
    return true;
  };
  EXPECT_EQ(skills.UseSkillByClassID(9), UseSkillResult::NoInstance);

  skills.CurrentSkillInstance(cut);
  field.Player().LastAnimUsageTime = 100;
  field.Player().DelayedAnimEvent = {.AttackHoldDuration = 0.5, .SkillLength = 1};
  EXPECT_EQ(skills.UseSkillByClassID(2), UseSkillResult::NotCancelable);
  EXPECT_EQ(skills.UseSkillByClassID(3), UseSkillResult::Success);
  // The hold ends at 100 + 0.5, and that very moment already counts as free.
  field.client.Clock->Set(100.5);
  EXPECT_EQ(skills.UseSkillByClassID(2), UseSkillResult::Success);

  // The two skills share a cooldown.
  cut->SetCooldownStamp(100);
  // Cut's stamp of 100 blocks Stab until 104 through the group Blades, and the clock stands at
  // 100.5.
  EXPECT_EQ(skills.UseSkillByClassID(2), UseSkillResult::RestCooldown);
  skills.SkillInven.NoCoolMode = true;
  EXPECT_EQ(skills.UseSkillByClassID(2), UseSkillResult::Success);
  // Refused uses do not reach the handler: of the six calls, the three that succeeded left a name.
  EXPECT_EQ(asked, "ParryStabStab");

  // The current one ends with its animation, and is remembered for 10 seconds.
  const auto update = [&](double time) { skills.Update(time, &field.Player(), nullptr); };
  // The animation lasts from 100 to 101. Its last moment still belongs to it, so the skill is
  // dropped at 101.1 and not before.
  update(101);
  EXPECT_TRUE(skills.SkillInven.CurrentSkillInstance);
  update(101.1);
  EXPECT_FALSE(skills.SkillInven.CurrentSkillInstance);
  EXPECT_EQ(asked, "ParryStabStabnone");
  // The ten seconds are counted from 100 rather than from the end at 101: 110 is still inside,
  // 110.1 is not.
  update(110);
  EXPECT_EQ(skills.SkillInven.LastUsedSkillInstance, cut);
  update(110.1);
  EXPECT_FALSE(skills.SkillInven.LastUsedSkillInstance);
  // What remains is 100 + 4 - 101 = 3, as NoCoolMode lets the skill be used but leaves this number
  // alone. Parry has neither the group nor a cooldown of its own.
  EXPECT_EQ(stab.GetRestCooldown(101), 3);
  EXPECT_EQ(parry.GetRestCooldown(101), 0);
}

TEST(Skills, OfTwoOfAKindTheOtherRemains) {
  Skilled field{R"(<idspace id="Skill"><class ClassId="1" ClassName="Cut" ActiveType="Shot" ActiveCondition="lookdir"/></idspace>)"};
  SkillManager& skills = field.skills;
  // Handles tell instances of one class apart. The second 8 is refused and logged, so a single
  // Remove(8) is enough to bring 7 back.
  for (const int32_t handle : {7, 8, 8}) skills.Add(SkillFactory::CreateInstance(1, handle));
  EXPECT_EQ(field.log.Take(), "E SkillInventory: duplicated skill instance add. \n");
  // A search by class finds the instance added last, and has to fall back to the other one when
  // that is removed.
  EXPECT_EQ(skills.FindSkillByClassName("Cut")->Handle, 8);
  skills.Remove(8);
  EXPECT_EQ(skills.FindSkillByClassName("Cut")->Handle, 7);
  EXPECT_EQ(skills.FindSkillByClassID(1)->Handle, 7);
  skills.Remove(7);
  EXPECT_FALSE(skills.FindSkillByClassID(1));
}

// Skill1 has Slash, then Hit; Skill4 has Combo, then Finish; Skill2 and Skill3 have one slot each.
// The numbers compared below are class ids of skills, not of slots: 5 is Finish, which stands in
// slot 6.
TEST(Skills, TheFirstActiveSlotHasTheButton) {
  Skilled field{kBuffs, R"(<idspace id="Skill"><class ClassId="1" ClassName="Slash" ActiveType="Shot" ActiveCondition="lookdir"/>
      <class ClassId="2" ClassName="Hit" Extend="Slash"/><class ClassId="3" ClassName="Mercy" Extend="Slash"/>
      <class ClassId="4" ClassName="Combo" Extend="Slash"/><class ClassId="5" ClassName="Finish" Extend="Slash"/></idspace>)",
                R"(<idspace id="SkillSlot"><category name="Fighter">
      <class ClassId="1" ClassName="a" SkillName="Slash" UnlockJobLv="10" KeyBinding="Skill1"/>
      <class ClassId="2" ClassName="b" SkillName="Hit" UnlockJobLv="1" KeyBinding="Skill1"/>
      <class ClassId="3" ClassName="c" SkillName="Mercy" UnlockJobLv="1" KeyBinding="Skill2" ActivateCondition_HP="lt:30"/>
      <class ClassId="4" ClassName="d" SkillName="Gone" UnlockJobLv="1" KeyBinding="Skill3"/>
      <class ClassId="5" ClassName="e" SkillName="Combo" UnlockJobLv="1" KeyBinding="Skill4" ActivateCondition_PreAction="Hit:2"
        ActivateCondition_HP="odd:5" ActivateCondition_HasBuff="Rage"/>
      <class ClassId="6" ClassName="f" SkillName="Finish" UnlockJobLv="1" KeyBinding="Skill4" ActivateCondition_TargetHasBuff="Rage"/>
      </category></idspace>)"};
  SkillManager& skills = field.skills;
  int changes = 0;
  const Subscription counter = skills.OnChangedSlotActivate.Subscribe([&] { ++changes; });
  // The skills on the buttons, and how often they changed since the last time.
  const auto buttons = [&] {
    // Update works out the active slots, so it has to run before they are read. Setting the
    // counter back to 0 lets each row count its own changes.
    skills.Update(field.client.Clock->Now(), &field.Player(), field.job);
    std::string text;
    for (const int32_t classId : skills.GetActiveSkillSlots()) text += std::to_string(classId) + ' ';
    return text + '/' + std::to_string(std::exchange(changes, 0));
  };
  field.Player().Set("MaxHP", 100);
  field.Player().Set("HP", 30);
  // 30 of 100 is not below 30, so Mercy is left out. Gone has no class in the Skill table and does
  // not show up either.
  EXPECT_EQ(buttons(), "2 5 /1");
  // Level 10 unlocks Slash, whose slot comes before Hit's on the same key. The second call finds
  // the same slots and raises no event.
  field.job->Set("JobLevel", 10);
  EXPECT_EQ(buttons(), "1 5 /1");
  EXPECT_EQ(buttons(), "1 5 /0");
  field.Player().Set("HP", 29);
  EXPECT_EQ(buttons(), "1 3 5 /1");
  field.Player().Set("HP", 30);
  EXPECT_EQ(buttons(), "1 3 5 /0");  // nobody else wants the button

  // A combo needs its first part, used a moment ago.
  field.AddBuff(field.Player(), 1);
  // Mercy had merely lingered at 30 HP, so it drops out here.
  SkillInstance& hit = field.Learn(2);
  EXPECT_EQ(buttons(), "1 5 /1");  // a new skill sets the buttons anew
  // The key comes from the skill's own slot, even while Slash holds that key.
  EXPECT_EQ(hit.ButtonType, ButtonType::Skill1);
  // Hit:2 asks for a use of Hit within the last 2 seconds: 1.5 passes, and after one more second
  // 2.5 does not. The entry odd:5 does not keep Combo back.
  hit.SetCooldownStamp(field.client.Clock->Now() - 1.5);
  EXPECT_EQ(buttons(), "1 4 /1");
  field.client.Clock->Advance(1);
  EXPECT_EQ(buttons(), "1 5 /1");
  // Slash and Finish hold the buttons, but Hit alone was learned, so no active slot has an
  // instance behind it. No slot binds Attack, which leaves 0 for the normal attack.
  EXPECT_EQ(skills.GetActiveSkills().size(), 0u);
  EXPECT_EQ(skills.GetNormalAttackId(), 0);
}

// Smash lacks several things at once, and the steps take them away one by one. So they also fix
// the order of the answers: cooldown, then stacks of Rage, then MP.
TEST(Skills, WhatAButtonLacks) {
  Skilled field{kBuffs, R"(<idspace id="Skill"><class ClassId="1" ClassName="Hit" ActiveType="Shot" ActiveCondition="lookdir"/>
      <class ClassId="2" ClassName="Smash" Extend="Hit" ConsumeMP="-1" CooldownTime="5" MessageWhenUsingSkill="Smash!"/>
      <class ClassId="3" ClassName="Free" Extend="Hit"/></idspace>)",
                R"(<idspace id="SkillSlot"><category name="Fighter">
      <class ClassId="1" ClassName="a" SkillName="Hit" UnlockJobLv="1" KeyBinding="Attack"/>
      <class ClassId="2" ClassName="b" SkillName="Smash" UnlockJobLv="1" KeyBinding="Skill1" ActivateCondition_HasStackBuff="Rage:2"/>
      <class ClassId="3" ClassName="c" SkillName="Free" UnlockJobLv="1" KeyBinding="Skill2"/></category></idspace>)"};
  FieldObject& player = field.Player();
  EXPECT_EQ(field.Enabled(ButtonType::Skill1), "Unavaliable:");
  SkillInstance& smash = field.Learn(2);
  field.Learn(1);
  field.Learn(3);
  field.skills.Update(100, &player, field.job);
  // ConsumeMP="-1" asks for the whole of MaxMP: 49 of 50 is too little, 50 is enough.
  player.Set("MaxMP", 50);
  player.Set("MP", 49);

  // The cooldown runs until 98 + 5 = 103, and at 103 sharp it is over.
  smash.SetCooldownStamp(98);
  EXPECT_EQ(field.Enabled(ButtonType::Skill1), "Cooldown:");
  field.client.Clock->Set(103);
  // The text is the buff's Name and the number of stacks needed, not its ClassName.
  EXPECT_EQ(field.Enabled(ButtonType::Skill1), "HasStackBuff:Rage! 2");
  field.AddBuff(player, 1, 2);
  EXPECT_EQ(field.Enabled(ButtonType::Skill1), "MP:");
  player.Set("MP", 50);
  EXPECT_EQ(field.Enabled(ButtonType::Skill1), "Success:Smash!");
  field.AddBuff(player, 2);
  EXPECT_EQ(field.Enabled(ButtonType::Skill1), "UnableToAttackByBuff:Silence");
  // Silence names Free as its exception. Hit passes on the Attack button although the list does
  // not name it.
  EXPECT_EQ(field.Enabled(ButtonType::Skill2), "Success:");
  EXPECT_EQ(field.Enabled(ButtonType::Attack), "Success:");
}

TEST(Skills, ConditionsOfAutomaticCombat) {
  Skilled field{kBuffs, R"(<idspace id="Skill"><class ClassId="1" ClassName="Hit" ActiveType="Shot" ActiveCondition="lookdir" ConsumeMP="6"
        BaseMaxTargetRange="3"/><class ClassId="2" ClassName="Smash" Extend="Hit" ConsumeMP="5"/></idspace>)"};
  FieldObject& player = field.Player();
  player.Set("MP", 10);
  player.Set("MaxMP", 100);
  player.Set("MaxHP", 10);  // full
  player.RecentHitList = {{97}, {98.5}};
  // The target stands 3.4 away, yet the range of 3 holds below, so more than the distance between
  // the centres counts. A range of 2 is still too short.
  FieldObject& near = field.Enter(Info(EIdspace::Npc, 2, 2, {3.4, 0}));
  near.Set("MaxHP", 100);  // at 10 %
  field.AddBuff(near, 1);
  // This one is at full HP and 4.5 away. The check of numbers nearby finds one enemy, not two.
  field.Enter(Info(EIdspace::Npc, 3, 2, {0, 4.5})).Set("MaxHP", 10);
  field.client.Targets->Choose(2);
  field.Learn(1);
  field.Learn(2);

  // Hit and Smash cost 6 + 5 = 11 MP together, one more than the player has, and the list {Smash}
  // fails; an unknown skill is no obstacle. In the list of nearby buffs one match is enough, so
  // Rage makes up for the absent Silence.
  const struct {
    std::string_view condition;
    bool holds;
  } cases[] = {
      {"", true},
      {"ActivateCondition_HP='{Enemy:lt:50}'", true},
      {"ActivateCondition_HP='{Enemy:lt:50,Self:ge:100}'", true},  // both of the enemies
      {"ActivateCondition_HP='{Enemy:lt:50,Self:lt:20}'", true},
      {"ActivateCondition_HP='{Enemy:lt:5}'", false},
      {"ActivateCondition_MP='{Self:le:10}'", true},
      {"ActivateCondition_MP='{Self:lt:10}'", false},
      {"CombinationSkillList='{Smash}'", false},
      {"CombinationSkillList='{Unknown}'", true},
      {"RelationsAndNumbersNearbyChecklist='{Enemy:1}'", true},
      {"RelationsAndNumbersNearbyChecklist='{Enemy:2}'", false},
      {"RelationsAndBuffsNearbyChecklist='{Enemy:Silence,Enemy:Rage}'", true},
      {"RelationsAndBuffsNearbyChecklist='{Enemy:Silence}'", false},
      {"RelationsAndNoBuffsNearbyChecklist='{Enemy:Rage}'", false},
      {"TargetPropertyChecklist='{Type:Monster}'", true},
      {"TargetPropertyChecklist='{Type:Plant}'", false},
      {"UnusedFirstAttack='true'", false},
      {"HitCondition='1.5:2'", true},
      {"HitCondition='2:2'", false},
      {"ActivateCondition_HasStackBuff='Rage:1'", false},
      {"ActivateCondition_IsTargetInRange='3'", true},
      {"ActivateCondition_IsTargetInRange='2'", false},
  };
  // Each case gets a table name of its own, Conditions0, Conditions1 and so on, so that GetClass
  // cannot return the slot of an earlier case.
  for (int32_t i = 0; const auto& [condition, holds] : cases) {
    const std::string table = Format("Conditions{0}", i++);
    // The condition goes in as an argument, because its braces would be taken for placeholders in
    // the format text itself.
    field.tables.Add(Format("<idspace id='{0}'><class ClassId='1' ClassName='a' SkillName='Hit' {1}/></idspace>", table, condition));
    const GameCommon::SkillCond cond(*IES::IESTableManager::GetClass(table, 1));
    EXPECT_EQ(SkillCondChecker::SkillUseCondition(field.client, cond), holds) << condition;
  }
}

TEST(Skills, OptionsOfAutomaticCombatAreKept) {
  Skilled field{R"(<idspace id="Skill"><class ClassId="7" ClassName="Hit" ActiveType="Shot" ActiveCondition="lookdir"/></idspace>)",
                R"(<idspace id="SkillSlot"><category name="Fighter"><class ClassId="1" ClassName="a" SkillName="Hit" UnlockJobLv="1"
      KeyBinding="Attack"/></category></idspace>)"};
  AutoCombatSetting& settings = *field.client.PlayerAutoCombatSetting;
  Stowlet::Kv7InternalStorage& kept = Globals::Stowlet();
  using S = AutoCombatSetting;
  // The storage is global and may hold options from an earlier run, so it is emptied before Init.
  kept.DeleteAll();
  settings.Init();
  // Fills SkillAutoSettings, which is keyed by the class id of the skill. Init leaves it empty, so
  // at(7) has to come after this.
  field.skills.RefreshSkillSets("Fighter");
  // Set brings a value into its range before keeping it: 150 becomes 100, and further down a
  // search range of 9 becomes 8.
  settings.Set(&S::HpPotionUsageCondition_HpRatio, 150);
  EXPECT_EQ(settings.HpPotionUsageCondition_HpRatio, 100);
  // A later start looks the option up under this key; if it changed, options already kept would no
  // longer be found.
  EXPECT_EQ(kept.GetIntByObject("AutoCombatSettingHpPotionUsageCondition_HpRatio", 0), 100);
  EXPECT_EQ(settings.SearchRange, 4);
  settings.Set(&S::SearchRange, 9.f);
  EXPECT_EQ(settings.SearchRange, 8);
  EXPECT_EQ(field.log.Take(), "E SearchRange: SearchRange가 섹터 사이즈(15)보다 클 수 없습니다! It is larger than a sector.\n");
  // Here the limit is at the bottom, and 2 is raised to 4.
  settings.Set(&S::FixedTargetRange, 2.f);
  EXPECT_EQ(settings.FixedTargetRange, 4);
  settings.Set(&S::TargetLock, true);
  settings.Set(&S::WeightOnQuestNpc, true);
  settings.SkillAutoSettings.at(7).Set(&SkillAutoCombatSetting::Enabled, false);

  // A client that starts anew forgets them until the character enters a zone.
  settings.Init();
  EXPECT_FALSE(settings.WeightOnQuestNpc);
  EXPECT_TRUE(settings.SkillAutoSettings.empty());
  field.skills.RefreshSkillSets("Fighter");
  // The options of a skill come back with the skill sets, before Load brings back the others.
  EXPECT_FALSE(settings.SkillAutoSettings.at(7).Enabled);
  settings.Load(&field.Player());
  EXPECT_EQ(settings.HpPotionUsageCondition_HpRatio, 100);
  EXPECT_EQ(settings.MpPotionUsageCondition_MpRatio, 30);
  EXPECT_TRUE(settings.WeightOnQuestNpc && settings.TargetLock);
  EXPECT_EQ(settings.SearchRange, 4);  // the tables' word
}

// The sign needs a target whose buff carries the tag Bleeding, a skill that is boosted by it, and
// a cooldown that is nearly over.
TEST(Skills, AFellowShowsWhenABuffWouldHelp) {
  Skilled field{R"(<idspace id="Skill"><class ClassId="1" ClassName="Bite" ActiveType="Shot" ActiveCondition="lookdir" BaseCooldownTime="5"
      BoostByBuffTag="Enemy:Bleeding"/></idspace>)",
                R"(<idspace id="Buff"><class ClassId="1" ClassName="Cut" BuffTag="{Bleeding}"/></idspace>)",
                R"(<idspace id="Npc"><class ClassId="3" ClassName="Dog" NpcType="Fellow" SkillSet="{Bite:1,Gone:1}"/></idspace>)"};
  auto info = Info(EIdspace::Npc, 2);
  info.classid = 3;
  FieldObject& dog = field.Enter(info);
  FellowSkillInventory& skills = *dog.FellowSkillInventory;
  const auto sign = [&](double time) {
    field.client.Clock->Set(time);
    skills.Update(1.01);
    return dog.GetStringOrDefault("HeadEffectActive");
  };
  field.AddBuff(field.Enter(Info(EIdspace::Npc, 3, 2)), 1);
  // The enemy already carries the buff, but the dog has no target yet.
  EXPECT_EQ(sign(100), "");
  skills.SetTargetHandle(3);
  EXPECT_EQ(sign(100), "eff_exclamation");
  skills.FindSkillByClassID(1)->SetCooldownStamp(100);
  // The cooldown ends at 105 and the sign comes one second earlier: at 103.9 there are 1.1 seconds
  // left, at 104 exactly 1.
  EXPECT_EQ(sign(103.9), "");
  EXPECT_EQ(sign(104), "eff_exclamation");
}

}  // namespace
}  // namespace ClientLib
