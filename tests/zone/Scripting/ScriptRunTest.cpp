/*
 * Runs validators for buff, fellow skill, job skill and skill object scripts on small maps and
 * judges them by the log and by counting objects. The fixture first adds the rows that the maps
 * and characters need. Each test then hands a validator and a zone id to Run, which hooks the
 * validator to the engine, lets time pass and returns the log. Run also leaves its map in the
 * fixture, where Count looks afterwards.
 */
#include <gtest/gtest.h>

#include "base/ProjectDir.h"
#include "base/Text.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Scripting/InterfacedScriptProvider.h"
#include "zone/Scripting/ScriptRunValidators.h"

using namespace ZoneServerLib;
using namespace Modules::ScriptValidator;

namespace {

// Runs all scripts that the data names, on its own characters.
struct ScriptRun : testing::Test {
  Tests::Stage stage{"test_field",
                     {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
                      std::make_shared<Scripting::InterfacedScriptProvider>()}};

  // Null until Run has set it, so Count must come after Run.
  std::shared_ptr<FieldMap> map;

  ScriptRun() {
    // Each test takes one of these zones for itself. The id fills both places, so 40010 becomes
    // the class zone40010.
    for (const int32_t zone : {40010, 40011, 40012, 10005})
      stage.Data.Add(
          Format("<idspace id='Zone' partial='true'><category name='Zone'><class ClassId='{0}' ClassName='zone{0}' "
                 "Extend='test_field' UseMapFog='false'/></category></idspace>",
                 zone));
    // These rows refer to one another by name: Knight takes its stances from the category Two,
    // whose sets name Sword and Staff, and Squire has the skill Strike.
    for (
        const auto rows : {
            R"(<idspace id="Npc" partial="true"><class ClassId="901" ClassName="scarecrow" Extend="test_boar"/>
               <class ClassId="902" ClassName="ShinobiBunshin" Extend="test_boar"/></idspace>)",
            R"(<idspace id="Stance" partial="true"><class ClassId="1011" ClassName="Sword" Extend="Bare"/>
               <class ClassId="1101" ClassName="Staff" Extend="Bare"/></idspace>)",
            R"(<idspace id="StanceSet" partial="true"><category name="Two"><class ClassId="91" ClassName="Two1" Stance1="Sword"/>
               <class ClassId="92" ClassName="Two2" Stance1="Staff"/></category></idspace>)",
            R"(<idspace id="Job" partial="true"><category name="Fighter">
               <class ClassId="91" ClassName="Knight" Extend="Recruit" StanceCategory="Two"/></category></idspace>)",
            R"(<idspace id="Skill" partial="true"><category name="Skill_PC_Active"><class ClassId="91" ClassName="Strike" Extend="Hit"/></category>
               </idspace>)",
            R"(<idspace id="SkillSlot" partial="true"><category name="Knight"><class ClassId="91" ClassName="Knight_Strike" SkillName="Strike"/>
               </category></idspace>)",
            R"(<idspace id="Fellow"><class ClassId="1" ClassName="Squire" SpawnName="test_boar" ActiveSkills="{Strike}"/></idspace>)"})
      stage.Data.Add(rows);
  }
  // The log of some seconds with a player on the map.
  std::string Run(RunValidator& validator, int32_t zone) {
    LogLines log;
    // The validator isn't among the stage's providers, so its two hooks are called by hand, and
    // before the map is made.
    validator.OnAdded(stage.Engine);
    validator.EngineOnAfterInit();
    map = stage.Engine.FieldMapManager().GetOrInitFieldMapForTest(zone);
    map->AddReserveClient();
    stage.Run(8, 0.1);
    return log.Take();
  }
  int32_t Count(const Func<bool(FieldObject&)>& predicate) { return map->GetFieldObjectsCount(predicate); }
  static bool HasUsedSkill(FieldObject& fo) {
    // The predicate is asked of whatever stands on the map, so a missing inventory counts as no
    // skill used.
    const auto skills = fo.SkillInventory();
    return skills && skills->LastUsedSkillInstance();
  }
};

TEST_F(ScriptRun, Buffs) {
  BuffScriptValidator validator;
  EXPECT_EQ(Run(validator, 40010), "");
  EXPECT_EQ(Count([](FieldObject& fo) { return fo.Buffs() && fo.Buffs()->Count() > 0; }), 1);
}
TEST_F(ScriptRun, SkillsOfFellows) {
  FellowSkillScriptValidator validator;
  EXPECT_EQ(Run(validator, 40012), "");
  EXPECT_GE(Count(HasUsedSkill), 4);
}
TEST_F(ScriptRun, SkillsOfJobs) {
  PcSkillScriptValidator validator;
  const std::string log = Run(validator, 40011);
  EXPECT_TRUE(log.starts_with("W CreateJobs: Recruit - stance invalid\n")) << log;
  // Further warnings may follow in any number if they end alike. The empty piece after the last
  // newline has to pass, too.
  for (const auto line : Split(log, '\n')) EXPECT_TRUE(line.empty() || line.ends_with(" - stance invalid")) << line;
  EXPECT_EQ(Count(HasUsedSkill), 1);
}
TEST_F(ScriptRun, SkillObjects) {
  SkillObjectScriptValidator validator;
  const std::string log = Run(validator, 10005);
  EXPECT_TRUE(log.ends_with("I ValidateSkillScripts: SkillObject Scripts Validated\n")) << log;
  // The first and the last find agree when the name occurs once, so the closing line is the sole
  // one from ValidateSkillScripts.
  EXPECT_EQ(log.find("ValidateSkillScripts"), log.rfind("ValidateSkillScripts")) << log;
}

}  // namespace
