// The calls that have led to a place in the code. They cost little to note; their lines are looked up for who reads the log.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace base {

class Calls {
 public:
  Calls() noexcept;
  // The innermost line of a source file outside this layer and what `passed` begins, and that of a header which it came through:
  // "src/client/Quests/Finder.cpp:12, in src/engine/Ui/Layout.h:49". Empty if the program doesn't know its lines.
  std::string Line(std::initializer_list<std::string_view> passed = {}) const;

 private:
  static constexpr int kMost = 16;
  void* returns_[kMost];
  int count_;
};

}  // namespace base
