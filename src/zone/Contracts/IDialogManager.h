// Dialogues and movies that wait for a player.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/TaskSchedulerLib/TaskScheduler.h"

namespace ZoneServerLib::Contracts {

// Queues scenes and scripted steps through methods that do nothing unless overridden, so a call
// that the implementing class doesn't handle is dropped silently.
class IDialogManager {
 public:
  // Defaults are taken from the caller's static type, so an override must repeat the same ones.
  virtual void AddDialogMovie(std::string_view movieCategory = "default", const Str& video = {}, bool doNotSyncMoviePosition = false) {}
  virtual void AddDialogMovie(int32_t npcHandle, std::string_view dialogs, std::string_view movie, std::string_view video,
                              bool doNotSyncMoviePos, std::string_view questName, bool triggered, const Seq<int32_t>& skipQuests = {},
                              const Str& dialogExtend = {}) {}
  virtual void AddTask(std::string_view dialogs, std::string_view movie, const ts::Steps& steps) {}

 protected:
  // Protected and not virtual, so outside code can't delete a manager through this interface.
  ~IDialogManager() = default;
};

}  // namespace ZoneServerLib::Contracts
