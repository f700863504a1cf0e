// Continuations that wait for their place in the frame instead of running as soon as
// the promise settles: within the work of one map, or of the engine itself. Only a
// server that installs ParallelDBPostUpdater queues them; elsewhere they run at once.
#pragma once

#include "base/Promise.h"

namespace ZoneServerLib::Extensions::Vow::PromiseExtension {

// For the whole process; it can't be turned off.
void EnableQueues();
bool IsQueueing();
// Resolves when the map's queue runs, or the engine's for an empty code.
Promise<> WaitForTurn(const Str& channelCode);
// Each map's continuations in the order in which they came; then the engine's.
void RunFieldMapLevel();
void RunInlineLevel();

template <class T, class F>
Promise<> FieldMapLvThen(const Promise<T>& promise, const Str& channelCode, F continuation) {
  if (!IsQueueing()) return promise.Then(continuation);
  if constexpr (std::is_void_v<T>) {
    return promise.Then([channelCode] { return WaitForTurn(channelCode); }).Then(continuation);
  } else {
    return promise.Then([channelCode](const T& value) { return WaitForTurn(channelCode).Then([value] { return value; }); })
        .Then(continuation);
  }
}
template <class T, class F>
Promise<> InlineLvThen(const Promise<T>& promise, F continuation) {
  return FieldMapLvThen(promise, {}, continuation);
}

}  // namespace ZoneServerLib::Extensions::Vow::PromiseExtension
