/*
 * Runs dialogues, movies, videos and quest scripts for a player and checks what reaches the screen
 * and the fake quests. Talk steps a dialogue by hand with a scheduler of its own; other tests add
 * tasks to the player and let the stage run them. Each thing shown has a handle, and the signal
 * that ends it has to carry the same one. Screen empties the received packets, so each check
 * covers only what came since the last.
 */
#include <gtest/gtest.h>

#include "foundation/TaskSchedulerLib/TaskScheduler.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeQuests.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Scripting/QuestUtil.h"
#include "zone/Scripting/ScriptDialog.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace ScriptLib;

namespace {

struct ScriptDialogTest : testing::Test {
  Tests::Fight stage;
  FieldObject& player = stage.Player;
  FakeMainQuests& mainQuests = Tests::Replace<FocQuestMain, FakeMainQuests>(player);
  FakeSubQuests& subQuests = Tests::Replace<FocQuestSub, FakeSubQuests>(player);
  LogLines log;

  ScriptDialogTest() {
    // The first choice of offer starts a quest without naming one, so the quest given to
    // DialogTask is used. The second names other, and the third starts none.
    stage.Data.Add(R"(<idspace id="DIALOG">
      <class ClassId="11" ClassName="hello"/>
      <class ClassId="12" ClassName="offer" SelectDialog1="Yes" SelectDialog1Type="QUEST_START" SelectDialog2Type="QUEST_START"
        SelectDialog2Arg="other" SelectDialog3Type="SHOP"/></idspace>)");
    stage.Data.Add(R"(<idspace id="DialogExtend">
      <class ClassId="1" ClassName="smith" PreQuestDialog="first" EndQuestDialog="{main:a;sub:b;job:c}" ClickMovie="forge"/>
      <class ClassId="2" ClassName="mute"/></idspace>)");
    // The three kinds of quest: main by its MainQuest column, job by its category, and sub by
    // having neither. EndQuestDialog of the smith has an entry for each.
    stage.Data.Add(R"(<idspace id="Quest">
      <class ClassId="1" ClassName="main" MainQuest="true"/>
      <class ClassId="2" ClassName="sub"/>
      <category name="Quest_Job"><class ClassId="3" ClassName="job"/></category></idspace>)");
    stage.Client.Received.clear();
  }

  // The player's screen: "hello#1 -1 " for a dialogue that opens and closes, "forge#2 -forge " for a movie.
  std::string Screen() {
    std::string text;
    // Takes the whole list out first, which leaves the client's own list empty for the next call.
    for (const auto& packet : std::exchange(stage.Client.Received, {})) {
      if (const auto* dialog = dynamic_cast<const PKS_ZC_DIALOGByName*>(packet.get()))
        text += Format("{0}#{1} ", dialog->dialogName, dialog->dialogHandle);
      if (const auto* exit = dynamic_cast<const PKS_ZC_EXITDIALOG_CHECK*>(packet.get()))
        text += Format("-{0}:{1} ", exit->dialogHandle, exit->dialogClassId);
      if (const auto* movie = dynamic_cast<const PKS_ZC_FIELDOBJECT_MOVIE*>(packet.get()))
        text += Format("{0}#{1} ", movie->MovieName, movie->MovieHandle);
      if (const auto* exit = dynamic_cast<const PKS_ZC_EXITMOVIE*>(packet.get())) text += Format("-{0} ", exit->movieClassName);
      if (const auto* video = dynamic_cast<const PKS_ZC_VIDEO*>(packet.get()))
        text += Format("{0}#{1} ", video->VideoName, video->VideoHandle);
    }
    return text;
  }
  // The last result of the dialogue if the player gives that answer.
  Str Talk(const Str& dialog, std::string_view answer) {
    ts::TaskScheduler tasks;
    // Stays as it is if the routine yields no step, as for an unknown dialogue.
    Str result = "nothing";
    for (auto talk = ScriptDialog::DialogTask(7, &player, dialog, "sub"); talk.Next();) {
      const Ref<ts::ITask> step = talk.Current();
      step->Run(tasks);
      // Carries the handle of a dialogue that is not open and must be ignored; if it were heard,
      // the answer 2 would win over the real one. The signal after the real answer must not change
      // the result either.
      step->OnSignal("2", player.LastIssuedDialogHandle() + 1);
      step->OnSignal(answer, player.LastIssuedDialogHandle());
      step->OnSignal("too late", player.LastIssuedDialogHandle());
      step->Run(tasks);
      EXPECT_TRUE(step->IsFinished());
      result = step->Result;
    }
    return result;
  }
};

Routine<Ref<ts::ITask>> TwoDialogs(Ptr<FieldObject> pc) {
  // Lives as long as the routine does. Opening the second dialogue closes the first, and the end
  // of the scope closes the one still open, also when the routine is dropped halfway.
  DialogScope scope;
  auto first = ScriptDialog::WaitForClick(scope.DialogSelect(pc, 7, "hello"));
  co_yield first;
  auto second = ScriptDialog::WaitForChoice(scope.DialogSelect(pc, 7, "offer"));
  co_yield second;
}

}  // namespace

TEST_F(ScriptDialogTest, OneDialogueClosesTheOther) {
  auto& tasks = *player.Tasks();
  tasks.AddTask([pc = Ptr<FieldObject>(&player)] { return TwoDialogs(pc); });
  stage.Run(0.3);
  EXPECT_EQ(Screen(), "hello#1 ");
  tasks.Signal("dialog_end", 1);
  stage.Run(0.3);
  EXPECT_EQ(Screen(), "-1:11 offer#2 ");
  // Also if the player never answers.
  tasks.CancelAllTasks();
  stage.Run(0.3);
  EXPECT_EQ(Screen(), "-2:12 ");

  // Even if the task is still held when the player has gone.
  auto held = tasks.AddTask([pc = Ptr<FieldObject>(&player)] { return TwoDialogs(pc); });
  stage.Run(0.3);
  player.Dispose();
  // Throws away what was sent up to the player's end, so that the last check sees only what
  // letting go of the task sends.
  Screen();
  held = nullptr;
  EXPECT_EQ(Screen(), "");
}

TEST_F(ScriptDialogTest, ChoicesMoveQuests) {
  subQuests.Unlocked = {2};
  // Only sub is unlocked. Ending the dialogue accepts it, choosing 1 starts it, and cancel does
  // neither. An answer beyond the three choices, such as 9, is treated as cancel.
  const struct {
    const char *dialog, *answer, *result, *heard;
  } cases[] = {
      {"unknown", "1", "nothing", ""},
      {"hello", "cancel", "none", ""},
      {"offer", "cancel", "cancel", ""},
      {"offer", "9", "cancel", ""},
      {"offer", "3", "none", ""},
      {"offer", "dialog_end", "none", "_acceptQuestByDialog:sub "},
      {"offer", "1", "none", "_startQuestByDialog:sub "},
      {"offer", "2", "none", "_startQuestByDialog:other "},
  };
  for (const auto& [dialog, answer, result, heard] : cases) {
    EXPECT_EQ(Talk(dialog, answer), result) << dialog << answer;
    EXPECT_EQ(subQuests.Take(), heard) << dialog << answer;
  }
  // Once sub is under way, neither ending the dialogue nor choosing it may accept or start it
  // again.
  subQuests.Steps = {2};
  Talk("offer", "dialog_end");
  Talk("offer", "1");
  EXPECT_EQ(subQuests.Take(), "");
}

TEST_F(ScriptDialogTest, NobodyDisturbsWhoWatchesAMovie) {
  auto& tasks = *player.Tasks();
  tasks.AddTask([pc = Ptr<FieldObject>(&player)] { return ScriptMovie::MovieTask(pc, "forge", true); });
  stage.Run(0.3);
  EXPECT_EQ(Screen(), "forge#1 ");
  EXPECT_TRUE(player.IsWatchingMovie());
  tasks.Signal("movie_end", 1);
  stage.Run(0.3);
  EXPECT_EQ(Screen(), "-forge ");
  EXPECT_FALSE(player.IsWatchingMovie());

  const auto video = tasks.AddTask(ScriptVideo::VideoTask(player, "intro"));
  stage.Run(0.1);
  // The video gets handle 2 after the movie's 1: both draw from the same count. No closing packet
  // follows for a video.
  tasks.Signal("video_end", 2);
  stage.Run(0.1);
  EXPECT_EQ(Screen(), "intro#2 ");
  EXPECT_EQ(video->Result, "video_end");
}

TEST_F(ScriptDialogTest, WhatAnNpcSaysFollowsTheLastCompletedQuest) {
  EXPECT_EQ(ScriptDialog::GetBasicDialog(&player, "smith"), "first");
  subQuests.Completed = {1, 3};  // 1 is no sub-quest
  // Quest 3 is a job quest, so the entry for job is used.
  EXPECT_EQ(ScriptDialog::GetBasicDialog(&player, "smith"), "c");
  subQuests.Completed = {2};
  mainQuests.Completed = {1};
  // With both a main and a sub-quest completed, the entry for sub is used.
  EXPECT_EQ(ScriptDialog::GetBasicDialog(&player, "smith"), "b");
  EXPECT_EQ(ScriptDialog::GetClickMovie(&player, "smith"), "forge");

  const Str nothing = ScriptDialog::GetBasicDialog(&player, "mute");
  // A missing column gives an empty text, while an unknown class, as below, gives null. Callers
  // can tell the two apart.
  EXPECT_TRUE(nothing.empty() && !nothing.IsNull());
  EXPECT_THROW(ScriptDialog::GetBasicDialog(&player, ""), ArgumentError);
  log.Take();
  EXPECT_TRUE(ScriptDialog::GetClickMovie(nullptr, "nobody").IsNull());
  EXPECT_EQ(log.Take(), "E GetBasicDialog: DialogExtend not found class. nobody - \n");
}

TEST_F(ScriptDialogTest, ScriptsAskAboutQuestsAndCompleteThem) {
  using namespace Scripting::QuestExtensions;
  using namespace Scripting::QuestUtil;
  mainQuests.Steps = mainQuests.Held = {1};
  EXPECT_TRUE(HasQuestProgressChecker(player, "main"));
  EXPECT_FALSE(HasQuestProgressChecker(player, "sub"));
  EXPECT_FALSE(HasQuestProgressChecker(player, "unknown"));
  EXPECT_TRUE(HasRemoveQuestItem(player, "main"));
  EXPECT_TRUE(HasRemoveQuestItem(player, "sub"));
  EXPECT_FALSE(HasRemoveQuestItem(player, "job"));
  ProgressCheckerState status;
  EXPECT_TRUE(TryGetQuestStatus(player, "sub", status));  // the main quests decide
  EXPECT_FALSE(TryGetQuestStatus(player, "job", status));

  auto& tasks = *player.Tasks();
  const auto complete = [&](const Str& quest, const Str& dialog) {
    // Copies quest and dialog, as the task runs later, in the stage's frames.
    tasks.AddTask([=, npc = stage.Wolf.Handle(), pc = Ptr<FieldObject>(&player)] { return QuestCompleteDialog(npc, pc, quest, dialog); });
    stage.Run(0.3);
  };
  // Without a dialogue the quest is completed at once. With hello it waits until the player has
  // closed the dialogue, so nothing is noted before the signal.
  complete("main", nullptr);
  EXPECT_EQ(mainQuests.Take(), "complete_progressChecker:main:True ");
  complete("sub", nullptr);
  EXPECT_EQ(mainQuests.Take(), "");
  complete("main", "hello");
  EXPECT_EQ(mainQuests.Take(), "");
  tasks.Signal("dialog_end", 1);
  stage.Run(0.3);
  EXPECT_EQ(mainQuests.Take(), "complete_progressChecker:main:True ");
  EXPECT_EQ(Screen(), "hello#1 -1:11 ");
  // Needs no task and no frame: it completes main with False where the dialogue passes True, and
  // then starts sub.
  AutoQuestComplete(nullptr, &player, "main", "sub");
  EXPECT_EQ(mainQuests.Take(), "complete_progressChecker:main:False _startQuestByScript:sub ");
}
