// Measures a connection's latency, one way, from when pings leave and their replies come.
#pragma once

#include <deque>

namespace Util {

class Ping {
 public:
  // In seconds; the average is of the last five.
  double LastPing = 0, AveragePing = 0;

  // A ping leaves now.
  void Generate();
  // The reply to the oldest open ping is here.
  void Receive();
  // Whether the oldest open ping is without a reply for more than 5 seconds.
  bool Timeout() const;
  void Reset() { *this = Ping(); }

 private:
  std::deque<double> sent_, latencies_;
};

}  // namespace Util
