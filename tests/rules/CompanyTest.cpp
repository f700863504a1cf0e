#include <gtest/gtest.h>

#include "rules/GameCommon/Company.h"

namespace GameCommon {
namespace {

using Util::Vec2;

bool Everywhere(Vec2) { return true; }

TEST(Company, RestsBesideItsLeaderAndWhomHeTalksTo) {
  const Vec2 hero{10, 10}, toCamera{-0.7, 0.7};
  // Whichever way the host stands from the hero, and wherever the followers were.
  for (int way = 0; way < 360; way += 30) {
    const Vec2 host = hero + Vec2(0, 2).RotateAngle(way), between = (hero + host) * 0.5;
    Company company{hero, {{host, true}}};
    for (const Vec2 bad : {hero, host, between, hero + toCamera, host + toCamera}) EXPECT_TRUE(company.IsInTheWay(bad)) << way;
    for (const Vec2 start : {hero, host, between, host}) {
      const Vec2 place = company.PlaceNear(start, Everywhere);
      EXPECT_FALSE(company.IsInTheWay(place)) << way;
      EXPECT_LT(place.DistanceTo(hero), 4) << way;
      for (const auto& other : company.People) EXPECT_GT(place.DistanceTo(other.Place), 1) << way;
      company.People.push_back({place});
    }
  }
}

TEST(Company, MovesNobodyWithoutNeed) {
  const Company company{{0, 0}, {{{3, 0}}, {{5, 5}, true}}};
  EXPECT_EQ(company.PlaceNear({0, -2}, Everywhere), Vec2(0, -2));
  // The way to a host out of reach is free.
  EXPECT_FALSE(company.IsInTheWay({2.5, 2.5}));
  // A wall on one side, and no ground at all.
  EXPECT_GT(company.PlaceNear({0, 0}, [](Vec2 place) { return place.X > 1; }).X, 1);
  EXPECT_EQ(company.PlaceNear({0, 0}, [](Vec2) { return false; }), Vec2(0, 0));
}

}  // namespace
}  // namespace GameCommon
