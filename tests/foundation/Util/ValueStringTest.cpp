/*
 * Pins down how numbers, vectors, ranges, pairs and maps are read from text and written back, and
 * which malformed texts are refused, skipped or replaced by a default. The strict readers go
 * through Failure, which turns an exception into a short string so that its kind and message are
 * compared in one step. The remaining tests compare parsed values with literals, and the writing
 * test feeds some of its own output to the matching reader. No test leaves state behind for
 * another.
 */
#include <gtest/gtest.h>

#include <functional>

#include "base/Errors.h"
#include "base/Format.h"
#include "foundation/Util/SimpleTokenizer.h"
#include "foundation/Util/StringFormatter.h"

using namespace Util::StringParserNew;
using namespace Util::StringFormatter;
using Util::Vec2, Util::Vec3, Util::Range;

namespace {

// The message of what is thrown, behind a letter for its kind.
template <class Read>
std::string Failure(Read read, std::string_view text) {
  // Handlers are tried from top to bottom, so OutOfRangeError has to stay ahead of ArgumentError
  // in case the one derives from the other. An exception of a kind not listed here escapes and
  // fails the whole test.
  try {
    read(text);
  } catch (const OutOfRangeError&) {
    // Only the kind counts here and for overflow, so the table holds a bare letter and no message
    // text.
    return "R";
  } catch (const ArgumentError& e) {
    return std::string("A ") + e.what();
  } catch (const FormatError& e) {
    return std::string("F ") + e.what();
  } catch (const OverflowError&) {
    return "O";
  }
  return "none";
}

TEST(ValueString, StrictReadersTellWhatIsWrong) {
  struct Case {
    // Lambdas without captures convert to this plain pointer and drop the result, which lets
    // readers of different return types share one column.
    void (*read)(string_view);
    const char *text, *failure;
  } cases[] = {
      {[](string_view t) { ToIntArray(t); }, "", "A property was null or empty"},
      {[](string_view t) { ToIntArray(t); }, "1,2", "F { expected in _ToArray"},
      {[](string_view t) { ToIntArray(t); }, "{1,x}", "F Input string was not in a correct format."},
      {[](string_view t) { ToIntArray(t); }, "{3000000000}", "O"},
      {[](string_view t) { ToVec2Array(t); }, "{}", "F ( expected in _ToArray"},
      {[](string_view t) { ToVec2Array(t); }, "{(1,2);}", "F ( expected in _ToArray"},
      {[](string_view t) { ToVec2Array(t); }, "{)(1,2)}", "R"},
      {[](string_view t) { ToVec2Array(t); }, "}(1,2){", "R"},
      {[](string_view t) { ToVec2(t); }, "(1,2,3)", "F element count invalid in ToVec2"},
      {[](string_view t) { ToVec2(t); }, "(1,2,)", "F element count invalid in ToVec2"},
      {[](string_view t) { ToVec2(t); }, "(1)", "F Invalid element count in Vec2"},
      {[](string_view t) { ToVec3(t); }, "1,2,3)", "F ( expected in Vec3"},
      {[](string_view t) { ToVec3(t); }, "#FF80", "R"},
      {[](string_view t) { ToVec3(t); }, "#FF80G0", "F Input string was not in a correct format."},
      {[](string_view t) { ToIntRange(t); }, "[-2,3]", "F fail to parse min value as integer:"},
      {[](string_view t) { ToIntRange(t); }, "[2,x]", "F fail to parse max value as integer:x"},
      {[](string_view t) { ToDoubleRange(t); }, "1,5", "F [ expected in DoubleRange"},
      {[](string_view t) { ToIntRange(t); }, "", "A 'property' was null or empty"},
      {[](string_view t) { ToColorRGB(t); }, "255,128", "F element count was not enough."},
      {[](string_view t) { ToColorRGB(t); }, "256,0,0", "O"},
      {[](string_view t) { ToBool(t); }, "1", "F String was not recognized as a valid Boolean."},
      {[](string_view t) { ToStringVec2(t); }, "gate:1,2,3", "F _ToStringVec2 - element count invalid in ToVec2"},
      {[](string_view t) { ToStringBoolTupleArraySafe(t); }, "{a:b:maybe}", "F String was not recognized as a valid Boolean."},
      {[](string_view t) { ToBoolStringArray(t); }, "{(true:a),}", "F ( expected in Vec2List"},
      {[](string_view t) { ToBoolStringArray(t); }, "{(maybe:a)}", "F String was not recognized as a valid Boolean."},
  };
  // The text is printed on a mismatch because the loop would otherwise not tell which row failed.
  for (const Case& c : cases) EXPECT_EQ(Failure(c.read, c.text), c.failure) << c.text;
}

TEST(ValueString, Lists) {
  // Empty braces are a valid empty list of integers, whereas ToVec2Array refuses the same text for
  // want of a parenthesis.
  EXPECT_EQ(ToIntArray("{}"), Seq<int32_t>());
  // Commas and semicolons may be mixed, blanks around a number are ignored, and the empty entry
  // between two commas is skipped instead of becoming 0.
  EXPECT_EQ(ToIntArray("{1; -2 ,,3}"), Seq<int32_t>({1, -2, 3}));
  // This reader needs no braces and puts 0 where an entry is no number, so the length still
  // matches the text.
  EXPECT_EQ(ToIntArrayOrDefault("1,x"), Seq<int32_t>({1, 0}));
  EXPECT_EQ(ToDoubleArray("{1.5,2E-3}"), Seq<double>({1.5, 0.002}));
  EXPECT_EQ(ToBoolArraySafe("{True,false,x}"), Seq<bool>({true, false, false}));
  // Unlike in a list of integers, a blank entry stays as an empty string, which keeps later
  // entries at their positions.
  EXPECT_EQ(ToStringArray("{a, ,b}"), Seq<Str>({"a", "", "b"}));
  EXPECT_EQ(ToStringArray("{{a b}}"), Seq<Str>({"a b"}));
  // With a separator given, the comma is an ordinary character, so the second entry is "b,c".
  EXPECT_EQ(ToStringArraySafe("{a|b,c}", "|"), Seq<Str>({"a", "b,c"}));
  EXPECT_EQ(ToStringArraySafe(Str()), Seq<Str>());
  EXPECT_EQ(ToVec2Array("{(1,2), (3;4)}"), Seq<Vec2>({{1, 2}, {3, 4}}));
  EXPECT_EQ(ToVec3Array("{(#FF8000)}"), Seq<Vec3>({{255, 128, 0}}));
  // The missing closing brace is tolerated. A vector with too few numbers becomes all zero, not a
  // half-filled (4,5,0).
  EXPECT_EQ(ToVec3ArraySafe("{(1,2,3);(4,5);"), Seq<Vec3>({{1, 2, 3}, {}}));
  // A hyphen separates bounds too, and bounds in the wrong order are swapped: [9-6] becomes 6 to
  // 9.
  EXPECT_EQ(ToIntRangeArray("{[1,5];[9-6]}"), Seq<Range<int32_t>>({{1, 5}, {6, 9}}));
}

TEST(ValueString, SingleValues) {
  // The parentheses and the count are right, so components that are no numbers become 0 without an
  // exception.
  EXPECT_EQ(ToVec2("(a,b)"), Vec2());
  EXPECT_EQ(ToVec2Safe("(1,2,3)", {}), Vec2(1, 2));
  // The default is returned only where the form is wrong, here without parentheses. One number too
  // many, as above, is just dropped.
  EXPECT_EQ(ToVec2Safe("1,2", {7, 7}), Vec2(7, 7));
  // The safe reader does not take the hexadecimal form and falls back to its default, while the
  // strict one reads FF, 80 and 00 as 255, 128 and 0.
  EXPECT_EQ(ToVec3Safe("#FF8000", {7, 7, 7}), Vec3(7, 7, 7));
  EXPECT_EQ(ToVec3("#FF8000"), Vec3(255, 128, 0));
  for (const char* text : {"[1-5]", "[1;5]", "[ 1, 5 ]", "[5,1]", "[1,5,9]"}) EXPECT_EQ(ToIntRange(text), Range<int32_t>(1, 5)) << text;
  EXPECT_EQ(ToIntRange("[3]"), Range<int32_t>(3));
  EXPECT_EQ(ToDoubleRange("[0.5, 2]"), Range<double>(0.5, 2));
  // Red goes to the highest byte, 255 = FF, then 128 = 80 and 0 = 00. A fourth number is ignored.
  EXPECT_EQ(ToColorRGB("255;128; 0 ;7"), 0xFF8000);
  EXPECT_TRUE(ToBool(" TRUE "));
  // The second argument counts only for text that is no Boolean, so "False" stays false below.
  EXPECT_TRUE(ToTryBool("x", true));
  EXPECT_FALSE(ToTryBool("False", true));
}

TEST(ValueString, PairsAndTriples) {
  // A name without a colon counts as 1, but a colon with nothing behind it gives 0.
  EXPECT_EQ(ToStringInt(" Sword "), pair(Str("Sword"), 1));
  EXPECT_EQ(ToStringInt("Sword:"), pair(Str("Sword"), 0));
  EXPECT_EQ(ToStringInt("Sword:3:9"), pair(Str("Sword"), 3));
  EXPECT_EQ(ToStringInt(""), pair(Str(), 0));
  EXPECT_TRUE(ToStringInt("").first.IsNull());
  EXPECT_EQ(ToIntString("7: a "), pair(7, Str("a")));
  EXPECT_EQ(ToStringBool("a").second, true);
  EXPECT_EQ(ToStringVec2("(gate:10,20)"), pair(Str("gate"), Vec2(10, 20)));
  // Parentheses may enclose the whole pair. Around the vector alone they cost its first component:
  // x becomes 0, while y is still read as 20.
  EXPECT_EQ(ToStringVec2("gate:(10,20)"), pair(Str("gate"), Vec2(0, 20)));
  EXPECT_EQ(ToStringVec2Array("{(a:1,2)(b)}"), (Seq<pair<Str, Vec2>>{{"a", {1, 2}}, {"b", {}}}));
  EXPECT_EQ(ToStringTupleArraySafe("{a: b :c;d:e}"), (Seq<Util::StringTuple>{{"a", "b", "c"}, {"d", "e", ""}}));
  EXPECT_EQ(ToStringBoolTuple("a:b: true"), (Util::StringBoolTuple{"a", "b", true}));
}

TEST(ValueString, Maps) {
  // Repeated keys add up, 1 + 2 = 3, and a key without a number adds 1.
  EXPECT_EQ(ToStringIntDictionary("{a:1,a:2,b}"), (Dict<Str, int32_t>{{"a", 3}, {"b", 1}}));
  // Here the last value of a repeated key wins, and the key is trimmed; the reader of doubles
  // below keeps the trailing blank in its key.
  EXPECT_EQ(ToStringDictionary("{a : 1,a:2}"), (Dict<Str, Str>{{"a", "2"}}));
  EXPECT_TRUE(ToStringDoubleDictionary("{a :1}").contains("a "));
  EXPECT_EQ(ToIntIntDictionary("{1:2;x:3}"), (Dict<int32_t, int32_t>{{1, 2}, {0, 3}}));
  EXPECT_EQ(ToStringListDictionary("{a:1, ,b:2,a:3}"), (Dict<Str, Seq<Str>>{{"a", {"1", "3"}}, {"b", {"2"}}}));
  // The first entry of a repeated key wins here. Entries whose number can't be read, or with fewer
  // than three fields, are left out.
  EXPECT_EQ(ToStringDoublePairDictionary("{k:x:1,k:y:2,m:z:q,n:1}"), (Dict<Str, pair<Str, double>>{{"k", {"x", 1}}}));
  EXPECT_EQ(ToKeyValueListDictionary("{k:x:1,k:y:2}"), (Dict<Str, Seq<pair<Str, Str>>>{{"k", {{"x", "1"}, {"y", "2"}}}}));
  // A group without a single whole pair, such as (x), is left out and leaves no empty list behind.
  EXPECT_EQ(ToBoolStringArray("{(true:a,false:b)(x)(True:c) }"), (Seq<Seq<pair<bool, Str>>>{{{true, "a"}, {false, "b"}}, {{true, "c"}}}));
}

TEST(ValueString, WhatIsWrittenReadsBack) {
  // In doubles, 0.1 + 0.2 is 0.30000000000000004. It is written as 0.3, so this list is not
  // expected to read back exactly.
  const Seq<double> reals{0.5, 1e15, 0.00001, 0.1 + 0.2};
  EXPECT_EQ(ToStringList(reals), "{0.5;1E+15;1E-05;0.3}");
  EXPECT_EQ(ToStringList(Seq<Str>{"a", "b"}), "{a,b}");
  EXPECT_EQ(ToStringList(Seq<int32_t>()), "{}");
  const Seq<Vec2> vectors{{1, 2}, {3.5, -4}};
  EXPECT_EQ(ToStringList(vectors), "{(1,2);(3.5,-4)}");
  EXPECT_EQ(ToVec2Array(ToStringList(vectors)), vectors);
  const Seq<Range<int32_t>> ranges{{1, 5}, {6, 9}};
  EXPECT_EQ(ToStringList(ranges), "{[1, 5];[6, 9]}");
  EXPECT_EQ(ToIntRangeArray(ToStringList(ranges)), ranges);
  const Seq<Util::StringTuple> triples{{"a", "", "c"}, {"d", "e", ""}};
  // Empty fields keep their colons, otherwise "c" would move up to second place when read again.
  EXPECT_EQ(ToIESFormStringList(triples), "{a::c;d:e:}");
  EXPECT_EQ(ToStringTupleArraySafe(ToIESFormStringList(triples)), triples);
  EXPECT_EQ(ToIESFormString(Dict<Str, Str>{{"hp", "10"}, {"name", "x"}}), "{hp:10;name:x}");
  EXPECT_EQ(ToIESFormStringList(Dict<Str, double>{{"a", 1.5}}), "{a:1.5}");
  const Dict<Str, Seq<Str>> lists{{"a", {"1", "2"}}, {"b", {"3"}}};
  // A list is flattened to one entry for each value with its key repeated, and the reader gathers
  // these into lists again.
  EXPECT_EQ(ToIESFormStringList(lists), "{a:1;a:2;b:3}");
  EXPECT_EQ(ToStringListDictionary(ToIESFormStringList(lists)), lists);
}

TEST(SimpleTokenizer, WordsAndPhrases) {
  // A quote opens a phrase only at the start of a token, so ab"cd stays one word. The character
  // right after a closing quote is swallowed whatever it is: "ab"cd loses its c, and the Korean
  // row loses one whole character, not one byte. A phrase left open runs to the end of the line,
  // and an escaped quote is plain text.
  const std::pair<const char*, Seq<Str>> cases[] = {
      {" give \t\"Iron Sword\"  3 ", {"give", "Iron Sword", "3"}},
      {"\"ab\"cd", {"ab", "d"}},
      {"ab\"cd \"\" \"open end", {"ab\"cd", "", "open end"}},
      {R"(say\" "he said \"no\"" x)", {"say\"", "he said \"no\"", "x"}},
      {"\"끝\"가나", {"끝", "나"}},
      {"", {}},
  };
  for (auto& [line, tokens] : cases) EXPECT_EQ(Util::SimpleTokenizer().Tokenize(line), tokens) << line;
}

}  // namespace
