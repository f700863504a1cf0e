/*
 * Turns enum names into values and back, and reads and changes single bits of an integer. The
 * sample enum gives one value two names, so parsing accepts both while writing has to choose one.
 * Failures are checked in both forms, as an exception's text and as a false result with the output
 * reset.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "foundation/Util/BitFlagsExtensions.h"
#include "foundation/Util/EnumHelper.h"

namespace {

ENUM(Sample, uint8_t, Alpha = 1, Beta = 1, Gamma = 2);
using Helper = Util::EnumHelper<Sample>;

// Gives "" if the call throws nothing; exceptions of other types pass through and fail the test.
template <class Call>
std::string Message(Call call) {
  try {
    call();
  } catch (const InvalidOperationError& e) {
    return e.what();
  }
  return "";
}

TEST(EnumHelper, ReadsNamesOnly) {
  EXPECT_EQ(Helper::Parse("Beta"), Sample::Alpha);
  EXPECT_EQ(Helper::Parse("gamma", true), Sample::Gamma);
  for (const char* text : {"alpha", "2", " Gamma", "Alpha, Gamma", ""}) {
    // Starts from a valid value to show that failure resets it to zero, which has no name here.
    Sample value = Sample::Gamma;
    EXPECT_FALSE(Helper::TryParse(text, value)) << text;
    EXPECT_EQ(value, Sample());
  }
  EXPECT_EQ(Message([] { Helper::Parse("Foo"); }), "value Foo is not a valid 'Sample' value");
}

TEST(EnumHelper, WritesTheFirstName) {
  EXPECT_EQ(Helper::Write(Sample::Beta), "Alpha");
  EXPECT_EQ(Message([] { Helper::Write(Sample(7)); }), "value 7 is not a valid 'Sample' value");
  Str text = "old";
  EXPECT_FALSE(Helper::TryWrite(Sample(7), text));
  EXPECT_TRUE(text.IsNull());
}

TEST(BitFlags, ReadAndChangeOneBit) {
  // Bit 31 is the sign bit, so setting it alone gives the lowest integer.
  EXPECT_EQ(Util::SetBitFlags(0, 31), INT32_MIN);
  EXPECT_TRUE(Util::GetBitFlags(-1, 31));
  EXPECT_EQ(Util::UnsetBitFlags(-1, 0), -2);
  EXPECT_EQ(Util::ToggleBitFlags(5, 0), 4);
  for (int index : {-1, 32}) EXPECT_THROW(Util::GetBitFlags(1, index), OutOfRangeError);
  EXPECT_EQ(Util::ToBinaryString(5), "00000000000000000000000000000101");
}

}  // namespace
