#include <gtest/gtest.h>

#include "tests/support/LogLines.h"
#include "tests/zone/Ai/Mind.h"

using namespace ZoneServerLib;
using namespace Tests;
using BehaviorLib::BehaviorLibrary::FieldObject;
using BehaviorLib::BehaviorLibrary::TaskArguments;

namespace BehaviorLib::BehaviorLibrary {
namespace {

std::string passes;

// Notes the time between two passes.
NPC_TASK(TestNote) {
  passes += Format("{0:0.0} ", ctx.DeltaTime);
  return Running;
}
NPC_TASK(TestThrow) { throw InvalidOperationError(args[0].GetString().view()); }
// Sets another tree for the NPC, then fails.
NPC_TASK(TestChange) {
  npc.SetBehavior("mind_next");
  throw InvalidOperationError("changed");
}

}  // namespace
}  // namespace BehaviorLib::BehaviorLibrary

namespace {

struct Hosts : testing::Test {
  Mind mind;
  std::string Take() { return std::exchange(BehaviorLib::BehaviorLibrary::passes, ""); }
  Hosts() { Take(); }
};

TEST_F(Hosts, RunTheirTreeFiveTimesASecondAtMost) {
  mind.Think("<Task func='TestNote'/>");
  mind.Run(1);
  EXPECT_EQ(Take(), "0.3 0.3 0.3 ");
  mind.Host.ForceSleep();
  mind.Host.Awake();
  mind.Run(10);
  EXPECT_EQ(Take(), "");
  mind.Host.ForceAwake();
  mind.Run(0.3);
  // The time asleep doesn't count.
  EXPECT_EQ(Take(), "0.3 ");
  mind.Wolf.BTEnabled = false;
  mind.Run(1);
  EXPECT_EQ(Take(), "");
}

TEST_F(Hosts, DropATreeThatFails) {
  LogLines log;
  mind.Think("<Task func='TestThrow' arg='oops'/>");
  mind.Run(2);
  EXPECT_FALSE(mind.Host.BT());
  const std::string text = log.Take();
  EXPECT_NE(text.find("노드 : TestThrow"), std::string::npos);
  EXPECT_EQ(text.find("E FocBTHost"), text.rfind("E FocBTHost"));

  // The tree that has replaced it meanwhile stays.
  Mind::Register("mind_next", "<Task func='TestNote'/>");
  mind.Think("<Task func='TestChange'/>");
  mind.Run(1);
  EXPECT_NE(Take(), "");
}

TEST_F(Hosts, TakeTreesByName) {
  mind.Think("<Task func='TestNote'/>");
  const auto tree = mind.Host.BT();
  LogLines log;
  for (const char* name : {"None", "nOnE", "unknown"}) EXPECT_FALSE(mind.Host.SetBehavior(name)) << name;
  EXPECT_EQ(log.Take(), "");
  EXPECT_FALSE(mind.Host.SetBehavior(""));
  EXPECT_EQ(mind.Host.BT(), tree);
  EXPECT_TRUE(mind.Host.SetBehavior("Mind_Test.xml"));
  EXPECT_NE(mind.Host.BT(), tree);
  EXPECT_EQ(mind.Wolf.GetString("BTFileName"), "Mind_Test.xml");

  // A tree in the "BehaviorTreeSet" row has precedence over the NPC's own.
  mind.Data.Add("<idspace id='BehaviorTreeSet'><class ClassId='1' ClassName='Phase1' BTFileName='mind_test' Rage='7'/></idspace>");
  mind.Wolf.Set("BehaviorTreeSet", "Phase1");
  mind.Wolf.Set("BTFileName", "unknown");
  mind.Host.FOInitialized();
  EXPECT_EQ(mind.Wolf.GetString("BTFileName"), "mind_test");
  EXPECT_EQ(mind.Host.BT()->DataTable()->Get("Rage"), 7);
  mind.Wolf.Set("BehaviorTreeSet", "Phase2");
  mind.Host.InitBehaviorTreeSet();
  EXPECT_NE(log.Take().find("not found class. Phase2, Npc"), std::string::npos);
}

}  // namespace
