#include <gtest/gtest.h>

#include "frontend/terminal/Evening.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"

namespace {

using LocalServices::Fault;

struct MessageStepsTest : testing::Test {
  LogLines log;
  Tests::Play play;
};

TEST_F(MessageStepsTest, WhatAMailBringsIsEverywhereOnce) {
  play.Enter();
  Terminal::TakeMails(*play);
  EXPECT_NE(Tests::HoldingsInClient(play).find("Potion: count 3"), std::string::npos) << "from the mail of the day";
  int32_t ores = 0;
  for (const Fault fault : {Fault::None, Fault::RequestLost, Fault::AnswerLost}) {
    play.Service->With("me", [&](LocalServices::Account& account) {
      LocalServices::StoredMail mail;
      mail.attach = "1:40:2";
      play.Service->SendMail(account, mail);
    });
    play.Service->SetFaults([fault, isFirst = true](std::string_view name) mutable {
      return name == "FamilyMailRecv" && std::exchange(isFirst, false) ? fault : Fault::None;
    });
    if (fault == Fault::None) {
      Terminal::TakeMails(*play);
    } else {
      EXPECT_THROW(Terminal::TakeMails(*play), Terminal::Disconnected);
      play->Restart();
      play.Enter();
      Terminal::TakeMails(*play);
    }
    Tests::SaveAll(play);
    const std::string seen = Tests::HoldingsInClient(play);
    EXPECT_NE(seen.find(Format("Item Ore: count {0}\n", ores += 2)), std::string::npos) << seen;
    EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play)), "");
    EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play)), "");
  }
}

TEST_F(MessageStepsTest, TheHeroIsBackInTheChatAfterTheNextLogin) {
  play.Enter();
  Terminal::Chat(*play);
  Terminal::LeaveAndComeBack(*play);
  Terminal::Chat(*play);
  EXPECT_EQ(log.Take().find("E "), std::string::npos);
}

}  // namespace
