// A member that notes whether it was changed since its record was made. It reads
// like its value; `->` reaches into an optional one.
#pragma once

#include <optional>

#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Range.h"

namespace ZoneServerLib::Contracts {

template <class T>
class Tracked {
 public:
  Tracked() = default;
  // A copy starts out as a change to the default value, like any other value.
  Tracked(const Tracked& other) { *this = other.value_; }
  Tracked& operator=(const Tracked& other) { return *this = other.value_; }
  Tracked& operator=(const T& value) {
    if (!Differs(value, value_)) return *this;
    value_ = value;
    change_ = Change::Made;
    return *this;
  }

  const T& Value() const noexcept { return value_; }
  operator const T&() const noexcept { return value_; }
  const T* operator->() const noexcept { return &value_; }

  bool IsChanged() const noexcept { return change_ == Change::Made; }
  bool WasEverChanged() const noexcept { return change_ != Change::None; }
  void ForgetChange() noexcept {
    if (WasEverChanged()) change_ = Change::Forgotten;
  }

 private:
  enum class Change : uint8_t { None, Forgotten, Made };

  template <class V>
  static bool Differs(const V& a, const V& b) {
    return a != b;
  }
  static bool Differs(const Str& a, const Str& b) { return a.IsNull() != b.IsNull() || !(a == b); }
  // Setting a range counts as a change in any case, and so does setting another list with the same items.
  static bool Differs(const Util::Range<double>&, const Util::Range<double>&) { return true; }
  template <class V>
  static bool Differs(const Seq<V>& a, const Seq<V>& b) {
    return a.IsNull() != b.IsNull() || a.data() != b.data();
  }

  T value_{};
  Change change_ = Change::None;
};

}  // namespace ZoneServerLib::Contracts
