// ENUM(E, T, A = 0, B, C = 5) declares an enumeration and keeps its members'
// names, in order and with aliases, from the one listing. It works at namespace
// and at class scope, and after `enum class E : T;` in a forward header.
#pragma once

namespace base {

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wnon-template-friend"
template <class E>
struct EnumOf {
  friend constexpr auto enumList(EnumOf<E>);
};
#pragma GCC diagnostic pop

template <class E, class List>
struct EnumReg {
  friend constexpr auto enumList(EnumOf<E>) { return List{}; }
};

}  // namespace base

// values<V_>() declares the listing as local variables of a recording type, so
// that the compiler itself works out aliases and expressions.
#define ENUM(E, T, ...)                                          \
  enum class E : T { __VA_ARGS__ };                              \
  struct E##_List {                                              \
    static constexpr const char* name() { return #E; }           \
    static constexpr const char* text() { return #__VA_ARGS__; } \
    template <class V_>                                          \
    static void values() {                                       \
      [[maybe_unused]] V_ __VA_ARGS__;                           \
    }                                                            \
  };                                                             \
  static_assert(sizeof(::base::EnumReg<E, E##_List>) == 1)

using namespace base;
