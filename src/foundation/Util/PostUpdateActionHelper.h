// Brings work from any thread to the one that made this object: what is queued in a frame
// runs in its Update.
#pragma once

#include "base/Func.h"

namespace Util {

class PostUpdateActionHelper {
 public:
  PostUpdateActionHelper();
  PostUpdateActionHelper(const PostUpdateActionHelper&) = delete;
  ~PostUpdateActionHelper();

  void AddPostUpdate(Func<void()> action);
  // Runs the thread's own actions, then those of others. Actions that they queue run in the next
  // Update. A failing action ends it and is dropped; those behind it stay queued.
  void Update();

 private:
  struct Queues;
  Queues* const queues_;
};

}  // namespace Util
