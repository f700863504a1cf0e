/*
 * Notes return addresses when constructed and looks up their source lines only in Line, which
 * walks from the innermost frame outwards until a .cpp file that isn't skipped is found.
 */
#include "base/Calls.h"

#include <backtrace.h>
#include <execinfo.h>

namespace base {

Calls::Calls() noexcept : count_(backtrace(returns_, kMost)) {}

std::string Calls::Line(std::initializer_list<std::string_view> passed) const {
  struct Search {
    std::initializer_list<std::string_view> Passed;
    std::string Header, Line;
  } search{passed, "", ""};
  // Functions that were inlined come first, then those around them.
  const auto take = [](void* to, uintptr_t, const char* file, int line, const char*) -> int {
    Search& s = *static_cast<Search*>(to);
    std::string_view name = file ? file : "";
    // "../../src/zone/A.cpp" becomes "src/zone/A.cpp".
    if (const size_t up = name.rfind("../"); up != name.npos) name.remove_prefix(up + 3);  // from the build's folder
    constexpr std::string_view kSanitizers = "src/libsanitizer/";
    if (name.empty() || name.starts_with("/usr/") || name.starts_with(kSanitizers) || name.find("src/base/") != name.npos) return 0;
    for (const std::string_view each : s.Passed)
      if (name.starts_with(each)) return 0;
    const std::string place = std::string(name) + ':' + std::to_string(line);
    // Returning 0 goes on to the next function, so a header further out replaces this one until a
    // .cpp file ends the search.
    if (!name.ends_with(".cpp")) return s.Header = ", in " + place, 0;
    s.Line = place + s.Header;
    return 1;
  };
  constexpr auto ignore = [](void*, const char*, int) {};
  static backtrace_state* const lines = backtrace_create_state(nullptr, true, ignore, nullptr);
  // A return address lies behind its call and may belong to the next line, hence the minus 1.
  for (int i = 0; lines && i < count_ && search.Line.empty(); ++i)
    backtrace_pcinfo(lines, reinterpret_cast<uintptr_t>(returns_[i]) - 1, take, ignore, &search);
  return search.Line;
}

}  // namespace base
