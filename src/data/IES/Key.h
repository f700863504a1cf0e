// The name of a property or table as an argument: a Sym, or any text. A text is
// looked up among the known names but never added to them; what nobody ever
// named can't be in a table. Hot code passes constants: `inline const Sym HP{"HP"};`
#pragma once

#include "base/Sym.h"

namespace IES {

class Key {
 public:
  constexpr Key(Sym name) noexcept : name_(name), size_(kKnown) {}
  Key(std::string_view text) noexcept : name_(Sym::Find(text)), size_(kKnown) {
    if (!name_) text_ = text.data(), size_ = text.size();
  }
  // An absent text stays absent.
  Key(const char* text) noexcept : Key(text ? Key(std::string_view(text)) : Key(Sym())) {}
  Key(const Str& text) noexcept : Key(text.IsNull() ? Key(Sym()) : Key(text.view())) {}
  template <class S>
  requires requires(const S& s) { s.c_str(), s.capacity(); }
  Key(const S& text) noexcept : Key(std::string_view(text)) {}

  // The null name if nobody knows the text.
  Sym Name() const noexcept { return size_ == kKnown ? name_ : Sym(); }
  std::string_view Text() const noexcept { return size_ == kKnown ? name_.view() : std::string_view(text_, size_); }
  bool IsNull() const noexcept { return size_ == kKnown && !name_; }
  bool IsNullOrEmpty() const noexcept { return Text().empty(); }
  // To add something under the name.
  Sym Intern() const { return size_ == kKnown ? name_ : Sym(Text()); }

 private:
  static constexpr size_t kKnown = ~size_t{0};
  union {
    Sym name_;
    const char* text_;
  };
  size_t size_;
};

}  // namespace IES
