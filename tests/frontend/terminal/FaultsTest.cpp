// Evenings of play with a service that fails: the first requests of each name meet these faults, one after the other. The
// hero tries again, after a new login if need be. In the end client, zone and service agree.
#include <gtest/gtest.h>

#include <map>

#include "frontend/terminal/Evening.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"

namespace {

using enum LocalServices::Fault;

struct FaultsTest : testing::TestWithParam<std::vector<LocalServices::Fault>> {
  LogLines log;
  std::map<std::string, size_t, std::less<>> requests;  // so many of each name; the service's until it ends
  Tests::Play play;

  FaultsTest() {
    play.Service->SetFaults([this](std::string_view name) {
      const size_t before = requests[std::string(name)]++;
      if (getenv("SHOW") && before < GetParam().size()) printf("   %s\n", std::string(name).c_str());
      return before < GetParam().size() ? GetParam()[before] : None;
    });
  }

  bool IsInField() const { return play->Client.IsAuthorized() && play->Client.Player; }
  void Insist(const Terminal::Step& step) {
    std::string failures;
    for (int32_t tries = 0; tries < 30; ++tries) {
      try {
        if (!IsInField()) play.Enter();
        return step.Play(*play);
      } catch (const std::exception& failure) {
        failures += std::string("\n") + failure.what();
        if (getenv("SHOW")) printf("%s: %s\n", step.Name.data(), failure.what());
        if (!IsInField() || dynamic_cast<const Terminal::Disconnected*>(&failure)) play->Restart();
      }
    }
    FAIL() << step.Name << failures;
  }
};

TEST_P(FaultsTest, NothingIsLostAndNothingCountsTwice) {
  for (const auto& step : Terminal::Evening()) Insist(step);
  Insist({"The end", [](Terminal::Session&) {}});
  Tests::SaveAll(play);
  if (getenv("SHOW")) printf("%s\n", Tests::HoldingsInClient(play).c_str());
  const std::string seen = Tests::HoldingsInClient(play);
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play)), "") << "in the zone";
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play)), "") << "in the service";
}

using Faults = std::vector<LocalServices::Fault>;
INSTANTIATE_TEST_SUITE_P(Each, FaultsTest,
                         testing::Values(Faults{Refused}, Faults{RequestLost}, Faults{AnswerLost}, Faults{Late},
                                         Faults{Refused, RequestLost, AnswerLost, Late}));

}  // namespace
