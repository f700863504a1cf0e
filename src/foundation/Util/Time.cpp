#include "foundation/Util/Time.h"

#include <chrono>

namespace Util {

double (*Time::AppTimeSource)() = nullptr;

TimeSpan Time::Update() {
  const DateTime before = last_;
  Init();
  return last_ - before;
}

double Time::GetAppTime() {
  if (AppTimeSource) return AppTimeSource();
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace Util
