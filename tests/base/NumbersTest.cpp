/*
 * Pins down how text becomes numbers and back, and how reals become integers. TryParse reports
 * failure by its result and leaves a zero behind, whereas the Parse functions throw: FormatError
 * for malformed text, OverflowError for a proper number that the type can't hold. G15, G7 and R
 * turn reals into text, and ToInt and its relatives clamp instead of failing. Three of the tests
 * walk tables of cases; none depends on another.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "base/Errors.h"
#include "base/Numbers.h"

namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

TEST(Numbers, ReadsIntegersWithinTheirType) {
  struct Case {
    const char* text;
    bool good;
    int32_t value;
  };
  // White space around the number and one sign are accepted, and leading zeros are harmless. Group
  // commas, decimal points, hexadecimal and inner spaces are refused, and so is the no-break space
  // C2 A0, which doesn't count as white space here.
  for (const Case& c : std::initializer_list<Case>{{"0", true, 0},
                                                   {" \t+12\r\n", true, 12},
                                                   {"-0012", true, -12},
                                                   {"2147483647", true, INT32_MAX},
                                                   {"2147483648", false, 0},
                                                   {"-2147483648", true, INT32_MIN},
                                                   {"-2147483649", false, 0},
                                                   {"99999999999999999999999", false, 0},
                                                   {"", false, 0},
                                                   {" ", false, 0},
                                                   {"-", false, 0},
                                                   {"+-1", false, 0},
                                                   {"- 1", false, 0},
                                                   {"1 2", false, 0},
                                                   {"1,2", false, 0},
                                                   {"1.0", false, 0},
                                                   {"0x10", false, 0},
                                                   {"1\xC2\xA0", false, 0}}) {
    // Starts at 77 so that a failure which leaves the variable untouched shows up: the table
    // expects 0 there.
    int32_t value = 77;
    EXPECT_EQ(TryParse(c.text, value), c.good) << c.text;
    EXPECT_EQ(value, c.value) << c.text;
  }
  EXPECT_EQ(ParseInt64("-9223372036854775808"), INT64_MIN);
  EXPECT_EQ(ParseUInt64("18446744073709551615"), UINT64_MAX);
  // A minus sign is proper syntax for an unsigned type too. -0 is 0, and -1 is out of range rather
  // than malformed.
  EXPECT_EQ(ParseUInt32("-0"), 0u);
  EXPECT_THROW(ParseUInt32("-1"), OverflowError);
  EXPECT_THROW(ParseUInt64("18446744073709551616"), OverflowError);
  // The digits exceed the range long before the x, yet the bad format wins, so the whole text is
  // checked before an overflow is reported.
  EXPECT_THROW(ParseInt32("99999999999x"), FormatError);
}

TEST(Numbers, ReadsReals) {
  struct Case {
    const char* text;
    double value;
  };
  // Commas between or after the digits of the whole part are skipped wherever they stand, so "1,2"
  // is 12. Numbers too small for a double become 0 without failing, even if the exponent itself
  // would fit no integer, while 5e-324, the smallest double above zero, survives.
  for (const Case& c : std::initializer_list<Case>{{"1.5", 1.5},
                                                   {" +.5\n", .5},
                                                   {"5.", 5},
                                                   {"-1e3", -1000},
                                                   {"1E+03", 1000},
                                                   {"1,2", 12},
                                                   {"1,234,.5", 1234.5},
                                                   {"1e-999", 0},
                                                   {"0.000001e-400", 0},
                                                   {"0e99999999999999999999", 0},
                                                   {"1e-99999999999999999999", 0},
                                                   {"5e-324", 5e-324},
                                                   {"0.33333333333333331", 1. / 3},
                                                   {" Infinity", kInfinity},
                                                   {"-Infinity", -kInfinity}}) {
    double value = 77;
    EXPECT_TRUE(TryParse(c.text, value)) << c.text;
    EXPECT_EQ(value, c.value) << c.text;
  }
  // NaN equals nothing and -0 equals 0, so neither can be checked by the comparison in the table.
  EXPECT_TRUE(std::isnan(ParseDouble(" NaN ")));
  EXPECT_TRUE(std::signbit(ParseDouble("-0")));
  // Refused are texts without a digit, commas before the first digit or behind the point,
  // unfinished exponents, other spellings of the special values, hexadecimal and suffixes. Numbers
  // that are too large fail as well, unlike those that are too small.
  for (const char* text : {"",     ".",      "-",     "e5",  "1e",       "1e+",    "1e5.0",
                           ",1",   ".1,2",   "1.2.3", "inf", "infinity", "nan",    "+Infinity",
                           "-nan", "nan(1)", "0x1p3", "1f",  "1e999",    "-1e999", "1e99999999999999999999"}) {
    double value = 77;
    EXPECT_FALSE(TryParse(text, value)) << text;
    EXPECT_EQ(value, 0) << text;
  }
  EXPECT_THROW(ParseDouble("1e999"), OverflowError);
  EXPECT_THROW(ParseDouble("1e999x"), FormatError);
  // Fits a double but not a float, whose largest value is about 3.4e38.
  EXPECT_THROW(ParseFloat("1e39"), OverflowError);
  // Read as a double first, this would round twice and end one step lower.
  EXPECT_EQ(ParseFloat("1.00000017881393432617187500000001"), 1.00000024f);
}

// G15 rounds to 15 digits. R keeps those 15 if they read back as the same double and takes 17
// otherwise: 0.1 stays "0.1", but 0.1 + 0.2 needs "0.30000000000000004".
TEST(Numbers, WritesRealsInTwoForms) {
  struct Case {
    double value;
    const char *g15, *r;
  };
  // The exponent form begins below 0.0001 and where the whole part has more digits than the
  // precision in use. That is why 1234567890123456, with 16 digits, gets an exponent from G15 but
  // none from R, which needed 17 digits for it, whereas 1e15 does with 15 digits and gets one from
  // both.
  for (const Case& c : std::initializer_list<Case>{{0, "0", "0"},
                                                   {-0., "0", "-0"},
                                                   {-12, "-12", "-12"},
                                                   {0.1, "0.1", "0.1"},
                                                   {0.1 + 0.2, "0.3", "0.30000000000000004"},
                                                   {1. / 3, "0.333333333333333", "0.33333333333333331"},
                                                   {0.0001, "0.0001", "0.0001"},
                                                   {0.00001, "1E-05", "1E-05"},
                                                   {999999999999999, "999999999999999", "999999999999999"},
                                                   {1e15, "1E+15", "1E+15"},
                                                   {1234567890123456, "1.23456789012346E+15", "1234567890123456"},
                                                   {1e20, "1E+20", "1E+20"},
                                                   {1.5e-300, "1.5E-300", "1.5E-300"},
                                                   {std::numeric_limits<double>::max(), "1.79769313486232E+308", "1.7976931348623157E+308"},
                                                   {kNaN, "NaN", "NaN"},
                                                   {-kInfinity, "-Infinity", "-Infinity"}}) {
    EXPECT_EQ(G15(c.value), c.g15);
    EXPECT_EQ(R(c.value), c.r);
  }
  EXPECT_EQ(G7(0.1f), "0.1");
  // For a float the two precisions are 7 and 9 digits: 16777216 has eight, too many for G7 but not
  // for R.
  EXPECT_EQ(G7(16777216.f), "1.677722E+07");
  EXPECT_EQ(R(16777216.f), "16777216");
  EXPECT_EQ(R(1.f / 3), "0.333333343");
}

// The fraction is cut off first, then the result is clamped to the range of the type, and NaN
// becomes 0. A plain cast would be undefined for values out of range.
TEST(Numbers, TurnsRealsIntoIntegers) {
  EXPECT_EQ(ToInt(-1.9), -1);
  EXPECT_EQ(ToInt(2147483647.9), INT32_MAX);
  // Cutting off the fraction already lands on INT32_MIN, so this one is in range.
  EXPECT_EQ(ToInt(-2147483648.9), INT32_MIN);
  EXPECT_EQ(ToInt(kInfinity), INT32_MAX);
  EXPECT_EQ(ToInt(kNaN), 0);
  EXPECT_EQ(ToInt64(1e19), INT64_MAX);
  EXPECT_EQ(ToInt64(-1e19), INT64_MIN);
  EXPECT_EQ(ToInt64(kNaN), 0);
  // -0.5 becomes 0 by losing its fraction, -5 by clamping.
  EXPECT_EQ(ToUInt(-0.5), 0u);
  EXPECT_EQ(ToUInt(-5), 0u);
  EXPECT_EQ(ToUInt(4294967295.5), UINT32_MAX);
  EXPECT_EQ(ToUInt64(1e20), UINT64_MAX);
  EXPECT_EQ(ToUInt64(kNaN), 0u);
}

TEST(Numbers, RoundsHalvesToEven) {
  EXPECT_EQ(RoundHalfEven(0.5), 0);
  EXPECT_EQ(RoundHalfEven(1.5), 2);
  EXPECT_EQ(RoundHalfEven(-2.5), -2);
  // 0.125 and 0.375 are exact in binary and thus real ties: 12.5 hundredths go to the even 12, and
  // 37.5 to 38.
  EXPECT_EQ(RoundHalfEven(0.125, 2), 0.12);
  EXPECT_EQ(RoundHalfEven(0.375, 2), 0.38);
  // Scaling by 10^15 would exceed the largest double, so a number this big has to come back
  // unchanged.
  EXPECT_EQ(RoundHalfEven(1e300, 15), 1e300);
  // 15 digits, as used in the line above, are accepted; 16 are not.
  EXPECT_THROW(RoundHalfEven(1, 16), OutOfRangeError);
}

}  // namespace
