/*
 * Shows dialogues, movies and videos to a player and makes the tasks that wait for the answers.
 * What is shown gets a handle from the player, which goes out in the packet; the client's answer
 * returns as a signal with that handle and ends the matching wait. Scopes remember what is open
 * and close it when the routine ends, even if it is dropped in the middle of a wait. On top of
 * this, DialogTask turns a choice into quest messages, and GetBasicDialog picks an NPC's text by
 * the quests already completed.
 */
#include "zone/Scripting/ScriptDialog.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/QuestUtil.h"

namespace ScriptLib {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using namespace ZoneServerLib;
using GameCommon::DialogSelectType;
using IES::IESTableManager::GetClass;

namespace {

// Which answer becomes the Result if several arrive before the next Run. After "1" and then "2",
// First keeps "1" and Last keeps "2".
enum class Keep { Nothing, First, Last };

// Ends with the answer for the handle. The answer is the Result if it is to be kept.
class LatentWait final : public ts::ITask {
 public:
  LatentWait(int32_t handle, Keep keep) : handle_(handle), keep_(keep) { Id = ts::TaskHelper::TaskId(); }

  void Run(ts::TaskScheduler&) override {
    if (State == ts::TaskState::Ready) {
      // Answers count only from the first Run on, so an earlier signal can't end the wait.
      isAnswered_ = false;
      State = ts::TaskState::Running;
    } else if (IsRunning() && isAnswered_) {
      // The task finishes here and not in OnSignal, so further signals can still arrive in
      // between; that is where Keep matters.
      State = ts::TaskState::Finished;
    }
  }
  void OnSignal(std::string_view signal, int32_t handle) override {
    if (handle != handle_ || (keep_ == Keep::First && isAnswered_)) return;
    isAnswered_ = true;
    if (keep_ != Keep::Nothing) Result = signal;
  }
  void Reset() override {
    ITask::Reset();
    isAnswered_ = false;
    Result = nullptr;
  }

 private:
  const int32_t handle_;
  const Keep keep_;
  bool isAnswered_ = false;
};

// Only carries its Result.
struct DialogChoiceResult final : ts::ITask {
  explicit DialogChoiceResult(const Str& result) { Result = result, Id = ts::TaskHelper::TaskId(); }
  void Run(ts::TaskScheduler&) override { State = ts::TaskState::Finished; }
  // Left empty so that the Result, set only in the constructor, survives a reset.
  void Reset() override {}
};

// Without a client the packet is dropped silently.
void Send(FieldObject& pc, const Packet::PKS_BASE& packet) {
  if (const auto client = pc.Client()) client->SendPacket(packet);
}

// For destructors of scopes, which may run while an exception is under way.
template <class F>
void Quietly(const F& close) noexcept {
  // An exception that leaves a destructor during unwinding would end the process, so it is logged
  // instead.
  try {
    close();
  } catch (const std::exception& error) {
    Logger::Log::Error("ScriptDialog", "{0}", error.what());
  }
}

// BeginPeace adds the buff by this name and ExitMovie removes it by the same one.
constexpr char kWatchingMovie[] = "WatchingMovie";

// Beasts forget who watches, until he moves or strikes.
void BeginPeace(FieldObject& pc) {
  AddBuffMessage message;
  message.buffName = kWatchingMovie;
  message.buffType = GameCommon::EBuffType::Buff;
  message.buffLevel = 1;
  message.applyChance = 100;
  message.applyType = "Force";
  message.Save = false;
  Scripting::BuffHelper::Add(&pc, &pc, message);
}

}  // namespace

void Listener::Set(Ptr<FieldObject> pc) {
  // The same player is already being watched, so the subscription stays as it is.
  if (pc == pc_) return;
  pc_ = pc;
  // The callback keeps this listener's address, which is why a Listener can't be copied.
  disposed_ = pc->Disposed.Subscribe([this] { pc_ = nullptr; });
}

int32_t DialogScope::DialogSelect(Ptr<FieldObject> pc, int32_t npcHandle, std::string_view dialogClassName, const Str& questName,
                                  const Dict<Str, Str>& args) {
  // Must come before the new class id is stored, as the exit packet needs the old one. If the new
  // name is unknown, the old dialogue is closed by then and the handle is 0, so the destructor
  // sends nothing.
  ExitPrevDialog(pc);
  const auto row = GetClass(TableNames::Dialog, dialogClassName);
  m_dialogClassId = row->ClassId();
  m_pc.Set(pc);
  m_dialogHandle = pc->GenerateDialogHandle();
  return ScriptDialog::DialogSelect(*pc, m_dialogHandle, npcHandle, row->ClassName(), questName, args);
}

void DialogScope::ExitPrevDialog(Ptr<FieldObject> pc) {
  // Cleared before sending, so that a dialogue is closed at most once even if the sending fails.
  const int32_t handle = std::exchange(m_dialogHandle, 0);
  if (!handle) return;
  ScriptDialog::ExitDialog(*pc, handle, m_dialogClassId);
}

DialogScope::~DialogScope() {
  // Nothing is sent for a player who has left the world, since the listener is null by then.
  if (m_pc.Get()) Quietly([this] { ExitPrevDialog(m_pc.Get()); });
}

int32_t MovieScope::MovieStart(Ptr<FieldObject> pc, const Str& movieClassName, bool doNotSyncPos) {
  m_pc.Set(pc);
  m_movieHandle = pc->GenerateDialogHandle();
  m_movieClassName = movieClassName;
  // Set before the movie is sent: if that throws after the buff was added, the destructor still
  // takes the buff away.
  isShown_ = true;
  ScriptMovie::MovieByName(*pc, movieClassName, m_movieHandle, doNotSyncPos);
  return m_movieHandle;
}

void MovieScope::ExitMovie(Ptr<FieldObject> pc) {
  // Cleared first, so that the destructor doesn't end the movie a second time.
  isShown_ = false;
  ScriptMovie::ExitMovie(*pc, m_movieHandle, m_movieClassName);
}

MovieScope::~MovieScope() {
  if (isShown_ && m_pc.Get()) Quietly([this] { ExitMovie(m_pc.Get()); });
}

namespace ScriptDialog {

int32_t DialogSelect(FieldObject& pc, int32_t dialogHandle, int32_t npcHandle, const Str& dialogName, const Str& questName,
                     const Dict<Str, Str>& args) {
  PKS_ZC_DIALOGByName packet;
  packet.dialogName = dialogName;
  packet.npc_handle = npcHandle;
  packet.questName = questName;
  packet.dialogHandle = dialogHandle;
  packet.args = args;
  Send(pc, packet);
  return dialogHandle;
}

void ExitDialog(FieldObject& pc, int32_t dialogHandle, int32_t dialogClassId) {
  PKS_ZC_EXITDIALOG_CHECK packet;
  packet.dialogHandle = dialogHandle;
  packet.dialogClassId = dialogClassId;
  Send(pc, packet);
}

Ref<ts::ITask> WaitForClick(int32_t dialogHandle) { return Ref<LatentWait>::New(dialogHandle, Keep::Nothing); }
Ref<ts::ITask> WaitForChoice(int32_t dialogHandle) { return Ref<LatentWait>::New(dialogHandle, Keep::First); }

static void SendQuestMessage(FieldObject& pc, MsgId id, const Str& questName) {
  StartQuestMessage message;
  message.questName = questName;
  pc.OnReceiveQuestMsg(&pc, id, &message);
}

// Returns whether the dialogue was cancelled.
static bool Choose(FieldObject& pc, const IESClass& dialog, const Str& choice, const Str& questName) {
  // The choice comes from the player's client, so its text is only used to look up columns.
  const std::string column = "SelectDialog" + std::string(choice.view());
  // These two answers accept the quest without a look at the dialogue's row.
  const bool isAccepted = choice == "dialog_end" || choice == "movie_end";
  // Choice "2" reads the column "SelectDialog2Type". A choice without a usable type falls back to
  // cancelling.
  const auto type =
      isAccepted ? DialogSelectType::ACCEPT
                 : Util::StringParserNew::ToEnumSafty(dialog.GetStringOrDefault(column + "Type"), DialogSelectType::QUEST_DIALOG_CANCEL);
  const Str otherQuest = dialog.GetStringOrDefault(column + "Arg");
  const bool starts = type == DialogSelectType::QUEST_START;
  // A quest named in the "Arg" column goes first, and then the dialogue's own quest isn't touched.
  if (starts && !otherQuest.empty()) {
    SendQuestMessage(pc, QuestMsg::startQuestByDialog, otherQuest);
  } else if ((starts || type == DialogSelectType::ACCEPT) && !questName.empty() && pc.IsUnlockedButNotStartQuest(questName)) {
    SendQuestMessage(pc, starts ? QuestMsg::startQuestByDialog : QuestMsg::acceptQuestByDialog, questName);
  }
  return type == DialogSelectType::QUEST_DIALOG_CANCEL;
}

Routine<Ref<ts::ITask>> DialogTask(int32_t senderHandle, Ptr<FieldObject> pc, Str dialogName, Str questName) {
  DialogScope scope;
  const auto row = GetClass(TableNames::Dialog, dialogName);
  if (!row) co_return;
  const int32_t handle = scope.DialogSelect(pc, senderHandle, dialogName, questName);
  bool isCancelled = false;
  // The first choice column decides whether the player must choose or merely click. A click never
  // counts as cancelled.
  if (row->ContainsKey("SelectDialog1")) {
    auto choice = WaitForChoice(handle);
    co_yield choice;
    isCancelled = Choose(*pc, *row, choice->Result, questName);
  } else {
    auto click = WaitForClick(handle);
    co_yield click;
  }
  // Hands the outcome to whoever runs the routine. The scope is still alive during this last
  // yield, so the dialogue closes only when the routine ends.
  auto result = Ref<DialogChoiceResult>::New(isCancelled ? "cancel" : "none");
  co_yield result;
}

static Ptr<IESClass> FindDialogExtend(Ptr<FieldObject> pc, const Str& name) {
  if (name.empty()) throw ArgumentError("The name is empty.", "dialogExName");
  const auto row = GetClass(TableNames::DialogExtend, name);
  // The player serves only for this log line and may be null.
  if (!row) Logger::Log::Error("GetBasicDialog", "DialogExtend not found class. {0} - {1}", name, pc ? pc->Name() : nullptr);
  return row;
}

Str GetBasicDialog(Ptr<FieldObject> pc, const Str& dialogExName) {
  const auto row = FindDialogExtend(pc, dialogExName);
  if (!row) return {};
  // The dialogues of the completed quest with the highest id.
  Seq<Str> dialogs = GetStringArray(*row, "PreQuestDialog");
  // Starts at 0 with the "PreQuestDialog" texts as the fallback. With quests 120 and 305
  // completed, the texts of 305 win in whatever order the dictionary lists them.
  int32_t lastQuest = 0;
  for (const auto& [quest, texts] : GetStringListDictionary(*row, "EndQuestDialog")) {
    if (!pc || !Scripting::QuestExtensions::IsCompletedQuest(*pc, quest)) continue;
    // The row exists, because an unknown quest never counts as completed.
    const int32_t id = GetClass(TableNames::Quest, quest)->ClassId();
    if (id > lastQuest) lastQuest = id, dialogs = texts;
  }
  // An empty list must not reach the random index below. It can also come from the winning quest,
  // whose texts replace the fallback even if there are none.
  if (dialogs.empty()) return "";
  return dialogs[static_cast<size_t>(Util::RAND::RangeInt(0, static_cast<int32_t>(dialogs.size())))];
}

Str GetClickMovie(Ptr<FieldObject> pc, const Str& dialogExName) {
  const auto row = FindDialogExtend(pc, dialogExName);
  return row ? row->GetStringOrDefault(PropNames::ClickMovie) : nullptr;
}

}  // namespace ScriptDialog

namespace ScriptMovie {

void MovieByName(FieldObject& pc, const Str& movieName, int32_t movieHandle, bool doNotSyncPos) {
  // The buff comes before the packet, so the player is already protected when the client begins
  // the movie.
  BeginPeace(pc);
  PKS_ZC_FIELDOBJECT_MOVIE packet;
  packet.MovieName = movieName;
  packet.MovieHandle = movieHandle;
  packet.DoNotSyncPos = doNotSyncPos;
  Send(pc, packet);
}

void ExitMovie(FieldObject& pc, int32_t movieHandle, const Str& movieClassName) {
  Scripting::BuffHelper::TryRemove(&pc, kWatchingMovie);
  PKS_ZC_EXITMOVIE packet;
  packet.moiveHandle = movieHandle;
  packet.movieClassName = movieClassName;
  Send(pc, packet);
}

Ref<ts::ITask> WaitForEndMovie(int32_t movieHandle) { return Ref<LatentWait>::New(movieHandle, Keep::Last); }

Routine<Ref<ts::ITask>> MovieTask(Ptr<FieldObject> pc, Str movieName, bool doNotSyncMoviePos) {
  // Nothing here ends the movie by name: the scope's destructor removes the buff and sends the
  // exit, after the end signal as well as when the routine is dropped early.
  MovieScope scope;
  auto end = WaitForEndMovie(scope.MovieStart(pc, movieName, doNotSyncMoviePos));
  co_yield end;
}

}  // namespace ScriptMovie

Ref<ts::ITask> ScriptVideo::VideoTask(FieldObject& pc, const Str& video) {
  PKS_ZC_VIDEO packet;
  packet.VideoName = video;
  // The wait must get this same handle, or the client's end signal would never match it. There is
  // no scope for videos and no exit packet.
  packet.VideoHandle = pc.GenerateDialogHandle();
  Send(pc, packet);
  return Ref<LatentWait>::New(packet.VideoHandle, Keep::Last);
}

}  // namespace ScriptLib
