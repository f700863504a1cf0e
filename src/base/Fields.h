// FIELDS(a, b, c) lists a record's members once, in their order on the wire.
// Packets (by position), web records, query strings and XML (by name) read the
// same list; see Reflect.h for what is made of it.
#pragma once

// A record's own members. FIELDS_OF adds them to those of its base record.
#define FIELDS(...)                \
  template <class V_>              \
  void fields(V_& v_) {            \
    v_(#__VA_ARGS__, __VA_ARGS__); \
  }

#define FIELDS_OF(Base, ...)       \
  template <class V_>              \
  void fields(V_& v_) {            \
    Base::fields(v_);              \
    v_(#__VA_ARGS__, __VA_ARGS__); \
  }

// A record without members of its own.
#define NO_FIELDS     \
  template <class V_> \
  void fields(V_&) {}

// One or two members that are functions: `int32_t Count() const`, and with it
// `void Count(int32_t)` if it can be set. What reads and writes by name takes them
// like the others; by position they are left out.
#define COMPUTED(Name, ...)                            \
  template <class V_>                                  \
  static void computed(V_& v_) {                       \
    COMPUTED_(Name) __VA_OPT__(COMPUTED_(__VA_ARGS__)) \
  }
#define COMPUTED_(Name)                                \
  v_(                                                  \
      #Name, [](const auto& r_) { return r_.Name(); }, \
      [](auto& r_, const auto& value_) requires requires { r_.Name(value_); } { r_.Name(value_); });

// The members' names in XML where they differ, in the order of FIELDS; see Xml.h.
#define XML_NAMES(...) static constexpr const char* xmlNames = #__VA_ARGS__;

namespace base {

// Marks a place in a record that is always nil: `Reserved Gap3;`
struct Reserved {
  friend bool operator==(Reserved, Reserved) { return true; }
};

}  // namespace base

using namespace base;
