/*
 * Actions wait in one of two queues, chosen by whether the caller is on the thread that
 * constructed the object, and one lock guards both. Update empties the owner's queue first, then
 * the other.
 */
#include "foundation/Util/PostUpdateActionHelper.h"

#include <iterator>
#include <mutex>
#include <thread>
#include <vector>

namespace Util {

struct PostUpdateActionHelper::Queues {
  using Actions = std::vector<Func<void()>>;

  const std::thread::id owner = std::this_thread::get_id();
  std::mutex lock;
  Actions own, ofOthers;

  void Run(Actions& queue) {
    // The actions are moved out so that they run without the lock: one that calls AddPostUpdate
    // would otherwise block on a mutex its own thread holds.
    Actions actions;
    {
      const std::lock_guard guard(lock);
      actions.swap(queue);
    }
    auto next = actions.begin();
    try {
      while (next != actions.end()) (*next++)();
    } catch (...) {
      const std::lock_guard guard(lock);
      // The iterator has already passed the failing action, so only those behind it return, ahead
      // of any queued meanwhile. If B of A, B, C throws, C is next. The exception also leaves
      // Update, so after a failure in the first queue the second waits for the next call.
      queue.insert(queue.begin(), std::make_move_iterator(next), std::make_move_iterator(actions.end()));
      throw;
    }
  }
};

PostUpdateActionHelper::PostUpdateActionHelper() : queues_(new Queues) {}
PostUpdateActionHelper::~PostUpdateActionHelper() { delete queues_; }

void PostUpdateActionHelper::AddPostUpdate(Func<void()> action) {
  const std::lock_guard guard(queues_->lock);
  (std::this_thread::get_id() == queues_->owner ? queues_->own : queues_->ofOthers).push_back(std::move(action));
}

void PostUpdateActionHelper::Update() {
  queues_->Run(queues_->own);
  queues_->Run(queues_->ofOthers);
}

}  // namespace Util
