/*
 * Turns each request into a small routine that the component runs: it first yields the wait, then
 * calls the callback or goes on with the given routine. The YieldThenCallback forms all come down
 * to one wait on a condition.
 */
#include "frontend/shell/CoroutineManager.h"

namespace {

using engine::Wait;

Routine<Wait> CallAfter(Wait wait, Func<void()> callback) {
  co_yield wait;
  if (callback) callback();
}

Routine<Wait> RunAfter(Wait wait, Routine<Wait> routine) {
  co_yield wait;
  // Every wait of the inner routine is handed on as the outer one's own, so whoever runs the outer
  // one need not know of the inner.
  while (routine.Next()) {
    Wait next = routine.Current();
    co_yield next;
  }
}

Routine<Wait> CallAfterAll(Func<bool()> onUpdate, Func<void()> callback) {
  Wait frame;
  while (onUpdate()) co_yield frame;
  if (callback) callback();
}

}  // namespace

void CoroutineManager::Then(const Wait& wait, Callback callback) { StartRoutine(CallAfter(wait, callback)); }
void CoroutineManager::Then(const Wait& wait, Routine<Wait> routine) {
  StartRoutine(RunAfter(wait, static_cast<Routine<Wait>&&>(routine)));
}
void CoroutineManager::UpdateThenCallback(Func<bool()> onUpdate, Callback callback) { StartRoutine(CallAfterAll(onUpdate, callback)); }
void CoroutineManager::YieldThenCallback(engine::RoutineHandle running, Callback callback) {
  YieldThenCallback([running] { return running.IsRunning(); }, callback);
}
void CoroutineManager::YieldThenCallback(Routine<Wait> routine, Callback callback) {
  YieldThenCallback(StartRoutine(static_cast<Routine<Wait>&&>(routine)), callback);
}
