/*
 * Holds promises in one queue per map and one for the engine, shared by the whole process, and
 * resolves them when the frame reaches that level.
 */
#include "zone/Engine/PromiseExtension.h"

#include <vector>

#include "base/OrderedMap.h"

namespace ZoneServerLib::Extensions::Vow::PromiseExtension {

namespace {

using Queue = std::vector<Promise<>>;

bool isQueueing = false;
Queue inlineLvThens;
OrderedMap<Str, Queue> fieldMapLvThens;

// Runs until the queue is empty, including continuations that are added meanwhile.
void Run(Queue& queue) {
  // Emptied before its promises resolve, because a continuation may add to the queue and would
  // otherwise invalidate the loop.
  while (!queue.empty())
    for (const Promise<>& turn : std::exchange(queue, {})) turn.Resolve();
}

}  // namespace

void EnableQueues() { isQueueing = true; }
bool IsQueueing() { return isQueueing; }

Promise<> WaitForTurn(const Str& channelCode) {
  Queue& queue = channelCode.empty() ? inlineLvThens : fieldMapLvThens[channelCode];
  return queue.emplace_back();
}

void RunInlineLevel() { Run(inlineLvThens); }

void RunFieldMapLevel() {
  // What a continuation queues for a map meanwhile lands in the fresh container and runs in the
  // next round.
  while (!fieldMapLvThens.empty())
    for (auto& [code, queue] : std::exchange(fieldMapLvThens, {})) Run(queue);
}

}  // namespace ZoneServerLib::Extensions::Vow::PromiseExtension
