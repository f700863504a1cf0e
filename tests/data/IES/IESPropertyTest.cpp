/*
 * Checks the value type IESProperty: which texts turn into numbers, what the getters return for
 * each held type, which pairs are equal and hash alike, and how collections are written as text.
 * The tests share no state. Three of them walk a table of cases held in a local array and stream a
 * text of the case into the failure message, since the line number alone wouldn't tell which case
 * broke.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "data/IES/IESProperty.h"
#include "foundation/Util/StringParserNew.h"

namespace IES {
namespace {

// The trimmed text has to parse as a whole, and the number is then written back in its shortest
// form, so "007" reads back as "7". A comma after a digit is dropped wherever it stands ("1,2" is
// 12), but a leading one leaves the text a String. "NaN" is matched with its case: "nan" stays
// text.
TEST(IESProperty, ATextBecomesANumberIfAllOfItIsOne) {
  const struct {
    const char *text, *written;
    ValueType type;
  } cases[] = {
      {"5", "5", ValueType::Number},
      {"007", "7", ValueType::Number},
      {" 42 ", "42", ValueType::Number},
      {"1e3", "1000", ValueType::Number},
      {"-0.25", "-0.25", ValueType::Number},
      {"+.5", "0.5", ValueType::Number},
      {"1,000", "1000", ValueType::Number},
      {"1,2", "12", ValueType::Number},
      {"1.10", "1.1", ValueType::Number},
      {"NaN", "NaN", ValueType::Number},
      {"Infinity", "Infinity", ValueType::Number},
      {"\t-Infinity ", "-Infinity", ValueType::Number},
      {"", "", ValueType::String},
      {"True", "True", ValueType::String},
      {"1.2.3", "1.2.3", ValueType::String},
      {",1", ",1", ValueType::String},
      {"0x10", "0x10", ValueType::String},
      {"5 a", "5 a", ValueType::String},
      {"nan", "nan", ValueType::String},
      {"Iron", "Iron", ValueType::String},
      {"\xEA\xB2\x80", "\xEA\xB2\x80", ValueType::String},
  };
  for (const auto& each : cases) {
    // Copy-initialisation, so this compiles only while the constructor from text isn't explicit.
    const IESProperty property = each.text;
    EXPECT_EQ(property.Type(), each.type) << each.text;
    EXPECT_EQ(property.GetString(), each.written) << each.text;
  }
  // A default Str is null, which is refused, while the empty text in the table above is a valid
  // String.
  const Str absent;
  EXPECT_THROW(IESProperty{absent}, ArgumentNullError);
}

// The held type decides how a value too big for GetInt comes out. A double is cut toward zero and
// stops at the limits, so 1e30 gives INT32_MAX. An int64 keeps its low 32 bits, so 4294967297,
// which is 2^32 + 1, gives 1. Values that aren't numbers read as 0.
TEST(IESProperty, NumbersConvertByTheTypeThatHoldsThem) {
  const struct {
    IESProperty property;
    double real;
    int32_t integer;
    int64_t big;
    const char* text;
  } cases[] = {
      {2.9, 2.9, 2, 2, "2.9"},
      {-2.9, -2.9, -2, -2, "-2.9"},
      {1e30, 1e30, INT32_MAX, INT64_MAX, "1E+30"},
      {0.1 + 0.2, 0.1 + 0.2, 0, 0, "0.30000000000000004"},
      {INT32_MIN, -2147483648.0, INT32_MIN, INT32_MIN, "-2147483648"},
      {int64_t{4294967297}, 4294967297.0, 1, 4294967297, "4294967297"},
      {int64_t{9007199254740993}, 9007199254740992.0, 1, 9007199254740993, "9007199254740993"},
      {"text", 0, 0, 0, "text"},
      {true, 0, 0, 0, "True"},
      {Util::Vec2(1, 2), 0, 0, 0, "(1,2)"},
      {IESProperty::Empty, 0, 0, 0, ""},
  };
  for (const auto& each : cases) {
    // Compared exactly: 9007199254740993 is 2^53 + 1, which a double can't hold, so Get gives a
    // value one lower while GetLong keeps the last digit.
    EXPECT_EQ(each.property.Get(), each.real) << each.text;
    EXPECT_EQ(each.property.GetInt(), each.integer) << each.text;
    EXPECT_EQ(each.property.GetLong(), each.big) << each.text;
    EXPECT_EQ(each.property.GetString(), each.text);
  }
}

TEST(IESProperty, EqualValuesOfOneKindAreEqualAndHashAlike) {
  const StringBoolDictionary flags{{"a", true}, {"b", false}};
  const std::pair<IESProperty, IESProperty> equal[] = {
      {5, 5.0},
      {int64_t{5}, 5},
      {0.0, -0.0},
      {"a", "a"},
      {Util::Vec2(1, 2), Util::Vec2(1, 2)},
      {Seq<int32_t>{1, 2}, Seq<int32_t>{1, 2}},
      {StringPair("a", "b"), StringPair("a", "b")},
      {flags, StringBoolDictionary{{"b", false}, {"a", true}}},
      {StringListDictionary{{"a", {"1"}}}, StringListDictionary{{"a", {"1"}}}},
  };
  for (const auto& [a, b] : equal) {
    EXPECT_EQ(a, b) << a.GetString().c_str();
    // Zero and minus zero differ in their bits, and the two flag dictionaries in the order they
    // were filled, so the hash may depend on neither.
    EXPECT_EQ(a.GetHashCode(), b.GetHashCode()) << a.GetString().c_str();
  }
  // Empty isn't equal even to itself, and the text "NaN" becomes a number that equals nothing.
  // true and "True" are written alike but differ in type.
  const std::pair<IESProperty, IESProperty> different[] = {
      {IESProperty::Empty, IESProperty::Empty},     {"NaN", "NaN"}, {5, 6}, {"a", "A"}, {Seq<int32_t>{1}, Seq<double>{1}}, {true, "True"},
      {StringPair("a", "b"), StringPair("a", "c")},
  };
  for (const auto& [a, b] : different) EXPECT_FALSE(a == b) << a.GetString().c_str();
}

TEST(IESProperty, HoldsEveryKindAndWritesWhatReadsBack) {
  const StringListDictionary lists{{"a", {"1", "2"}}, {"b", {"3"}}};
  EXPECT_EQ(IESProperty(Seq<Str>{"a", "b"}).GetString(), "{a,b}");
  EXPECT_EQ(IESProperty(StringIntDictionary{{"a", 1}}).GetString(), "{a:1}");
  EXPECT_EQ(IESProperty(StringTuple{"a", "b", "c"}).GetString(), "a:b:c");
  // The ends are given in the wrong order and come out sorted.
  EXPECT_EQ(IESProperty(IntRange(7, 3)).GetString(), "[3, 7]");
  EXPECT_EQ(Util::StringParserNew::ToStringListDictionary(IESProperty(lists).GetString()), lists);
  // These have no text of their own, but keep the one that they were read from.
  EXPECT_EQ(IESProperty(StringPair("a", "b")).GetString(), "");
  EXPECT_EQ(IESProperty(StringPair("a", "b"), "a:b").GetString(), "a:b");

  EXPECT_TRUE(IESProperty::IsEmpty(Seq<int32_t>()));
  EXPECT_EQ(IESProperty(Seq<int32_t>(empty)).Type(), ValueType::IntArray);
  // One minute into 2010 reads as 60: seconds counted from the start of that year.
  EXPECT_EQ(IESProperty(DateTime(2010, 1, 1, 0, 1, 0)).GetInt(), 60);

  IESProperty copy = lists;
  const IESProperty other = copy;
  // Self-assignment must not release the lists. The next line then gives `copy` another type, and
  // `other`, copied earlier, must still hold what it had.
  copy = copy;
  copy = 5;
  ASSERT_TRUE(other.ValueObject<StringListDictionary>());
  EXPECT_EQ(*other.ValueObject<StringListDictionary>(), lists);
  EXPECT_FALSE(other.ValueObject<Seq<Str>>());
}

}  // namespace
}  // namespace IES
