/*
 * Pins down the text helpers by pairs of input and expected result: conversion between UTF-8 and
 * UTF-16, substrings, trimming, splitting, joining, replacing and comparing without case.
 * Malformed text is replaced by U+FFFD and doesn't raise an error. Positions and lengths of
 * substrings count UTF-16 units although the text itself is UTF-8.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Str.h"
#include "base/Text.h"

namespace {

using Parts = std::vector<std::string_view>;

TEST(Text, ConvertsBetweenEncodings) {
  EXPECT_EQ(ToUtf16("a가😀"), u"a가\xD83D\xDE00");
  EXPECT_EQ(ToUtf8(u"a가\xD83D\xDE00"), "a가😀");
  struct Case {
    const char* bad;
    const char16_t* text;
  };
  // A sequence that began well and breaks off gives one U+FFFD as a whole, as E1 80 does. Bytes
  // that can't belong together give one each: after ED no A0 may follow, so ED A0 80 gives three.
  for (const Case& c : std::initializer_list<Case>{{"\x80z", u"\xFFFDz"},
                                                   {"\xE1\x80z", u"\xFFFDz"},                // cut short
                                                   {"\xC0\xAFz", u"\xFFFD\xFFFDz"},          // overlong "/"
                                                   {"\xED\xA0\x80", u"\xFFFD\xFFFD\xFFFD"},  // half a pair
                                                   {"\xF4\x90\x80\x80", u"\xFFFD\xFFFD\xFFFD\xFFFD"},
                                                   {"\xF0\x9F\x98", u"\xFFFD"}})
    EXPECT_EQ(ToUtf16(c.bad), c.text);
  // Both halves are there but in the wrong order, so they form no pair.
  EXPECT_EQ(ToUtf8(u"\xDE00\xD83D"), "\uFFFD\uFFFD");
}

TEST(Text, CountsUtf16Units) {
  EXPECT_EQ(Utf16Length("a가😀"), 4u);
  EXPECT_EQ(Utf16Substring("a가😀b", 1, 3), "가😀");
  EXPECT_EQ(Utf16Substring("a가😀b", 1, 2), "가");  // no half characters
  // Unit 3 is the second half of the emoji, which is dropped, and unit 4 is the b.
  EXPECT_EQ(Utf16Substring("a가😀b", 3, 2), "b");
  EXPECT_EQ(Utf16Substring("a가😀b", 2), "😀b");
  // A start at the very end is allowed and the length is cut to what is left. A start beyond the
  // end throws.
  EXPECT_EQ(Utf16Substring("ab", 2, 5), "");
  EXPECT_THROW(Utf16Substring("ab", 3), OutOfRangeError);
}

TEST(Text, Trims) {
  EXPECT_EQ(Trim(" \t\u3000a b\u00A0\u2003\n"), "a b");
  EXPECT_EQ(TrimStart("\u0085 a "), "a ");
  EXPECT_EQ(TrimEnd(" a\u2028"), " a");
  EXPECT_EQ(Trim("\u200Ba\x85"), "\u200Ba\x85");  // a joiner isn't white, nor is a stray byte
  // The second argument is a set of characters, not a prefix. The closing bracket isn't in it and
  // stops the trimming.
  EXPECT_EQ(Trim("(a,(b),", "(,"), "a,(b)");
  EXPECT_EQ(TrimStart("((", "("), "");
  EXPECT_EQ(TrimEnd("((", "("), "");
  EXPECT_TRUE(IsNullOrWhiteSpace(Str()));
  EXPECT_TRUE(IsNullOrWhiteSpace(" \u3000"));
  EXPECT_FALSE(IsNullOrWhiteSpace(" .\u3000"));
}

TEST(Text, SplitsJoinsAndReplaces) {
  EXPECT_EQ(Split("a,,b,", ','), (Parts{"a", "", "b", ""}));
  EXPECT_EQ(Split("a,,b,", ',', true), (Parts{"a", "b"}));
  EXPECT_EQ(Split("", ','), Parts{""});
  EXPECT_EQ(Split("", ',', true), Parts{});
  EXPECT_EQ(Split("a::b:c", "::"), (Parts{"a", "b:c"}));
  EXPECT_EQ(Split("ab", ""), Parts{"ab"});
  EXPECT_EQ(Join(", ", std::vector<Str>{"a", {}, "b"}), "a, , b");
  EXPECT_EQ(Join(", ", Parts{}), "");
  // The search goes on behind what was replaced: the first two letters become one and the third is
  // left over.
  EXPECT_EQ(Replace("aaa", "aa", "a"), "aa");
  EXPECT_EQ(Replace("abc", "", "x"), "abc");
}

TEST(Text, ChangesAndIgnoresCase) {
  // Letters whose other case would be two letters, or a plain i, stay as they are.
  EXPECT_EQ(ToUpper("aé가ßяı"), "AÉ가ßЯı");
  EXPECT_EQ(ToLower("AÉ가Яİ"), "aé가яİ");
  EXPECT_TRUE(EqualsIgnoreCase("Éa", "éA"));
  EXPECT_FALSE(EqualsIgnoreCase("a", "ab"));
  EXPECT_FALSE(EqualsIgnoreCase("title", "tıtle"));
  EXPECT_TRUE(ContainsIgnoreCase("Blaues ÖL", "öl"));
  EXPECT_TRUE(ContainsIgnoreCase("a", ""));
}

}  // namespace
