#include "data/IES/IESProperty.h"

#include "base/Errors.h"
#include "base/Hash.h"
#include "base/Numbers.h"
#include "data/IES/DateTimeConverter.h"
#include "foundation/Util/StringFormatter.h"

namespace IES {
namespace {

// These have no text form of their own that reads back, so they keep what they were read from.
template <class T>
constexpr bool kKeepsSource = kTypeOf<T> == ValueType::StringStringPair || kTypeOf<T> == ValueType::StringBoolTupleArray ||
                              kTypeOf<T> == ValueType::StringBoolDictionary || kTypeOf<T> == ValueType::StringDoublePairDictionary ||
                              kTypeOf<T> == ValueType::StringListDictionary;
// These take any text, also one that was written for another reader: "(3,4)" or "{Wolf,Bear}".
template <class T>
constexpr bool kRemembersSource = kKeepsSource<T> || kTypeOf<T> == ValueType::StringIntDictionary;

Str TextOf(const IntRange& value) { return value.ToString(); }
Str TextOf(const DoubleRange& value) { return value.ToString(); }
Str TextOf(Util::Vec2 value) { return value.ToXmlString(); }
Str TextOf(Util::Vec3 value) { return value.ToIESFormString(); }
Str TextOf(const StringTuple& value) { return Util::StringFormatter::ToIESFormString(value); }
Str TextOf(const Seq<StringTuple>& value) { return Util::StringFormatter::ToIESFormStringList(value); }
template <class T>
Str TextOf(const Seq<T>& value) {
  return Util::StringFormatter::ToStringList(value);
}
Str TextOf(const StringDictionary& value) { return Util::StringFormatter::ToIESFormString(value); }
template <class T>
Str TextOf(const Dict<Str, T>& value) {
  return Util::StringFormatter::ToIESFormStringList(value);
}

// Calls `use` with the value that a property of that kind holds.
template <class R, class Use>
R WithHeld(const IESProperty& property, Use use) {
  switch (property.Type()) {
#define IES_CASE(T, Kind) \
  case ValueType::Kind:   \
    return use(*property.ValueObject<T>());
    IES_HELD_TYPES(IES_CASE)
#undef IES_CASE
    default:
      return R();
  }
}

}  // namespace

constinit const IESProperty IESProperty::Empty;

IESProperty::IESProperty(std::string_view rawValue) : bits_(0) {
  if (!TakeNumber(rawValue)) TakeText(rawValue);
}
IESProperty::IESProperty(const char* rawValue) : IESProperty(Str(rawValue)) {}
IESProperty::IESProperty(const Str& rawValue) : bits_(0) {
  if (rawValue.IsNull()) throw ArgumentNullError("rawValue");
  if (!TakeNumber(rawValue)) TakeText(rawValue);
}
bool IESProperty::TakeNumber(std::string_view text) {
  // Most texts are words: no number starts with any of their letters.
  const unsigned char first = text.empty() ? 'a' : static_cast<unsigned char>(text[0]);
  if (first > '9' && first != 'N' && first != 'I') return false;
  double value;
  if (!TryParse(text, value)) return false;
  type_ = ValueType::Number;
  real_ = value;
  return true;
}
void IESProperty::TakeText(const Str& text) {
  type_ = ValueType::String;
  new (&text_) Str(text);
}

IESProperty::IESProperty(const DateTime& value) : IESProperty(DateTimeConverter::DateTimeToSeconds(value)) {}

template <class T>
requires(kTypeOf<T> != ValueType::Invalid) IESProperty::IESProperty(const T& value, const Str& source) : bits_(0) {
  if constexpr (requires { value.IsNull(); }) {
    if (value.IsNull()) return;
  }
  const auto destroy = [](Counted* held) noexcept { delete static_cast<Held<T>*>(held); };
  new (&held_) CountedHandle(new Held<T>{{{1, false, destroy}, kRemembersSource<T> ? source : Str()}, value});
  type_ = kTypeOf<T>;
}
#define IES_CONSTRUCTOR(T, Kind) template IESProperty::IESProperty(const T&, const Str&);
IES_HELD_TYPES(IES_CONSTRUCTOR)
#undef IES_CONSTRUCTOR

int32_t IESProperty::GetInt() const noexcept { return !IsNumber() ? 0 : isLong_ ? static_cast<int32_t>(long_) : ToInt(real_); }
int64_t IESProperty::GetLong() const noexcept { return !IsNumber() ? 0 : isLong_ ? long_ : ToInt64(real_); }

Str IESProperty::GetString() const {
  switch (type_) {
    case ValueType::Invalid:
      return "";
    case ValueType::Number:
      return isLong_ ? std::to_string(long_) : R(real_);
    case ValueType::String:
      return text_;
    case ValueType::Boolean:
      return bits_ ? "True" : "False";
    default:
      if (const Str& source = static_cast<const HeldBase*>(held_.get())->source; !source.IsNull()) return source;
      return WithHeld<Str>(*this, []<class T>(const T& value) -> Str {
        if constexpr (kKeepsSource<T> && kTypeOf<T> != ValueType::StringListDictionary) {
          return "";
        } else {
          return TextOf(value);
        }
      });
  }
}

bool IESProperty::Equals(const IESProperty& other) const {
  if (type_ != other.type_) return false;
  switch (type_) {
    case ValueType::Invalid:
      return false;
    case ValueType::Number:
      return Get() - other.Get() == 0;
    case ValueType::String:
      return text_ == other.text_;
    case ValueType::Boolean:
      return bits_ == other.bits_;
    default:
      if (held_.get() == other.held_.get()) return true;
      return WithHeld<bool>(*this, [&]<class T>(const T& value) {
        if constexpr (kKeepsSource<T>) {
          return value == *other.ValueObject<T>();
        } else {
          return TextOf(value) == TextOf(*other.ValueObject<T>());
        }
      });
  }
}

int32_t IESProperty::GetHashCode() const {
  if (IsNumber()) {
    // Equal numbers hash alike however they are held; so do 0 and -0.
    const auto bits = __builtin_bit_cast(uint64_t, Get() + 0.0);
    return static_cast<int32_t>(bits ^ bits >> 32);
  }
  const bool byContents = WithHeld<bool>(*this, []<class T>(const T&) { return kRemembersSource<T>; });
  if (byContents) return static_cast<int32_t>(type_);
  const Str text = GetString();
  return static_cast<int32_t>(HashBytes(text.data(), text.size()));
}

void AppendText(std::string& out, const IESProperty& value, std::string_view) { out += value.GetString().view(); }

}  // namespace IES
