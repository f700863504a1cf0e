// The whole zone for a long time, with as many players and monsters as a field holds.
#include "tests/support/Battle.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <cstdlib>
#include <iostream>

#include "base/Text.h"
#include "tests/support/LogLines.h"

using Tests::Battle;
using ZoneServerLib::Contracts::EFOTag;

namespace {

std::string Complaints(LogLines& log) {
  const std::string lines = log.Take();
  std::string complaints;
  for (const auto line : Split(lines, '\n'))
    if (!line.empty() && !line.starts_with("I ")) complaints += std::string(line) + '\n';
  return complaints;
}

// For five minutes, or for an hour if there is time for it: ./test --long.
TEST(BattleTest, GoesOnAndOnInTheSameMemory) {
  const double minutes = std::getenv("LONG_TESTS") ? 60 : 5;
  LogLines log;
  Battle battle(1);
  battle.Run(120);
  EXPECT_EQ(Complaints(log), "");
  const size_t memory = mallinfo2().uordblks;
  battle.Run((minutes - 2) * 60);
  EXPECT_EQ(Complaints(log), "");
  EXPECT_LE(mallinfo2().uordblks, memory * 1.02);
  EXPECT_EQ(battle.Count([](auto& fc) { return fc.HasTag(EFOTag::PC); }), Battle::kPlayers);
  // Dead monsters are replaced a few seconds later.
  EXPECT_GT(battle.Count([](auto& fc) { return fc.IsInCombat(); }), Battle::kMonsters * 0.8);
}

TEST(BattleTest, DependsOnItsSeedAlone) {
  const auto outcome = [](uint64_t seed) {
    Battle battle(seed);
    battle.Run(60);
    return battle.Outcome();
  };
  const std::string first = outcome(1), hash = std::to_string(std::hash<std::string>()(first));
  // The death test runs in another process, which starts this test anew.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT((std::cerr << hash, std::_Exit(0)), testing::ExitedWithCode(0), hash);
  EXPECT_EQ(outcome(1), first);
  EXPECT_NE(outcome(2), first);
}

}  // namespace
