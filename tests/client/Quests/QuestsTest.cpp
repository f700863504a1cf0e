#include <gtest/gtest.h>

#include "client/Account/CraftInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/Acting.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/DataObjects.h"
#include "client/World/FieldMap.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/QuestNames.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/SetHandler.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using GameCommon::EIdspace;
using GameCommon::EPropId;
using Tests::Info;
using Util::Vec2;
using AutoProgressResult = AutoProgressStatus::AutoProgressResult;
namespace Types = Shared::ProgressTypes;

constexpr std::string_view
    kZones = R"(<idspace id="Zone"><class ClassId="7" ClassName="Field"/><class ClassId="8" ClassName="Forest"/></idspace>)",
    kField = R"(<idspace id="Field">
    <category name="Npc"><class ClassId="1" ClassName="s1" SpawnClassName="Wolf" AnchorList="{A;B}"/>
      <class ClassId="2" ClassName="s2" SpawnClassName="Friend" AnchorList="{A}"/></category>
    <category name="Place"><class ClassId="3" ClassName="a1" class_group="A" AnchorPos='(1,0,2)'/><class ClassId="4" ClassName="a2" class_group="A" AnchorPos='(3,0,4)'/>
      <class ClassId="5" ClassName="b1" class_group="B" AnchorPos='(5,0,6)'/></category></idspace>)";

// The front end refreshes the steps that the client reports as done.
struct StepsEnd {
  Client& client;
  void OnPacketReceive(PKS_CC_LOCAL_PROGRESSCHECKER_CLEAR& pks) { RefreshLocalProgressChecker(client, pks.idspace, pks.classId); }
};

struct Questing : Tests::Meadow {
  StepsEnd stepsEnd{client};

  Questing(std::initializer_list<std::string_view> moreTables) : Meadow(moreTables) {
    tables.Add(kZones);
    client.AddPacketHandler(stepsEnd);
    client.ZoneId(7);
    client.LastSyncZoneIdOfPlayer = 7;
    client.CurrentFieldMap = Ref<FieldMap>::New(IES::IESTableManager::GetClass("Zone", 7), client);
  }
  void Get(int32_t classId, EIdspace idspace = EIdspace::Quest, const Seq<PKS_ZC_PROPERTY>& more = {}) {
    PKS_ZC_IESOBJECT object;
    object.idspace = idspace;
    object.classid = classId;
    object.handle = 1000 + classId;
    object.properties = {{EPropId::Status, 2}};
    for (const auto& property : more) object.properties.Add(property);
    IESObjectAdd(client, 1, object, true);
  }
  void Lose(int32_t classId, EIdspace idspace = EIdspace::Quest) { IESObjectRemove(client, idspace, 1, 1000 + classId, classId, true); }
  // The current quest, and how it has changed.
  std::string Current() { return Format("{0}:{1}", client.Quests->Current().idspace, client.Quests->Current().classId); }
  // The local steps' names and kinds.
  std::string Steps() {
    std::string text;
    for (const auto& step : client.Quests->Steps()) text += Format("{0}:{1} ", step->ClassName(), step->QuestType);
    return text;
  }
};

// The step of automatic play for an objective.

TEST(Quests, StepsOfAutomaticPlay) {
  Questing field{kField, R"(<idspace id="CollectingResource"><class ClassId="1" ClassName="Mint"/></idspace>)",
                 R"(<idspace id="ItemInfo"><class ClassId="1" ClassName="Tail" DropMonsters="{Bear;Wolf}" DropCollecting="{}"/></idspace>)",
                 R"(<idspace id="Quest"><class ClassId="1" ClassName="a" QuestType="Kill" trigger="Wolf" trigger_count="2" Zone="Field"
                   EventPosition="{(9,8,1)}"/>
      <class ClassId="2" ClassName="b" QuestType="Kill" trigger="Bear" trigger_count="2"/>
      <class ClassId="3" ClassName="c" QuestType="KillAny" trigger_count="0"/>
      <class ClassId="4" ClassName="d" QuestType="KillAny" trigger_count="1"/>
      <class ClassId="5" ClassName="e" QuestType="KillGroup" trigger="{Wolf,Friend}" trigger_count="1"/>
      <class ClassId="6" ClassName="f" QuestType="GatherItem" trigger="Fur" trigger_count="1" Target="{Bear,Wolf}"/>
      <class ClassId="7" ClassName="g" QuestType="Trigger" trigger="Friend" Zone="Field" FollowApc="Friend"/>
      <class ClassId="8" ClassName="h" QuestType="Trigger" trigger="Friend"/>
      <class ClassId="9" ClassName="i" QuestType="Trigger" trigger="Nobody" Zone="Forest"/>
      <class ClassId="10" ClassName="j" QuestType="WarpRegion" trigger_count="1" EventPosition="{(1,2,3),(4,5,6)}"/>
      <class ClassId="11" ClassName="k" QuestType="ProtectNpc" trigger="Friend" trigger_count="1"/>
      <class ClassId="12" ClassName="l" QuestType="EnterZone" trigger="Forest"/>
      <class ClassId="13" ClassName="m" QuestType="Talk"/>
      <class ClassId="14" ClassName="n" QuestType="CollectStack" trigger_count="1" Target="{Mint:3,Stone:1}"/>
      <class ClassId="15" ClassName="o" QuestType="HaveItem" trigger="Tail" trigger_count="1"/></idspace>)"};
  const auto make = [&](int32_t classId) {
    return ProgressCheckerFactory::CreateInstance("Quest", classId, 0, {}, field.client)->GenerateAutoProgressData();
  };
  const auto log = [&] { return field.log.Take(); };
  const Ref<Types::KillNpc> wolves = dynamic_cast<Types::KillNpc*>(make(1).get());
  ASSERT_TRUE(wolves);
  EXPECT_EQ(wolves->TargetInfo.second, (std::vector<Vec2>{{1, 2}, {3, 4}, {5, 6}}));
  EXPECT_EQ(wolves->EventPositions, (std::vector<Vec2>{{9, 8}}));
  EXPECT_EQ(wolves->Goal, 2);
  EXPECT_EQ(wolves->TargetZoneId, 7);
  EXPECT_EQ(wolves->ProgressInfo, (std::pair<Str, int32_t>("Quest", 1)));
  log();
  EXPECT_FALSE(make(2));
  EXPECT_EQ(log(), "E GenerateAutoProgressData: Invalid Data\n");
  EXPECT_FALSE(make(3));
  EXPECT_EQ(log(), "E GenerateAutoProgressData: Not specified goal\n");
  EXPECT_EQ(make(4)->GetCheckPoints(), (std::vector<Vec2>{{1, 2}}));
  EXPECT_EQ(make(5)->GetCheckPoints().size(), 5u);
  const auto fur = make(6);
  EXPECT_EQ(dynamic_cast<Types::GatherItem&>(*fur).KillTargetInfos.size(), 1u);
  EXPECT_EQ(log(), "E GenerateAutoProgressData: Invalid Data\n");
  EXPECT_TRUE(make(15)->GetCheckPoints().empty()) << "whoever leaves the thing: the quest names nobody";
  const auto talk = make(7);
  EXPECT_TRUE(dynamic_cast<Types::TriggerNpc&>(*talk).IsApc);
  EXPECT_EQ(talk->GetCheckPoints(), (std::vector<Vec2>{{1, 2}}));
  EXPECT_FALSE(make(8));
  EXPECT_EQ(log(), "E GenerateAutoProgressData: Invalid Data: Target Zone Not Specified\n");
  EXPECT_TRUE(make(9)->GetCheckPoints().empty());  // the place is unknown
  const auto region = make(10);
  EXPECT_EQ(region->ProgressType, Shared::AutoProgressData::AutoProgressType::EnterRegion);
  EXPECT_EQ(region->EventPositions, (std::vector<Vec2>{{1, 2}, {4, 5}}));
  EXPECT_EQ(dynamic_cast<Types::EscortNpc&>(*make(11)).Range, std::vector<double>{3});
  EXPECT_EQ(make(12)->TargetZoneId, 8);
  log();
  EXPECT_FALSE(make(13));
  EXPECT_EQ(log(), "");
  EXPECT_FALSE(make(14));
}

// The quest that is followed.

TEST(Quests, TheMostImportantOne) {
  Questing field{R"(<idspace id="Quest">
      <category name="Main"><class ClassId="1" ClassName="Main1" MainQuest="true" QuestType="Kill" class_group="M" RewardQuestClear="{Sub3}"/></category>
      <category name="SubQuests"><class ClassId="2" ClassName="Sub2" QuestType="Kill"/><class ClassId="3" ClassName="Sub3" QuestType="Kill"/>
        <class ClassId="4" ClassName="Sub4" QuestType="Kill" RecommendLevel="5"/></category>
      <category name="Other"><class ClassId="5" ClassName="Next" QuestType="Kill" QuestExtend="M"/>
        <class ClassId="6" ClassName="Away" QuestType="Kill" Zone="Forest"/></category></idspace>)"};
  int changes = 0;
  const Subscription counter = field.client.Quests->OnChangeCurrQuest.Subscribe([&](const auto&) { ++changes; });
  field.Get(6);
  EXPECT_EQ(field.Current(), "Quest:6");
  field.Get(1);
  EXPECT_EQ(field.Current(), "Quest:1");  // here
  field.Get(4);
  EXPECT_EQ(field.Current(), "Quest:1");  // above the player's level
  field.Get(2);
  EXPECT_EQ(field.Current(), "Quest:2");
  field.Get(3);
  EXPECT_EQ(field.Current(), "Quest:3");  // the main quest needs it
  field.Get(5);
  EXPECT_EQ(field.Current(), "Quest:1");  // goes on with a group
  EXPECT_EQ(changes, 5);
  EXPECT_EQ(GetChildProgressChecker(field.client, "Quest", 5)->ClassId(), 1);
  EXPECT_EQ(GetRootProgressChecker(field.client, "Quest", 1)->ClassId(), 5);

  field.client.AutoPlay->Mode(PlayerAutoMode::AutoProgress);
  field.Lose(5);
  EXPECT_EQ(field.Current(), "Quest:1");
  field.client.AutoPlay->Mode(PlayerAutoMode::None);
  field.Lose(1);
  EXPECT_EQ(field.Current(), "Quest:3");
  SetCurrQuest(field.client, 3, "Quest");
  EXPECT_EQ(changes, 7);
  field.client.AutoPlay->Follow("Quest", 1);
  field.Get(1);
  EXPECT_EQ(field.Current(), "Quest:1") << "the group that the player followed last";
  field.client.Quests->AllowSkipQuestId(-7);
  EXPECT_EQ(field.client.Quests->AllowSkipQuestId(), 7);
}

TEST(Quests, ATapFollowsAnObjective) {
  Questing field{R"(<idspace id="Quest"><class ClassId="1" ClassName="a" QuestType="KillAny" trigger_count="1"/>
      <class ClassId="2" ClassName="b" QuestType="DialogShow"/><class ClassId="3" ClassName="c" QuestType="Talk"/>
      <class ClassId="4" ClassName="d" QuestType="KillAny" trigger_count="1"/></idspace>)"};
  Client& client = field.client;
  for (const int32_t classId : {1, 2, 3, 4}) field.Get(classId);
  field.zone.Take();
  const auto tap = [&](int32_t classId, bool needToChangeMode) {
    return OnClickProgressChecker(client, "Quest", classId, needToChangeMode);
  };
  EXPECT_EQ(tap(9, true), AutoProgressResult::Error);
  EXPECT_EQ(tap(3, true), AutoProgressResult::NotSupported);
  EXPECT_EQ(tap(2, true), AutoProgressResult::Success);
  EXPECT_EQ(field.zone.LastRequest<PKS_CZ_QUEST_EVENT_CHECK>().classId, 2);
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::None);

  EXPECT_EQ(tap(4, false), AutoProgressResult::Success);
  EXPECT_EQ(field.Current(), "Quest:4");
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::None);
  EXPECT_EQ(tap(4, false), AutoProgressResult::Success);  // a second tap starts it
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::AutoProgress);
  EXPECT_EQ(client.AutoPlay->LastQuestId(), 4);

  field.Enter(Info(EIdspace::Npc, 2, 2, {3, 0})).Set("MonsterGrade", "Common");
  EXPECT_EQ(NearestQuestNpc(client)->Handle, 2);
  client.Acting->ActOn(2, 0, 0.1);
  EXPECT_EQ(client.AutoPlay->FoughtForQuest(), 4);

  // It goes on after a change of the zone.
  client.LastPlayedCharacterSlot = 1;
  client.Reset();
  client.PlayerHandle = 1;
  field.Enter(Info(EIdspace::PC, 1, 1));
  client.AutoProgressManager->Update(0.1);
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::None);  // the quest hasn't come yet
  field.Get(4);
  client.AutoProgressManager->Update(0.1);
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::AutoProgress);

  // But not a quest that isn't followed any more.
  client.AutoPlay->Fight();
  client.AutoPlay->Stop();
  client.Reset();
  client.PlayerHandle = 1;
  field.Enter(Info(EIdspace::PC, 1, 1));
  field.Get(4);
  client.AutoProgressManager->Update(0.1);
  EXPECT_FALSE(client.AutoPlay->IsOn());
}

TEST(Quests, Records) {
  Questing field{R"(<idspace id="Quest"><class ClassId="1" ClassName="a"/><class ClassId="2" ClassName="b"/></idspace>)"};
  Client& client = field.client;
  client.Quests->UpdateRecord(1, {{EPropId::Status, 6.99}, {EPropId::Level, 3}});
  EXPECT_FALSE(client.Quests->IsCompleted("a"));
  client.Quests->UpdateRecord(1, {{EPropId::Status, 7.9}, {EPropId::Level, 4}});
  EXPECT_TRUE(client.Quests->IsCompleted("a"));
  EXPECT_EQ(client.Quests->Records().at(0).GetOrDefault("Level"), 3);
  EXPECT_FALSE(client.Quests->IsCompleted("b"));
  field.log.Take();
  client.Quests->RemoveRecord(9);
  EXPECT_EQ(field.log.Take(), "E QuestRecord: RemoveQuestRecord error - invalid quest id : 9\n");
  client.Quests->RemoveRecord(1);
  EXPECT_TRUE(client.Quests->Records().empty());
}

// The client's own steps.

TEST(Quests, TheWayToADungeonsEntrance) {
  Questing field{
      R"(<idspace id="Quest"><class ClassId="12" ClassName="Cave" Name="The cave" QuestType="DungeonClear" trigger="Den" Zone="Field"
        EventPosition="{(20,0,3)}"/></idspace>)",
      R"(<idspace id="Dungeon"><class ClassId="1" ClassName="Den" BossName="Wolf" ZoneName="Lair"/></idspace>)",
      R"(<idspace id="QuestType"><class ClassId="1" ClassName="EnterRegion" SuffixMsg="awaits"/></idspace>)"};
  Client& client = field.client;
  field.Player().Position({20, 0});
  field.Get(12);
  field.Run(0.01);
  EXPECT_EQ(field.Steps(), "");
  field.Player().Position({16.9, 0});
  field.Run(0.01);
  ASSERT_EQ(field.Steps(), "Cave_auto01:EnterRegion ");
  const Ref<ProgressChecker> step = GetProgressChecker(client, "", -12);
  EXPECT_EQ(step->GetString("Name"), "The cave (1/1)");
  EXPECT_EQ(step->IdSpace(), "Quest_AutoCreatedCustomTable");
  EXPECT_EQ(step->GetTargetZoneId(), 7);
  EXPECT_EQ(GetSubjectProgressChecker(client, "Quest", 12), step);
  EXPECT_EQ(OnClickProgressChecker(client, step->IdSpace(), -12, true), AutoProgressResult::Success);
  EXPECT_EQ(client.Quests->CurrentId(), 12);
  EXPECT_EQ(client.Quests->CurrentIdspace(), "Quest");

  // There, the step is done, and automatic play with it.
  field.Player().Position({18, 0});
  field.Run(0.2);
  EXPECT_EQ(field.Steps(), "");
  EXPECT_EQ(client.AutoPlay->Mode(), PlayerAutoMode::None);
}

TEST(Quests, AStepStandsForItsQuest) {
  Questing field{
      R"(<idspace id="Quest"><class ClassId="12" ClassName="Arm" QuestType="Craft" trigger="Sword"/><class ClassId="13" ClassName="Next" QuestType="Kill"/></idspace>)",
      R"(<idspace id="Item"><class ClassId="1" ClassName="Sword" Name="Sword"/></idspace>)",
      R"(<idspace id="QuestType"><class ClassId="2" ClassName="CraftQuestStart"/></idspace>)"};
  Client& client = field.client;
  field.Get(12);
  field.Get(13);
  ASSERT_EQ(client.Quests->Steps().size(), 1u);
  SetCurrQuest(client, -12, client.Quests->Steps()[0]->IdSpace());
  ReqZoneFieldObjectTrigger(client, 5);
  EXPECT_EQ(field.zone.LastRequest<PKS_CZ_FIELDOBJECT_TRIGGER>().targetCurrQuestId, 12);
  field.Lose(12);
  EXPECT_EQ(field.Current(), "Quest:13");
}

TEST(Quests, WhatAJobWearsIsCraftedForAGroup) {
  Questing field{R"(<idspace id="Quest"><class ClassId="1" ClassName="arms" QuestType="CraftGroup" trigger="Arms"/></idspace>)",
                 R"(<idspace id="Item"><class ClassId="1" ClassName="Sword" Group="Weapon" SubCategory="Sword" EquipSlot="[0]"/>
                      <class ClassId="2" ClassName="Bow" Extend="Sword" SubCategory="Bow"/></idspace>)",
                 R"(<idspace id="CraftResult"><category name="Swords"><class ClassId="1" ClassName="a" RewardClassName="Sword"/></category>
                      <category name="Bows"><class ClassId="2" ClassName="b" RewardClassName="Bow"/></category></idspace>)",
                 R"(<idspace id="Craft"><class ClassId="5" ClassName="Craft_Sword" CraftResult="Swords" class_group="Arms"/>
                      <class ClassId="6" ClassName="Craft_Bow" CraftResult="Bows" class_group="Arms"/></idspace>)"};
  Client& client = field.client;
  for (const int32_t recipe : {5, 6}) client.CraftInventory->Add(RecipeInfoFactory::CreateInstance(recipe));
  const auto crafts = [&] {
    const auto step = ProgressCheckerFactory::CreateInstance("Quest", 1, 0, {}, client)->GenerateAutoProgressData();
    return dynamic_cast<const Types::CraftGroup&>(*step).CraftItems;
  };
  EXPECT_TRUE(crafts().empty()) << "the job doesn't say what it wears";
  field.Player().JobClass->ReplaceProperty("EquipWeaponCategory", "{Sword}");
  EXPECT_EQ(crafts(), (std::vector<Str>{"Craft_Sword"}));
}

TEST(Quests, CraftsForQuests) {
  Questing field{
      R"(<idspace id="Quest"><class ClassId="12" ClassName="Arm" QuestType="Craft" trigger="Sword"/></idspace>)",
      R"(<idspace id="Item"><class ClassId="1" ClassName="Sword" Name="Sword"/><class ClassId="2" ClassName="Ore" MaxStackPerSlot="9"/></idspace>)",
      R"(<idspace id="QuestType"><class ClassId="1" ClassName="HaveItem"/><class ClassId="2" ClassName="CraftQuestStart"/>
                   <class ClassId="3" ClassName="CraftQuestHaveItem"/></idspace>)",
      R"(<idspace id="Craft"><class ClassId="5" ClassName="Craft_Sword" CraftResult="Swords" Material1="Ore" Material1Count="2"/></idspace>)"};
  field.tables.Add(
      R"(<idspace id="CraftResult"><category name="Swords"><class ClassId="1" ClassName="a" RewardClassName="Sword"/></category></idspace>)");
  Client& client = field.client;
  field.Get(12);
  EXPECT_EQ(field.Steps(), "Arm_auto01:CraftQuestStart ");
  field.Get(2, EIdspace::CraftQuest, {{EPropId::CraftId, 5}, {EPropId::trigger_id, 2}, {EPropId::QuestTypeId, 1}, {EPropId::ZoneId, 7}});
  EXPECT_EQ(client.Quests->SelectedCraft().ClassId, 5);
  EXPECT_EQ(GetProgressChecker(client, "CraftQuest", 2)->Trigger(), "Ore");
  field.Run(0.02);
  EXPECT_EQ(field.Steps(), "Arm_auto02:CraftQuestHaveItem ");
  const auto waiting = StepsThatWaitForItems(client);
  ASSERT_EQ(waiting.size(), 1u);
  EXPECT_EQ(waiting[0].ItemArr, (std::vector<std::pair<Str, int32_t>>{{"Ore", 2}}));

  field.Lose(2, EIdspace::CraftQuest);
  EXPECT_EQ(field.Steps(), "Arm_auto01:CraftQuestStart ");
  EXPECT_EQ(client.Quests->SelectedCraft().ClassId, 0);
  field.Lose(12);
  EXPECT_EQ(field.Steps(), "");
}

}  // namespace
}  // namespace ClientLib
