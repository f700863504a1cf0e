// The skills of the sample world, as a hero and as a beast use them.
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "tests/support/Stage.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;

namespace {

struct WorldsSkills : Tests::Stage {
  WorldsSkills() : Stage("test_field", {std::make_shared<Scripting::InterfacedScriptProvider>()}) {}

  // Whether somebody has been hurt, healed, given a buff or called.
  bool Works(FieldObject& user, const Str& skill) {
    FieldObject& enemy = Add("Npc", "test_boar", user.Position() + Util::Vec2(1.5, 0));
    const auto each = {&user, &enemy};
    for (FieldObject* fo : each) {
      fo->Set("FixedRegenHP", 0);
      fo->Set("FixedMaxHP", 10000);
      fo->HP(5000);
      for (const auto& buff : fo->BuffList()) fo->Buffs()->RemoveBuff(buff->ClassName());
    }
    user.SkillInventory()->AddSkill(SkillFactory::CreateInstance(Engine, skill), false);
    user.ChaseTarget(&enemy);
    user.LookDirection({1, 0});
    const auto present = Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.HasTag(EFOTag::Npc); });
    user.ForcedUseSkill(skill);
    bool works = false;
    for (double left = 6; left > 0 && !works; left -= 0.2) {
      Run(0.2);
      for (FieldObject* fo : each) works |= fo->HP() != 5000 || !fo->BuffList().empty();
      works |= Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.HasTag(EFOTag::Npc); }) > present;
    }
    return works;
  }
};

TEST(WorldsSkillsTest, EachDoesSomething) {
  WorldsSkills world;
  for (const auto& row : IES::IESTableManager::GetTable("Skill")->Rows()) {
    const Str name = row->ClassName(), type = row->GetStringOrDefault("SkillType");
    if (type == "Collecting" || row->Category() == "Skill_PC_System") continue;  // for plants, stones and ways
    const double place = 0;
    for (const bool isHero : {true, false}) {
      FieldObject& user = isHero ? world.AddPlayer({place, 0}, "Mage").Player() : world.Add("Npc", "Wolf", {place, 0});
      EXPECT_TRUE(world.Works(user, name)) << Format("{0} of {1}", name, isHero ? "a hero" : "a beast").c_str();
      for (const auto& fo : std::vector(world.Map->Objects())) fo->Suicide();
      world.Run(0.3);
    }
  }
}

}  // namespace
