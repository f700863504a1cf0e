// One value of a row or a live object, in 16 bytes: a number, a text, a boolean,
// or a counted block with a vector, range, list, tuple or map. A property is
// replaced, never changed, and belongs to one thread at a time.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Seq.h"
#include "foundation/Util/Range.h"
#include "foundation/Util/Vec3.h"

namespace base {
class DateTime;
}
namespace Util {
template <class A, class B, class C>
struct Triple;
}

namespace IES {

ENUM(ValueType, uint8_t, Invalid, Number, String, Boolean, IntRange, DoubleRange, Vector2, Vector3, StringTuple, StringStringPair,
     StringArray, IntArray, DoubleArray, Vector2Array, Vector3Array, IntRangeArray, DoubleRangeArray, StringTupleArray,
     StringBoolTupleArray, StringDictionary, StringBoolDictionary, StringDoublePairDictionary, StringIntDictionary, StringListDictionary,
     StringDoubleDictionary);

using IntRange = Util::Range<int32_t>;
using DoubleRange = Util::Range<double>;
using StringPair = std::pair<Str, Str>;
using StringTuple = Util::Triple<Str, Str, Str>;
using StringBoolTuple = Util::Triple<Str, Str, bool>;
using StringDictionary = Dict<Str, Str>;
using StringBoolDictionary = Dict<Str, bool>;
using StringDoublePairDictionary = Dict<Str, std::pair<Str, double>>;
using StringIntDictionary = Dict<Str, int32_t>;
using StringListDictionary = Dict<Str, Seq<Str>>;
using StringDoubleDictionary = Dict<Str, double>;

// The types of properties besides numbers, texts and booleans.
#define IES_HELD_TYPES(X)                                   \
  X(IntRange, IntRange)                                     \
  X(DoubleRange, DoubleRange)                               \
  X(Util::Vec2, Vector2)                                    \
  X(Util::Vec3, Vector3)                                    \
  X(StringTuple, StringTuple)                               \
  X(StringPair, StringStringPair)                           \
  X(Seq<Str>, StringArray)                                  \
  X(Seq<int32_t>, IntArray)                                 \
  X(Seq<double>, DoubleArray)                               \
  X(Seq<Util::Vec2>, Vector2Array)                          \
  X(Seq<Util::Vec3>, Vector3Array)                          \
  X(Seq<IntRange>, IntRangeArray)                           \
  X(Seq<DoubleRange>, DoubleRangeArray)                     \
  X(Seq<StringTuple>, StringTupleArray)                     \
  X(Seq<StringBoolTuple>, StringBoolTupleArray)             \
  X(StringDictionary, StringDictionary)                     \
  X(StringBoolDictionary, StringBoolDictionary)             \
  X(StringDoublePairDictionary, StringDoublePairDictionary) \
  X(StringIntDictionary, StringIntDictionary)               \
  X(StringListDictionary, StringListDictionary)             \
  X(StringDoubleDictionary, StringDoubleDictionary)

template <class T>
inline constexpr ValueType kTypeOf = ValueType::Invalid;
#define IES_TYPE(T, Kind) \
  template <>             \
  inline constexpr ValueType kTypeOf<T> = ValueType::Kind;
IES_HELD_TYPES(IES_TYPE)
#undef IES_TYPE

class IESProperty {
 public:
  constexpr IESProperty() noexcept : bits_(0) {}
  static const IESProperty Empty;

  // A text that reads as a number as a whole becomes one: "1,2" is 12, "007" is 7.
  // ArgumentNullError if it is absent.
  IESProperty(std::string_view rawValue);
  IESProperty(const char* rawValue);
  IESProperty(const Str& rawValue);
  // std::string and its like.
  template <class S>
  requires requires(const S& s) { s.c_str(), s.capacity(); }
  IESProperty(const S& rawValue) : IESProperty(std::string_view(rawValue)) {}
  template <class N>
  requires std::is_arithmetic_v<N> IESProperty(N value)
  noexcept {
    if constexpr (std::is_same_v<N, bool>) {
      type_ = ValueType::Boolean;
      bits_ = value;
    } else if constexpr (std::is_floating_point_v<N> || sizeof(N) < 4 || std::is_same_v<N, int32_t>) {
      type_ = ValueType::Number;
      real_ = value;
    } else {
      type_ = ValueType::Number;
      isLong_ = true;
      long_ = static_cast<int64_t>(value);
    }
  }
  // Its whole seconds, see DateTimeConverter.h.
  IESProperty(const DateTime& value);
  // An absent list or map gives the empty property. `source` is the text it was read from.
  template <class T>
  requires(kTypeOf<T> != ValueType::Invalid) IESProperty(const T& value, const Str& source = {});

  IESProperty(const IESProperty& other) noexcept : type_(other.type_), isLong_(other.isLong_) {
    if (IsPlain()) {
      bits_ = other.bits_;
    } else if (type_ == ValueType::String) {
      new (&text_) Str(other.text_);
    } else {
      new (&held_) CountedHandle(other.held_);
    }
  }
  IESProperty(IESProperty&& other) noexcept : type_(other.type_), isLong_(other.isLong_), bits_(other.bits_) {
    other.type_ = ValueType::Invalid;
  }
  IESProperty& operator=(const IESProperty& other) noexcept { return *this = IESProperty(other); }
  IESProperty& operator=(IESProperty&& other) noexcept {
    const IESProperty old(static_cast<IESProperty&&>(*this));
    type_ = other.type_;
    isLong_ = other.isLong_;
    bits_ = other.bits_;
    other.type_ = ValueType::Invalid;
    return *this;
  }
  constexpr ~IESProperty() {
    if (!IsPlain()) Release();
  }

  ValueType Type() const noexcept { return type_; }
  static bool IsEmpty(const IESProperty& prop) noexcept { return prop.type_ == ValueType::Invalid; }
  bool IsNumber() const noexcept { return type_ == ValueType::Number; }

  // 0 if it is no number. A real is cut to the nearest value that fits, of a 64-bit integer GetInt gives the low half.
  double Get() const noexcept { return !IsNumber() ? 0 : isLong_ ? static_cast<double>(long_) : real_; }
  int32_t GetInt() const noexcept;
  int64_t GetLong() const noexcept;
  // In the syntax of the tables.
  Str GetString() const;
  Str ToString() const { return GetString(); }

  // The vector, range, list, tuple or map itself, or null if the property holds something else.
  template <class T>
  const T* ValueObject() const noexcept {
    static_assert(kTypeOf<T> != ValueType::Invalid);
    return type_ == kTypeOf<T> ? &static_cast<const Held<T>*>(held_.get())->value : nullptr;
  }

  // By kind and value. The empty property equals nothing, not even itself; nor does NaN.
  bool Equals(const IESProperty& other) const;
  friend bool operator==(const IESProperty& a, const IESProperty& b) { return a.Equals(b); }
  int32_t GetHashCode() const;

 private:
  struct HeldBase : Counted {
    Str source;
  };
  template <class T>
  struct Held : HeldBase {
    T value;
  };

  bool TakeNumber(std::string_view text);
  void TakeText(const Str& text);
  // Copied as bits.
  constexpr bool IsPlain() const noexcept { return type_ <= ValueType::Number || type_ == ValueType::Boolean; }
  void Release() noexcept {
    if (type_ == ValueType::String) {
      text_.~Str();
    } else {
      held_.~CountedHandle();
    }
  }

  ValueType type_ = ValueType::Invalid;
  bool isLong_ = false;  // a number from a 64-bit integer; all others are kept as reals
  union {
    uint64_t bits_;
    double real_;
    int64_t long_;
    Str text_;
    CountedHandle held_;
  };
};

void AppendText(std::string& out, const IESProperty& value, std::string_view format);

}  // namespace IES

template <>
struct std::hash<IES::IESProperty> {
  size_t operator()(const IES::IESProperty& value) const { return static_cast<size_t>(value.GetHashCode()); }
};
