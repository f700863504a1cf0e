// What fights with each kind of beast are like: how much of the hero's health its plain and its marked blows take, and how long
// it lasts. Beasts are weighed by these figures.
#pragma once

#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "client/Session/Client.h"

namespace Packet::Message {
struct PKS_ZC_FIELDOBJECT_DAMAGE;
}

namespace Terminal {

class BeastTable {
 public:
  // Notes whatever happens to the player from now on.
  explicit BeastTable(ClientLib::Client& client);
  BeastTable(const BeastTable&) = delete;

  // A kind at a level, with the middle of what was noted: some blows are lucky, and some beasts flee. Blows are in % of his health.
  struct Line {
    int32_t Level = 0;
    Str Beast;
    size_t Felled = 0;
    std::optional<double> HeroLevel, Plain, Marked, Seconds;
  };
  std::vector<Line> Lines() const;
  Str Text() const;

 private:
  struct Figures {
    std::vector<double> HeroLevels, Plain, Marked, Seconds;
  };
  struct Fight {
    double Begin = 0, LastBlow = 0;
  };

  void Note(const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE& blow);

  ClientLib::Client& client_;
  std::map<std::pair<int32_t, Str>, Figures> kinds_;  // by level and class
  std::map<int32_t, Fight> fights_;                   // by the beast's handle
  // When what was marked has struck last, by attacker and kind of skill object: a pool may lie there while the next blow falls.
  std::map<std::pair<int32_t, Str>, double> marks_;
  Subscription listening_;
};

}  // namespace Terminal
