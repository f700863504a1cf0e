// Typed reads: a text is parsed when it is first read, and the holder keeps the
// result, which all later reads share. Lists and maps are cheap to copy, and a copy
// stays as it is whatever happens to the property.
//
// A parse error reaches the caller; the readers are those of StringParserNew.h. The
// value kept is that of the first read, whatever defaults and separators later ones name.
#pragma once

#include "data/IES/IPropertyView.h"
#include "foundation/Util/StringParserNew.h"

namespace IES {
inline namespace IPropertyViewExtensions {

// Empty if the property is missing.
Seq<Str> GetStringArray(const IPropertyView& view, Key key, std::string_view separators = {});
Seq<Str> GetStringArray(const IPropertyView& view, Key key, const Seq<Str>& defaultValue);
Seq<int32_t> GetIntArray(const IPropertyView& view, Key key);
Seq<int32_t> GetIntArrayOrDefault(const IPropertyView& view, Key key);
Seq<double> GetDoubleArray(const IPropertyView& view, Key key);
Seq<double> GetDoubleArrayOrDefault(const IPropertyView& view, Key key);
Seq<Util::Vec2> GetVec2Array(const IPropertyView& view, Key key);
Seq<Util::Vec3> GetVec3Array(const IPropertyView& view, Key key);
Seq<Util::Vec3> GetVec3ArraySafe(const IPropertyView& view, Key key);
Seq<IntRange> GetIntRangeArray(const IPropertyView& view, Key key);
Seq<DoubleRange> GetDoubleRangeArray(const IPropertyView& view, Key key);
Seq<StringTuple> GetStringTupleArray(const IPropertyView& view, Key key);
Seq<StringBoolTuple> GetStringBoolTupleArray(const IPropertyView& view, Key key);
StringDictionary GetStringDictionary(const IPropertyView& view, Key key);
StringBoolDictionary GetStringBoolDictionary(const IPropertyView& view, Key key);
StringListDictionary GetStringListDictionary(const IPropertyView& view, Key key);
StringIntDictionary GetStringIntDictionary(const IPropertyView& view, Key key, int32_t defValue = 1);
StringDoubleDictionary GetStringDoubleDictionary(const IPropertyView& view, Key key, double defValue = 0);
StringDoublePairDictionary GetStringStringDoublePairDictionary(const IPropertyView& view, Key key);

// -1 to -1 if it is missing.
IntRange GetIntRange(const IPropertyView& view, Key key);
DoubleRange GetDoubleRange(const IPropertyView& view, Key key);
// Zero if it is missing.
Util::Vec2 GetVec2(const IPropertyView& view, Key key);
Util::Vec3 GetVec3(const IPropertyView& view, Key key);
StringTuple GetStringTuple(const IPropertyView& view, Key key);

// The default also for a value of another kind, and for a text that can't be read.
Util::Vec2 GetVec2(const IPropertyView& view, Key key, Util::Vec2 defaultValue);
Util::Vec3 GetVec3(const IPropertyView& view, Key key, Util::Vec3 defaultValue);
StringPair GetStringString(const IPropertyView& view, Key key, std::string_view defaultKey = "", std::string_view defaultValue = "");

// The text with each property name in braces replaced by that property's text.
Str GetName(const IPropertyView& view, Key key = "Name");
Str ConvertName(const IPropertyView& view, std::string_view rawString);

}  // namespace IPropertyViewExtensions
}  // namespace IES
