#include <gtest/gtest.h>

#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "frontend/terminal/Evening.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"

namespace {

struct MessageStepsTest : testing::Test {
  LogLines log;
  Tests::Play play;
};

TEST_F(MessageStepsTest, TheHeroIsBackInTheChatAfterTheNextLogin) {
  play.Enter();
  Terminal::Chat(*play);
  Terminal::LeaveAndComeBack(*play);
  Terminal::Chat(*play);
  EXPECT_EQ(log.Take().find("E "), std::string::npos);
}

}  // namespace
