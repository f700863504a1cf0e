#include "frontend/terminal/GameClock.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include "foundation/Util/Time.h"

namespace Terminal {

using Util::Time;

namespace {

std::atomic<double> elapsed;  // seconds; servers in this process read it on their own threads
int64_t startTicks;
double startApp, startBoot;

int64_t Now() { return startTicks + TimeSpan::FromSeconds(elapsed).Ticks(); }

}  // namespace

GameClock::GameClock() {
  // Never before the end of the last one: what remembers a time would wait for it.
  startTicks = std::max(DateTime::UtcNow().Ticks(), Now());
  startApp = std::max(Time::GetAppTime(), startApp + elapsed);
  startBoot = std::max(Time::GetBootTime(), startBoot + elapsed);
  elapsed = 0;
  dateBefore_ = Clock::Replace(Now);
  appBefore_ = std::exchange(Time::AppTimeSource, [] { return startApp + elapsed; });
  bootBefore_ = std::exchange(Time::BootTimeSource, [] { return startBoot + elapsed; });
}

GameClock::~GameClock() {
  Clock::Replace(dateBefore_);
  Time::AppTimeSource = appBefore_;
  Time::BootTimeSource = bootBefore_;
}

void GameClock::Advance(double seconds) { elapsed = elapsed + seconds; }

}  // namespace Terminal
