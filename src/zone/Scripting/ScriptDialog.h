// How scripts talk to a player: dialogues, movies and videos, and the tasks that wait
// for the player's answers.
//
//   static Routine<Ref<ts::ITask>> Talk(int32_t npcHandle, Ptr<FieldObject> pc) {
//     ScriptLib::DialogScope dialog;
//     const int32_t handle = dialog.DialogSelect(pc, npcHandle, "Smith_hello");
//     auto choice = ScriptDialog::WaitForChoice(handle);
//     co_yield choice;
//     if (choice->Result == "1") ...
//   }
//
// The routines run in the player's own task scheduler, which ends before the player does.
// Others who take part, such as the NPC, may leave meanwhile: look them up again by their handles.
#pragma once

#include "base/Dict.h"
#include "base/Event.h"
#include "base/Routine.h"
#include "foundation/TaskSchedulerLib/ITask.h"
#include "zone/Fwd.h"

namespace ScriptLib {

using ZoneServerLib::FieldObject;

// The player that a scope talks to; null once the player has left the world.
class Listener {
 public:
  Listener() = default;
  Listener(const Listener&) = delete;
  void Set(Ptr<FieldObject> pc);
  Ptr<FieldObject> Get() const { return pc_; }

 private:
  Ptr<FieldObject> pc_;
  Subscription disposed_;
};

// The open dialogue of a routine. Opening another one closes it, and so does the end of the scope.
class DialogScope {
 public:
  ~DialogScope();

  // Returns the handle that comes back with the answer. NullError if there is no such dialogue.
  int32_t DialogSelect(Ptr<FieldObject> pc, int32_t npcHandle, std::string_view dialogClassName, const Str& questName = {},
                       const Dict<Str, Str>& args = {});
  void ExitPrevDialog(Ptr<FieldObject> pc);

 private:
  Listener m_pc;
  int32_t m_dialogHandle = 0, m_dialogClassId = 0;
};

// The movie that a routine shows; ends with the scope at the latest.
class MovieScope {
 public:
  ~MovieScope();

  int32_t MovieStart(Ptr<FieldObject> pc, const Str& movieClassName, bool doNotSyncPos = false);
  void ExitMovie(Ptr<FieldObject> pc);

 private:
  Listener m_pc;
  int32_t m_movieHandle = 0;
  Str m_movieClassName;
  bool isShown_ = false;
};

namespace ScriptDialog {

int32_t DialogSelect(FieldObject& pc, int32_t dialogHandle, int32_t npcHandle, const Str& dialogName, const Str& questName,
                     const Dict<Str, Str>& args = {});
void ExitDialog(FieldObject& pc, int32_t dialogHandle, int32_t dialogClassId);

// Ends with any answer; the task has no Result.
Ref<ts::ITask> WaitForClick(int32_t dialogHandle);
// The first answer is the Result: a choice of the dialogue's row, "cancel" or "dialog_end".
Ref<ts::ITask> WaitForChoice(int32_t dialogHandle);

// Shows one dialogue and applies the player's choice to the quest. The last task has "cancel" or "none" as its Result;
// without such a dialogue there is no task at all.
Routine<Ref<ts::ITask>> DialogTask(int32_t senderHandle, Ptr<FieldObject> pc, Str dialogName, Str questName);

// An NPC's usual dialogue and movie, by the quests that the player has completed.
// Empty if there is none, null for a row that "DialogExtend" lacks. ArgumentError without a name.
Str GetBasicDialog(Ptr<FieldObject> pc, const Str& dialogExName);
Str GetClickMovie(Ptr<FieldObject> pc, const Str& dialogExName);

}  // namespace ScriptDialog

namespace ScriptMovie {

// While a player watches a movie, it can't be attacked.
void MovieByName(FieldObject& pc, const Str& movieName, int32_t movieHandle, bool doNotSyncPos);
void ExitMovie(FieldObject& pc, int32_t movieHandle, const Str& movieClassName);
Ref<ts::ITask> WaitForEndMovie(int32_t movieHandle);
Routine<Ref<ts::ITask>> MovieTask(Ptr<FieldObject> pc, Str movieName, bool doNotSyncMoviePos);

}  // namespace ScriptMovie

namespace ScriptVideo {

// Shows the video at once; the task waits for its end.
Ref<ts::ITask> VideoTask(FieldObject& pc, const Str& video);

}  // namespace ScriptVideo
}  // namespace ScriptLib
