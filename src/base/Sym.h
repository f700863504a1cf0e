// An interned name: equal texts are one entry, so names compare by pointer and
// are hashed once. Declare constants once (`inline const Sym HP{"HP"};`); text
// from outside goes through Find, which never adds to the table.
#pragma once

#include "base/Str.h"

namespace base {

class Sym {
 public:
  constexpr Sym() noexcept = default;
  explicit Sym(std::string_view text);
  // The name of that text if it is known, else the null name.
  static Sym Find(std::string_view text) noexcept;
  // How many names there are; Index() is below it.
  static uint32_t Count() noexcept;

  explicit operator bool() const noexcept { return entry_; }
  std::string_view view() const noexcept { return entry_ ? entry_->text.view() : std::string_view(); }
  operator std::string_view() const noexcept { return view(); }
  // The text as a counted one, without a copy. Any thread may take it.
  const Str& Text() const noexcept { return entry_ ? entry_->text : kNoText; }
  uint32_t Hash() const noexcept { return entry_ ? entry_->hash : 0; }
  uint32_t Index() const noexcept { return entry_ ? entry_->index : ~0u; }

  friend bool operator==(Sym a, Sym b) noexcept { return a.entry_ == b.entry_; }

  struct Entry {
    Str text;
    uint32_t hash, index;
  };

 private:
  static const Str kNoText;
  const Entry* entry_ = nullptr;
};

}  // namespace base

template <>
struct std::hash<base::Sym> {
  size_t operator()(base::Sym name) const noexcept { return name.Hash(); }
};
