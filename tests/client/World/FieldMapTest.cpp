/*
 * Checks what a field map makes of the values the zone sends: the steps of a dungeon, its music,
 * the way to the next goal, automatic play and the scores of a battleground. Further tests cover
 * gimmick timers, followers, death and skipped quests. Values arrive as named numbers through
 * LoadProperties, and most of their effects show in the next frame. The fixture collects music and
 * ways as text, which a test takes and compares piece by piece.
 */
#include <gtest/gtest.h>

#include "client/Control/AutoMode.h"
#include "client/Control/SkillRequests.h"
#include "client/Quests/ClientMessages.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Session/WorldClock.h"
#include "client/ViewModels/SanctumWar.h"
#include "client/World/FieldMap.h"
#include "client/World/Follower.h"
#include "client/World/NpcGimmickDirector.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using GameCommon::ACTIONFSMSTATE;
using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;

// Each category named Action_ becomes a sequence of the dungeon, and the ClassId of a row is the
// value that makes it the current step. Mongen is no sequence. Both steps of phase 1 that come
// first, 11 and 21, lie 10 away from the origin.
struct FieldMapTest : testing::Test {
  Tests::Meadow field{
      R"x(<idspace id="Zone"><class ClassId="5" ClassName="Cave"/></idspace>)x",
      R"x(<idspace id="Dungeon"><class ClassId="7" ClassName="Crypt" GenTable="Crypt_gen" PhaseBGMDic="{1:a,2:b,3:c}"/></idspace>)x",
      R"x(<idspace id="Crypt_gen">
                        <category name="Mongen"><class ClassId="1" ClassName="m"/></category>
                        <category name="Action_A"><class ClassId="11" ClassName="a1" Type="MoveDest" Phase="1" Range="1" CenterPos="(10,0)"/>
                          <class ClassId="12" ClassName="a2" Type="Annihilation" Phase="1" Range="6" CenterPos="(20,0)" KillMonsterName="{Wolf}"/></category>
                        <category name="Action_B"><class ClassId="21" ClassName="b1" Type="ActiveNpc" Phase="1" Range="1" CenterPos="(-10,0)"
                          ActiveNpcName="Guard"/></category>
                        <category name="Action_C"><class ClassId="31" ClassName="c1" Type="MoveDest" Phase="2" Range="1"/></category>
                      </idspace>)x",
      R"x(<idspace id="StaticNpc"><category name="RegionChecker"><class ClassId="1" ClassName="Gate" CheckRange="3"/></category></idspace>)x"};
  Client& client = field.client;
  Ref<FieldMap> map;
  // Declared before the subscriptions, so it outlives them: their handlers write to it.
  std::string told;  // music and ways
  Subscription music, ways;

  FieldMapTest() {
    map = client.CurrentFieldMap = Ref<FieldMap>::New(IES::IESTableManager::GetClass("Zone", 5), client);
    client.CurrentMapType = GameCommon::FieldMapType::Dungeon;
    music = map->PlayBGM.Subscribe([this](const Str& name) { told += std::string(name) + ' '; });
    // An invalid position is the signal that the way has ended.
    ways = map->PathFinderAction.Subscribe([this](Vec2 to) { told += to == Vec2::Invalid ? "end " : std::string(to.ToString()) + ' '; });
  }
  // Hands over a single property directly, without the zone. Values are floats even where they
  // stand for ids or phases.
  void Say(const char* name, float value) {
    map->LoadProperties(Seq<PKS_ZC_FIELDMAP_IES_PROPERTY>{[&] {
      PKS_ZC_FIELDMAP_IES_PROPERTY property;
      property.name = name;
      property.value = value;
      return property;
    }()});
  }
  // Taking the text empties it, so each expectation covers what was told since the last call.
  std::string Told() { return std::exchange(told, ""); }
  // The effects that the front end is to show and hide.
  std::string Effects() {
    // The cast is unchecked, so this may be called only while the queue holds nothing but effect
    // messages. It empties the queue too.
    std::string text;
    for (const auto& message : std::exchange(client.MsgQueue, {})) {
      const auto& effect = static_cast<const Shared::EffectMessage&>(*message);
      text += effect.msgId == Shared::EffectMsgID::LoopEffect ? '+' : '-';
    }
    return text;
  }
};

TEST_F(FieldMapTest, ADungeonsStepsAndItsMusic) {
  map->InitDungeon(7);
  EXPECT_EQ(map->DungeonSequences().size(), 3u);
  EXPECT_EQ(map->MaxHelperCount, 2);
  EXPECT_TRUE(map->IsDungeonHelperActive);
  // The phase is cut to a whole number: 2.9 counts as 2 and plays b. Going to 1 then plays
  // nothing, and 3 plays c.
  for (const float phase : {2.9f, 1.f, 3.f}) Say("DungeonPhase", phase);
  EXPECT_EQ(Told(), "b c ");

  Say("DungeonPhase", 1);
  Say("Action_A", 11);
  Say("Action_B", 21);
  field.Run(0.01);
  EXPECT_EQ(map->CurrentSequence()->SequenceName, "Action_A");  // of equally near ones the first
  // The way and its effect are expected after a further half second, not in the first frame.
  field.Run(0.51);
  EXPECT_EQ(Told(), "10, 0 ");
  EXPECT_EQ(Effects(), "+");
  // From 9.5 it is 0.5 to the goal at 10, within the step's range of 1, so the way ends and the
  // effect is taken away.
  field.Player().MoveTo({9.5, 0});
  field.Run(0.52);
  EXPECT_EQ(Told(), "end ");
  EXPECT_EQ(Effects(), "-");

  // Done: automatic play stays off.
  Say("Action_A", 0);
  field.Run(0.01);
  EXPECT_EQ(map->DungeonSequences().size(), 2u);
  EXPECT_FALSE(client.AutoPlay->IsOn());
}

TEST_F(FieldMapTest, AutomaticPlayFollowsTheSteps) {
  map->InitDungeon(7);
  Say("DungeonPhase", 1);
  Say("Action_A", 11);
  Say("Action_B", 21);
  // At (5, 0) the goal of Action_A is 5 away and that of Action_B 15, so the choice doesn't hang
  // on the order.
  field.Player().MoveTo({5, 0});
  client.AutoPlay->Mode(PlayerAutoMode::AutoCombat);
  field.Run(0.01);
  const Ref<FieldMap::Sequence> sequence = map->CurrentSequence();
  const auto first = sequence->AutoProgressData;
  ASSERT_TRUE(first);
  EXPECT_EQ(first->ProgressInfo, (std::pair<Str, int32_t>("Dungeon", 7)));
  EXPECT_EQ(first->EventPositions, std::vector{Vec2(10, 0)});
  field.Run(0.01);
  // The data is made once per step and kept over the frames. StartAutoDungeon is what asks for it
  // to be made again.
  EXPECT_EQ(sequence->AutoProgressData, first);
  map->StartAutoDungeon();
  field.Run(0.01);
  EXPECT_NE(sequence->AutoProgressData, first);  // once more

  Say("Action_A", 12);
  field.Run(0.01);
  // The cast to a reference throws if the new step got data of another kind, which would fail the
  // test.
  const auto& monsters = dynamic_cast<const Shared::ProgressTypes::Annihilation&>(*sequence->AutoProgressData);
  EXPECT_EQ(monsters.Range, 6);
  EXPECT_EQ(monsters.TargetNames, std::vector<Str>{"Wolf"});
  Say("Action_A", 0);
  field.Run(0.01);
  // While automatic play is on, finishing a step switches from AutoCombat to AutoDungeon. In the
  // test before it was off and stayed off.
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::AutoDungeon);
}

TEST_F(FieldMapTest, WhatIsNearIsToldOnceASecond) {
  field.Enter(Info(EIdspace::StaticNpc, 2, 0, {2, 0}));
  field.Enter(Info(EIdspace::StaticNpc, 3, 0, {4, 0}));
  field.Run(0.5);
  // Checks sent in the first half second are dropped, so the count covers exactly the 2 seconds
  // that follow. Gate has a range of 3: the Npc at 2 is reported, the one at 4 is not, else there
  // would be four.
  field.zone.Take();
  field.Run(2);
  int checks = 0;
  for (const auto& request : field.zone.Last->Requests) checks += dynamic_cast<const PKS_CZ_QUEST_EVENT_CHECK*>(request.get()) != nullptr;
  EXPECT_EQ(checks, 2);
}

TEST_F(FieldMapTest, TheBattlegroundsScores) {
  field.tables.Add(R"(<idspace id="SanctumWarShop"><class ClassId="1" ClassName="Bomb" AvailableTime="60" CoolDown="30"/></idspace>)");
  const auto board = map->SanctumWarScoreboard = Ref<ViewModels::SanctumWarScoreboardViewModel>::New();
  board->InitializeViewModel();
  const auto player = Ref<ViewModels::SanctumWarPlayerViewModel>::New();
  player->Handle = 9;
  board->PlayerList.push_back(player);
  std::string changes;
  const auto subscription = board->OnChanged.Subscribe([&](std::string_view name) { changes += std::string(name) + ' '; });
  field.Run(0.01);
  EXPECT_FALSE(board->IsSanctumWar);
  client.Clock->Set(1060);
  // The player's handle comes before the HP. It ties the number 3 to the entry in PlayerList with
  // handle 9, and the HP then goes to that entry.
  for (const auto& [name, value] : std::initializer_list<std::pair<const char*, float>>{{"SanctumWarSequence", 1},
                                                                                        {"SanctumWarSequence_StartTimestamp", 1000},
                                                                                        {"DemonTeamScore", 5},
                                                                                        {"SanctumUnit_OuterB", 2},
                                                                                        {"SanctumPlayer_3_Handle", 9},
                                                                                        {"SanctumPlayer_3_HP", 99.9f}})
    Say(name, value);
  field.Run(0.01);
  // The names come in the order in which the map passes the values on, not in which they were
  // said. All four units are told although one was sent. The first run, without a sequence, told
  // nothing.
  EXPECT_EQ(changes,
            "IsSanctumWar SanctumWarSequenceIndex SanctumWarTeamScore_Demon SanctumWarSequenceStartTimestamp SanctumUnit_Center "
            "SanctumUnit_OuterA SanctumUnit_OuterB SanctumUnit_OuterC SanctumWarSequenceStartElapsedTime ");
  EXPECT_EQ(board->SanctumUnit_OuterB, "Chaos");
  // Fractions are cut off, not rounded.
  EXPECT_EQ(player->HP, 99);
  const auto& bomb = *board->ShopItemList[0];
  // The clock stands at 1060 and the sequence began at 1000, so the 60 seconds of AvailableTime
  // are just reached.
  EXPECT_TRUE(bomb.IsAvailableItem);
  board->ShopItemList[0]->LastUsedTimestamp = 1050;
  board->UpdateTimestamp(1060);
  // Used at 1050 with a cooldown of 30, the bomb is ready at 1080, which leaves 20. At 1090 the
  // rest is 0 and not -10.
  EXPECT_EQ(bomb.RemainCooldown, 20);
  board->SanctumWarSequenceIndex = 2;
  board->UpdateTimestamp(1090);
  EXPECT_FALSE(bomb.IsAvailableItem);
  EXPECT_EQ(bomb.RemainCooldown, 0);
}

TEST(NpcGimmicks, TimersCountDownAndUp) {
  Tests::Meadow field{
      R"(<idspace id="NpcGimmick"><class ClassId="1" ClassName="Down" GimmickType="timer" TimerVisibleType="down" ActiveTime="10"/>
      <class ClassId="2" ClassName="Up" GimmickType="timer" TimerVisibleType="up" ActiveTime="10"/>
      <class ClassId="3" ClassName="Quiet" GimmickType="timer" TimerVisibleType="none"/><class ClassId="4" ClassName="Buff" GimmickType="buff"/></idspace>)",
      R"(<idspace id="Apc"><class ClassId="1" ClassName="x"/></idspace>)"};
  field.tables.Add(R"(<idspace id="Npc"><class ClassId="9" ClassName="Bomb" NpcGimmick="{Buff;Down;Nothing;Up;Quiet}"/></idspace>)");
  auto info = Info(EIdspace::Npc, 2);
  info.classid = 9;
  FieldObject& bomb = field.Enter(info);
  ASSERT_TRUE(bomb.NpcGimmickDirector);
  const NpcGimmickDirector& gimmicks = *bomb.NpcGimmickDirector;
  // Buff is no timer and Nothing isn't in the table; both are skipped. Down, Up and Quiet remain,
  // in the order of the list.
  ASSERT_EQ(gimmicks.TimerList.size(), 3u);
  bomb.Set("CreatedTime", 100);
  // Both count from CreatedTime with one second added: down is 11 less the elapsed time, up is the
  // elapsed time plus 1. Up turns to -1 as soon as the 10 seconds are over, while down runs on to
  // -1 at 12. Quiet gives 0 throughout.
  const struct { double elapsed, down, up; } cases[] = {{0, 11, 1}, {9.5, 1.5, 10.5}, {10, 1, -1}, {11.5, -0.5, -1}, {12, -1, -1}};
  for (const auto& c : cases) {
    field.client.Clock->Set(100 + c.elapsed);
    EXPECT_EQ(gimmicks.GetCalculatedTime(gimmicks.TimerList[0]), c.down);
    EXPECT_EQ(gimmicks.GetCalculatedTime(gimmicks.TimerList[1]), c.up);
    EXPECT_EQ(gimmicks.GetCalculatedTime(gimmicks.TimerList[2]), 0);
  }
}

TEST(ClientObjects, AKupoleWalksAndFeels) {
  Tests::Meadow field{R"(<idspace id="Vidaru"><class ClassId="1" ClassName="Kupole" ActorPreset="Small"/></idspace>)",
                      R"(<idspace id="ActorPresetList"><class ClassId="1" ClassName="Small" Animator="S"/></idspace>)",
                      R"(<idspace id="AnimList"><class ClassId="1" ClassName="S" length_Smile="0.5"/></idspace>)",
                      R"(<idspace id="event_S"/>)",
                      R"(<idspace id="VidaruEmotion"><class ClassId="4" ClassName="Joy" EmotionAnimName="Smile"/></idspace>)"};
  const auto add = [&](int32_t handle, int32_t owner) {
    field.client.AddFollower({EIdspace::Vidaru, IES::IESTableManager::GetClass("Vidaru", 1), handle, owner, {1, 0}, {}});
    return field.client.GetFollower(handle);
  };
  // Without an owner on the field no follower is made, and the handle stays free for the next
  // call.
  EXPECT_FALSE(add(50, 77));  // nobody's
  Follower& kupole = *add(50, 1);
  EXPECT_TRUE(kupole.IsMine());
  EXPECT_LT(kupole.Position().DistanceTo({1, 0}), 0.01);
  kupole.Navigator->SetMoveDestSpeed(5);
  kupole.Navigator->SetMoveDest(Vec2(3, 0));
  // At speed 5 the 2 units take about 0.4 seconds: the follower is under way after 0.1 and stands
  // again after another second.
  field.Run(0.1);
  EXPECT_EQ(kupole.CurrentAction(), ACTIONFSMSTATE::MOVE);
  EXPECT_GT(kupole.LookDirection().X, 1);
  field.Run(1);
  EXPECT_EQ(kupole.CurrentAction(), ACTIONFSMSTATE::IDLE);
  EXPECT_LT(kupole.Position().DistanceTo({3, 0}), 0.2);
  // The same goal as before must not start a new walk.
  kupole.Navigator->SetMoveDest(Vec2(3, 0));  // known
  field.Run(0.02);
  EXPECT_EQ(kupole.CurrentAction(), ACTIONFSMSTATE::IDLE);

  // The emotion has to be set before the trigger. The attack plays Smile for its 0.5 seconds, so
  // it still runs after 0.4 and is over after 0.6. The request is then back at 0, so it is not
  // played twice.
  kupole.Set("VidaruEmotionClassId", 4);
  kupole.SetStateTrigger(ACTIONFSMSTATE::ATTACK);
  field.Run(0.4);
  EXPECT_TRUE(kupole.IsInAttack());
  EXPECT_EQ(kupole.GetInt("EmotionClassId"), 4);
  field.Run(0.2);
  EXPECT_EQ(kupole.CurrentAction(), ACTIONFSMSTATE::IDLE);
  EXPECT_EQ(kupole.GetInt("VidaruEmotionClassId"), 0);
}

// Death, resurrection and quests.

TEST_F(FieldMapTest, ADeathIsATaskUntilTheResurrection) {
  const auto say = [&](auto packet) {
    field.zone.Say(packet);
    field.Run(0.01);
  };
  PKS_ZC_PLAYER_DEAD dead;
  dead.dialogHandle = 4;
  dead.respawnWaitTime = 10;
  say(dead);
  ASSERT_TRUE(client.TaskManager->Any());
  EXPECT_EQ(client.TaskManager->First()->type, TaskType::Resurrect);
  PKS_ZC_PLAYER_RESURRECTION_RESULT result;
  result.result = PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT::FAILED_SOUL_CRYSTAL;
  result.respawnWaitTime = -3;
  say(result);
  EXPECT_EQ(client.PendingDeadDialog->respawnWaitTime, -3);
  // A failed resurrection replaces the pending dialog as a whole: the new waiting time is taken as
  // it is, even when negative, and the dialog handle 4 is gone.
  EXPECT_EQ(client.PendingDeadDialog->dialogHandle, 0);

  client.SkillRequests->Await(3);
  result.result = PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT::SUCCESS;
  say(result);
  EXPECT_FALSE(client.PendingDeadDialog);
  EXPECT_TRUE(client.TaskManager->Any());  // a dungeon has its own screen for it
  client.CurrentMapType = GameCommon::FieldMapType::Zone;
  say(result);
  EXPECT_FALSE(client.TaskManager->Any());
  // The skill request still waits right after the success and is released within the next 0.1
  // seconds.
  EXPECT_TRUE(client.SkillRequests->IsWaiting());
  field.Run(0.1);
  EXPECT_FALSE(client.SkillRequests->IsWaiting());
}

TEST_F(FieldMapTest, SkippedQuestsGiveTheirRewardsByGroup) {
  field.tables.Add(
      R"(<idspace id="Quest"><class class_group="G" ClassId="1" ClassName="a"/><class class_group="G" ClassId="2" ClassName="b"/>
      <class ClassId="3" ClassName="c"/></idspace>)");
  PKS_ZC_PLAYER_QUEST_SKIPPED skipped;
  // Quests 1 and 2 share a group, 99 is unknown and 3 has no group but comes twice.
  skipped.SkipQuests = {1, 2, 99, 3, 3};
  field.zone.Say(skipped);
  field.Run(0.01);
  std::string dialogs;
  for (const auto& task : client.TaskManager->Tasks()) {
    // The cast is unchecked and relies on every task here being a dialog.
    const auto& dialog = static_cast<const DialogTaskData&>(*task);
    dialogs += Format("{0} {1} {2}, ", dialog.handle, dialog.name, dialog.questName);
  }
  // The group gives one dialog, for its last quest, b. Quests without a group get one each, even
  // when repeated, and the unknown one gets none. The handle is the negative class id.
  EXPECT_EQ(dialogs, "-3 skip_reward c, -3 skip_reward c, -2 skip_reward b, ");
}

}  // namespace
}  // namespace ClientLib
