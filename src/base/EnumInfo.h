// The names of an enumeration that was declared with ENUM. A value without a
// name prints as its number.
#pragma once

#include <type_traits>
#include <vector>

#include "base/Enum.h"
#include "base/Str.h"

namespace base {

class EnumInfo {
 public:
  struct Member {
    Str Name;
    int64_t Value;
  };

  const Str& Name() const noexcept { return name_; }
  // In the order of declaration, aliases included.
  const std::vector<Member>& Members() const noexcept { return members_; }
  // The first member of that value or name, or null.
  const Member* Find(int64_t value) const noexcept;
  const Member* Find(std::string_view name, bool ignoreCase = false) const noexcept;
  // The member's name, or the number.
  Str Text(int64_t value) const;
  // A member's name or a number, white space around it allowed.
  bool TryParse(std::string_view text, int64_t& value, bool ignoreCase = false) const noexcept;

  // `declare` makes an EnumSlot for each enumerator of the listing.
  EnumInfo(const char* name, const char* listing, void (*declare)());

 private:
  Str name_;
  std::vector<Member> members_;
  std::vector<uint32_t> byValue_, byName_;  // places in members_, sorted
};

// Stands in for each enumerator while ENUM's listing is run as declarations.
struct EnumSlot {
  int64_t value;

  EnumSlot() noexcept;  // one more than the enumerator before
  EnumSlot(int64_t value) noexcept;
  template <class N>
  requires(std::is_arithmetic_v<N> || std::is_enum_v<N>) EnumSlot(N n)
  noexcept : EnumSlot(static_cast<int64_t>(n)) {}
  EnumSlot(const EnumSlot& other) noexcept : EnumSlot(other.value) {}
  operator int64_t() const noexcept { return value; }
};

template <class E>
const EnumInfo& EnumInfoOf() {
  using List = decltype(enumList(EnumOf<E>()));
  static const EnumInfo& info = *new EnumInfo(List::name(), List::text(), List::template values<EnumSlot>);
  return info;
}

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires {
  enumList(EnumOf<E>());
};

template <class E>
Str EnumName(E value) {
  return EnumInfoOf<E>().Text(static_cast<int64_t>(value));
}

template <class E>
bool TryParseEnum(std::string_view text, E& value, bool ignoreCase = false) {
  int64_t number;
  if (!EnumInfoOf<E>().TryParse(text, number, ignoreCase)) return false;
  value = static_cast<E>(number);
  return true;
}

}  // namespace base
