// Composite formats that come from data at run time: "{0}", "{0,5:00.00}",
// "{1:n0}". "{{" and "}}" stand for the braces themselves.
//
// Whole numbers and reals take G, D, E, F, N, P, R and X with a precision ("F2",
// "n0", "X8") and custom patterns ("0.0#####", "#,###", "0%", "plus;minus;zero").
// Both round halves away from zero, from the 15 digits (7 for a float) that G15
// writes: 2.675 as "0.00" is 2.68.
#pragma once

#include <string>

#include "base/EnumInfo.h"

namespace base {

// A type of its own kind is written by a function beside it, which gets what
// stands behind the colon (empty if there is nothing).
template <class T>
concept HasAppendText = requires(std::string& out, const T& value, std::string_view spec) {
  AppendText(out, value, spec);
};

// One argument, good for the call that it was made for.
class FormatArg {
 public:
  template <class T>
  FormatArg(const T& value) noexcept {
    if constexpr (std::is_same_v<T, bool>) {
      Set(value ? "True" : "False");
    } else if constexpr (std::is_same_v<T, char>) {
      Set({&value, 1});
    } else if constexpr (std::is_integral_v<T>) {
      kind_ = std::is_signed_v<T> ? Kind::Signed : Kind::Unsigned;
      bytes_ = sizeof(T);
      number_ = static_cast<uint64_t>(value);
    } else if constexpr (std::is_floating_point_v<T>) {
      kind_ = std::is_same_v<T, float> ? Kind::Float : Kind::Double;
      real_ = value;
    } else if constexpr (HasAppendText<T>) {
      kind_ = Kind::Other;
      other_ = {&value,
                [](std::string& out, const void* object, std::string_view spec) { AppendText(out, *static_cast<const T*>(object), spec); }};
    } else if constexpr (std::is_enum_v<T>) {
      kind_ = std::is_signed_v<std::underlying_type_t<T>> ? Kind::Signed : Kind::Unsigned;
      bytes_ = sizeof(T);
      number_ = static_cast<uint64_t>(value);
      if constexpr (NamedEnum<T>) names_ = EnumInfoOf<T>;
    } else if constexpr (std::is_same_v<T, std::nullptr_t>) {
      Set({});
    } else if constexpr (std::is_convertible_v<const T&, const char*>) {
      const char* text = value;
      Set(text ? std::string_view(text) : std::string_view());
    } else {
      Set(value);
    }
  }

  void AppendTo(std::string& out, std::string_view spec) const;

 private:
  enum class Kind : uint8_t { Text, Signed, Unsigned, Float, Double, Other };
  struct Other {
    const void* object;
    void (*append)(std::string& out, const void* object, std::string_view spec);
  };

  void Set(std::string_view text) noexcept {
    kind_ = Kind::Text;
    text_ = text;
  }

  Kind kind_;
  uint8_t bytes_ = 0;  // of a whole number's type, for X
  union {
    std::string_view text_;
    uint64_t number_;
    double real_;
    Other other_;
  };
  const EnumInfo& (*names_)() = nullptr;
};

// FormatError if the format is malformed or asks for more than there is. With no
// arguments it is the text itself, braces and all: finished lines come here too.
std::string FormatV(std::string_view format, const FormatArg* args, size_t count);

inline std::string Format(std::string_view text) { return std::string(text); }
template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  const FormatArg list[] = {args...};
  return FormatV(format, list, sizeof...(args));
}

}  // namespace base
