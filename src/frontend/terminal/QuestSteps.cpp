// What quests ask of the hero.
#include <algorithm>
#include <vector>

#include "base/Text.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/quests/DialogText.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"

namespace Terminal {

using namespace ClientLib;
using IES::IESTableManager::GetClass;

namespace {

// Hears somebody out, and says yes. False if nobody speaks.
bool Listen(Session& session) {
  // Looks at the first task alone: a dialog behind another task has to wait until that one is
  // gone. The Ref keeps the task alive while it is processed and answered.
  const Ref<ITaskData> task = session.Client.TaskManager->First();
  if (!task || task->type != TaskType::Dialog) return false;
  task->Process();
  const auto dialog = GetClass("DIALOG", task->name);
  std::vector<Str> words;
  for (const auto& page : ViewModel::ReadDialog(*dialog)) words.push_back(page.Text);
  session.Tell(Format("{0}: \"{1}\"", dialog->GetStringOrDefault("Caption"), Join(" ", words)));
  // A dialog with a choice is answered with "1", its first option. One without is closed, or it
  // would stay first in line and be heard again.
  if (dialog->ContainsKey("SelectDialog1")) {
    ReqZoneDialogChoice(session.Client, "1", task->handle);
  } else {
    session.Client.TaskManager->ExitDialog(task->handle, task->name);
  }
  return true;
}

bool IsMain(const IES::IESClass& quest) { return quest.GetBoolOrDefault("MainQuest"); }

// The end of the line is a completed main quest that names no successor.
bool IsLineOver(const Client& client) {
  return std::ranges::any_of(client.Quests->Records(), [&](const QuestRecord& record) {
    const IES::IESClass& quest = *record.questClass;
    return IsMain(quest) && !quest.ContainsKey("NextProgressChecker") && client.Quests->IsCompleted(quest.ClassName());
  });
}

// Null if the last one is done.
Ref<ProgressChecker> FindMainQuest(Session& session) {
  const Client& client = session.Client;
  Ref<ProgressChecker> quest;
  // Between two quests there may be a moment without a main quest attached. No quest found
  // therefore counts as the end only if the line is over too; otherwise the wait goes on.
  session.WaitUntil("main quest", [&] {
    quest = First(client.Quests->Attached(), [](const auto& each) { return IsMain(*each.BaseClass); });
    return quest || IsLineOver(client);
  });
  return quest;
}

}  // namespace

// Plays the main quest now attached until it is completed and its rewards are in the bag. False
// means that there was none left to play; a quest that doesn't end throws.
bool FollowQuest(Session& session) {
  constexpr double kPatience = 300;
  auto& client = session.Client;
  const Ref<ProgressChecker> quest = FindMainQuest(session);
  if (!quest) return false;

  const Str name = IES::GetName(*quest->BaseClass);
  const auto rewards = IES::GetStringIntDictionary(*quest->BaseClass, "RewardItem", 1);
  session.Tell(Format("The quest now: {0}.", name));
  // The limit is on the game's clock: five minutes for the whole quest, with deaths and dialogs
  // included.
  const double end = client.Clock->Now() + kPatience;
  while (!client.Quests->IsCompleted(quest->ClassName())) {
    if (client.Clock->Now() > end) throw Failure(Format("The quest came to no end: {0}.", name));
    // The order matters: a dead hero has to rise before anything else, then whoever speaks is
    // heard, and only a hero with neither to do and no quest to follow is sent on his way.
    // Clicking while he follows would interrupt nothing useful, so it is left out.
    if (!client.Player->IsAlive()) {
      session.Resurrect();
    } else if (!Listen(session) && !client.AutoPlay->IsFollowing()) {
      OnClickProgressChecker(client, quest->IdSpace(), quest->ClassId(), true);
    }
    session.Run(1);
  }
  session.Tell(Format("It is done: {0}.", name));
  for (const auto& [item, count] : rewards) {
    const Str reward = IES::GetName(*GetClass("Item", item));
    // The whole stack in the bag is compared: a reward of 3 is met by 3 or more.
    if (client.ItemInventory->GetStackCountByClassName(item) < count) throw Failure(Format("The reward is missing: {0}.", reward));
    session.Tell(Format("The reward is in the bag: {0}.", reward));
  }
  while (Listen(session)) session.Run(1);
  return true;
}

void FollowMainQuest(Session& session) {
  // FindMainQuest comes first in the condition, because it waits until the quests are known. The
  // completed quest is asked for after that, so the loop ends with this quest even if the main
  // line goes on.
  static constexpr char kLast[] = "Meadow_Cure";
  while (FindMainQuest(session) && !session.Client.Quests->IsCompleted(kLast)) FollowQuest(session);
  session.Tell("The goat is well again.");
}

}  // namespace Terminal
