// Where those who follow somebody come to rest, partners and companions alike: apart from everybody, not between their leader and whom he
// can talk to, and, as the camera sees it, not in front of these two.
//
//   Company company{.Leader = hero};
//   company.People.push_back({place, .IsHost = true});
//   if (company.IsInTheWay(here)) WalkTo(company.PlaceNear(here, isGround));
#pragma once

#include <optional>
#include <vector>

#include "base/Func.h"
#include "foundation/Util/Vec2.h"

namespace GameCommon {

struct Company {
  struct Person {
    Util::Vec2 Place;     // or where he is going
    bool IsHost = false;  // who stands there to be talked to
  };
  static constexpr double Reach = 6;  // from the leader: who is farther away doesn't matter

  Util::Vec2 Leader;
  std::vector<Person> People;  // without the leader and who looks for a place

  // Whether somebody of that width who stands at `place` is between the person and the camera.
  static bool Hides(Util::Vec2 place, double width, Util::Vec2 person);

  // Where somebody lets a leader pass who walks that way (a unit vector) towards his place; unset if he won't come nearer than `room`.
  static std::optional<Util::Vec2> AsideOf(Util::Vec2 leader, Util::Vec2 way, Util::Vec2 place, double room);

  // Whether whoever rests there has to step aside.
  bool IsInTheWay(Util::Vec2 place) const { return Shortage(place) > 0.25; }
  // The wanted place if it is free, else the nearest free one beside the leader; without any, the one that hides and touches the least.
  Util::Vec2 PlaceNear(Util::Vec2 wanted, const Func<bool(Util::Vec2)>& isGround) const;

 private:
  // How much room is lacking there.
  double Shortage(Util::Vec2 place) const;
};

}  // namespace GameCommon
