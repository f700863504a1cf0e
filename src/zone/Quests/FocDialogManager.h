// The dialogues, movies and videos that wait for a player, and are shown one after the other.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/TaskSchedulerLib/TaskScheduler.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocDialogManager : public FOComponent {
 public:
  FocDialogManager();
  ~FocDialogManager();

  // Does nothing if a waiting task has the same dialogues or the same movies.
  virtual void AddDialogMovie(std::string_view movieCategory = "default", const Str& video = {}, bool doNotSyncMoviePosition = false);
  virtual void AddDialogMovie(int32_t npcHandle, std::string_view dialogs, std::string_view movie, std::string_view video,
                              bool doNotSyncMoviePos, std::string_view questName, bool triggered, const Seq<int32_t>& skipQuests = {},
                              const Str& dialogExtend = {});
  void AddTask(std::string_view dialogs, std::string_view movie, const ts::Steps& steps);
  // Adds the quest's own dialogues, and the common question unless they end with one.
  void AddAskStartQuestDialog(const Str& dialogs, const Str& askStartQuestDialog, const Str& questName);

  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  struct DialogTask;

  bool HasDialogs(std::string_view dialogs) const;
  bool HasMovie(std::string_view movie) const;
  void Add(std::string_view dialogs, std::string_view movie, const ts::Steps& steps);
  void AddQuestDialog(const Str& dialogs, const Str& questName);

  std::vector<std::shared_ptr<DialogTask>> m_dialogTasks;
};

}  // namespace ZoneServerLib::Components::Basic
