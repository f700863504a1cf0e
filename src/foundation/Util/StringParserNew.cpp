/*
 * Turns text into values in layers. Small readers for one part (a text, a number, a flag) are
 * handed to templates that strip the outer brackets, cut the rest with Split and collect what the
 * reader gives; the public functions choose the reader, the template and the default. Strict list
 * functions check the brackets and then run the same loop as the lenient ones. Parts are views
 * into the caller's text, which must therefore outlive the call, and no state is kept between
 * calls.
 */
#include "foundation/Util/StringParserNew.h"

#include <charconv>
#include <string>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "foundation/Util/Split.h"

namespace Util::StringParserNew {

namespace {

constexpr CharSet kSeparators = ",;", kRangeSeparators = ",;-";
// Characters to take off the ends of a text. The space is among them, so padding outside the
// brackets goes too.
constexpr string_view kListEnds = "{} ", kRangeEnds = "[] ", kVectorEnds = "() ";

// Readers of parts.
using base::TryParse;
// Keeps the blanks round a part: from "{1: a}" ToIntStringDictionary reads " a", while
// ToStringDictionary, which uses Trimmed, reads "a".
string_view AsWritten(string_view text) { return text; }
string_view Trimmed(string_view text) { return Trim(text); }
int32_t IntOr0(string_view text) {
  int32_t value;
  return TryParse(text, value) ? value : 0;
}
double RealOr0(string_view text) {
  double value;
  return TryParse(text, value) ? value : 0;
}
// Flags are read all the time.
bool IsWord(string_view text, string_view lowerCaseWord) {
  if (text.size() != lowerCaseWord.size()) return false;
  // Setting bit 0x20 makes an ASCII capital small, so both 'T' (0x54) and 't' (0x74) compare as
  // 0x74. This needs a word of small letters only.
  for (size_t i = 0; i < text.size(); ++i)
    if ((text[i] | 0x20) != lowerCaseWord[i]) return false;
  return true;
}
// Joins the overloads taken from base, so that ToPairs can read numbers and flags by the same
// call. An unreadable text also sets value to false; only the result tells it from "false".
bool TryParse(string_view text, bool& value) {
  text = Trim(text);
  value = IsWord(text, "true");
  return value || IsWord(text, "false");
}
// Has one parameter, as the templates call a reader with the part alone, and a function passed as
// an argument loses its default arguments.
bool BoolOrFalse(string_view text) { return ToBoolOrDefault(text); }

// An empty set would match no character and leave the whole text as one part.
CharSet SeparatorsOr(string_view separators) { return separators.empty() ? kSeparators : CharSet(separators); }

void RequireText(string_view value, const char* message = "property was null or empty") {
  if (value.empty()) throw ArgumentError(message);
}

// Looks only for the presence of both brackets; their order is checked by Inner and TakeElement.
void RequireBrackets(string_view value, char open, char close, const char* place) {
  for (char bracket : {open, close})
    if (value.find(bracket) == value.npos) throw FormatError(Format("{0} expected in {1}", bracket, place));
}

// The text between the first "{" and the last "}".
string_view Inner(string_view value, const char* place) {
  RequireText(value);
  RequireBrackets(value, '{', '}', place);
  const size_t open = value.find('{'), close = value.rfind('}');
  // "}a{" gets past RequireBrackets, and the unsigned subtraction below would wrap round.
  if (close < open) throw OutOfRangeError("length");
  return value.substr(open + 1, close - open - 1);
}

// Up to N parts, and how many there are in all.
template <size_t N>
struct Parts {
  // Parts that the text doesn't have stay empty views, so a reader may be given them without a
  // look at count.
  string_view part[N];
  size_t count = 0;

  // Counts on past N, so that callers can tell too many parts from enough: Parts<2> of "1,2,3"
  // holds "1" and "2" with a count of 3. Empty parts count as well, and an empty text has a count
  // of 1.
  Parts(string_view text, CharSet separators) {
    for (auto parts = Split(text, separators); parts.MoveNext(); ++count)
      if (count < N) part[count] = parts.Current;
  }
  string_view operator[](size_t i) const { return part[i]; }
};

// Empty parts are dropped before reading, but a part of blanks is not: "{1,,2}" read with IntOr0
// gives 1, 2, and "{1, ,2}" gives 1, 0, 2.
template <class T, class Read>
Seq<T> ToArraySafe(string_view value, Read read, CharSet separators = kSeparators) {
  Seq<T> items(base::empty);
  for (auto parts = Split(Trim(value, kListEnds), separators, RemoveEmptyEntries); parts.MoveNext();) items.Add(read(parts.Current));
  return items;
}

// Strict about the text and its brackets only. Whether a bad item fails depends on the reader:
// ToInt throws, Trimmed can't.
template <class T, class Read>
Seq<T> ToArray(string_view value, Read read) {
  RequireText(value);
  RequireBrackets(value, '{', '}', "_ToArray");
  return ToArraySafe<T>(value, read);
}

// Takes the next bracketed element, brackets included, off the front of `rest`. Gives the
// bracket that is missing, if any.
char TakeElement(string_view& rest, char open, char close, string_view& element) {
  // The first closing bracket ends the element, so brackets can't nest. "(1,2);(3,4)" gives
  // "(1,2)" and leaves ";(3,4)", whose ";" the next call skips on its way to "(". When a bracket
  // is missing, both rest and element stay as they were.
  const size_t from = rest.find(open), to = rest.find(close);
  if (from == rest.npos) return open;
  if (to == rest.npos) return close;
  if (to < from) throw OutOfRangeError("length");
  element = rest.substr(from, to - from + 1);
  rest.remove_prefix(to + 1);
  return 0;
}

template <class T, class Read>
Seq<T> ToBracketedArray(string_view value, char open, char close, Read read) {
  Seq<T> items(base::empty);
  string_view rest = Inner(value, "_ToArray"), element;
  // Runs at least once, so "{}" throws for want of an element. Anything but blanks after the last
  // element counts as the start of another: "{(1,2),}" throws too.
  do {
    if (char missing = TakeElement(rest, open, close, element)) throw FormatError(Format("{0} expected in _ToArray", missing));
    items.Add(read(element));
  } while (!IsNullOrWhiteSpace(rest));
  return items;
}

// Callers name K alone. V is deduced from defaultValue, which is why default texts are passed as
// Str.
template <class K, class V, class ReadKey, class ReadValue>
pair<K, V> ToPair(string_view value, ReadKey readKey, ReadValue readValue, V defaultValue) {
  // The default isn't used here: ToStringInt gives 0 for an empty text, but 1 for "Sword".
  if (value.empty()) return {};
  const Parts<2> parts(value, ':');
  // A ":" with nothing after it still makes a second part, so "Sword:" reads as 0 and not as the
  // default. Parts after the second are ignored: "a:2:9" gives a and 2.
  return {readKey(parts[0]), parts.count > 1 ? V(readValue(parts[1])) : defaultValue};
}

// The usual merge for a repeated key: the later value wins.
struct Replace {
  template <class V>
  V operator()(const V&, V value) const {
    return value;
  }
};

template <class K, class V, class ReadKey, class ReadValue, class Merge = Replace>
Dict<K, V> ToDictionary(string_view value, ReadKey readKey, ReadValue readValue, const V& defaultValue, Merge merge = {}) {
  OrderedMap<K, V> map;
  for (auto entries = Split(Trim(value, kListEnds), kSeparators, RemoveEmptyEntries); entries.MoveNext();) {
    const Parts<2> parts(Trim(entries.Current), ':');
    V item = parts.count > 1 ? V(readValue(parts[1])) : defaultValue;
    // For a key already there, place points to its value, which merge then combines with the new
    // one. "{hp:1,hp:2}" gives 3 with the sum of ToStringIntDictionary, and 2 with Replace.
    auto [place, added] = map.TryAdd(readKey(parts[0]), item);
    if (!added) *place = merge(*place, std::move(item));
  }
  return Dict<K, V>(std::move(map));
}

// An item of blanks alone reaches use as an empty text, since Split drops only parts without a
// character. Callers must rule it out, by a test for empty or by the count of parts.
template <class Use>
void ForEachItem(string_view value, Use use) {
  for (auto items = Split(Trim(value, kListEnds), kSeparators, RemoveEmptyEntries); items.MoveNext();) use(Trim(items.Current));
}

// Gathers the values of each key. Blank items have no key.
template <class T, class Read>
Dict<Str, Seq<T>> ToGroups(string_view value, Read read) {
  OrderedMap<Str, Seq<T>> map;
  ForEachItem(value, [&](string_view item) {
    if (!item.empty()) {
      auto [key, itsValue] = read(item);
      // The first value of a key creates its list; later ones follow in the order of the text.
      map[key].Add(itsValue);
    }
  });
  return Dict<Str, Seq<T>>(std::move(map));
}

// Entries of three parts, of which the last must be readable; of a repeated key the first stays.
template <class T>
Dict<Str, pair<Str, T>> ToPairs(string_view value) {
  OrderedMap<Str, pair<Str, T>> map;
  ForEachItem(value, [&](string_view item) {
    const Parts<3> parts(item, ':');
    // An entry that can't be read doesn't claim its key: "{a:x:?,a:y:2}" read as numbers keeps y
    // and 2.
    if (T last; parts.count == 3 && TryParse(parts[2], last)) map.TryAdd(parts[0], pair<Str, T>(parts[1], last));
  });
  return Dict<Str, pair<Str, T>>(std::move(map));
}

template <class T>
Range<T> ToRange(string_view value, const char* place, const char* kind) {
  RequireText(value, "'property' was null or empty");
  RequireBrackets(value, '[', ']', place);
  // "-" cuts like a comma, so "[-3,5]" starts with an empty part and fails on its min. Parts after
  // the second are ignored.
  const Parts<2> parts(Trim(value, kRangeEnds), kRangeSeparators);
  T ends[2];
  for (size_t i = 0; i < 2; ++i) {
    // A single number serves as both ends: "[7]" gives 7 to 7. Split finds at least one part in
    // any text, so count is never 0 and ends[0] is set before it is copied.
    if (i == parts.count)
      ends[1] = ends[0];
    else if (!TryParse(parts[i], ends[i]))
      throw FormatError(Format("fail to parse {0} value as {1}:{2}", i ? "max" : "min", kind, parts[i]));
  }
  return {ends[0], ends[1]};
}

bool HasBrackets(string_view value) { return value.find('(') != value.npos && value.find(')') != value.npos; }

}  // namespace

int32_t ToInt(string_view value) { return ParseInt32(value); }
int32_t ToIntOrDefault(string_view value, int32_t defaultValue) {
  int32_t result;
  return TryParse(value, result) ? result : defaultValue;
}
float ToFloat(string_view value) { return ParseFloat(value); }

bool ToBool(string_view value) {
  bool result;
  // Takes "true" and "false" in either case, with blanks around them; "1" or "yes" throws.
  if (!TryParse(value, result)) throw FormatError("String was not recognized as a valid Boolean.");
  return result;
}
bool ToBoolOrDefault(string_view value, bool defaultValue) {
  bool result;
  return TryParse(value, result) ? result : defaultValue;
}

TimeSpan ToTimeSpan(string_view value) { return TimeSpan::Parse(value); }
DateTime ToDateTime(string_view value) { return DateTime::Parse(value); }

int32_t ToColorRGB(string_view value) {
  RequireText(value, "'property' was null or empty");
  const Parts<3> parts(value, kSeparators);
  // Only too few parts fail; a fourth one is ignored.
  if (parts.count < 3) throw FormatError("element count was not enough.");
  int32_t color = 0;
  for (string_view part : parts.part) {
    const int32_t channel = ParseInt32(part);
    // A larger number would spill into the bits of the channels before it, and a negative one
    // would set all the bits above.
    if (channel < 0 || channel > 255) throw OverflowError("Value was either too large or too small for an unsigned byte.");
    // "255,128,0" grows from 0xFF to 0xFF80 to 0xFF8000.
    color = color << 8 | channel;
  }
  return color;
}

Vec2 ToVec2(string_view value) {
  RequireText(value);
  RequireBrackets(value, '(', ')', "Vec2");
  const Parts<2> parts(Trim(value, kVectorEnds), kSeparators);
  if (parts.count > 2) throw FormatError("element count invalid in ToVec2");
  if (parts.count < 2) throw FormatError("Invalid element count in Vec2");
  return {RealOr0(parts[0]), RealOr0(parts[1])};
}

Vec2 ToVec2Safe(string_view value, Vec2 defaultValue) {
  if (!HasBrackets(value)) return defaultValue;
  const Parts<2> parts(Trim(value, kVectorEnds), kSeparators);
  // Ignores a third component, for which ToVec2 throws.
  return parts.count < 2 ? defaultValue : Vec2(RealOr0(parts[0]), RealOr0(parts[1]));
}

Vec3 ToVec3(string_view value) {
  RequireText(value);
  // Must come before the check for round brackets, which a colour doesn't have.
  if (value.find('#') != value.npos) return ToHexColor(value);
  RequireBrackets(value, '(', ')', "Vec3");
  const Parts<3> parts(Trim(value, kVectorEnds), kSeparators);
  if (parts.count > 3) throw FormatError("element count invalid in Vec3");
  if (parts.count < 3) throw FormatError("Invalid element count in Vec3");
  return {RealOr0(parts[0]), RealOr0(parts[1]), RealOr0(parts[2])};
}

Vec3 ToVec3Safe(string_view value, Vec3 defaultValue) {
  if (!HasBrackets(value)) return defaultValue;
  const Parts<3> parts(Trim(value, kVectorEnds), kSeparators);
  // The default is for too few components only. An unreadable one is 0: "(1,x,3)" gives 1, 0, 3.
  return parts.count < 3 ? defaultValue : Vec3(RealOr0(parts[0]), RealOr0(parts[1]), RealOr0(parts[2]));
}

Vec3 ToHexColor(string_view value) {
  RequireText(value);
  const size_t start = value.find('#');
  if (start == value.npos) throw FormatError("# expected in Hex Color Vec3");
  // substr gives what is left when there are fewer than six characters, which the next line
  // catches. Anything after the sixth is ignored.
  const string_view digits = value.substr(start + 1, 6);
  if (digits.size() < 6) throw OutOfRangeError("length");
  uint8_t channels[3];
  for (size_t i = 0; i < 3; ++i) {
    const char* end = digits.data() + 2 * i + 2;
    // from_chars stops at the first character that is no hex digit, so for "1G" it ends short of
    // the pair's end.
    if (std::from_chars(end - 2, end, channels[i], 16).ptr != end) throw FormatError();
  }
  // Channels aren't scaled: "#FF8000" gives 255, 128, 0.
  return {double(channels[0]), double(channels[1]), double(channels[2])};
}

Range<int32_t> ToIntRange(string_view value) { return ToRange<int32_t>(value, "IntRange", "integer"); }
Range<double> ToDoubleRange(string_view value) { return ToRange<double>(value, "DoubleRange", "double"); }

Seq<Str> ToStringArray(string_view value) { return ToArray<Str>(value, Trimmed); }
Seq<Str> ToStringArraySafe(string_view value, string_view separators) { return ToArraySafe<Str>(value, Trimmed, SeparatorsOr(separators)); }
Seq<int32_t> ToIntArray(string_view value) { return ToArray<int32_t>(value, ToInt); }
// An unreadable item becomes 0 and keeps its place, where ToIntArray throws for the whole list.
Seq<int32_t> ToIntArrayOrDefault(string_view value) { return ToArraySafe<int32_t>(value, IntOr0); }
Seq<double> ToDoubleArray(string_view value) { return ToArray<double>(value, ParseDouble); }
Seq<double> ToDoubleArrayOrDefault(string_view value) { return ToArraySafe<double>(value, RealOr0); }
Seq<bool> ToBoolArraySafe(string_view value) { return ToArraySafe<bool>(value, BoolOrFalse); }
Seq<Vec2> ToVec2Array(string_view value) { return ToBracketedArray<Vec2>(value, '(', ')', ToVec2); }
Seq<Vec3> ToVec3Array(string_view value) { return ToBracketedArray<Vec3>(value, '(', ')', ToVec3); }
Seq<Vec3> ToVec3ArraySafe(string_view value) {
  Seq<Vec3> items(base::empty);
  // Doesn't go through Inner, which throws when the braces are missing. The loop ends at the first
  // missing bracket and keeps what it has: "(1,2,3)(4" gives one vector.
  string_view rest = Trim(value, kListEnds), element;
  while (!TakeElement(rest, '(', ')', element)) items.Add(ToVec3Safe(element, Vec3::zero));
  return items;
}
Seq<Range<int32_t>> ToIntRangeArray(string_view value) { return ToBracketedArray<Range<int32_t>>(value, '[', ']', ToIntRange); }
Seq<Range<double>> ToDoubleRangeArray(string_view value) { return ToBracketedArray<Range<double>>(value, '[', ']', ToDoubleRange); }

pair<Str, int32_t> ToStringInt(string_view value, int32_t defaultValue) { return ToPair<Str>(value, Trimmed, IntOr0, defaultValue); }
pair<int32_t, Str> ToIntString(string_view value, string_view defaultValue) {
  return ToPair<int32_t>(value, IntOr0, Trimmed, Str(defaultValue));
}
pair<int32_t, int32_t> ToIntInt(string_view value, int32_t defaultValue) { return ToPair<int32_t>(value, IntOr0, IntOr0, defaultValue); }
pair<Str, Str> ToStringString(string_view value) { return ToPair<Str>(value, Trimmed, Trimmed, Str("")); }
pair<Str, bool> ToStringBool(string_view value, bool defaultValue) { return ToPair<Str>(value, Trimmed, BoolOrFalse, defaultValue); }
pair<Str, double> ToStringDouble(string_view value, double defaultValue) { return ToPair<Str>(value, Trimmed, RealOr0, defaultValue); }
pair<double, int32_t> ToDoubleInt(string_view value, int32_t defaultValue) { return ToPair<double>(value, RealOr0, IntOr0, defaultValue); }

pair<Str, Vec2> ToStringVec2(string_view value) {
  return ToPair<Str>(
      Trim(value, kVectorEnds), AsWritten,
      [](string_view text) {
        // With one component the second part is empty and reads as 0: "gate:10" gives 10, 0.
        const Parts<2> parts(text, kSeparators);
        if (parts.count > 2) throw FormatError("_ToStringVec2 - element count invalid in ToVec2");
        return Vec2(RealOr0(parts[0]), RealOr0(parts[1]));
      },
      Vec2::zero);
}
Seq<pair<Str, Vec2>> ToStringVec2Array(string_view value) { return ToBracketedArray<pair<Str, Vec2>>(value, '(', ')', ToStringVec2); }

StringTuple ToStringTuple(string_view value) {
  const Parts<3> parts(value, ':');
  return {Trim(parts[0]), Trim(parts[1]), Trim(parts[2])};
}
StringBoolTuple ToStringBoolTuple(string_view value) {
  const Parts<3> parts(value, ':');
  // The test of count keeps a missing flag from ToBool, which throws for an empty text. So "a:b"
  // gives false, but "a:b:" throws.
  return {Trim(parts[0]), Trim(parts[1]), parts.count > 2 && ToBool(parts[2])};
}
Seq<StringTuple> ToStringTupleArraySafe(string_view value, string_view separators) {
  return ToArraySafe<StringTuple>(value, ToStringTuple, SeparatorsOr(separators));
}
Seq<StringBoolTuple> ToStringBoolTupleArraySafe(string_view value, string_view separators) {
  return ToArraySafe<StringBoolTuple>(value, ToStringBoolTuple, SeparatorsOr(separators));
}

Dict<Str, Str> ToStringDictionary(string_view value) { return ToDictionary<Str>(value, Trimmed, Trimmed, Str("")); }
Dict<Str, int32_t> ToStringIntDictionary(string_view value, int32_t defaultValue) {
  return ToDictionary<Str>(value, Trimmed, IntOr0, defaultValue, [](int32_t a, int32_t b) { return a + b; });
}
Dict<int32_t, Str> ToIntStringDictionary(string_view value, string_view defaultValue) {
  return ToDictionary<int32_t>(value, IntOr0, AsWritten, Str(defaultValue));
}
Dict<int32_t, int32_t> ToIntIntDictionary(string_view value, int32_t defaultValue) {
  return ToDictionary<int32_t>(value, IntOr0, IntOr0, defaultValue);
}
Dict<Str, double> ToStringDoubleDictionary(string_view value, double defaultValue) {
  return ToDictionary<Str>(value, AsWritten, RealOr0, defaultValue);
}
Dict<Str, bool> ToStringBoolDictionary(string_view value, bool defaultValue) {
  return ToDictionary<Str>(value, AsWritten, BoolOrFalse, defaultValue);
}

Dict<Str, Seq<Str>> ToStringListDictionary(string_view value) { return ToGroups<Str>(value, ToStringString); }
Dict<Str, Seq<int32_t>> ToStringIntListDictionary(string_view value, int32_t defaultValue) {
  // An item without ":" adds the default to its key's list: with 1 as the default, "{a,a:3}" gives
  // a the values 1 and 3.
  return ToGroups<int32_t>(value, [&](string_view item) { return ToStringInt(item, defaultValue); });
}
Dict<Str, Seq<pair<Str, Str>>> ToKeyValueListDictionary(string_view value) {
  OrderedMap<Str, Seq<pair<Str, Str>>> map;
  ForEachItem(value, [&](string_view item) {
    if (const Parts<3> parts(item, ':'); parts.count == 3) map[parts[0]].Add({parts[1], parts[2]});
  });
  return Dict<Str, Seq<pair<Str, Str>>>(std::move(map));
}
Dict<Str, pair<Str, double>> ToStringDoublePairDictionary(string_view value) { return ToPairs<double>(value); }
Dict<Str, pair<Str, bool>> ToStringBoolPairDictionary(string_view value) { return ToPairs<bool>(value); }

Seq<Seq<pair<bool, Str>>> ToBoolStringArray(string_view value) {
  Seq<Seq<pair<bool, Str>>> groups(base::empty);
  // Trimmed once beforehand, so that blanks at the end don't pass for another group. Unlike
  // ToBracketedArray, this takes "{}" and gives no groups.
  for (string_view rest = Trim(Inner(value, "Vec2List")), group; !rest.empty();) {
    if (char missing = TakeElement(rest, '(', ')', group)) throw FormatError(Format("{0} expected in Vec2List", missing));
    Seq<pair<bool, Str>> members;
    // The group still has its brackets, so one character goes from each end: "(true:a,false:b)" is
    // cut into "true:a" and "false:b".
    for (auto items = Split(group.substr(1, group.size() - 2), kSeparators); items.MoveNext();)
      if (const Parts<2> parts(items.Current, ':'); parts.count == 2) members.Add({ToBool(parts[0]), parts[1]});
    // Groups without a single "flag:text" pair are left out, so positions in the result can differ
    // from those in the text.
    if (!members.empty()) groups.Add(members);
  }
  return groups;
}

}  // namespace Util::StringParserNew
