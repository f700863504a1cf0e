// Text that can be absent: an immutable, counted piece of UTF-8 in one pointer.
// Reading an absent text gives the empty one; IsNull() tells the two apart.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

namespace base {

class Str {
 public:
  constexpr Str() noexcept = default;
  constexpr Str(std::nullptr_t) noexcept {}
  Str(std::string_view text) : rep_(Make(text)) {}
  Str(const char* text) : rep_(text ? Make(text) : nullptr) {}
  // std::string and its like, without including <string> here.
  template <class S>
  requires requires(const S& s) {
    s.c_str();
    s.length();
    s.capacity();
  }
  Str(const S& text) : rep_(Make({text.data(), text.size()})) {}

  Str(const Str& other) noexcept : rep_(other.rep_) { Retain(); }
  Str(Str&& other) noexcept : rep_(other.rep_) { other.rep_ = nullptr; }
  Str& operator=(Str other) noexcept {
    Rep* rep = rep_;
    rep_ = other.rep_;
    other.rep_ = rep;
    return *this;
  }
  ~Str() { Release(); }
  // A text that is never freed: any thread may copy it.
  static Str Immortal(std::string_view text) {
    Str kept(text);
    kept.rep_->refs = kImmortal;
    return kept;
  }

  bool IsNull() const noexcept { return !rep_; }
  bool empty() const noexcept { return size() == 0; }
  size_t size() const noexcept { return rep_ ? rep_->size : 0; }
  const char* data() const noexcept { return rep_ ? rep_->text() : ""; }
  const char* c_str() const noexcept { return data(); }
  std::string_view view() const noexcept { return {data(), size()}; }
  operator std::string_view() const noexcept { return view(); }
  const char* begin() const noexcept { return data(); }
  const char* end() const noexcept { return data() + size(); }

  // Compares bytes; an absent text equals the empty one.
  template <class T>
  requires std::is_convertible_v<const T&, std::string_view>
  friend bool operator==(const Str& a, const T& b) noexcept { return a.view() == std::string_view(b); }
  friend auto operator<=>(const Str& a, const Str& b) noexcept { return a.view() <=> b.view(); }

 private:
  // The characters and a closing zero follow the header in the same block.
  // The count is plain: a text belongs to one thread at a time. The shared
  // empty text is immortal and so may be copied anywhere.
  struct Rep {
    uint32_t refs, size;
    char* text() noexcept { return reinterpret_cast<char*>(this + 1); }
  };
  static constexpr uint32_t kImmortal = ~0u;

  static Rep* Make(std::string_view text);
  static void Free(Rep* rep) noexcept;
  void Retain() const noexcept {
    if (rep_ && rep_->refs != kImmortal) ++rep_->refs;
  }
  void Release() noexcept {
    if (rep_ && rep_->refs != kImmortal && --rep_->refs == 0) Free(rep_);
  }

  Rep* rep_ = nullptr;
};

}  // namespace base

template <>
struct std::hash<base::Str> {
  size_t operator()(const base::Str& text) const noexcept { return std::hash<std::string_view>()(text.view()); }
};

using namespace base;
