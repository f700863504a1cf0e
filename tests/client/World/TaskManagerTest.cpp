/*
 * Follows the tasks that the client shows one after the other, from being queued to being reported
 * and removed. An exit call marks a running task as finished, and the client's update then reports
 * it to the zone and takes it off the list. The second test does without client and zone and
 * removes the finished task by hand.
 */
#include <gtest/gtest.h>

#include "client/World/TaskManager.h"
#include "tests/client/FakeZone.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/SetHandler.h"

namespace ClientLib {
namespace {

TEST(TaskManagerTest, ShownOneAfterTheOtherAndReported) {
  struct Screen {
    std::string closed;
    void OnPacketReceive(Packet::Message::PKS_CC_REMOVE_DIALOG_UI& pks) { closed += pks.dialogName.view(); }
  } screen;
  LogLines log;
  Tests::FakeZone zone;
  Client client;
  client.Init();
  client.ConnectToPrivate(zone);
  client.AddPacketHandler(screen);
  TaskManager& tasks = *client.TaskManager;
  tasks.AddDialog(5, "talk", "quest", 9, {});
  tasks.AddDialog(0, "own", "", 0, {});
  tasks.AddMovie(6, "intro", true);
  tasks.AddVideo(7, "clip");
  log.Take();

  tasks.ExitDialog(5, "talk");  // not shown yet
  EXPECT_EQ(tasks.First()->state, TaskState::None);
  EXPECT_NE(log.Take().find("W TaskManager: ExitDialog warn - dialog handle aren't matched - talk(5)"), std::string::npos);
  // Puts every queued task into its running state, without which the exits below would be refused
  // like the one above.
  for (const auto& task : tasks.Tasks()) task->Process();
  EXPECT_TRUE(tasks.IsFirstDialogProcess());
  // Handle 0 marks a dialog of the client's own. The call is ignored without a warning, and the
  // last check finds the dialog still running.
  tasks.ExitDialog(0, "own");  // not by this way
  EXPECT_EQ(log.Take(), "");
  tasks.ExitDialog(5, "talk");
  tasks.ExitMovie(6, "intro");
  tasks.ExitVideo(7, "clip");
  client.Update(0.01);
  EXPECT_EQ(zone.Take(), "PKS_CZ_DIALOG_END PKS_CZ_MOVIE_END PKS_CZ_VIDEO_END ");
  client.Update(0.01);
  EXPECT_EQ(screen.closed, "talk");
  EXPECT_EQ(tasks.GetTaskString(), "type:Dialog, name:own, state:Process, handle:0");
}

TEST(TaskManagerTest, OneOfferToResurrect) {
  LogLines log;
  TaskManager tasks;
  tasks.AddResurrect(3);
  // A second offer is refused with an error while the first is in the list.
  tasks.AddResurrect(3);
  EXPECT_EQ(tasks.Tasks().size(), 1u);
  EXPECT_EQ(log.Take(), "E TaskManager: AddResurrect error - dup resurrect dialog\n");
  EXPECT_FALSE(tasks.GetTask(TaskType::Movie));
  tasks.ExitResurrect();
  EXPECT_EQ(tasks.First()->state, TaskState::Finish);
  // A finished task stays in the list until this call.
  tasks.RemoveFinishTask();
  EXPECT_FALSE(tasks.Any());
}

}  // namespace
}  // namespace ClientLib
