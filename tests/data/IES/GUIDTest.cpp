/*
 * Checks how ids are made from time, count and machine, how ids are mapped to the handles of a
 * session, and how dates turn into seconds. Generator and map are static, so each test sets the
 * machine number itself or removes the handles it made.
 */
#include <gtest/gtest.h>

#include "data/IES/DateTimeConverter.h"
#include "data/IES/GUID.h"

namespace IES {
namespace {

TEST(GUIDGen, PutsTimeCountAndMachineIntoAnId) {
  GUIDGen::Init(5);
  GUIDGen::CreateGUID(DateTime(2015, 7, 15));
  const DateTime time = DateTime(2015, 7, 14) + TimeSpan::FromMilliseconds(1);
  const GUID first = GUIDGen::CreateGUID(time), second = GUIDGen::CreateGUID(time);
  // One millisecond after the start of the count, shifted by 22 bits, is 4,194,304. The count adds
  // 0 and the machine 5.
  EXPECT_EQ(first.Value, 4'194'309u);
  EXPECT_EQ(second.Uniquifier(), 1);
  EXPECT_EQ(second.MachineId(), 5);
  EXPECT_EQ(second.TimeStamp(), time);
}

TEST(GUIDGen, NeverRepeatsAnIdWhateverTheClockDoes) {
  GUIDGen::Init(1);
  HeldClock clock(DateTime(2030, 1, 1));
  uint64_t last = 0;
  for (int i = 0; i < 3 * 4096; ++i) {
    // The clock stands still and then falls back by a year, yet the ids must go on rising.
    if (i == 5000) clock.Set(DateTime(2029, 1, 1));
    const uint64_t id = GUIDGen::CreateGUID().Value;
    ASSERT_GT(id, last) << i;
    last = id;
  }
}

TEST(GUIDGroup, MapsIdsToHandles) {
  const GUID a{~0ull}, b{~0ull - 1}, c{~0ull - 2};
  const int32_t handle = GUIDGroup::ConvertHandle(a);
  EXPECT_EQ(GUIDGroup::ConvertHandle(a), handle);
  // A temporary handle comes from the same sequence, but has no id behind it.
  EXPECT_EQ(GUIDGroup::CreateHandleTemporary(), handle + 1);
  EXPECT_EQ(GUIDGroup::ConvertHandle(b), handle + 2);
  EXPECT_FALSE(GUIDGroup::GetGUID(handle + 1));

  // Refused because b already has a handle, and in the next line because c has none to pass on.
  EXPECT_FALSE(GUIDGroup::UpdateGuid(a, b));
  EXPECT_FALSE(GUIDGroup::UpdateGuid(c, GUID{~0ull - 3}));
  EXPECT_TRUE(GUIDGroup::UpdateGuid(a, c));
  EXPECT_EQ(GUIDGroup::GetGUID(handle), c);
  EXPECT_EQ(GUIDGroup::GetHandle(a), 0);
  GUIDGroup::RemoveHandle(handle);
  EXPECT_EQ(GUIDGroup::GetHandle(c), 0);
  GUIDGroup::RemoveHandle(handle + 2);
}

TEST(DateTimeConverter, CountsWholeSecondsFrom2010) {
  using namespace DateTimeConverter;
  EXPECT_EQ(DateTimeToSeconds(DateTime(2010, 1, 1, 0, 0, 1)), 1);
  // Half a second before 2010 is cut towards zero, not down to -1.
  EXPECT_EQ(DateTimeToSeconds(DateTime(2009, 12, 31, 23, 59, 59, 500)), 0);
  EXPECT_EQ(SecondsToDateTime(86400), DateTime(2010, 1, 2));
  EXPECT_EQ(SecondsToDateTime(-2147483648), DateTime(1941, 12, 13, 20, 45, 52));
}

}  // namespace
}  // namespace IES
