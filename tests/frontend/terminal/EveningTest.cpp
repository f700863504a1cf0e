// An evening of play, as fast as the machine can.
#include <gtest/gtest.h>

#include "frontend/terminal/Evening.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"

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

}  // namespace
