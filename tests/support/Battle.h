// Two fields of the sample world where 500 monsters of two packs fight each other, and 20 players with their
// fellows fight them all: they die and come back, win, drink and level up. The zone, its scripts and its service
// are those of the game, but all depends on the seed alone: no thread, clock or address.
//
//   Battle battle(7);
//   battle.Run(60);
//   std::cout << battle.Outcome();
#pragma once

#include "tests/support/Dice.h"
#include "tests/support/Stage.h"

namespace Tests {

class Battle {
 public:
  static constexpr int32_t kPlayers = 20, kMonsters = 500;
  // Seconds, as a busy zone has them.
  static constexpr double kFrame = 0.1;

  explicit Battle(uint64_t seed);
  ~Battle();

  void Frame();
  // So many seconds of the game.
  void Run(double seconds);

  // Of players, monsters and fellows.
  int32_t Count(const Func<bool(ZoneServerLib::FieldObject&)>& which) const;
  // Every character with its place and state, and what the players have: a line for each.
  std::string Outcome() const;

 private:
  struct Service;
  struct Adventurer;

  const Dice dice_;
  const std::shared_ptr<Service> service_;
  Stage stage_;
  std::vector<std::unique_ptr<Adventurer>> adventurers_;
  std::vector<std::shared_ptr<ZoneServerLib::FieldMap>> fields_;
  size_t frames_ = 0;
};

}  // namespace Tests
