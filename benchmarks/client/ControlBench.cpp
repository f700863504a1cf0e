/*
 * Times what the client does on the player's behalf: automatic combat, the choice of skills for
 * slots, the arrival of belongings, and the choice of a quest. Each benchmark writes its tables as
 * XML text, builds a test field on them and gives the player objects whose class ids refer to
 * those tables. Then it repeats one step of the client. Counters report the state reached, so that
 * a setup that had no effect shows up in the results.
 */
#include <benchmark/benchmark.h>

#include "behavior/BehaviorTree/BTObjectManager.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/WorldClock.h"
#include "client/World/DataObjects.h"
#include "client/World/ObjectUpdate.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/DataObject.h"

using namespace ClientLib;
using GameCommon::EIdspace;
using Packet::Message::PKS_ZC_IESOBJECT;
using Tests::Info;
using Util::Vec2;

namespace {

// So many rows, with {0} for the number.
std::string Rows(const char* table, int count, std::string_view row, const char* category = "Fighter") {
  std::string text = Format("<idspace id='{0}'><category name='{1}'>", table, category);
  // Ids run from 1 to count. Each row passes through Format, so braces that belong in the text are
  // doubled: '{{Enemy:gt:50}}' becomes '{Enemy:gt:50}'.
  for (int i = 1; i <= count; ++i) text += Format(row, i);
  return text + "</category></idspace>";
}

PKS_ZC_IESOBJECT Object(EIdspace idspace, int32_t classId) {
  PKS_ZC_IESOBJECT object;
  object.idspace = idspace;
  object.classid = classId;
  // Each idspace has a block of 100,000 handles, so handles are distinct as long as class ids stay
  // below that. The same idspace and class id give the same handle each time.
  object.handle = static_cast<int32_t>(idspace) * 100000 + classId;
  return object;
}

// Row 3 is named Skill3, and the slot and skill set tables refer to it by that name in SkillName.
constexpr char kSkill[] =
    "<class ClassId='{0}' ClassName='Skill{0}' ActiveType='Shot' ActiveCondition='target' SkillTargetRelation='Enemy' "
    "MaxTargetRange='4' AutoUseTargetRange='[0,2]'/>";

// Has to run before a benchmark reads Jobs()[0], as the job is added here.
void Play(Tests::Meadow& field) {
  field.client.Mode(ServerMode::ZONE);
  field.client.Character->AddJob(JobFactory::CreateInstance(1, 500));
}

}  // namespace

// Automatic combat among 300 objects, 100 of them enemies. Whom to fight, and how, is chosen anew in each frame.
static void AutoCombat(benchmark::State& state) {
  Tests::Meadow field{
      Rows("Skill", 5, kSkill),
      Rows("SkillSlot", 5, "<class ClassId='{0}' ClassName='a{0}' SkillName='Skill{0}' UnlockJobLv='0' KeyBinding='Skill{0}'/>"),
      Rows("BT_SkillSet", 5, "<class ClassId='{0}' ClassName='a{0}' SkillName='Skill{0}' ActivateCondition_HP='{{Enemy:gt:50}}'/>")};
  // Stored under the name player, which BTFileName is set to below.
  BehaviorTree::BTObjectManager::ParseFromString(
      "<BTObject><Selector><Task func='CheckPlayerInput'/><Task func='AvoidSkillArea'/>"
      "<Task func='WhenAutoCombatMode'/></Selector></BTObject>",
      "player", BehaviorLib::ClientBehaviorLib);
  field.Player().BaseClass->ReplaceProperty("BTFileName", "player");
  // Fighter is the category that Rows writes by default, and so the one that holds the BT_SkillSet
  // rows above.
  field.Player().JobClass->ReplaceProperty("BT_SkillSet", "Fighter");
  // The player has handle 1. It is taken out and entered again after the class properties have
  // changed, so that the new object is made with them.
  field.client.RemoveFieldObject(1);
  field.Enter(Info(EIdspace::PC, 1, 1));
  field.client.PlayerAutoCombatSetting->Init();
  Play(field);
  // A grid of 20 by 15, 3 apart, from -28.5 to 28.5 and from -22 to 20. i % 3 is 0 for one in
  // three, which gives the 100 enemies, and they are mixed evenly among the others.
  for (int i = 0; i < 300; ++i) field.Enter(Info(EIdspace::Npc, i + 2, i % 3 ? 1 : 2, {-30 + i % 20 * 3 + 1.5, -22.0 + i / 20 * 3}));
  for (int32_t classId = 1; classId <= 5; ++classId) IESObjectAdd(field.client, 1, Object(EIdspace::Skill, classId), false);
  field.client.AutoPlay->Fight();
  for (auto _ : state) {
    // Time moves first, then the target is chosen, and the player's own update comes last, when
    // both are those of the current frame.
    field.client.Clock->Advance(1 / 60.0);
    field.client.Targets->Choose(0);
    UpdateMyObject(field.client, 1 / 60.0);
  }
  // The handle of the chosen target, by which one can tell that there was somebody to fight.
  state.counters["target"] = field.client.Targets->MainHandle();
  state.counters["objects"] = static_cast<double>(field.client.GetFieldObjectList().size());
}
BENCHMARK(AutoCombat)->Unit(benchmark::kMicrosecond);

// 40 slots with conditions, 20 buffs.
static void SkillSlots(benchmark::State& state) {
  // All 40 slots are bound to the same key, unlike in AutoCombat, where each has its own. There
  // are 20 buffs, so slots 1 to 20 name one that the player gets below, and slots 21 to 40 name
  // one that he doesn't have.
  Tests::Meadow field{Rows("Buff", 20, "<class ClassId='{0}' ClassName='Buff{0}'/>"), Rows("Skill", 40, kSkill),
                      Rows("SkillSlot", 40,
                           "<class ClassId='{0}' ClassName='a{0}' SkillName='Skill{0}' UnlockJobLv='0' KeyBinding='Skill1' "
                           "ActivateCondition_HP='gt:10' ActivateCondition_HasBuff='Buff{0}'/>")};
  Play(field);
  for (int32_t classId = 1; classId <= 20; ++classId) field.Player().AddBuff(Object(EIdspace::Buff, classId));
  field.Player().Set("MaxHP", 10);
  // Fetched once before the loop, so the lookup isn't part of the time.
  const Ref<JobInstance> job = field.client.Character->Jobs()[0];
  for (auto _ : state) field.client.SkillManager->Update(100, &field.Player(), job);
  state.counters["slots"] = static_cast<double>(field.client.SkillManager->GetSkillActivateInfos().size());
}
BENCHMARK(SkillSlots)->Unit(benchmark::kMicrosecond);

// What a character has comes in at the entrance: 2,000 items, 40 skills, 30 quests.
static void EnterWithBelongings(benchmark::State& state) {
  Tests::Meadow field{
      Rows("Item", 2000, "<class ClassId='{0}' ClassName='Item{0}'/>"), Rows("Skill", 40, kSkill),
      Rows("SkillSlot", 40, "<class ClassId='{0}' ClassName='a{0}' SkillName='Skill{0}' UnlockJobLv='0' KeyBinding='Skill1'/>"),
      Rows("Quest", 30, "<class ClassId='{0}' ClassName='Quest{0}' QuestType='KillAny' trigger_count='1'/>", "Main")};
  Play(field);
  // Counts class ids from 1, as Rows does, so each object finds its row as long as count is no
  // larger than the table.
  const auto add = [&](EIdspace idspace, int32_t count) {
    for (int32_t classId = 1; classId <= count; ++classId) IESObjectAdd(field.client, 1, Object(idspace, classId), false);
  };
  const Ref<JobInstance> job = field.client.Character->Jobs()[0];
  for (auto _ : state) {
    add(EIdspace::Item, 2000);
    add(EIdspace::Skill, 40);
    add(EIdspace::Quest, 30);
    // Part of the timed work: the skills have just arrived, and the slots are worked out from them
    // once in each entrance.
    field.client.SkillManager->Update(100, &field.Player(), job);
    // Reading the counters and clearing up are kept out of the time.
    state.PauseTiming();
    state.counters["quests"] = static_cast<double>(field.client.Quests->Attached().size());
    state.counters["items"] = field.client.ItemInventory->Count();
    // Comes after the counters, which need the belongings still in place, and before the next
    // iteration, which adds objects with the same handles again.
    field.client.End(Ended::Stay);
    state.ResumeTiming();
  }
}
BENCHMARK(EnterWithBelongings)->Unit(benchmark::kMillisecond);

// 30 objectives out of 5,000 quests.
static void ChooseQuest(benchmark::State& state) {
  Tests::Meadow field{Rows("Quest", 5000,
                           "<class ClassId='{0}' ClassName='Quest{0}' QuestType='KillAny' trigger_count='1' MainQuest='true' "
                           "RewardQuestClear='{{Sub{0}}}'/>",
                           "SubQuests")};
  // Takes quests 100, 200 and so on to 3000, so the 30 are spread over the table rather than side
  // by side at its start.
  for (int32_t classId = 1; classId <= 30; ++classId) IESObjectAdd(field.client, 1, Object(EIdspace::Quest, classId * 100), false);
  for (auto _ : state) RefreshProgressCheckers(field.client);
  // The class id of the quest that was chosen, a multiple of 100 if it is one of the 30.
  state.counters["quest"] = field.client.Quests->Current().classId;
}
BENCHMARK(ChooseQuest)->Unit(benchmark::kMicrosecond);
