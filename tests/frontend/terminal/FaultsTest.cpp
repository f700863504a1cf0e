// Evenings of play with a service that fails: the first requests of each name meet these faults, one after the other. The
// hero tries again, after a new login if need be. In the end client, zone and service agree, and the service's book shows
// that nothing was lost on the way.
#include <gtest/gtest.h>

#include <map>

#include "frontend/terminal/Evening.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"

namespace {

using LocalServices::Account;
using enum LocalServices::Fault;

// What an account has, by name: in numbers, since texts belong to the service's thread.
std::map<std::string, int64_t> Sums(const Account& account) {
  std::map<std::string, int64_t> sums;
  const auto add = [&](std::string_view what, int64_t id, int64_t count) { sums[std::string(what) + ' ' + std::to_string(id)] += count; };
  sums["gold"] = account.Family.CurrentGameMoney;
  if (account.Family.CurrentCash) sums["cash"] = account.Family.CurrentCash->TP + account.Family.CurrentCash->BonusTP;
  for (const auto& hero : account.Characters) {
    sums["experience"] += hero.Exp;
    for (const auto& job : hero.Jobs) add("job", job.ClassId, 1 + job.JobExp());
    for (const auto& [classId, ability] : hero.Abilities) add("ability", classId, ability.Level);
    for (const auto& item : hero.Items) add("item", item.ClassId, item.StackCount());
    for (const auto& quest : hero.QuestProgressCheckers) add("quest", quest.ClassId, quest.GetOrDefault("Status", 0));
  }
  for (const auto& item : account.Family.FamilyStorage) add("item", item.ClassId, item.StackCount());
  for (const auto& item : account.Family.FamilyItems) add("family item", item.ClassId, item.StackCount);
  for (const auto& fellow : account.Family.FamilyFellows) add("fellow", fellow.ClassId, 1 + fellow.Exp + fellow.Rank);
  for (const auto& companion : account.Family.FamilyCompanions) add("companion", companion.ClassId, 1 + companion.Exp);
  for (const auto& vidaru : account.Family.FamilyVidarus) add("vidaru", vidaru.ClassId, 1 + vidaru.Exp + vidaru.Rank);
  for (const auto& achievement : account.Family.Achievements) add("achievement", achievement.ClassId, achievement.Value);
  return sums;
}

struct FaultsTest : testing::TestWithParam<std::vector<LocalServices::Fault>> {
  LogLines log;
  // Those of the service, until it ends.
  std::map<std::string, size_t, std::less<>> requests;  // so many of each name
  std::map<std::string, int64_t> sums;
  std::string book;
  Tests::Play play;

  FaultsTest() {
    play.Service->SetFaults([this](std::string_view name) {
      const size_t before = requests[std::string(name)]++;
      if (getenv("SHOW") && before < GetParam().size()) printf("   %s\n", std::string(name).c_str());
      return before < GetParam().size() ? GetParam()[before] : None;
    });
    play.Service->Listen([this](std::string_view name, bool isDone, const Account& account) {
      if (!isDone) return void(sums = Sums(account));
      for (const auto& [what, count] : Sums(account))
        if (const int64_t change = count - std::exchange(sums[what], count))
          book += std::string(name) + ": " + what + (change > 0 ? " +" : " ") + std::to_string(change) + '\n';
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
  const std::string seen = Tests::HoldingsInClient(play);
  if (getenv("SHOW")) printf("%s\n%s", seen.c_str(), play.Service->With("me", [&](auto&) { return book; }).c_str());
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play)), "") << "in the zone";
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play)), "") << "in the service";
}

using Faults = std::vector<LocalServices::Fault>;
INSTANTIATE_TEST_SUITE_P(Each, FaultsTest,
                         testing::Values(Faults{}, Faults{Refused}, Faults{RequestLost}, Faults{AnswerLost}, Faults{Late},
                                         Faults{Refused, RequestLost, AnswerLost, Late}));

}  // namespace
