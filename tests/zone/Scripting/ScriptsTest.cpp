/*
 * Registers small scripts, several of which throw on purpose, and checks how they are found,
 * guarded and compared with the data. Names can be looked up once the engine has run Initializing,
 * which Begin does while dropping the log lines so far. NewScript then gives a script behind a
 * proxy that turns exceptions into log lines and default answers. The comparison with the data
 * uses a second engine with the validator, so its tables must be in place before CompareWithData
 * is called.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/Text.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/support/Tables.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Contracts/Scripting/IItemScript.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Scripting/InterfacedScriptProvider.h"
#include "zone/Scripting/ScriptProxy.h"
#include "zone/Scripting/ScriptReferenceValidator.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::Scripting;

namespace {

// Counts its updates and throws from the second one on; throws at each message.
struct Failing : IBuffScript {
  int32_t updates = 0;
  bool OnUpdate(double) override {
    if (++updates > 1) throw Error("broken");
    return true;
  }
  // The message id becomes the error text, so the log shows which message failed.
  void OnApply(Ptr<FieldObject>, std::string_view msgId, Ptr<MessageBase>) override { throw Error(msgId); }
  // Hands out the number of updates, so a test can see how often OnUpdate really ran behind the
  // proxy.
  int32_t IsAbleToAddStack(Ptr<MessageBase>) override { return updates; }
};
SCRIPT(Failing);

struct CommonNpc : INpcScript {
  float OnDead(Ptr<FieldObject>) override { throw Error("no death"); }
  bool OnPostDead() override { throw Error("no end"); }
};
SCRIPT(CommonNpc);
// Still throws from the inherited OnPostDead.
struct LastingNpc : CommonNpc {
  float OnDead(Ptr<FieldObject>) override { return 60; }
};
SCRIPT(LastingNpc);

struct BrokenPlayer : IPlayerScript {
  GameCommon::EquipResponse CheckEquip(int32_t, Ptr<ItemInstance>) override { throw Error("no"); }
};
SCRIPT(BrokenPlayer);
struct BrokenItem : IItemScript {
  GameCommon::ItemUseResponse OnUse() override { throw Error("no"); }
};
SCRIPT(BrokenItem);
struct BrokenSkill : IFieldSkillScript {
  // Replaces the message before it throws, to show what becomes of a half-done result.
  bool CreateCustomMessage(Ptr<FieldObject>, Ref<MessageBase>& msg) override {
    msg = Ref<ScriptMsgBase>::New();
    throw Error("half done");
  }
};
SCRIPT(BrokenSkill);

struct Cave : IDungeonMapScript {
  // Kept in the script, so that a value set through the proxy can be read back.
  double age = 0;
  double Dungeon_age() override { return age; }
  void Dungeon_age(double value) override { age = value; }
};
SCRIPT(Cave);
struct Meadow : IFieldMapScript {};
SCRIPT(Meadow);
struct Sprite : IVidaruScript {};
SCRIPT(Sprite);

struct ScriptsTest : testing::Test {
  GameEngine engine{0, {std::make_shared<InterfacedScriptProvider>()}};
  // Taken from the engine, which therefore has to be declared first.
  Ptr<IScriptProvider> scripts = engine.ScriptProvider();
  LogLines log;

  void Begin() {
    engine.Initializing();
    log.Take();
  }
  std::string CompareWithData() {
    // A second engine, since the fixture's own has no ScriptReferenceValidator among its
    // providers.
    GameEngine checked{0, {std::make_shared<InterfacedScriptProvider>(), std::make_shared<Modules::ScriptReferenceValidator>()}};
    checked.Initializing();
    // Cuts off the lines of Initializing, so what is returned comes from AfterInit alone.
    log.Take();
    checked.AfterInit();
    return log.Take();
  }
};

}  // namespace

TEST_F(ScriptsTest, AreFoundByCategoryAndName) {
  // The name is right, but before Initializing nothing is registered.
  EXPECT_FALSE(scripts->GetScriptFunc("buff", "Failing"));
  EXPECT_EQ(log.Take(), "W GetScriptFunc: not found script func buff Failing\n");
  Begin();

  const auto buff = scripts->GetScriptFunc("Buff", "Failing");
  ASSERT_TRUE(buff);
  // The case of the category doesn't matter here. That of the name does, as "failing" below isn't
  // found.
  EXPECT_EQ(scripts->GetScriptFunc("buff", "Failing"), buff);
  EXPECT_TRUE(scripts->GetScriptFunc("Vidarus", "Sprite"));
  // Scripts of dungeons are kept in the same category as those of field maps.
  EXPECT_TRUE(scripts->GetScriptFunc("FieldMap", "Cave"));
  for (auto [category, name] : std::initializer_list<std::pair<const char*, const char*>>{
           {"buff", "failing"}, {"npc", "Failing"}, {"buff", ""}, {"fielditem", "x"}})
    EXPECT_FALSE(scripts->GetScriptFunc(category, name)) << category << name;
  // A name that is missing from a known category gives null without a warning; an unknown category
  // such as Warp is logged.
  EXPECT_EQ(log.Take(), "");
  EXPECT_FALSE(scripts->GetScriptFunc("Warp", "Failing"));
  EXPECT_EQ(log.Take(), "W GetScriptFunc: not found script func warp Failing\n");

  // At least two, CommonNpc and LastingNpc; other scripts in the program may add to them.
  EXPECT_GE(scripts->GetScriptFuncs("npc").size(), 2u);
  // Unlike GetScriptFunc, this lookup takes the category as it is written, so "Buff" finds nothing
  // and warns.
  EXPECT_EQ(scripts->GetScriptFuncs("Buff").size(), 0u);
  EXPECT_EQ(log.Take(), "W GetScriptFunc: not found script category Buff\n");
}

TEST_F(ScriptsTest, AFailedCallbackOfOneScriptIsNotCalledAgain) {
  Begin();
  const auto first = NewScript<IBuffScript>(engine, "Failing"), second = NewScript<IBuffScript>(engine, "Failing");
  EXPECT_FALSE(NewScript<IBuffScript>(engine, "Missing"));
  EXPECT_TRUE(first->OnUpdate(0));
  EXPECT_EQ(log.Take(), "");
  // The first of these calls is the second update and throws. The other two don't reach the script
  // and log that they are skipped.
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(first->OnUpdate(0));
  EXPECT_EQ(log.Take(),
            "E BuffScriptProxy: OnUpdate raise exception. Failing: broken\n"
            "W BuffScriptProxy: OnUpdate already raised exception. is skipped.\n"
            "W BuffScriptProxy: OnUpdate already raised exception. is skipped.\n");
  // Two updates ran, the good one and the one that threw. Another callback of the same script
  // still works, and so does OnUpdate of the second script.
  EXPECT_EQ(first->IsAbleToAddStack({}), 2);
  EXPECT_TRUE(second->OnUpdate(0));

  // The log names the row, too.
  const Tests::Tables tables{"<idspace id='Buff'><class ClassId='1' ClassName='Dizzy'/></idspace>"};
  BuffInstance dizzy(engine, *IES::IESTableManager::GetClass("Buff", "Dizzy"), 1);
  // With its buff known, the proxy adds the row to the script's name, as in "Failing of
  // Buff.Dizzy".
  first->Self(&dizzy);
  log.Take();
  first->OnApply({}, "hit", {});
  // The failure at "hit" doesn't keep "dead" from reaching the script, so both are logged as
  // exceptions.
  first->OnApply({}, "dead", {});
  EXPECT_EQ(log.Take(),
            "E BuffScriptProxy: OnApply raise exception. Failing of Buff.Dizzy: hit\n"
            "E BuffScriptProxy: OnApply raise exception. Failing of Buff.Dizzy: dead\n");
}

TEST_F(ScriptsTest, FailuresHaveHarmlessAnswers) {
  Begin();
  const auto npc = NewScript(engine, "Npc", "CommonNpc"), player = NewScript(engine, "PC", "BrokenPlayer"),
             object = NewScript(engine, "skillobject", "BrokenSkill");
  const auto item = NewScript<IItemScript>(engine, "BrokenItem");
  auto& skill = dynamic_cast<IFieldSkillScript&>(*object);
  // In the first round the scripts throw, in the second the proxies skip them. The answers must be
  // the same both times.
  for (const bool latched : {false, true}) {
    EXPECT_EQ(dynamic_cast<INpcScript&>(*npc).OnDead({}), 2);
    EXPECT_TRUE(dynamic_cast<INpcScript&>(*npc).OnPostDead());
    EXPECT_EQ(dynamic_cast<IPlayerScript&>(*player).CheckEquip(1, {}), GameCommon::EquipResponse::FAILED);
    EXPECT_EQ(item->OnUse(), GameCommon::ItemUseResponse::FAILED);
    Ref<MessageBase> message = Ref<ScriptMsgBase>::New();
    EXPECT_FALSE(skill.CreateCustomMessage({}, message));
    // In the first round the message that the script made before it threw is still there. In the
    // second the script isn't called and the reference comes back null.
    EXPECT_EQ(message.IsNull(), latched);
  }
  EXPECT_FALSE(NewScript(engine, "Item", "BrokenItem"));
  // A null script is refused at once instead of being wrapped in a proxy.
  EXPECT_THROW(Guarded(std::unique_ptr<IItemScript>()), ArgumentNullError);
}

TEST_F(ScriptsTest, ADungeonTakesOnlyScriptsOfDungeons) {
  Begin();
  EXPECT_TRUE(NewScript<IFieldMapScript>(engine, "Cave"));
  // Meadow exists but is no dungeon script, so the result is null with an error, not a failed cast
  // later on.
  EXPECT_FALSE(NewScript<IDungeonMapScript>(engine, "Meadow"));
  EXPECT_EQ(log.Take(), "E GetScriptFunc: Meadow is a script of another kind.\n");
  const auto cave = NewScript<IDungeonMapScript>(engine, "Cave");
  cave->Dungeon_age(5);
  EXPECT_EQ(cave->Dungeon_age(), 5);
}

TEST_F(ScriptsTest, AreComparedWithTheData) {
  const Tests::EngineTables needed;
  // The row in Old_KEEP that names the missing Gone isn't reported, yet Forest's use of Meadow in
  // the same category counts as a use.
  const Tests::Tables tables{R"(<idspace id="Zone"><category name="Old_KEEP"><class ClassId="1" ClassName="Forest" Script="Meadow"/>
                                  <class ClassId="2" ClassName="Swamp" Script="Gone"/></category></idspace>)",
                             R"(<idspace id="Dungeon"><class ClassId="1" ClassName="Mine" Script="Shaft"/></idspace>)",
                             R"(<idspace id="Npc"><class ClassId="1" ClassName="Wolf" Script="Wolves"/></idspace>)"};
  const std::string lines = CompareWithData();
  const auto has = [&](const char* line) { return lines.find(line) != lines.npos; };
  // None of the tables above provides Stance, so the table itself is reported.
  EXPECT_TRUE(has("E ScriptReferenceValidator: 테이블을 찾을수 없습니다. Stance. There is no such table.\n"));
  // A row of the Dungeon table is reported under Zone, as Zone.Mine.
  EXPECT_TRUE(
      has("E ScriptReferenceValidator: 'Shaft' 스크립트 함수를 찾을수 없습니다. Zone.Mine. The row names a script that no code has.\n"));
  EXPECT_TRUE(has("'Wolves' 스크립트 함수를 찾을수 없습니다. Npc.Wolf. The row names a script that no code has.\n"));
  EXPECT_FALSE(has("'Gone'"));
  EXPECT_TRUE(
      has("W ScriptReferenceValidator: 'Cave' 스크립트 함수를 사용하는 데이터가 없습니다. Zone.fieldmap. No row names this script.\n"));
  EXPECT_FALSE(has("'Meadow'"));
  // Neither NPC script is named by a row, but just LastingNpc is reported as unused.
  EXPECT_TRUE(has("'LastingNpc'"));
  EXPECT_FALSE(has("'CommonNpc'"));
}

TEST_F(ScriptsTest, AreMissedOnceByNameAtTheStart) {
  const Tests::Tables tables{
      R"(<idspace id="Buff"><class ClassId="1" ClassName="Burn" Script="Gone"/><class ClassId="2" ClassName="Sting" Script="Gone"/>
                                  <class ClassId="3" ClassName="Ill" Script="Failing"/></idspace>)"};
  engine.Initializing();
  const std::string lines = log.Take();
  // Burn and Sting both lack Gone. One warning is written for the script, with the first row that
  // names it.
  const std::string warning = "W ScriptReferenceValidator: Buff.Burn does nothing: there is no script 'Gone'.\n";
  EXPECT_EQ(lines.substr(0, warning.size()), warning) << lines;
  // The search begins behind the first letter, so it would find a second warning.
  EXPECT_EQ(lines.find("W ", 1), lines.npos) << lines;
}

// Fails when the game has all these scripts.
TEST_F(ScriptsTest, ThatTheGamesDataLacks) {
  const Tests::ContentTables tables;
  const std::string lines = CompareWithData();
  std::set<std::string_view> missing;
  // The name is the text between the first two quotation marks. The set keeps views into lines,
  // which must live as long; it also drops repeated names and sorts them for the note.
  for (const auto line : Split(lines, '\n'))
    if (line.starts_with("E ScriptReferenceValidator: '")) missing.insert(Split(line, '\'')[1]);
  if (!missing.empty()) std::printf("NOTE Scripts that the data names and nobody has written: %s\n", Join(", ", missing).c_str());
}
