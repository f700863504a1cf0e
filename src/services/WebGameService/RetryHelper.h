// Counts the retries of a sender's requests and spaces them out. The delays of one
// run count from its first wait: retries are due 1, 1, 2, 3, 5, 8 and 10 seconds
// after it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace WebGameService::Contracts {

class RetryHelper {
 public:
  void ResetRetry() noexcept { *this = {}; }
  // False when the retries are used up, or the route is never retried.
  bool TryRetry(std::string_view uri, std::string_view method);
  bool TryRetry() noexcept;
  // To be asked in every update: true while nothing may be sent.
  bool HasRetryDelay(double elapsedTime) noexcept;
  std::string ToString() const;

  // Until Init is called, every route is retried.
  static void Init();
  static bool AbortRetry(std::string_view uri, std::string_view method);
  // Records whose failure isn't shown to the player.
  static bool IsSilentlyIgnore(std::string_view request);

 private:
  int32_t retryCount_ = 0, retryDelayTime_ = 0;
  double passedTime_ = 0;
};

}  // namespace WebGameService::Contracts
