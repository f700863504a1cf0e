/*
 * Decides whether a request gets another try and how long the sender waits first. TryRetry takes
 * the next delay from a fixed table, and HasRetryDelay adds up the update times until that delay
 * has passed. Count, delay and passed time last until ResetRetry.
 */
#include "services/WebGameService/RetryHelper.h"

#include <algorithm>
#include <iterator>

#include "base/Format.h"
#include "services/WebGameService/Partners.h"

namespace WebGameService::Contracts {
namespace {

constexpr int32_t kTimeouts[] = {1, 1, 2, 3, 5, 8, 10};
bool initialized = false;

}  // namespace

bool RetryHelper::TryRetry(std::string_view uri, std::string_view method) {
  // The route is checked only before the first retry; after that, only the table's length ends the
  // run.
  return !(retryCount_ == 0 && AbortRetry(uri, method)) && TryRetry();
}

bool RetryHelper::TryRetry() noexcept {
  if (retryCount_ >= std::ssize(kTimeouts)) return false;
  retryDelayTime_ = kTimeouts[retryCount_++];
  return true;
}

bool RetryHelper::HasRetryDelay(double elapsedTime) noexcept {
  if (!(elapsedTime > 0) || retryDelayTime_ <= 0) return false;
  // The sum isn't cleared between retries: once a 2 s delay has passed, the next one of 3 s lasts
  // only about 1 s more.
  passedTime_ += elapsedTime;
  return passedTime_ < retryDelayTime_;
}

std::string RetryHelper::ToString() const { return Format("RetryHelper({0})", retryCount_); }

void RetryHelper::Init() { initialized = true; }

bool RetryHelper::AbortRetry(std::string_view uri, std::string_view method) {
  // The comparison is case-sensitive, so the method has to come as "put", although Route.Method
  // holds "PUT".
  return initialized && method == "put" && (uri == UpdateFellowExp::Route.Url || uri == UpdateFellowStamina::Route.Url);
}

bool RetryHelper::IsSilentlyIgnore(std::string_view request) {
  constexpr std::string_view kRecords[] = {"QueryAFK",
                                           "UpdateFellowExp",
                                           "UpdateFellowStamina",
                                           "QueryUpdateCharacterHpMp",
                                           "QueryUpdateCharacterLocation",
                                           "QueryUpdateCharacterExp",
                                           "QueryUpdateCharacterJobProps"};
  return std::ranges::find(kRecords, request) != std::end(kRecords);
}

}  // namespace WebGameService::Contracts
