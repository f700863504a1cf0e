/*
 * Queues dialogues, movies and videos for one player and plays them strictly in the order they
 * were added. The Add methods wrap a request into steps and append it, and OnUpdate hands the
 * front entry to the player's task scheduler. While it runs, the Play coroutine yields the single
 * tasks of a request, and tells the quest code what was finished or skipped. The entry stays at
 * the front until its steps end or its time is up, so the checks for duplicates also cover what is
 * playing now. Leaving the map empties the queue.
 */
#include "zone/Quests/FocDialogManager.h"

#include <algorithm>

#include "base/Routine.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/TableNames.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptDialog.h"

namespace ZoneServerLib::Components::Basic {

using Logger::Log::Error;
using Util::StringParserNew::ToStringArraySafe;

constexpr char kLogger[] = "FocDialogManager";
constexpr double kLongestWait = 300;  // seconds

// One queue entry. Its state goes from None to Process when it is given to the scheduler, and to
// Finish when the scheduler calls back.
struct FocDialogManager::DialogTask {
  enum class TaskEnum { None, Process, Finish };

  Str dialogs, movie;
  ts::Steps task;
  // Taken when the entry is queued, not when it starts, so time spent behind other entries counts
  // towards kLongestWait.
  double timeStamp;  // by the player's clock
  TaskEnum state = TaskEnum::None;
};

FocDialogManager::FocDialogManager() = default;
FocDialogManager::~FocDialogManager() = default;

namespace {

// What one request is to show. It is copied into the coroutine, because the strings of the caller
// are gone by the time the steps run.
struct DialogInfo {
  int32_t npcHandle = 0;
  Str dialogEx, dialogs, movie, video, questName;
  bool triggered = false, doNotSyncMoviePos = false;
  Seq<int32_t> skipQuests;
};

bool IsBlank(const Str& text) { return Trim(text).empty(); }

void NotifyDialogEnd(FieldObject& player, const Str& dialog) {
  NotifyProgressMessage message;
  message.ClassNameOfTarget = dialog;
  player.OnReceiveQuestMsg(&player, QuestMsg::NotifyDialogEnd, &message);
}

void NotifyTrigger(FieldObject& player, const DialogInfo& info) {
  const auto map = player.CurrentMap();
  const auto npc = map ? map->GetFieldObject(info.npcHandle) : nullptr;
  // The NPC may have disappeared while the dialogue was open; the trigger is then dropped.
  if (!npc) return;
  NotifyTriggerNpcMessage message;
  message.NpcName = npc->ClassName();
  message.QuestName = info.questName;
  message.NpcDialogExtend = info.dialogEx;
  player.OnReceiveQuestMsg(npc, QuestMsg::NotifyTriggerNpc, &message);
}

void ReportSkipped(FieldObject& player, const Seq<int32_t>& quests) {
  // Null means that the request has no quests to skip. A list that is empty but not null still
  // sends a packet.
  if (quests.IsNull()) return;
  Packet::Message::PKS_ZC_PLAYER_QUEST_SKIPPED packet;
  packet.SkipQuests = quests;
  player.SendPacket(packet);
}

// Cancelling a dialogue skips the rest.
Routine<Ref<ts::ITask>> Play(Ptr<FieldObject> player, DialogInfo info) {
  Str result = "";
  const auto dialogs = IsBlank(info.dialogs) ? Seq<Str>() : ToStringArraySafe(info.dialogs, ";,:");
  for (size_t i = 0; i < dialogs.size(); ++i) {
    auto dialog = ScriptLib::ScriptDialog::DialogTask(info.npcHandle, player, dialogs[i], info.questName);
    // Runs the inner routine by hand: its tasks are passed on to the scheduler one by one, and the
    // result is read after the scheduler resumes this coroutine.
    while (dialog.Next()) {
      auto task = dialog.Current();
      co_yield task;
      // A task without a result keeps the earlier one, so an answer isn't lost when further tasks
      // follow it.
      if (!task->Result.IsNull()) result = task->Result;
    }
    if (result == "cancel") {
      // Skipped quests are reported here too, but the cancelled dialogue gets no end message, and
      // movies, video and trigger are left out.
      ReportSkipped(*player, info.skipQuests);
      co_return;
    }
    NotifyDialogEnd(*player, dialogs[i]);
  }
  const auto movies = IsBlank(info.movie) ? Seq<Str>() : ToStringArraySafe(info.movie, ",;");
  for (size_t i = 0; i < movies.size(); ++i) {
    auto movie = ScriptLib::ScriptMovie::MovieTask(player, movies[i], info.doNotSyncMoviePos);
    while (movie.Next()) {
      auto task = movie.Current();
      co_yield task;
    }
  }
  if (!IsBlank(info.video)) {
    auto video = ScriptLib::ScriptVideo::VideoTask(*player, info.video);
    co_yield video;
  }
  // The trigger comes after everything has been shown, so quest code reacting to it doesn't run
  // ahead of the dialogue.
  if (info.triggered) NotifyTrigger(*player, info);
  ReportSkipped(*player, info.skipQuests);
}

ts::Steps StepsOf(Ptr<FieldObject> player, const DialogInfo& info) {
  // Player and info are captured by value and passed to Play by value, so the coroutine owns its
  // copies and doesn't depend on this closure.
  return [player, info] { return Play(player, info); };
}

}  // namespace

bool FocDialogManager::HasDialogs(std::string_view dialogs) const {
  // Compares the whole text and not single names: "A;B" and "B;A" are different requests.
  return std::any_of(m_dialogTasks.begin(), m_dialogTasks.end(), [&](const auto& task) { return task->dialogs == dialogs; });
}
bool FocDialogManager::HasMovie(std::string_view movie) const {
  return std::any_of(m_dialogTasks.begin(), m_dialogTasks.end(), [&](const auto& task) { return task->movie == movie; });
}

void FocDialogManager::Add(std::string_view dialogs, std::string_view movie, const ts::Steps& steps) {
  m_dialogTasks.push_back(std::make_shared<DialogTask>(DialogTask{dialogs, movie, steps, Parent()->Time_Total()}));
}

void FocDialogManager::AddDialogMovie(std::string_view movieCategory, const Str& video, bool doNotSyncMoviePosition) {
  AddDialogMovie(0, "", movieCategory, video, doNotSyncMoviePosition, "", false, {}, {});
}

void FocDialogManager::AddDialogMovie(int32_t npcHandle, std::string_view dialogs, std::string_view movie, std::string_view video,
                                      bool doNotSyncMoviePos, std::string_view questName, bool triggered, const Seq<int32_t>& skipQuests,
                                      const Str& dialogExtend) {
  // Blank text is exempt, or a second request with only a movie would be taken for a duplicate of
  // the first because neither has dialogues.
  if ((!IsBlank(dialogs) && HasDialogs(dialogs)) || (!IsBlank(movie) && HasMovie(movie))) return;
  const size_t count = m_dialogTasks.size();
  // Warns when 100, 200 and so on entries are already queued, which keeps the log short while the
  // queue grows. The request is added all the same.
  if (count > 0 && count % 100 == 0)
    Error("FocDialogManager.AddDialog", "too many attempts. task value: {0}, npc handle: {1}, dialog class: {2}", count, npcHandle,
          dialogs);
  Add(dialogs, movie,
      StepsOf(Parent(), {npcHandle, dialogExtend, dialogs, movie, video, questName, triggered, doNotSyncMoviePos, skipQuests}));
}

void FocDialogManager::AddTask(std::string_view dialogs, std::string_view movie, const ts::Steps& steps) {
  // A match in either text is enough to refuse the task. Empty texts don't count, so tasks that
  // leave both empty can be queued side by side.
  if ((!dialogs.empty() && HasDialogs(dialogs)) || (!movie.empty() && HasMovie(movie)))
    return Error("", "Same task request - ({0}),({1})", dialogs, movie);
  if (steps) Add(dialogs, movie, steps);
}

// Doesn't look for duplicates itself; AddAskStartQuestDialog checks the first dialogue before it
// calls this.
void FocDialogManager::AddQuestDialog(const Str& dialogs, const Str& questName) {
  DialogInfo info;
  info.dialogs = dialogs;
  info.questName = questName;
  Add(dialogs, "", StepsOf(Parent(), info));
}

void FocDialogManager::AddAskStartQuestDialog(const Str& dialogs, const Str& askStartQuestDialog, const Str& questName) {
  // Without dialogues of its own the quest shows just the common question, and the method ends
  // after adding that.
  const Str& first = dialogs.empty() ? askStartQuestDialog : dialogs;
  if (HasDialogs(first)) return Error(kLogger, "Same dialog request - ({0})", first);
  const size_t count = m_dialogTasks.size();
  if (!dialogs.empty() && count > 0 && count % 100 == 0)
    Error("FocDialogManager.AddAskStartQuestDialog", "too many attempts. task value: {0}, dialog class: {1}", count, dialogs);
  AddQuestDialog(first, questName);
  if (dialogs.empty()) return;
  const auto names = ToStringArraySafe(dialogs, ",;");
  const auto last = names.empty() ? nullptr : IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::Dialog, names.back());
  // The last dialogue decides: for "A;B" it is B that is looked up. If B has SelectDialog1 it
  // already offers a choice, so the question is left out; if B isn't in the table, the question is
  // added.
  if (!last || !last->ContainsKey("SelectDialog1")) AddQuestDialog(askStartQuestDialog, questName);
}

void FocDialogManager::OnUpdate(double) {
  using enum DialogTask::TaskEnum;
  if (m_dialogTasks.empty()) return;
  // A copy of the shared pointer, so the entry outlives its removal from the queue at the end of
  // this method.
  const auto head = m_dialogTasks.front();
  if (head->state == None) {
    // Set before the task is handed over, so that later updates don't start it a second time.
    head->state = Process;
    // The callback holds the entry weakly. If it was removed by timeout or by leaving the map, the
    // late callback finds nothing and does nothing.
    const std::weak_ptr<DialogTask> started = head;
    Parent()->Tasks()->AddTask(head->task, [started](ts::ITask&) {
      if (const auto task = started.lock()) task->state = Finish;
    });
  }
  // A task that takes longer than kLongestWait makes room for the next, but runs on.
  if (head->state == Finish || Parent()->Time_Total() - head->timeStamp > kLongestWait) std::erase(m_dialogTasks, head);
}

void FocDialogManager::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  // Clears the entry that is playing as well as those behind it, so requests made on the old map
  // don't open on the next one.
  if (msgId == ServerMsg::leavedMap) m_dialogTasks.clear();
}

}  // namespace ZoneServerLib::Components::Basic
