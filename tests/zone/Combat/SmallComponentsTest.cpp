/*
 * Puts small components of field objects through their main cases in a Fight that each test builds
 * for itself. A test calls a component directly or through its object, or hands it a server
 * message such as enteredMap. Where the effect comes later, the test runs a frame or some time
 * before it looks. The handle 12345 stands for an object that is not there, which the components
 * have to bear.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "foundation/TaskSchedulerLib/Routine.h"
#include "rules/GameCommon/FactionTable.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/FocFind.h"
#include "zone/Combat/FocPartner.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/FocResource.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Quests/FocPlayWikiChecker.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace {

TEST(Resource, IsUsedUpWithoutARest) {
  Fight fight;
  FieldObject& herb = fight.Add("CollectingResource", "test_herb", {1, 0});
  auto& resource = *herb.Resource();
  herb.Set("BaseMaxHP", 10);
  herb.HP(3.5);
  resource.ReceiveCollect(12345, 10);  // an attacker that has left
  EXPECT_EQ(resource.CollectorHandle, 0);
  // Taking 2 from 3.5 leaves 1.5, so nobody is the killer yet. The next 10 exceed what is left: HP
  // stops at 0 and the player becomes the killer.
  herb.Collect(fight.Player.Handle(), 2);
  EXPECT_EQ(herb.HP(), 1.5);
  EXPECT_EQ(resource.KillerHandle, 0);
  herb.Collect(fight.Player.Handle(), 10);
  EXPECT_EQ(herb.HP(), 0);
  EXPECT_EQ(resource.KillerHandle, fight.Player.Handle());
}

TEST(Partner, IsOneselfOrTheTeam) {
  Fight fight;
  auto& partner = *fight.Player.Partner();
  partner.OnReceiveMsg(nullptr, ServerMsg::enteredMap, nullptr);
  EXPECT_TRUE(partner.Compare(fight.Player.Handle()));

  fight.Data.Add(R"(<idspace id="Faction" partial="true"><class ClassId="901" ClassName="Blue" PartnerID="7"/></idspace>)");
  GameCommon::FactionTable::Reload();
  fight.Player.Faction("Blue");
  fight.Map->FieldMapType = GameCommon::FieldMapType::Dungeon;
  // The message is sent again because the faction and the map type have changed since the first
  // one.
  partner.OnReceiveMsg(nullptr, ServerMsg::enteredMap, nullptr);
  EXPECT_EQ(partner.PartnerID(), 7);
}

TEST(References, DieOrVanishByKind) {
  Fight fight;
  auto& references = *fight.Player.ReferenceFieldObjects();
  FieldObject& other = fight.Add("Npc", "Wolf", {3, 0});
  references.Add(fight.Wolf.Handle(), ReferenceFieldObjectType::SummonFieldObject);
  references.Add(other.Handle(), ReferenceFieldObjectType::Skill);
  references.Add(12345, ReferenceFieldObjectType::SummonFieldObject);  // an object that has left
  references.Remove(true, ReferenceFieldObjectType::SummonFieldObject);
  fight.Frame();
  EXPECT_EQ(fight.Wolf.CurrentAction(), GameCommon::ACTIONFSMSTATE::DEAD);
  // The handle is copied now, since the object may be gone after the frame and the reference with
  // it.
  const int32_t handle = other.Handle();
  references.Remove(false, ReferenceFieldObjectType::Skill);
  fight.Frame();
  EXPECT_FALSE(fight.Map->GetFieldObject(handle));
}

struct Clicked : Scripting::INpcScript {
  int times = 0;
  // The comparison binds tighter than the addition, so a click adds 1 and other messages add 0.
  void OnReceiveScriptMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase>) override { times += msgId == ScriptMsg::click; }
};

TEST(Find, OnlyPlayersClick) {
  Fight fight;
  auto& find = *fight.Wolf.Find();
  const auto script = std::make_shared<Clicked>();
  fight.Wolf.ScriptClass(script);
  find.Click(fight.Wolf, 0);
  EXPECT_EQ(script->times, 0);
  find.Click(fight.Player, 0);
  EXPECT_EQ(script->times, 1);
}

base::Routine<Ref<ts::ITask>> Wait(double seconds) {
  auto wait = ts::Routine::ControlFlow::Wait(seconds);
  co_yield wait;
}

TEST(Tasks, EndWhenTheirPlayerLeavesTheMap) {
  Fight fight;
  auto& tasks = *fight.Player.Tasks();
  int finished = 0;
  // The wait of 0.2 ends within the 0.5 seconds run below, while the one of 1000 can end only by
  // being stopped.
  tasks.AddTask([] { return Wait(0.2); }, [&](ts::ITask&) { ++finished; });
  const auto endless = tasks.AddTask([] { return Wait(1000); });
  fight.Run(0.5);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(endless->IsFinished());
  LogLines log;
  tasks.OnReceiveMsg(nullptr, ServerMsg::leavedMap, nullptr);
  EXPECT_NE(log.Take().find("there's not finished task"), std::string::npos);
  // The stopped task is looked at after more time has run, not straight after the message.
  fight.Run(0.2);
  EXPECT_TRUE(endless->IsFinished());
}

}  // namespace
