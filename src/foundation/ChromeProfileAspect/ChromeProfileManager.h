// An optional profiler: while it is on, it collects timed spans from any thread and writes
// them, once a minute, to a file that the Chrome browser's trace viewer opens.
//
//   void FieldMap::Update(double step) {
//     const ChromeProfileAspect::ChromeProfileAttribute profile("FieldMap", "Update");
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Str.h"

namespace ChromeProfileAspect {

namespace ChromeProfileManager {

extern bool enabled;  // see Enabled
// The folder for the files; the working folder if it is empty. Set it before switching on.
extern Str OutputPath;
// Set by the operator's console; the profiler doesn't use it.
extern int64_t SkipDuration;

// Off at first.
inline bool Enabled() noexcept { return __atomic_load_n(&enabled, __ATOMIC_RELAXED); }
inline void Enabled(bool value) noexcept { __atomic_store_n(&enabled, value, __ATOMIC_RELAXED); }

// The profiler's time, in microseconds.
int64_t ElapsedTick();
// Does nothing while the profiler is off.
void Collect(std::string_view name, int64_t start, int64_t end, std::string_view argName, std::string_view argValue);
void Collect(std::string_view type, std::string_view name, int64_t start, int64_t end, std::string_view argName, std::string_view argValue);

// Writes what was collected since the last file. False if that file was written last. A
// background thread calls it each minute from the first span on.
bool SaveToFile(std::string_view fileName);

}  // namespace ChromeProfileManager

// Collects the time from here to the end of the scope. The names must outlive it.
class [[nodiscard]] ChromeProfileAttribute {
 public:
  ChromeProfileAttribute(std::string_view type, std::string_view name) : type_(type), name_(name) {
    if (ChromeProfileManager::Enabled()) start_ = ChromeProfileManager::ElapsedTick();
  }
  ChromeProfileAttribute(const ChromeProfileAttribute&) = delete;
  ~ChromeProfileAttribute() {
    if (start_ >= 0) ChromeProfileManager::Collect(type_, name_, start_, ChromeProfileManager::ElapsedTick(), {}, {});
  }

 private:
  const std::string_view type_, name_;
  int64_t start_ = -1;
};

}  // namespace ChromeProfileAspect
