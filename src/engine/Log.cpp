#include "engine/Log.h"

#include <execinfo.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <string>

namespace engine::Log {
namespace {

std::mutex lock;
Func<void(Severity, std::string_view)> sink;
std::atomic<bool> traced[3];

std::string Calls() {
  void* frames[64];
  const int count = backtrace(frames, 64);
  char** names = backtrace_symbols(frames, count);
  std::string text;
  for (int i = 2; names && i < count; ++i) text += std::string("\n  ") + names[i];
  std::free(names);
  return text;
}

}  // namespace

void Write(Severity severity, std::string_view text) {
  const std::string line = std::string(text) + (traced[static_cast<int>(severity)] ? Calls() : "");
  std::lock_guard guard(lock);
  if (sink) {
    sink(severity, line);
  } else {
    std::fprintf(stderr, "%s\n", line.c_str());
  }
}

void StackTrace(Severity severity, bool enable) { traced[static_cast<int>(severity)] = enable; }

void Sink(Func<void(Severity, std::string_view)> value) {
  std::lock_guard guard(lock);
  sink = static_cast<Func<void(Severity, std::string_view)>&&>(value);
}

}  // namespace engine::Log
