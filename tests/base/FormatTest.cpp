#include <gtest/gtest.h>

#include <cmath>

#include "base/Enum.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Sym.h"

namespace shop {

ENUM(Fruit, uint8_t, Apple, Pear = 200);
enum class Plain : int8_t { Low = -3 };

struct Money {
  int amount;
};
void AppendText(std::string& out, const Money& money, std::string_view spec) {
  out += std::to_string(money.amount);
  out += spec.empty() ? "g" : spec;
}

}  // namespace shop

namespace {

TEST(Format, FillsPlacesByIndexWidthAndPattern) {
  EXPECT_EQ(Format("{1}-{0}-{1}", 1, "a"), "a-1-a");
  EXPECT_EQ(Format("[{0,5:00.00},{1,5:00.00}]", .5, 1.5708), "[00.50,01.57]");
  EXPECT_EQ(Format("{0,4}|{0,-4}|{0, 1 }", "가나"), "  가나|가나  |가나");
  EXPECT_EQ(Format("{{{0:0}}}", 7), "{7}");
  EXPECT_EQ(Format("{0}{{}}", 7), "7{}");
  EXPECT_EQ(Format("100% {0} {"), "100% {0} {");  // without arguments nothing is a place
  for (const char* bad : {"{", "}", "{0", "{0:", "a}b", "{}", "{a}", "{-1}", "{0 0}", "{0,}", "{0,a}", "{0:{0}}", "{1}",
                          "{99999999999999999999}", "{0,99999999999}", "{0:Q}"})
    EXPECT_THROW(Format(bad, 1), FormatError) << bad;
}

TEST(Format, WritesEachKindOfArgument) {
  EXPECT_EQ(Format("{0} {1} {2} {3}", true, 'c', int8_t{-5}, uint64_t{18446744073709551615u}), "True c -5 18446744073709551615");
  EXPECT_EQ(Format("{0} {1} {2} {3}", 0.1f, 0.1 + 0.2, 1e20, NAN), "0.1 0.3 1E+20 NaN");
  const char* none = nullptr;
  EXPECT_EQ(Format("[{0}{1}{2}{3}{4}{5}]", Str(), none, nullptr, Str("a"), std::string("b"), Sym("c")), "[abc]");
  EXPECT_EQ(Format("{0} {0:D} {1} {2}", shop::Fruit::Pear, static_cast<shop::Fruit>(9), shop::Plain::Low), "Pear 200 9 -3");
  EXPECT_EQ(Format("{0} {0:s}", shop::Money{5}), "5g 5s");
}

TEST(Format, WritesNumbersByStandardAndCustomPatterns) {
  struct Case {
    FormatArg value;
    const char *format, *text;
  };
  for (const Case& c : std::initializer_list<Case>{{1234567, "{0:n0}", "1,234,567"},
                                                   {999, "{0:n0}", "999"},
                                                   {-999999.5, "{0:N0}", "-1,000,000"},
                                                   {INT64_MIN, "{0:N}", "-9,223,372,036,854,775,808.00"},
                                                   {2.675, "{0:F2}", "2.68"},
                                                   {-0.001, "{0:F2}", "0.00"},
                                                   {0.5, "{0:F0}", "1"},
                                                   {0.05, "{0:F0}", "0"},
                                                   {1e20, "{0:f1}", "100000000000000000000.0"},
                                                   {-7, "{0:D2}", "-07"},
                                                   {255, "{0:X}/{0:x4}", "FF/00ff"},
                                                   {int16_t{-1}, "{0:X8}", "0000FFFF"},
                                                   {12.345, "{0:P0}/{0:P}", "1,235 %/1,234.50 %"},
                                                   {1. / 3, "{0:G}/{0:G3}/{0:R}", "0.333333333333333/0.333/0.33333333333333331"},
                                                   {1234567, "{0:G}/{0:G3}/{0:E2}", "1234567/1.23E+06/1.23E+006"},
                                                   {0.00001234, "{0:G2}", "1.2E-05"},

                                                   {0, "{0:#,###}", ""},
                                                   {1234567, "{0:#,###}", "1,234,567"},
                                                   {12, "{0:#,##0000}", "0,012"},
                                                   {5, "{0:0.##}", "5"},
                                                   {0.125, "{0:0.##}", "0.13"},
                                                   {-0.125, "{0:0.##}", "-0.13"},
                                                   {9.999, "{0:00.00}", "10.00"},
                                                   {1.5, "{0:0.0#####}", "1.5"},
                                                   {2, "{0:0.0#####}", "2.0"},
                                                   {0.25, "{0:.00}/{0:#.#}", ".25/.3"},
                                                   {0.345, "{0:0%}", "35%"},
                                                   {1234567890, "{0:#,##0,,M}", "1,235M"},
                                                   {5551234, "{0:###-####}", "555-1234"},
                                                   {12345, "{0:0.0E+00}", "1.2E+04"},
                                                   {-5, "{0:0;minus 0;none}", "minus 5"},
                                                   {0, "{0:0;minus 0;none}", "none"},
                                                   {-0.2, "{0:0;minus 0;none}", "none"},
                                                   {-5, "{0:0;;none}", "-5"},
                                                   {3, "{0:0' #;'\\0}", "3 #;0"}})
    EXPECT_EQ(FormatV(c.format, &c.value, 1), c.text) << c.format;
}

}  // namespace
