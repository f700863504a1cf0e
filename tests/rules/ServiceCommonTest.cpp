#include <gtest/gtest.h>

#include "rules/ServiceCommon/Channel.h"
#include "rules/ServiceCommon/FamilyCash.h"

using namespace ServiceCommon;

TEST(ChannelCodeParser, CodesComeBack) {
  using namespace ChannelCodeParser;
  EXPECT_EQ(Parse(3, 1001, 2), "3-1001-2");
  EXPECT_EQ(ParseLocal(1001), "0-1001-0");
  EXPECT_EQ(GetValueFromCode("3-1001-2"), (Code{3, 1001, 2}));
  for (const char* text : {"", "1-2", "1-2-3-4", "1-x-3", "-1-5-0", "1-2-", "1-2-99999999999"})
    EXPECT_EQ(GetValueFromCode(text), Code{}) << text;
}

TEST(FamilyCash, TwoOrdersOfSpending) {
  struct Case {
    bool payFirst;
    int32_t change, pay, free, usedPay, usedFree;
  };
  for (const Case& c : {Case{true, -120, 0, 30, 100, 20},
                        {false, -120, 30, 0, 70, 50},
                        {true, -40, 60, 50, 40, 0},
                        {false, -40, 100, 10, 0, 40},
                        {true, -200, 100, 50, 7, 8},
                        {false, 10, 100, 50, 7, 8},
                        {true, INT32_MIN, 100, 50, 7, 8}}) {
    FamilyCash cash(100, 50);
    cash.UsingCash(7, 8);
    c.payFirst ? cash.VirtualUsing(c.change) : cash.VirtualUsing_1(c.change);
    EXPECT_EQ(cash.CurrPayCash, c.pay) << c.change;
    EXPECT_EQ(cash.CurrFreeCash, c.free) << c.change;
    EXPECT_EQ(cash.GetUsingPayCash(), c.usedPay) << c.change;
    EXPECT_EQ(cash.GetUsingFreeCash(), c.usedFree) << c.change;
  }
}
