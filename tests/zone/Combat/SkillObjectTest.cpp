/*
 * Fires skill objects from rows defined here and checks how they move, whom they hit, what they
 * report and when they go. Shots loads the rows and gives the player a skill; Shoot puts an object
 * made from one of the rows on the map, and the tests then run frames. Telltale, the script of
 * some rows, writes its callbacks into the shared string told, so the order of events can be
 * compared as text. Shots empties told when it is constructed, which keeps the tests apart.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "tests/support/Fight.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripting/ScriptProxy.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace Tests;

namespace ZoneServerLib::Scripting::SkillObject {

static std::string told;
// Every callback appends its word and a space. The body of the class goes on to the brace before
// the lone semicolon.
SKILL_OBJECT(Telltale){void OnRecv_arrived() override{told += "arrived ";
}  // namespace ZoneServerLib::Scripting::SkillObject
void OnRecv_despawned() override { told += "gone "; }
void OnCollisionEnter(Ptr<FieldObject>) override { told += "enter "; }
void OnCollisionStay(const Seq<Ptr<FieldObject>>& who) override { told += Format("stay{0} ", who.size()); }
void OnCollisionLeave(Ptr<FieldObject>) override { told += "leave "; }
}
;

}  // namespace ZoneServerLib::Scripting::SkillObject

namespace {

using Scripting::SkillObject::told;

constexpr const char* kObjects = R"(<idspace id="SkillObject" partial="true">
  <class ClassId="101" ClassName="Arrow" Extend="Hit" Script="Telltale" MoveType="arrive" Speed="10" HitCheckCondition="arrived"/>
  <class ClassId="102" ClassName="Blast" Extend="Hit" AreaShape="circle" AreaMax="3" EventName="Twice" LifeTime="1"/>
  <class ClassId="103" ClassName="Sparing" Extend="Blast" IsTargetExclusionOnHitTarget="true"/>
  <class ClassId="104" ClassName="Choosy" Extend="Blast" HitTargetLimit="1"/>
  <class ClassId="105" ClassName="Fog" Extend="Blast" Script="Telltale" HitCheckCondition="collision" UpdateInterval="0.5" LifeTime="2.2"/>
  <class ClassId="106" ClassName="Shield" Extend="Hit" MoveType="attach" EffectiveRelation="Self" LifeTime="1" IsRegenerateMPOnAttach="false"/>
  <class ClassId="107" ClassName="Bolt" Extend="Hit" MoveType="fire" Speed="10" LifeTime="1"/>
</idspace>)";
// Both events fall within the Blast's life of 1 second, so an unrestricted Blast hits twice.
constexpr const char* kEvents = R"(<idspace id="SkillObjectEvent"><category name="Twice">
  <class ClassId="101" ClassName="First" EventType="HitTime" EventTime="0.2"/>
  <class ClassId="102" ClassName="Second" EventType="HitTime" EventTime="0.5"/>
</category></idspace>)";

struct Shots : Fight {
  std::shared_ptr<SkillInstance> skill;

  explicit Shots(double roll = 0.5) : Fight(roll) {
    // The rows have to be loaded before an object is made from them.
    Data.Add(kObjects);
    Data.Add(kEvents);
    skill = SkillFactory::CreateInstance(Engine, "Hit");
    Player.SkillInventory()->AddSkill(skill, false);
    told.clear();
  }
  FocFieldSkill& Shoot(const char* name, SkillUseInfo use = {}, int32_t splashCount = 0) {
    // A start at zero counts as not given and is replaced, so a test can't shoot from the exact
    // origin.
    if (use.StartPos.Value() == Vec2::zero) use.StartPos = Vec2(0.1, 0);
    use.StartDir = Vec2(1, 0);
    SkillData data = skill->GetUse();
    // GetUse hands out a copy of the numbers, so the splash count applies to this shot and not to
    // the skill in the inventory.
    data.Info->SplashCount = splashCount;
    const auto fo = Map->AddFieldSkill(&Player, data, name, Ref<SkillUseInfo>::New(use));
    // A frame of no length lets the map process the new object before the test's time begins.
    Frame(0);
    return *fo->FieldSkill();
  }
  SkillUseInfo At(FieldObject& target) {
    SkillUseInfo use;
    use.MainTargetHandle = target.Handle();
    return use;
  }
  bool IsThere(int32_t handle) { return Map->GetFieldObject(handle) != nullptr; }
};

TEST(SkillObject, HitsItsTargetOnce) {
  Shots t;
  const int32_t handle = t.Shoot("Hit", t.At(t.Wolf)).Self()->Handle();
  t.Frame();
  EXPECT_EQ(t.Wolf.HP(), 92);
  t.Frame();
  EXPECT_FALSE(t.IsThere(handle));
  const auto spawned = t.Client.Take<PKS_ZC_SKILLOBJECT_SPAWNED>();
  ASSERT_EQ(spawned.size(), 1u);
  EXPECT_EQ(spawned[0].ownerHandle, t.Player.Handle());
  EXPECT_EQ(spawned[0].targetHandle, t.Wolf.Handle());
  EXPECT_FALSE(spawned[0].gx);
  EXPECT_EQ(t.Client.Take<PKS_ZC_SKILLOBJECT_DESPAWNED>().size(), 1u);

  // It hits neither friends nor objects that have left the area.
  t.Shoot("Hit", t.At(t.Player));
  t.Wolf.SetPosition({6, 0});
  t.Shoot("Hit", t.At(t.Wolf));
  t.Run(0.3);
  EXPECT_EQ(t.Wolf.HP(), 92);
}

TEST(SkillObject, FollowsItsTargetAndArrivesOnce) {
  Shots t;
  t.Wolf.SetPosition({10.1, 0});
  auto& arrow = t.Shoot("Arrow", t.At(t.Wolf));
  // The way from x = 0.1 to 10.1 is 10 long and the speed is 10, hence 1 second.
  EXPECT_DOUBLE_EQ(arrow.LifeTime(), 1);
  t.Run(0.5);
  EXPECT_NEAR(arrow.Self()->Position().X, 5.1, 1e-9);
  t.Wolf.SetPosition({5.1, 0.3});
  // The arrow could fly 1 unit in this time, but the wolf is just 0.3 away. It stops there, and
  // its arrival is reported when its second is over, not at the contact.
  t.Run(0.1);
  EXPECT_EQ(arrow.Self()->Position(), t.Wolf.Position());  // and no farther
  EXPECT_EQ(told, "");
  t.Run(0.6);
  EXPECT_EQ(told, "arrived gone ");

  auto& bolt = t.Shoot("Bolt", t.At(t.Wolf));
  // A fired object gives up its target and flies straight on: 0.1 + 10 * 0.5 = 5.1.
  EXPECT_FALSE(bolt.SkillUseInfo()->MainTargetHandle.Value());
  t.Run(0.5);
  EXPECT_NEAR(bolt.Self()->Position().X, 5.1, 1e-9);
}

TEST(SkillObject, HitsAsItsEventsAndItsRowSay) {
  Shots t;
  auto& second = t.Add("Npc", "Wolf", {1, 1});
  // A hit costs 8 HP, and there are two hit events. A splash count of 1 keeps both on the main
  // target. Sparing leaves out whom it has hit already, so its second event goes to the other
  // wolf. Choosy hits one target per event and picks the second wolf both times.
  const struct {
    const char* name;
    int32_t splashCount;
    bool atWolf;
    double wolf, other;  // the number of hits on each
  } cases[] = {
      {"Blast", 0, false, 2, 2},  {"Blast", 1, true, 2, 0},   {"Sparing", 0, false, 1, 1},
      {"Choosy", 0, false, 0, 2}, {"Sparing", 1, true, 1, 1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    t.Wolf.HP(100);
    second.HP(100);
    const int32_t handle = t.Shoot(c.name, c.atWolf ? t.At(t.Wolf) : SkillUseInfo(), c.splashCount).Self()->Handle();
    t.Run(0.9);
    EXPECT_EQ(100 - t.Wolf.HP(), c.wolf * 8);
    EXPECT_EQ(100 - second.HP(), c.other * 8);
    EXPECT_TRUE(t.IsThere(handle));
    t.Run(0.3);
    EXPECT_FALSE(t.IsThere(handle));
  }
}

TEST(SkillObject, TellsWhoComesStaysAndGoes) {
  Shots t;
  t.Shoot("Fog");
  // The fog looks every 0.5 seconds, and the runs stop between two looks, at 0.6, 1.1 and 1.6. It
  // ends at 2.2 with the wolf inside, so that leave is reported before gone.
  t.Run(0.6);
  EXPECT_EQ(told, "enter ");
  t.Run(0.5);
  EXPECT_EQ(told, "enter stay1 ");
  t.Wolf.SetPosition({9, 0});
  t.Run(0.5);
  EXPECT_EQ(told, "enter stay1 leave ");
  t.Wolf.SetPosition({2, 0});
  t.Run(1);
  EXPECT_EQ(told, "enter stay1 leave enter leave gone ");
}

TEST(SkillObject, EndsWithItsUserAndHoldsItsMPMeanwhile) {
  Shots t;
  const int32_t first = t.Shoot("Shield").Self()->Handle();
  // The shields last 1 second and begin 0.5 apart. After the next 0.6 seconds the first is over
  // and the second is not, and MP regeneration may return when both have ended.
  t.Run(0.5);
  t.Shoot("Shield");
  EXPECT_EQ(t.Player.GetString("IsRegenerateMP"), "False");
  t.Player.Position({1, 1});
  t.Frame();
  EXPECT_EQ(t.Map->GetFieldObject(first)->Position(), Vec2(1, 1));
  t.Run(0.6);
  EXPECT_FALSE(t.IsThere(first));
  EXPECT_EQ(t.Player.GetString("IsRegenerateMP"), "False");  // the second one still holds it back
  t.Run(0.6);
  EXPECT_EQ(t.Player.GetString("IsRegenerateMP"), "True");

  const int32_t fog = t.Shoot("Fog").Self()->Handle();
  t.Frame();
  // The fog would last 2.2 seconds, so its end within 0.3 comes from the removal of its user.
  t.Map->RemoveFieldObject(t.Player, false);
  t.Run(0.3);
  EXPECT_FALSE(t.IsThere(fog));
}

}  // namespace
