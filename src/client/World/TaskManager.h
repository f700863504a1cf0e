// The dialogues, movies, videos and the offer to resurrect that the zone sends: they are shown one after the other, and
// the zone hears of each that has ended.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace ClientLib {

class Client;

ENUM(TaskType, int32_t, Dialog, Movie, video, Resurrect);
// Queued, shown, ended.
ENUM(TaskState, int32_t, None, Process, Finish);

struct ITaskData : Counted {
  const TaskType type;
  const int32_t handle;  // the zone's; 0 for a dialogue that the zone doesn't know of
  const Str name;
  TaskState state{};

  void Process() { state = TaskState::Process; }
  void Finish();

 protected:
  ITaskData(TaskType t, int32_t h, const Str& n) : type(t), handle(h), name(n) {}
  ~ITaskData() = default;
};

struct DialogTaskData final : ITaskData {
  const Str questName;
  const int32_t npcHandle;
  const OrderedMap<Str, Str> args;

  DialogTaskData(int32_t handle, const Str& name, const Str& quest, int32_t npc, const OrderedMap<Str, Str>& arguments)
      : ITaskData(TaskType::Dialog, handle, name), questName(quest), npcHandle(npc), args(arguments) {}
};

struct MovieTaskData final : ITaskData {
  const bool doNotSyncPos;  // after the movie

  MovieTaskData(int32_t handle, const Str& name, bool notSync) : ITaskData(TaskType::Movie, handle, name), doNotSyncPos(notSync) {}
};

struct VideoTaskData final : ITaskData {
  VideoTaskData(int32_t handle, const Str& name) : ITaskData(TaskType::video, handle, name) {}
};

struct ResurrectTaskData final : ITaskData {
  explicit ResurrectTaskData(int32_t handle) : ITaskData(TaskType::Resurrect, handle, "Resurrect") {}
};

class TaskManager {
 public:
  bool Any() const { return !tasks_.empty(); }
  Ref<ITaskData> First() const { return Any() ? tasks_.front() : nullptr; }
  bool IsFirstProcess() const { return Any() && First()->state == TaskState::Process; }
  bool IsFirstDialogProcess() const { return IsFirstProcess() && First()->type == TaskType::Dialog; }
  // Null, with a line in the log, if there is none.
  Ref<ITaskData> GetTask(TaskType type) const;
  Ref<ITaskData> GetTask(TaskType type, int32_t handle, TaskState state) const;
  Str GetTaskString() const;
  const std::vector<Ref<ITaskData>>& Tasks() const { return tasks_; }

  void Add(const Ref<ITaskData>& task) { tasks_.push_back(task); }
  void AddDialog(int32_t handle, const Str& name, const Str& questName, int32_t npcHandle, const OrderedMap<Str, Str>& args);
  void AddMovie(int32_t handle, const Str& name, bool doNotSyncPos);
  void AddVideo(int32_t handle, const Str& name);
  // Unless the same offer is queued.
  void AddResurrect(int32_t handle);

  // End the dialogue, movie, video or offer that is shown.
  void ExitDialog(int32_t handle, const Str& name);
  // The zone ends the dialogue.
  void ExitDialogForced(int32_t handle);
  void ExitMovie(int32_t handle, const Str& name);
  void ExitVideo(int32_t handle, const Str& name);
  void ExitResurrect();

  void RemoveFinishTask();
  void Clear() { tasks_.clear(); }

 private:
  std::vector<Ref<ITaskData>> tasks_;
};

// In each frame: reports ended ones to the zone, and drops them.
void UpdateDialog(Client& client);

}  // namespace ClientLib
