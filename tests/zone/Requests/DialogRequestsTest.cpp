/*
 * Sends requests about dialogues, clicks, quests, crafting and map fog through the dispatcher and
 * checks which calls reach the player's components. The quest, craft and fog components are
 * replaced by fakes that write each call down as text, so that a test compares strings and thereby
 * the order of calls as well. Where a step has to wait for an answer, the fake hands out a promise
 * which the test resolves itself.
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/Idspace.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeQuests.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Quests/FocMapFog.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Requests/ClientPacketDispatcher.h"
#include "zone/Scripting/ScriptDialog.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

// Both cancel methods return the same promise, so the test decides when a cancellation is over and
// can look at what was done before and after. Heard keeps the calls in order: "1:6" is a creation
// for craft 1, "-5" a single cancellation, and "only 1" a cancellation of everything outside craft
// 1.
struct FakeCrafts : FocQuestCraft {
  int32_t Current = 1;
  std::set<int32_t> Triggers;
  Promise<> Cancelled;
  std::string Heard;

  int32_t CurrentCraftClassId() override { return Current; }
  bool ContainsProgressChecker(int32_t id) override { return Triggers.contains(id); }
  void CreateProgressChecker(int32_t craft, const Quest& quest) override { Heard += Format("{0}:{1} ", craft, quest.TriggerId); }
  Promise<> CancelProgressChecker(int32_t id) override {
    Heard += Format("-{0} ", id);
    return Cancelled;
  }
  Promise<> CancelProgressCheckersWithoutCertainRecipe(int32_t craft) override {
    Heard += Format("only {0} ", craft);
    return Cancelled;
  }
};
// The two requests differ in form: "77" is a whole zone, "77:3" one group in it.
struct FakeFog : FocMapFog {
  std::string Heard;
  void RequestMapFog(int32_t zone) override { Heard += Format("{0} ", zone); }
  void RequestMapFogCheck(int32_t zone, int32_t group) override { Heard += Format("{0}:{1} ", zone, group); }
};

struct DialogRequestsTest : testing::Test {
  Tests::Fight stage;
  FieldObject& player = stage.Player;
  // The fakes are put in place of the player's own components, so the stage must exist first and
  // no test may keep a pointer to the old ones.
  FakeMainQuests& mainQuests = Tests::Replace<FocQuestMain, FakeMainQuests>(player);
  FakeSubQuests& subQuests = Tests::Replace<FocQuestSub, FakeSubQuests>(player);
  LogLines log;

  template <class Request>
  void Ask(const Request& request) {
    stage.Client.Zone->PacketDispatchInst().OnPacketReceive(request);
  }
};

}  // namespace

TEST_F(DialogRequestsTest, AnswersReachWhatWaitsForThem) {
  auto& tasks = *player.Tasks();
  const auto choice = tasks.AddTask(ScriptLib::ScriptDialog::WaitForChoice(1)),
             movie = tasks.AddTask(ScriptLib::ScriptMovie::WaitForEndMovie(2));
  // Gives both tasks time to begin waiting before the answers arrive.
  stage.Run(0.1);
  PKS_CZ_DIALOG_CHOICE chosen;
  chosen.id = "3";
  // The handle ties an answer to the task waiting under the same number. A choice passes on its id
  // as the result, while the end of a movie gives a fixed text.
  chosen.handle = 1;
  Ask(chosen);
  PKS_CZ_MOVIE_END ended;
  ended.handle = 2;
  Ask(ended);
  EXPECT_EQ(choice->Result, "3");
  EXPECT_EQ(movie->Result, "movie_end");
}

TEST_F(DialogRequestsTest, ClicksReachFiftyMetres) {
  const auto at = [&](double x) { return stage.Add("Npc", "test_boar", player.Position() + Vec2{x, 0}).Handle(); };
  PKS_CZ_FIELDOBJECT_TRIGGER request;
  // The player's own handle, an unknown one and an NPC 60 away are all passed over without a
  // message.
  request.targetHandles = Seq<int32_t>{player.Handle(), 999999, at(60)};
  Ask(request);
  EXPECT_EQ(subQuests.Take(), "");
  // Exactly 50 still counts, and the messages follow the order of the handles.
  request.targetHandles = Seq<int32_t>{at(50), stage.Wolf.Handle()};
  Ask(request);
  EXPECT_EQ(subQuests.Take(), "NotifyClick:test_boar NotifyClick:Wolf ");
}

TEST_F(DialogRequestsTest, ACraftQuestTakesThePlaceOfAnother) {
  stage.Data.Add(R"(<idspace id="Craft"><class ClassId="1" ClassName="sword" class_group="Weapon"/></idspace>)");
  constexpr char kStarted[] = "NotifyCraftQuestStarted:sword NotifyCraftGroupStarted:Weapon ";
  auto& crafts = Tests::Replace<FocQuestCraft, FakeCrafts>(player);
  // Quest 5 is already under way for the current craft. It has to be cancelled before it is made
  // anew, while 6 is created at once, so the start is announced twice: now, and when the
  // cancellation is done.
  crafts.Triggers = {5};
  PKS_CZ_CREATE_CRAFT_QUEST request;
  request.craftClassId = 1;
  request.craftQuestList = Seq<FocQuestCraft::Quest>{{.TriggerId = 5}, {.TriggerId = 6}};
  Ask(request);
  EXPECT_EQ(crafts.Heard, "-5 1:6 ");
  EXPECT_EQ(subQuests.Take(), kStarted);
  crafts.Cancelled.Resolve();
  EXPECT_EQ(crafts.Heard, "-5 1:6 1:5 ");
  EXPECT_EQ(subQuests.Take(), kStarted);

  crafts.Heard.clear();
  // Now another craft is current, so everything outside craft 1 is cancelled in one go. Nothing is
  // created or announced until that ends; then both quests follow with a single announcement.
  crafts.Current = 2;
  // The old promise is already resolved; a new one is needed to hold the second request back.
  crafts.Cancelled = {};
  Ask(request);
  EXPECT_EQ(crafts.Heard, "only 1 ");
  EXPECT_EQ(subQuests.Take(), "");
  crafts.Cancelled.Resolve();
  EXPECT_EQ(crafts.Heard, "only 1 1:5 1:6 ");
  EXPECT_EQ(subQuests.Take(), kStarted);

  request.craftClassId = 9;
  log.Take();
  Ask(request);
  EXPECT_EQ(log.Take(), "E OnPacketReceive(PKS_CZ_CREATE_CRAFT_QUEST): not found craft : 9\n");
}

TEST_F(DialogRequestsTest, QuestsAreAskedWhetherTheirConditionIsMet) {
  stage.Data.Add(R"(<idspace id="Quest">
    <class ClassId="1" ClassName="walk" QuestType="EnterRegion" MainQuest="true"/>
    <class ClassId="2" ClassName="talk" QuestType="DialogShow" trigger_job="{Warrior:hail}"/>
    <class ClassId="3" ClassName="open" QuestType="OpenUI"/>
    <class ClassId="4" ClassName="have" QuestType="HaveItem"/>
    <class ClassId="5" ClassName="kill" QuestType="Kill"/></idspace>)");
  stage.Data.Add(
      R"(<idspace id="StaticNpc"><category name="Quest_RegionChecker"><class ClassId="91" ClassName="region"/></category></idspace>)");
  using enum GameCommon::EIdspace;
  // The quest's type decides who is told. Entering a region goes to the main quests for row 1, a
  // dialogue to the sub-quests along with "hail" from trigger_job, and OpenUI and HaveItem to
  // both. A Kill quest is passed over in silence, as is the NPC 1, which is known but no region
  // checker; only ids without a row are logged.
  const struct {
    GameCommon::EIdspace space;
    int32_t id;
    const char *main, *sub, *log;
  } cases[] = {
      {Quest, 1, "region:1 ", "", ""},
      {Quest, 2, "", "dialog:2:hail ", ""},
      {Quest, 3, "NotifyOpenUI:open ", "NotifyOpenUI:open ", ""},
      {Quest, 4, "NotifyHaveItemClearVerification:have ", "NotifyHaveItemClearVerification:have ", ""},
      {Quest, 5, "", "", ""},
      {Quest, 99, "", "", "E QuestTriggerEvent(): not found quest : 99\n"},
      {StaticNpc, 91, "_enterRegion ", "_enterRegion ", ""},
      {StaticNpc, 1, "", "", ""},
      {StaticNpc, 99, "", "", "E StaticNpcEventCheck: not found StaticNpc : 99\n"},
      {Item, 1, "", "", ""},
  };
  // Empties the log, so that the first case is not compared with lines from the setup.
  log.Take();
  for (const auto& expected : cases) {
    PKS_CZ_QUEST_EVENT_CHECK request;
    request.idspace = expected.space;
    request.classId = expected.id;
    Ask(request);
    EXPECT_EQ(mainQuests.Take(), expected.main) << expected.id;
    EXPECT_EQ(subQuests.Take(), expected.sub) << expected.id;
    EXPECT_EQ(log.Take(), expected.log);
  }

  PKS_CZ_QUEST_CANCEL cancel;
  cancel.questClassId = 5;
  Ask(cancel);
  PKS_CZ_START_SUB_QUEST start;
  start.questId = 4;
  Ask(start);
  EXPECT_EQ(subQuests.Take(), "cancel:5 start:4 ");
}

TEST_F(DialogRequestsTest, TheFogIsThatOfTheMapWhereThePlayerIs) {
  auto& fog = Tests::Replace<FocMapFog, FakeFog>(player);
  PKS_CZ_MAPFOG zone;
  // This request brings its own zone, whereas the trigger below carries only a group and gets the
  // zone from the map the player is on.
  zone.mapZoneId = 77;
  Ask(zone);
  PKS_CZ_MAPFOG_TRIGGER part;
  part.mapFogGroupId = 3;
  Ask(part);
  EXPECT_EQ(fog.Heard, Format("77 {0}:3 ", stage.Map->ClassId()));
}
