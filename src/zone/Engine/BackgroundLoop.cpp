/*
 * Calls the step, sleeps for the seconds it returned, and repeats. A stop request reaches a
 * running step through its token and cuts a sleep short.
 */
#include "zone/Engine/BackgroundLoop.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace ZoneServerLib {

void BackgroundLoop::Start(Func<double(const std::stop_token&)> step) {
  thread_ = std::jthread([step = std::move(step)](const std::stop_token& stop) {
    std::mutex mutex;
    std::condition_variable_any wake;
    std::unique_lock lock(mutex);
    while (!stop.stop_requested()) wake.wait_for(lock, stop, std::chrono::duration<double>(step(stop)), [] { return false; });
  });
}

}  // namespace ZoneServerLib
