// The skills of the sample world, as a hero and as a beast use them.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <vector>

#include "data/IES/IESTableManager.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Scripting/InterfacedScriptProvider.h"
#include "zone/Scripting/ScriptUtil.h"

using namespace ZoneServerLib;

namespace {

// A hero and his friend stand before a wolf and a boar.
struct WorldsSkills : Tests::Stage {
  const Tests::Dice Dice{0.5};
  Tests::FakeClient& Client;
  FieldObject &Hero, &Wolf;
  const std::vector<std::pair<FieldObject*, Util::Vec2>> All;

  WorldsSkills()
      : Stage("test_field", {std::make_shared<Scripting::InterfacedScriptProvider>()}),
        Client(AddPlayer({}, "Mage")),
        Hero(Client.Player()),
        Wolf(Add("Npc", "Wolf")),
        All{{&Hero, {0, 0}}, {&Wolf, {1.5, 0}}, {&AddPlayer().Player(), {0, 1}}, {&Add("Npc", "test_boar"), {1.5, 1}}} {
    for (const auto& [each, place] : All) {
      each->Set("FixedRegenHP", 0);
      each->Set("FixedMaxHP", 10000);
      each->Set("ActorPreset", "Greta");  // who moves as all do
      each->SkillCaster()->InitAnimControllerInfo();
    }
  }

  // So far away.
  void PlaceBeasts(double distance) {
    for (const auto& [each, place] : All)
      if (place.X > 0) each->SetPosition({distance, place.Y});
  }
  void Use(FieldObject& user, FieldObject& enemy, const Str& name, double distance = 1.5) {
    for (const auto& [each, place] : All) {
      each->SetPosition(place);
      each->HP(5000);
      each->MP(1000);
    }
    PlaceBeasts(distance);
    const auto skill = SkillFactory::CreateInstance(Engine, name);
    user.SkillInventory()->AddSkill(skill, false);
    user.ChaseTarget(&enemy);
    user.LookDirection(enemy.Position() - user.Position());
    skill->TargetHandle(enemy.Handle());
    skill->Position(enemy.Position());
    user.ForcedUseSkill(name);
  }
  // Whether anybody is hurt, healed or given a buff; if it is for enemies, one of them.
  bool Works(FieldObject& user, FieldObject& enemy, const Str& name, double distance = 1.5) {
    Use(user, enemy, name, distance);
    const auto object = IES::IESTableManager::GetClass("SkillObject", user.FindSkill(name)->SkillObject().At(0));
    const bool isForEnemies = object->GetStringOrDefault("EffectiveRelation") == "Enemy" && name != "Provoke_SwordMan";  // which only taunts
    bool works = false;
    for (double left = 6; left > 0 && !works; left -= 0.2) {
      Run(0.2);
      if (&enemy == &Wolf) PlaceBeasts(distance);  // they would come nearer
      if (user.SkillCaster()->LevelOfCharge > 0) user.SkillCaster()->Canceled(true);  // lets go
      for (const auto& [each, place] : All)
        works |= (each->Faction() == enemy.Faction() || !isForEnemies) && (each->HP() != 5000 || !each->BuffList().empty());
    }
    // What lies, burns or stands there goes, and all come to rest.
    for (const auto& fo : std::vector(Map->Objects()))
      if (std::ranges::none_of(All, [&](const auto& each) { return each.first == fo.get(); })) fo->Suicide();
    user.SkillCaster()->ResetCasterState();
    Run(3);
    for (const auto& [each, place] : All)
      for (const auto& buff : each->BuffList()) each->Buffs()->RemoveBuff(buff->ClassName());
    Run(0.3);
    return works;
  }
};

TEST(WorldsSkillsTest, EachDoesSomething) {
  WorldsSkills world;
  for (const auto& row : IES::IESTableManager::GetTable("Skill")->Rows()) {
    const Str name = row->ClassName();
    // For plants, stones and ways, and what only serves other skills.
    if (row->Category() == "Skill_PC_System" || name == "breakingwheel_activeskill" || name == "CommonGroundSkill") continue;
    // Half of the meteors seek who is near the mage, the others fall all around the place.
    Util::RAND::Inst() = Tests::Always(name == "Meteor" ? 0.2 : 0.5);
    for (const double distance : {1.5, 0.95 * row->GetOrDefault("BaseMaxTargetRange")}) {
      EXPECT_TRUE(world.Works(world.Hero, world.Wolf, name, distance)) << name.c_str() << " of a hero, " << distance << " steps away";
      // Beasts have no mending hands, wheels turn against them, and the masters' help is for heroes.
      if (name == "Heal" || name == "LooseWheel" || name.view().starts_with("JobDungeon_")) continue;
      EXPECT_TRUE(world.Works(world.Wolf, world.Hero, name, distance)) << name.c_str() << " of a beast, " << distance << " steps away";
    }
  }
}

// The wolf is struck, then the boar, and that is all there is.
TEST(WorldsSkillsTest, AColdSparkNeverLeapsBack) {
  WorldsSkills world;
  world.Use(world.Hero, world.Wolf, "Electrocute");
  world.Run(4);
  std::map<int32_t, int32_t> blows;
  for (const auto& blow : world.Client.Take<Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE>()) ++blows[blow.mainTargetHandle];
  EXPECT_EQ(blows.size(), 2u);
  for (const auto& [handle, count] : blows) EXPECT_EQ(count, 1);
}

TEST(WorldsSkillsTest, WhoIsSlowedFeelsIt) {
  WorldsSkills world;
  const double speed = world.Wolf.Get("MoveSpeed");
  for (const char* name : {"Web", "FrostPillar"}) {
    world.Use(world.Hero, world.Wolf, name);
    world.Run(2);
    EXPECT_LT(world.Wolf.Get("MoveSpeed"), speed * 0.85) << name;
    world.Run(12);
    EXPECT_EQ(world.Wolf.Get("MoveSpeed"), speed) << name;
  }
}

TEST(WorldsSkillsTest, ALargerWheelStrikesALargerCircleAndLooksIt) {
  WorldsSkills world;
  const auto isStruck = [&world](const char* name, double distance) {
    const Dict<Sym, IES::IESProperty> numbers{{Sym("OwnerAttackPower"), 200}, {Sym("OwnerMulAttackPower"), 1}, {Sym("DurationTime"), 5}};
    const auto wheel = ScriptLib::Util::CreateNPC(world.Hero, *world.Map, name, {0, 0}, 0, 1, numbers);
    wheel->Faction("LawObject");
    world.Wolf.HP(5000);
    for (int32_t i = 0; i < 15; ++i) {
      world.PlaceBeasts(distance);
      world.Run(0.1);
    }
    wheel->Suicide();
    world.Run(0.5);
    return world.Wolf.HP() < 5000;
  };
  for (const auto& [wheel, reach] : {std::pair{"breakingwheel", 2.6}, {"breakingwheelhuge", 1.5 * 2.6}}) {
    EXPECT_TRUE(isStruck(wheel, reach + world.Wolf.Radius() - 0.1)) << wheel;
    EXPECT_FALSE(isStruck(wheel, reach + world.Wolf.Radius() + 0.1)) << wheel;
    EXPECT_DOUBLE_EQ(IES::IESTableManager::GetClass("Npc", wheel)->GetOrDefault("Scale", 1), reach / 2.6) << wheel;
  }
}

TEST(WorldsSkillsTest, AWheelIsAsStrongAsWhoLeavesItAndMayBreak) {
  LogLines log;
  WorldsSkills world;
  world.Hero.Set("FixedAttackPower", 200);
  world.Use(world.Hero, world.Wolf, "LooseWheel");
  world.Run(3);
  const auto objects = world.Map->Objects();
  const auto wheel = std::ranges::find_if(objects, [](const auto& fo) { return fo->ClassName() == "breakingwheel"; });
  ASSERT_NE(wheel, objects.end());
  EXPECT_EQ((*wheel)->GetOrDefault("AttackPower"), 200);
  log.Take();
  (*wheel)->HP(0);
  (*wheel)->SetStateTrigger(GameCommon::ACTIONFSMSTATE::DEAD);
  world.Run(4);
  EXPECT_FALSE((*wheel)->CurrentMap());
  EXPECT_EQ(log.TakeErrors(), "");
}

}  // namespace
