/*
 * Carries out at run time what the Type descriptions declare: finding fields by name, clearing,
 * reading and resizing a value behind a void pointer, and turning plain values into text and back.
 * The functions switch on the Kind, and go on to the type's own function pointers where the kind
 * alone doesn't say enough. Integers pass through one 64-bit form with a sign flag, while nullable
 * and computed values recurse into the value they stand for.
 */
#include "base/Reflect.h"

#include <strings.h>

#include <charconv>
#include <functional>
#include <limits>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"

namespace base {

const Field* RecordInfo::Find(std::string_view name, const Field* last) const noexcept {
  const Field *begin = Fields.data(), *end = begin + Fields.size();
  const std::less<> before;
  // A computed field lies in another vector, so `last` is first checked to be within Fields;
  // std::less orders even unrelated pointers. After the last field the guess starts over at the
  // first.
  const bool isFollowed = last && !before(last, begin) && before(last + 1, end);  // it may be a computed one
  if (const Field* next = isFollowed ? last + 1 : begin; next != end && next->Name == name) return next;
  const Field* found = nullptr;
  for (auto* list : {&Fields, &Computed}) {
    for (const Field& field : *list) {
      if (field.Name.size() != name.size() || strncasecmp(field.Name.data(), name.data(), name.size()) != 0) continue;
      if (field.Name == name) return &field;
      // Kept only as a fallback: the search goes on through both lists, since an exact match may
      // still follow.
      if (!found) found = &field;
    }
  }
  return found;
}

namespace {

// Calls `use` with an integer of the kind's type.
template <class Use>
auto WithInteger(Kind kind, Use use) {
  // The zero passed to `use` only carries the type. Kinds that aren't integers would end up as
  // int64_t, so callers check IsInteger first.
  switch (kind) {
    case Kind::Int8:
      return use(int8_t());
    case Kind::Int16:
      return use(int16_t());
    case Kind::Int32:
      return use(int32_t());
    case Kind::UInt8:
      return use(uint8_t());
    case Kind::UInt16:
      return use(uint16_t());
    case Kind::UInt32:
      return use(uint32_t());
    case Kind::UInt64:
      return use(uint64_t());
    default:
      return use(int64_t());
  }
}

template <class T>
void AppendNumber(std::string& out, T value) {
  // The longest 64-bit numbers take 20 characters, sign included, so to_chars can't run out of
  // room.
  char text[24];
  out.append(text, std::to_chars(text, text + sizeof text, value).ptr);
}

template <class T>
void ReadNumber(void* value, std::string_view text) {
  if (!TryParse(text, *static_cast<T*>(value))) reflect::ThrowBadText(text);
}

}  // namespace

void Type::Reset(void* value) const {
  switch (Kind) {
    case Kind::Record:
      // Goes field by field instead of assigning a new record, whose constructor could set other
      // defaults. Computed members aren't touched.
      for (const Field& field : Record().Fields) field.Of->Reset(static_cast<char*>(value) + field.Offset);
      break;
    case Kind::Bool:
      *static_cast<bool*>(value) = false;
      break;
    case Kind::Float:
      *static_cast<float*>(value) = 0;
      break;
    case Kind::Double:
      *static_cast<double*>(value) = 0;
      break;
    case Kind::Str:
      *static_cast<Str*>(value) = {};
      break;
    case Kind::String:
      *static_cast<std::string*>(value) = {};
      break;
    case Kind::DateTime:
      *static_cast<DateTime*>(value) = {};
      break;
    default:
      if (IsInteger(Kind)) {
        SetInteger(Kind, value, {});
      } else if (SeqItems) {
        *static_cast<AnySeq*>(value) = {};
      } else if (ResetIt) {
        ResetIt(value);
      }
  }
}

Type::Contents Type::Get(const void* value) const {
  if (!SeqItems) return GetIt(value);
  const auto& seq = *static_cast<const AnySeq*>(value);
  const ItemList* list = seq.items.get();
  return {list ? list->first : nullptr, list ? list->size : 0, seq.items.IsNull()};
}

void* Type::Resize(void* value, size_t size) const {
  if (!SeqItems) return ResizeIt(value, size);
  auto& seq = *static_cast<AnySeq*>(value);
  // Size zero gives a present but empty list, which Get tells apart from a null one.
  if (size == 0) return seq = AnySeq(empty), nullptr;
  ItemList& list = seq.items.Own();
  list.ops = SeqItems;
  list.Resize(size);
  return list.first;
}

Integer GetInteger(Kind kind, const void* value) noexcept {
  return WithInteger(kind, [&]<class T>(T) -> Integer {
    // Widening extends the sign: an int8_t of -1 becomes 64 set bits, and only IsNegative tells it
    // from the largest uint64_t.
    const T number = *static_cast<const T*>(value);
    return {static_cast<uint64_t>(number), number < 0};
  });
}

bool SetInteger(Kind kind, void* value, Integer number) noexcept {
  return WithInteger(kind, [&]<class T>(T) {
    const T cut = static_cast<T>(number.Bits);
    // Both tests are needed. 300 cut to uint8_t is 44, which the bits reveal; -1 put into a
    // uint64_t keeps its bits, and only the sign differs. On failure the value is left as it was.
    if (static_cast<uint64_t>(cut) != number.Bits || (cut < 0) != number.IsNegative) return false;
    *static_cast<T*>(value) = cut;
    return true;
  });
}

void AppendText(std::string& out, const Type& type, const void* value) {
  switch (type.Kind) {
    case Kind::Bool:
      out += *static_cast<const bool*>(value) ? "True" : "False";
      return;
    case Kind::Float:
      return AppendR(out, *static_cast<const float*>(value));
    case Kind::Double:
      return AppendR(out, *static_cast<const double*>(value));
    case Kind::Str:
      out += *static_cast<const Str*>(value);
      return;
    case Kind::String:
      out += *static_cast<const std::string*>(value);
      return;
    case Kind::DateTime:
      return AppendText(out, *static_cast<const DateTime*>(value), "yyyy-MM-ddTHH:mm:ss.FFFFFFFK");
    case Kind::Nullable:
      if (const Type::Contents item = type.Get(value); !item.IsNull) AppendText(out, *type.Item, item.First);
      return;
    case Kind::Computed:
      return type.Read(value, [&](const Type& type, const void* value) { AppendText(out, type, value); });
    default:
      break;
  }
  // Lists, maps, bytes and records end up here.
  if (!IsInteger(type.Kind)) throw NotSupportedError();
  const Integer number = GetInteger(type.Kind, value);
  if (type.Enum) {
    out += type.Enum().Text(static_cast<int64_t>(number.Bits));
  } else if (number.IsNegative) {
    AppendNumber(out, static_cast<int64_t>(number.Bits));
  } else {
    AppendNumber(out, number.Bits);
  }
}

void ReadText(const Type& type, void* value, std::string_view text) {
  switch (type.Kind) {
    case Kind::Bool:
      *static_cast<bool*>(value) = EqualsIgnoreCase(text, "True");
      // The value is already false when a bad text throws.
      if (!*static_cast<bool*>(value) && !EqualsIgnoreCase(text, "False")) reflect::ThrowBadText(text);
      return;
    case Kind::Float:
      return ReadNumber<float>(value, text);
    case Kind::Double:
      return ReadNumber<double>(value, text);
    case Kind::Str:
      *static_cast<Str*>(value) = text;
      return;
    case Kind::String:
      *static_cast<std::string*>(value) = text;
      return;
    case Kind::DateTime:
      return ReadNumber<DateTime>(value, text);
    case Kind::Nullable:
      // Resize puts a fresh item in place before the text is read, so the old one is gone even if
      // reading fails.
      return ReadText(*type.Item, type.Resize(value, 1), text);
    case Kind::Computed:
      // Text for a computed value without a setter is silently ignored.
      if (type.Write) type.Write(value, [&](const Type& type, void* value) { ReadText(type, value, text); });
      return;
    default:
      break;
  }
  if (!IsInteger(type.Kind)) throw NotSupportedError();
  int64_t number = 0;
  uint64_t positive = 0;
  if (type.Enum ? type.Enum().TryParse(text, number, true) : TryParse(text, number)) {
    // A number that parses but doesn't fit, such as 300 for a uint8_t, falls through to the error.
    // The unsigned attempt below is for what int64_t can't hold, such as 18446744073709551615.
    if (SetInteger(type.Kind, value, {static_cast<uint64_t>(number), number < 0})) return;
  } else if (TryParse(text, positive) && SetInteger(type.Kind, value, {positive, false})) {
    return;
  }
  reflect::ThrowBadText(text);
}

namespace reflect {

// The views point into `names`, so that text must outlive them.
std::vector<std::string_view> SplitNames(const char* names) {
  std::vector<std::string_view> list = Split(names, ',');
  for (std::string_view& name : list) name = Trim(name);
  return list;
}

void Builder::Add(const char* names, const Member* members, size_t count) {
  const std::vector<std::string_view> list = SplitNames(names);
  for (size_t i = 0; i < count; ++i) {
    // The distance from the start of the sample object holds for each object of the type: a member
    // at 1008 in a record at 1000 gets offset 8, which Reset adds to another record's address.
    // Names and members are paired by position, and at() throws if there are too few names.
    const auto offset = static_cast<const char*>(members[i].place) - whole_;
    record_.Fields.push_back({list.at(i), static_cast<uint32_t>(offset), members[i].type->Kind, members[i].type});
  }
}

// Quotes at most 40 characters, so that a huge input doesn't fill the message.
void ThrowBadText(std::string_view text) { throw FormatError("Unreadable value: '" + std::string(text.substr(0, 40)) + "'"); }

}  // namespace reflect
}  // namespace base
