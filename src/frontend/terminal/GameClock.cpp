#include "frontend/terminal/GameClock.h"

#include <atomic>
#include <utility>

#include "foundation/Util/Time.h"

namespace Terminal {

using Util::Time;

namespace {

std::atomic<double> elapsed;  // seconds; servers in this process read it on their own threads
int64_t startTicks;
double startApp, startBoot;

}  // namespace

GameClock::GameClock() {
  elapsed = 0;
  startTicks = DateTime::UtcNow().Ticks();
  startApp = Time::GetAppTime();
  startBoot = Time::GetBootTime();
  dateBefore_ = Clock::Replace([] { return startTicks + TimeSpan::FromSeconds(elapsed).Ticks(); });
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
