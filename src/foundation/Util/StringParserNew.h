// Reads the compact syntax in which table cells, script arguments and settings hold
// structured values:
//
//   list             {1,2,3}  {a;b}        separated by "," or ";"
//   bracketed list   {(1,2)(3,4)}          what stands between the elements is skipped
//   range            [1,5]  [1-5]          no negative ends: "-" separates
//   vector, colour   (1.5,-2)  (1,0,2)  #FF8000  255,128,0
//   pair, triple     Sword:3  a:b:c
//   map              {hp:10,mp:5}
//
// There are no escapes. Strict readers throw ArgumentError for an empty text and
// FormatError for a malformed one. Lenient ones (Safe, OrDefault, Try) never fail on
// missing brackets, wrong counts or unreadable numbers. An absent text reads as an empty one.
#pragma once

#include "base/Dict.h"
#include "base/Seq.h"
#include "foundation/Util/EnumHelper.h"
#include "foundation/Util/Range.h"
#include "foundation/Util/Vec3.h"

namespace base {
class DateTime;
class TimeSpan;
}  // namespace base

namespace Util {

template <class A, class B, class C>
struct Triple {
  A Item1;
  B Item2;
  C Item3{};
  friend bool operator==(const Triple&, const Triple&) = default;
};
using StringTuple = Triple<Str, Str, Str>;
using StringBoolTuple = Triple<Str, Str, bool>;

namespace StringParserNew {

using std::pair, std::string_view;

// Single values.
int32_t ToInt(string_view value);
int32_t ToIntOrDefault(string_view value, int32_t defaultValue = 0);
float ToFloat(string_view value);
bool ToBool(string_view value);
bool ToBoolOrDefault(string_view value, bool defaultValue = false);
inline bool ToTryBool(string_view value, bool defaultValue = false) { return ToBoolOrDefault(value, defaultValue); }
TimeSpan ToTimeSpan(string_view value);
DateTime ToDateTime(string_view value);
// By the member's exact name.
template <class E>
E ToEnum(string_view value) {
  return EnumHelper<E>::Parse(value);
}
template <class E>
E ToEnumSafty(string_view value, E defaultValue) {
  E result;
  return EnumHelper<E>::TryParse(value, result) ? result : defaultValue;
}
// "255,128,0" as 0xRRGGBB.
int32_t ToColorRGB(string_view value);

// A component that is no number is 0, also in the strict forms.
Vec2 ToVec2(string_view value);
Vec2 ToVec2Safe(string_view value, Vec2 defaultValue);
// Also reads a colour, "#FF8000".
Vec3 ToVec3(string_view value);
Vec3 ToVec3Safe(string_view value, Vec3 defaultValue);
Vec3 ToHexColor(string_view value);
Range<int32_t> ToIntRange(string_view value);
Range<double> ToDoubleRange(string_view value);

// Lists. `separators` are "," and ";" if there are none.
Seq<Str> ToStringArray(string_view value);
Seq<Str> ToStringArraySafe(string_view value, string_view separators = {});
Seq<int32_t> ToIntArray(string_view value);
Seq<int32_t> ToIntArrayOrDefault(string_view value);
Seq<double> ToDoubleArray(string_view value);
Seq<double> ToDoubleArrayOrDefault(string_view value);
Seq<bool> ToBoolArraySafe(string_view value);
Seq<Vec2> ToVec2Array(string_view value);
Seq<Vec3> ToVec3Array(string_view value);
Seq<Vec3> ToVec3ArraySafe(string_view value);
Seq<Range<int32_t>> ToIntRangeArray(string_view value);
Seq<Range<double>> ToDoubleRangeArray(string_view value);

// Pairs: "Sword:3". The default stands for the value when there is no ":"; an empty text
// gives an absent key or 0, and no value.
pair<Str, int32_t> ToStringInt(string_view value, int32_t defaultValue = 1);
pair<int32_t, Str> ToIntString(string_view value, string_view defaultValue = {});
pair<int32_t, int32_t> ToIntInt(string_view value, int32_t defaultValue = 1);
pair<Str, Str> ToStringString(string_view value);
pair<Str, bool> ToStringBool(string_view value, bool defaultValue = true);
pair<Str, double> ToStringDouble(string_view value, double defaultValue = 0);
pair<double, int32_t> ToDoubleInt(string_view value, int32_t defaultValue = 0);
// "gate:10,20", also in round brackets.
pair<Str, Vec2> ToStringVec2(string_view value);
Seq<pair<Str, Vec2>> ToStringVec2Array(string_view value);

// Triples: "a:b:c". Missing parts are empty texts; a flag that can't be read fails.
StringTuple ToStringTuple(string_view value);
inline StringTuple ToStringTupleOrDefault(string_view value) { return ToStringTuple(value); }
StringBoolTuple ToStringBoolTuple(string_view value);
Seq<StringTuple> ToStringTupleArraySafe(string_view value, string_view separators = {});
inline Seq<StringTuple> ToStringTupleArray(string_view value, string_view separators = {}) {
  return ToStringTupleArraySafe(value, separators);
}
Seq<StringBoolTuple> ToStringBoolTupleArraySafe(string_view value, string_view separators = {});

// Maps: "{hp:10,mp:5}". Of a repeated key the last value stays, but ToStringIntDictionary adds them up.
Dict<Str, Str> ToStringDictionary(string_view value);
Dict<Str, int32_t> ToStringIntDictionary(string_view value, int32_t defaultValue = 1);
Dict<int32_t, Str> ToIntStringDictionary(string_view value, string_view defaultValue = {});
Dict<int32_t, int32_t> ToIntIntDictionary(string_view value, int32_t defaultValue = 1);
Dict<Str, double> ToStringDoubleDictionary(string_view value, double defaultValue = 0);
Dict<Str, bool> ToStringBoolDictionary(string_view value, bool defaultValue = true);

// "{a:1,a:2,b:3}": the values of a key gather in its list.
Dict<Str, Seq<Str>> ToStringListDictionary(string_view value);
Dict<Str, Seq<int32_t>> ToStringIntListDictionary(string_view value, int32_t defaultValue = 1);
// "{k:x:1.5,m:y:2}": entries that haven't three parts are skipped. Of a repeated key the
// first entry with a readable number or flag stays.
Dict<Str, Seq<pair<Str, Str>>> ToKeyValueListDictionary(string_view value);
Dict<Str, pair<Str, double>> ToStringDoublePairDictionary(string_view value);
Dict<Str, pair<Str, bool>> ToStringBoolPairDictionary(string_view value);
// "{(true:a,false:b)(true:c)}"
Seq<Seq<pair<bool, Str>>> ToBoolStringArray(string_view value);

}  // namespace StringParserNew
}  // namespace Util
