// An evening of play, as fast as the machine can.
#include <gtest/gtest.h>

#include "client/Chat/ChatOperations.h"
#include "engine/Log.h"
#include "frontend/terminal/Evening.h"
#include "tests/support/Game.h"
#include "tests/support/LogLines.h"
#include "tests/support/UndeclaredColumns.h"

namespace {

TEST(EveningTest, EachStepComesAboutAndOnTheNextEveningAgain) {
  LogLines log;
  Tests::Play play;
  play.Enter();
  for (const char* evening : {"first", "second"}) {
    for (const auto& step : Terminal::Evening()) {
      SCOPED_TRACE(Format("{0}, {1} evening", step.Name, evening));
      ASSERT_NO_THROW(step.Play(*play)) << play.Story;
    }
  }
}

TEST(EveningTest, BeginsInTheMeadowWhereverTheLastOneHasEnded) {
  constexpr int32_t kSnow = 21002, kMeadow = 1001;
  Tests::Play play;
  play->EnterField(play->Login(play.Service->Url(), "operator", "Rovers", "Hero"));
  ReqZoneChat(play->Client, 0, "@@findallwarpstatue");
  play->Run(1);
  ReqZoneChat(play->Client, 0, Format("@@move_zone {0}", kSnow));
  play->WaitUntil("snow", [&] { return play->IsPlayerReady() && play->Client.ZoneId() == kSnow; });
  Terminal::Evening()[0].Play(*play);
  EXPECT_EQ(play->Client.ZoneId(), kMeadow);
}

// With all that the player sees. The log tells of nothing that has gone wrong.
struct SeenEveningTest : Tests::Game {};
TEST_F(SeenEveningTest, LeavesNobodyWorried) {
  LogLines log;
  Tests::UndeclaredColumns columns;
  std::string worries;
  engine::Log::Sink([&worries](engine::Log::Severity severity, std::string_view line) {
    if (severity != engine::Log::Severity::Message) worries += std::string(line) + '\n';
  });
  for (const auto& step : Terminal::Evening()) {
    SCOPED_TRACE(step.Name);
    EXPECT_NO_THROW(step.Play(*play)) << play.Story;
    EXPECT_EQ(worries + log.TakeErrors(), "");
    worries.clear();
  }
  EXPECT_EQ(columns.Take(), "");
  engine::Log::Sink(nullptr);
}

}  // namespace
