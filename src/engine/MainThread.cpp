#include "engine/MainThread.h"

#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "engine/Log.h"

namespace engine {
namespace {

std::mutex lock;
std::vector<Func<void()>> waiting;

}  // namespace

void RunOnMainThread(Func<void()> work) {
  const std::lock_guard hold(lock);
  waiting.push_back(static_cast<Func<void()>&&>(work));
}

// Outside the lock, for the work may wait for a thread that hands over more.
void RunWaitingWork() {
  std::vector<Func<void()>> work;
  {
    const std::lock_guard hold(lock);
    work = std::exchange(waiting, {});
  }
  for (const auto& each : work) {
    try {
      each();
    } catch (const std::exception& error) {
      Log::Error(std::string("Work that another thread has handed over: ") + error.what());
    }
  }
}

}  // namespace engine
