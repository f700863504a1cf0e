#include <gtest/gtest.h>

#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeQuests.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Quests/FocDialogManager.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct DialogManagerTest : testing::Test {
  // The stage comes first because the two references below are taken from its player.
  Tests::Fight stage;
  FakeMainQuests& quests = Tests::Replace<FocQuestMain, FakeMainQuests>(stage.Player);
  FocDialogManager& dialogs = *stage.Player.DialogManager();
  LogLines log;

  DialogManagerTest() {
    stage.Data.Add(
        R"(<idspace id="DIALOG"><class ClassId="901" ClassName="hello"/><class ClassId="902" ClassName="choice" SelectDialog1="no"
      SelectDialog1Type="QUEST_DIALOG_CANCEL"/><class ClassId="903" ClassName="ask" SelectDialog1="yes"/></idspace>)");
  }
  void Add(const char* names, const char* movie = "", Seq<int32_t> skipped = {}) {
    dialogs.AddDialogMovie(stage.Wolf.Handle(), names, movie, "", false, "quest", true, skipped, "");
  }
  // Returns what the client was told to show, and answers it.
  std::string Show(const char* answer = "dialog_end") {
    // Half a second lets the manager send its next packet. The answer goes out after that, so
    // whatever it sets free appears in the next call.
    stage.Run(0.5);
    std::string shown;
    for (const auto& dialog : stage.Client.Take<PKS_ZC_DIALOGByName>()) {
      shown += Format("{0} ", dialog.dialogName);
      stage.Player.Tasks()->Signal(answer, dialog.dialogHandle);
    }
    for (const auto& movie : stage.Client.Take<PKS_ZC_FIELDOBJECT_MOVIE>()) {
      shown += Format("<{0}> ", movie.MovieName);
      stage.Player.Tasks()->Signal("movie_end", movie.MovieHandle);
    }
    return shown;
  }
  std::string ShowAll() {
    std::string all;
    for (std::string next; !(next = Show()).empty();) all += next;
    return all;
  }
};

}  // namespace

TEST_F(DialogManagerTest, OneFollowsTheOther) {
  stage.Data.Add(R"(<idspace id="Quest"><class ClassId="901" ClassName="errand"/></idspace>)");
  dialogs.AddDialogMovie(0, "choice", "", "", false, "errand", false);
  Add("hello;ask", "film");
  // This repeats the request before it, and the film alone repeats its movie: neither is shown
  // again below. A single "ask" differs from "hello;ask", so it gets its own turn after the film.
  Add("hello;ask");
  Add("", "film");
  Add("ask");
  stage.Run(5);  // nobody has answered yet
  // Option 2 isn't the one marked as cancel, so the queue goes on.
  EXPECT_EQ(Show("2"), "choice ");
  EXPECT_EQ(Show(), "hello ");
  EXPECT_EQ(Show(), "ask ");
  EXPECT_EQ(Show(), "<film> ");
  quests.Take();
  EXPECT_EQ(Show(), "ask ");
  EXPECT_EQ(quests.Take(), "NotifyTriggerNpc ");
  EXPECT_EQ(Show(), "");
}

TEST_F(DialogManagerTest, ARefusalEndsTheRest) {
  Add("choice,hello", "film", {4});
  // Option 1 of "choice" has the cancel type: "hello" and the film are dropped, the skipped quest
  // is reported to the client, and the quests hear nothing.
  EXPECT_EQ(Show("1"), "choice ");
  EXPECT_EQ(Show(), "");
  EXPECT_EQ(stage.Client.Take<PKS_ZC_PLAYER_QUEST_SKIPPED>().size(), 1u);
  EXPECT_EQ(quests.Take(), "");
}

TEST_F(DialogManagerTest, QuestsAskBeforeTheyStart) {
  dialogs.AddAskStartQuestDialog("hello", "ask", "quest");
  dialogs.AddAskStartQuestDialog("hello", "ask", "quest");
  EXPECT_EQ(log.Take(), "E FocDialogManager: Same dialog request - (hello)\n");
  EXPECT_EQ(ShowAll(), "hello ask ");
  dialogs.AddAskStartQuestDialog("choice", "ask", "quest");
  // "dialog_end" picks no option. After "hello", which offers none, "ask" follows, but after
  // "choice" nothing does.
  EXPECT_EQ(ShowAll(), "choice ");
  dialogs.AddAskStartQuestDialog("", "ask", "quest");
  EXPECT_EQ(ShowAll(), "ask ");
}

TEST_F(DialogManagerTest, NothingWaitsForEver) {
  Add("hello");
  Add("ask");
  stage.Run(299);
  EXPECT_EQ(stage.Client.Take<PKS_ZC_DIALOGByName>().size(), 1u);
  // The first dialog has been open for 299 seconds. Within the next two its wait runs out, and two
  // more are sent without any answer.
  Add("choice");
  stage.Run(2);
  EXPECT_EQ(stage.Client.Take<PKS_ZC_DIALOGByName>().size(), 2u);
  Add("hello");
  stage.Player.HandleMsg(ServerMsg::leavedMap);
  stage.Run(1);
  EXPECT_EQ(stage.Client.Take<PKS_ZC_DIALOGByName>().size(), 0u);
}
