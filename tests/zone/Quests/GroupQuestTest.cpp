#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "tests/zone/FakeQuests.h"
#include "tests/zone/Quests/QuestStage.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Quests/FocFollowNpcManager.h"
#include "zone/Quests/ProgressCheckerExtender.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using NonFieldObjects::Quest::ProgressCheckerExtender;

namespace {

// "parent" names the group in QuestExtend and the sub-quests name it in class_group. Wave "three"
// of the escort has no row in the wave table, which the checkpoint test uses. "walk" and "ride"
// share the boar as a companion, so it can pass from one to the other.
constexpr char kQuests[] = R"(
  <class ClassId="1" ClassName="parent" QuestExtend="group"/>
  <class ClassId="2" ClassName="escort" class_group="group" QuestType="EscortNpc" NpcSpawn="{test_slime, test_boar}"
    NpcSpawnPos="{(3,0,0),(4,0,0)}" NpcTag="guest" EscortNpc="{test_slime}" NpcClearByTag="{guest}" ActivateFieldNpc="{Wolf}"
    FactionSetting="{test_boar:Law}" EventPosition="{(1,2,3)}" Waves="{one,two,three}" WaveTag="w" />
  <class ClassId="3" ClassName="fight" class_group="group" Waves="{one,one}" WaveStartTime="5" WaveTerm="10" WaveTag="w" WaveClearByTag="{w}"/>
  <class ClassId="4" ClassName="last" class_group="group"/>
  <class ClassId="10" ClassName="walk" MainQuest="true" FollowApc="{test_slime, test_boar}" NextProgressChecker="{ride}"/>
  <class ClassId="11" ClassName="ride" MainQuest="true" FollowApc="{test_boar}"/>
  <class ClassId="12" ClassName="elsewhere" FollowApc="{test_boar}" FollowApcZone="{moon}"/>)";

struct GroupQuestTest : testing::Test {
  Tests::QuestStage stage{kQuests};
  FieldObject& player = stage.Player;

  GroupQuestTest() {
    stage.Data.Add(R"xml(<idspace id="Waves">
      <class ClassId="1" ClassName="one" NpcNames="{test_boar:1}" GenPositionType="AroundTarget" GenRange="[1,3]"/>
      <class ClassId="2" ClassName="two" NpcNames="{test_boar:2}" GenPositionType="AroundTarget" GenRange="[1,3]"/></idspace>)xml");
  }
  size_t Count(std::string_view npc) {
    return stage.Map->GetFieldObjects([&](FieldObject& fo) { return fo.ClassName() == npc; }).size();
  }
  // The pointer doesn't own the object: use it only while the map keeps the NPC.
  FieldObject* Find(std::string_view npc) {
    return static_cast<FieldObject*>(stage.Map->GetFieldObject([&](FieldObject& fo) { return fo.ClassName() == npc; }).get());
  }
};

// The managers of the group, with the component of the sub-quests only listening.
struct ExtenderTest : GroupQuestTest {
  FakeSubQuests& subQuests = Tests::Replace<FocQuestSub, FakeSubQuests>(player);
  ProgressCheckerExtender extender{player, *IES::IESTableManager::GetClass("Quest", "parent")};

  // The message lives for this one call, so its effects are those the extender has on receiving it
  // or on later updates.
  void Tell(std::string_view id, const char* quest) {
    ChangedQuestStateMessage change;
    change.questName = quest;
    change.groupName = "group";
    extender.OnRecvMessage(id, &change);
  }
  void Dead(const char* npc) {
    NotifyProgressMessage death;
    death.ClassNameOfTarget = npc;
    extender.OnRecvMessage(QuestMsg::NotifyNpcDead, &death);
  }
};

}  // namespace

TEST_F(ExtenderTest, QuestsOfAGroupFollowEachOther) {
  extender.OnStart();
  extender.OnRecvMessage(ServerMsg::enteredMap, nullptr);
  EXPECT_EQ(subQuests.Take(), "_startQuestByQuestGroupMgr:escort ");
  extender.OnUpdate(0.1);
  // The quest started was "escort", but the next one is chosen by the quest that is reported
  // complete: after "fight" comes "last", and after "last" nothing.
  Tell(QuestMsg::completedQuest, "fight");
  EXPECT_EQ(subQuests.Take(), "_startQuestByQuestGroupMgr:last ");
  extender.OnUpdate(0.1);
  Tell(QuestMsg::completedQuest, "last");
  EXPECT_EQ(subQuests.Take(), "");
}

TEST_F(ExtenderTest, AWonEscortIsNotLostWhenItsGuestsGo) {
  Tell(QuestMsg::startedQuest, "escort");
  stage.Frame();
  ASSERT_EQ(Count("test_slime") + Count("test_boar"), 2u);
  EXPECT_EQ(Find("test_slime")->GetString("ParentQuest"), "parent");
  EXPECT_TRUE(stage.Wolf.GetBoolOrDefault("IsInQuest"));
  // The range is the third number of the EventPosition with that index. The escort has one
  // position, so index 1 gives -1.
  EXPECT_EQ(extender.GetEscortRange("escort", 0), 3);
  EXPECT_EQ(extender.GetEscortRange("escort", 1), -1);

  Tell(QuestMsg::completedQuest, "escort");
  // No frame has run since the completion, so the dead guest can still be found on the map.
  EXPECT_FALSE(Find("test_slime")->IsAlive());
  EXPECT_FALSE(stage.Wolf.GetBoolOrDefault("IsInQuest"));
  subQuests.Take();
  Dead("test_slime");
  EXPECT_EQ(subQuests.Take(), "");
}

TEST_F(ExtenderTest, AnEscortsDeathEndsTheGroup) {
  Tell(QuestMsg::startedQuest, "escort");
  stage.Frame();
  // The boar is a guest too, but EscortNpc names the slime alone, so the boar's death costs
  // nothing.
  Dead("test_boar");
  EXPECT_EQ(subQuests.Take(), "");
  Dead("test_slime");
  EXPECT_EQ(subQuests.Take(), "cancel_QuestGroup ");
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_FAILED>()[0].Result, PKS_ZC_PLAYER_QUEST_FAILED::REASON::ESCORT_FAIL);
  stage.Frame();
  EXPECT_EQ(Count("test_slime") + Count("test_boar"), 0u);
}

TEST_F(ExtenderTest, WavesComeByTimeOrByCheckpoint) {
  const auto run = [&](double seconds) {
    // Half-second steps, as waves come by the time added up in the updates.
    for (; seconds > 0; seconds -= 0.5) extender.OnUpdate(0.5);
    stage.Frame();
    return Count("test_boar");
  };
  Tell(QuestMsg::startedQuest, "fight");
  // The first wave is due after 5 seconds and the second 10 later. The count is 0 at 5 seconds, 1
  // at 6.5 and still 1 at 14.5. By 34.5 both have come, and a list of two brings no third.
  EXPECT_EQ(run(5), 0u);
  EXPECT_EQ(run(1.5), 1u);
  EXPECT_EQ(run(8), 1u);
  EXPECT_EQ(run(20), 2u);
  Tell(QuestMsg::completedQuest, "fight");
  EXPECT_EQ(run(1), 0u);

  Tell(QuestMsg::startedQuest, "escort");
  // The escort sets no wave times, so 30 seconds give the number of boars without any wave.
  const size_t guests = run(30);
  // Checkpoints count from 1. The first brings wave "one" with one boar, its repeat brings
  // nothing, and the third names the wave without a row. That leaves one boar more than before.
  for (const int32_t index : {1, 1, 3}) {
    NotifyEscortNpcMessage passed;
    passed.CheckIndex = index;
    extender.OnRecvMessage(QuestMsg::NotifyEscortNpc, &passed);
  }
  EXPECT_EQ(run(1), guests + 1);
}

TEST_F(GroupQuestTest, CompanionsStayWithTheNextQuestAndGoWithTheirMap) {
  auto& followers = *player.FollowNpcManager();
  // Its companions belong to another zone, so nobody appears for it here.
  followers.StartedQuestAction("elsewhere");
  followers.StartedQuestAction("walk");
  stage.Frame();
  ASSERT_EQ(Count("test_slime") + Count("test_boar"), 2u);
  FieldObject* boar = Find("test_boar");
  EXPECT_EQ(boar->GetInt("OffsetAngle"), 43);
  EXPECT_LT(boar->Position().DistanceTo(player.Position()), 3);
  // Starting the same quest again must not double its companions.
  followers.StartedQuestAction("walk");
  stage.Frame();
  EXPECT_EQ(Count("test_boar"), 1u);

  // "ride" is the next quest and also has the boar, so the boar stays while the slime goes. The
  // pointer compared below shows that it is the same object and not a new one.
  followers.CompletedQuestAction("walk");
  stage.Frame();
  EXPECT_EQ(Count("test_slime"), 0u);
  followers.StartedQuestAction("ride");
  stage.Frame();
  EXPECT_EQ(Find("test_boar"), boar);
  EXPECT_EQ(boar->GetInt("OffsetAngle"), 0);

  // Too far behind to be left there: within 2.5 seconds the boar is back near the player.
  boar->Position(player.Position() + Vec2{21, 0});
  stage.Run(2.5);
  EXPECT_LT(boar->Position().DistanceTo(player.Position()), 5);

  followers.HandleMsg(nullptr, ServerMsg::leavingmap, nullptr);
  stage.Frame();
  EXPECT_EQ(Count("test_boar"), 0u);
  followers.HandleMsg(nullptr, ServerMsg::enteredMap, nullptr);
  // A follower whose quest is cancelled before it has entered the map doesn't enter.
  followers.CanceledQuestAction(11);
  stage.Frame();
  EXPECT_EQ(Count("test_boar"), 0u);
}
