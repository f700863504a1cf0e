/*
 * Replies carry no number here, so they are matched to pings by order alone: each takes the oldest
 * send time from the queue, and half the time since then counts as the latency. A ping sent at
 * 10.0 and answered at 10.2 gives 0.1. A reply with no open ping is ignored.
 */
#include "foundation/Util/Ping.h"

#include <numeric>

#include "foundation/Util/Time.h"

namespace Util {

void Ping::Generate() { sent_.push_back(Time::GetAppTime()); }

void Ping::Receive() {
  if (sent_.empty()) return;
  LastPing = (Time::GetAppTime() - sent_.front()) * 0.5;
  sent_.pop_front();
  latencies_.push_back(LastPing);
  if (latencies_.size() > 5) latencies_.pop_front();
  AveragePing = std::accumulate(latencies_.begin(), latencies_.end(), 0.0) / static_cast<double>(latencies_.size());
}

bool Ping::Timeout() const { return !sent_.empty() && Time::GetAppTime() - sent_.front() > 5; }

}  // namespace Util
