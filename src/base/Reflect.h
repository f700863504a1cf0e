// Descriptions of types, made from FIELDS, that the codecs read: each is one
// ordinary loop over them, not a template per record. Include this where records
// are written or read, not where they are declared.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Dict.h"
#include "base/EnumInfo.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"

namespace base {

class DateTime;
struct Type;

enum class Kind : uint8_t {
  Bool,
  Int8,
  Int16,
  Int32,
  Int64,
  UInt8,
  UInt16,
  UInt32,
  UInt64,
  Float,
  Double,
  Str,
  String,  // std::string
  DateTime,
  Bytes,     // Seq<uint8_t>
  List,      // Seq, std::vector
  Map,       // Dict
  Nullable,  // Ref, std::optional
  Record,
  Computed,  // a value that is got and set through another one
  Reserved,
};
constexpr bool IsInteger(Kind kind) { return kind >= Kind::Int8 && kind <= Kind::UInt64; }

struct Field {
  std::string_view Name;
  uint32_t Offset;
  base::Kind Kind;  // the type's, kept here for the loops
  const Type* Of;
};

struct RecordInfo {
  std::vector<Field> Fields;               // in their order on the wire
  std::vector<Field> Computed;             // members that are functions, see COMPUTED
  std::vector<std::string_view> XmlNames;  // see XML_NAMES

  // Any letter case will do, the exact one wins. Records are read mostly in order,
  // so the search starts behind `last`, the field found before.
  const Field* Find(std::string_view name, const Field* last = nullptr) const noexcept;
  std::string_view XmlName(const Field& field) const { return XmlNames.empty() ? field.Name : XmlNames.at(&field - Fields.data()); }
};

// A function that is called, within a call, with a value and its type.
class ValueCall {
 public:
  template <class F>
  ValueCall(const F& f) : f_(&f), call_([](const void* f, const Type& type, void* value) { (*static_cast<const F*>(f))(type, value); }) {}
  void operator()(const Type& type, void* value) const { call_(f_, type, value); }

 private:
  const void* f_;
  void (*call_)(const void* f, const Type& type, void* value);
};

struct Type {
  base::Kind Kind;
  std::string_view Name = {};               // of a record, without what it is declared in
  const EnumInfo& (*Enum)() = nullptr;      // of an enumeration declared with ENUM
  const RecordInfo& (*Record)() = nullptr;  // of a record
  const Type* Item = nullptr;               // in a list, map or nullable
  size_t ItemSize = 0;                      // in a list

  // Back to zero or absent, whatever the constructor sets.
  void Reset(void* value) const;

  // Lists, maps and nullables; a nullable is a list of at most one.
  bool IsContainer() const noexcept { return Kind >= Kind::Bytes && Kind <= Kind::Nullable; }
  struct Contents {
    const void* First;  // of a list or nullable
    size_t Size;
    bool IsNull;
  };
  Contents Get(const void* value) const;
  // Makes it present, with so many items (a map with none). Gives the first.
  void* Resize(void* value, size_t size) const;

  // Maps.
  void (*ForEach)(const void* map, const ValueCall& key, const ValueCall& value) = nullptr;
  // Lets `key` fill a new key and gives the place of its value, a fresh one also if the key was there.
  void* (*Put)(void* map, const ValueCall& key) = nullptr;

  // Computed values: `use` gets the value that stands for it, `fill` sets one. Null if it can't be set.
  void (*Read)(const void* value, const ValueCall& use) = nullptr;
  void (*Write)(void* value, const ValueCall& fill) = nullptr;

  // The functions behind Get, Resize and Reset. All Seqs share them, and differ in how their items are made.
  const ItemOps* SeqItems = nullptr;
  Contents (*GetIt)(const void* value) = nullptr;
  void* (*ResizeIt)(void* value, size_t size) = nullptr;
  void (*ResetIt)(void* value) = nullptr;
};

template <class T>
const RecordInfo& RecordOf();

// A whole number of any kind.
struct Integer {
  uint64_t Bits;
  bool IsNegative;
};
Integer GetInteger(Kind kind, const void* value) noexcept;
// False if it doesn't fit.
bool SetInteger(Kind kind, void* value, Integer number) noexcept;

// Plain values as text, for map keys, query strings and XML: numbers, "True" and
// "False", enumerations by name, date-times in ISO 8601. Absent ones give none.
// Lists and records are a NotSupportedError.
void AppendText(std::string& out, const Type& type, const void* value);
// Takes enumerations and booleans in any letter case; else FormatError.
void ReadText(const Type& type, void* value, std::string_view text);

namespace reflect {

[[noreturn]] void ThrowBadText(std::string_view text);

template <class T>
constexpr std::string_view NameOf() {
  std::string_view name = __PRETTY_FUNCTION__;  // "... [with T = A::B; ...]"
  name = name.substr(name.find("T = ") + 4);
  name = name.substr(0, name.find_first_of(";]"));
  return name.substr(name.rfind(':') + 1);
}

template <class T>
constexpr Kind kNumber = std::is_floating_point_v<T> ? (sizeof(T) == 4 ? Kind::Float : Kind::Double)
                         : std::is_signed_v<T>       ? (sizeof(T) == 1   ? Kind::Int8
                                                        : sizeof(T) == 2 ? Kind::Int16
                                                        : sizeof(T) == 4 ? Kind::Int32
                                                                         : Kind::Int64)
                                                     : (sizeof(T) == 1   ? Kind::UInt8
                                                        : sizeof(T) == 2 ? Kind::UInt16
                                                        : sizeof(T) == 4 ? Kind::UInt32
                                                                         : Kind::UInt64);

template <class T>
constexpr Type Make();

// How a type is described: by a specialisation here, or as a number, a record or text.
template <class T>
struct Describe;

}  // namespace reflect

template <class T>
inline constexpr Type TypeOf = reflect::Make<T>();

namespace reflect {

template <class T>
void Reset(void* value) {
  *static_cast<T*>(value) = T();
}

template <class T>
struct Describe<Seq<T>> {
  static constexpr Type Make() {
    Type type{std::is_same_v<T, uint8_t> ? Kind::Bytes : Kind::List};
    type.Item = &TypeOf<T>;
    type.ItemSize = sizeof(T);
    type.SeqItems = &ItemOpsOf<T>;
    return type;
  }
};

template <class T>
struct Describe<std::vector<T>> {
  static Type::Contents Get(const void* value) {
    auto& list = *static_cast<const std::vector<T>*>(value);
    return {list.data(), list.size(), false};
  }
  static void* Resize(void* value, size_t size) {
    auto& list = *static_cast<std::vector<T>*>(value);
    list.resize(size);
    return list.data();
  }
  static constexpr Type Make() {
    Type type{Kind::List};
    type.Item = &TypeOf<T>;
    type.ItemSize = sizeof(T);
    type.GetIt = Get;
    type.ResizeIt = Resize;
    type.ResetIt = Reset<std::vector<T>>;
    return type;
  }
};

template <class K, class V>
struct Describe<Dict<K, V>> {
  using Map = Dict<K, V>;
  static Type::Contents Get(const void* value) {
    auto& map = *static_cast<const Map*>(value);
    return {nullptr, map.size(), map.IsNull()};
  }
  static void* Clear(void* value, size_t) {
    static_cast<Map*>(value)->Clear();
    return nullptr;
  }
  static void ForEach(const void* map, const ValueCall& key, const ValueCall& value) {
    for (auto& item : *static_cast<const Map*>(map)) {
      key(TypeOf<K>, const_cast<K*>(&item.first));
      value(TypeOf<V>, const_cast<V*>(&item.second));
    }
  }
  static void* Put(void* map, const ValueCall& fill) {
    K key{};
    fill(TypeOf<K>, &key);
    return &static_cast<Map*>(map)->Set(static_cast<K&&>(key), V());
  }
  static constexpr Type Make() {
    Type type{Kind::Map};
    type.Item = &TypeOf<V>;
    type.GetIt = Get;
    type.ResizeIt = Clear;
    type.ResetIt = Reset<Map>;
    type.ForEach = ForEach;
    type.Put = Put;
    return type;
  }
};

template <class T, class V>
struct DescribeNullable {
  static Type::Contents Get(const void* value) {
    auto& item = *static_cast<const T*>(value);
    return {item ? &*item : nullptr, item ? 1u : 0u, !item};
  }
  static void* Renew(void* value, size_t) {
    auto& item = *static_cast<T*>(value);
    if constexpr (requires { item.emplace(); })
      item.emplace();
    else
      item = T::New();
    return &*item;
  }
  static constexpr Type Make() {
    Type type{Kind::Nullable};
    type.Item = &TypeOf<V>;
    type.GetIt = Get;
    type.ResizeIt = Renew;
    type.ResetIt = Reset<T>;
    return type;
  }
};
template <class T>
struct Describe<Ref<T>> : DescribeNullable<Ref<T>, T> {};
template <class T>
struct Describe<std::optional<T>> : DescribeNullable<std::optional<T>, T> {};

// For types with a text form of their own: AppendText beside the type writes it, TryParse reads it.
template <class T>
struct DescribeText {
  static void Read(const void* value, const ValueCall& use) {
    std::string text;
    AppendText(text, *static_cast<const T*>(value), std::string_view());
    use(TypeOf<std::string>, &text);
  }
  static void Write(void* value, const ValueCall& fill) {
    std::string text;
    fill(TypeOf<std::string>, &text);
    if (!TryParse(text, *static_cast<T*>(value))) ThrowBadText(text);
  }
  static constexpr Type Make() {
    static_assert(
        requires(std::string & out, T & value) { AppendText(out, value, out), TryParse(out, value); },
        "a record needs FIELDS; other types a text of their own: AppendText and TryParse beside the type");
    Type type{Kind::Computed};
    type.Read = Read;
    type.Write = Write;
    type.ResetIt = Reset<T>;
    return type;
  }
};

template <class T>
constexpr Type Make() {
  if constexpr (std::is_enum_v<T>) {
    Type type{kNumber<std::underlying_type_t<T>>};
    if constexpr (NamedEnum<T>) type.Enum = EnumInfoOf<T>;
    return type;
  } else if constexpr (std::is_same_v<T, bool>) {
    return {Kind::Bool};
  } else if constexpr (std::is_arithmetic_v<T>) {
    return {kNumber<T>};
  } else if constexpr (std::is_same_v<T, Str>) {
    return {Kind::Str};
  } else if constexpr (std::is_same_v<T, std::string>) {
    return {Kind::String};
  } else if constexpr (std::is_same_v<T, DateTime>) {
    return {Kind::DateTime};
  } else if constexpr (std::is_same_v<T, Reserved>) {
    return {Kind::Reserved};
  } else if constexpr (requires { Describe<T>::Make(); }) {
    return Describe<T>::Make();
  } else if constexpr (requires(T & record, int& visitor) { record.fields(visitor); }) {
    Type type{Kind::Record};
    type.Name = NameOf<T>();
    type.Record = RecordOf<T>;
    return type;
  } else {
    return DescribeText<T>::Make();
  }
}

// A list of names as it stands in the source: "A, B, C".
std::vector<std::string_view> SplitNames(const char* names);

struct Member {
  const void* place;
  const Type* type;
};

// The argument with which a record's fields() and computed() are called.
class Builder {
 public:
  Builder(const void* whole, RecordInfo& record) : whole_(static_cast<const char*>(whole)), record_(record) {}

  template <class... M>
  void operator()(const char* names, M&... members) {
    const Member list[] = {{&members, &TypeOf<M>}...};
    Add(names, list, sizeof...(M));
  }

 private:
  void Add(const char* names, const Member* members, size_t count);

  const char* whole_;
  RecordInfo& record_;
};

// A member that is a function, or two.
template <class T, class Get, class Set>
struct DescribeComputed {
  using Value = decltype(Get()(std::declval<const T&>()));
  static void Read(const void* record, const ValueCall& use) {
    Value value = Get()(*static_cast<const T*>(record));
    use(TypeOf<Value>, &value);
  }
  static void Write(void* record, const ValueCall& fill) {
    Value value{};
    fill(TypeOf<Value>, &value);
    Set()(*static_cast<T*>(record), value);
  }
  static constexpr Type Make() {
    Type type{Kind::Computed};
    type.Read = Read;
    if constexpr (std::is_invocable_v<Set, T&, const Value&>) type.Write = Write;
    return type;
  }
  static constexpr Type type = Make();
};

template <class T>
struct ComputedBuilder {
  RecordInfo& record;

  template <class Get, class Set>
  void operator()(const char* name, Get, Set) {
    record.Computed.push_back({name, 0, Kind::Computed, &DescribeComputed<T, Get, Set>::type});
  }
};

template <class T>
RecordInfo* List(RecordInfo* record) {
  T whole;
  Builder builder(&whole, *record);
  whole.fields(builder);
  if constexpr (requires { T::xmlNames; }) record->XmlNames = SplitNames(T::xmlNames);
  if constexpr (requires(int& visitor) { T::computed(visitor); }) {
    ComputedBuilder<T> computed{*record};
    T::computed(computed);
  }
  return record;
}

}  // namespace reflect

// Made at the first call. Offsets are taken from a whole live object, so that
// bases and virtual functions don't disturb them.
template <class T>
const RecordInfo& RecordOf() {
  static const RecordInfo& info = *reflect::List<T>(new RecordInfo);
  return info;
}

}  // namespace base
