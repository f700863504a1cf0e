#include <gtest/gtest.h>

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Sound/Mixer.h"
#include "frontend/terminal/Session.h"
#include "tests/support/MainScene.h"
#include "tests/support/Play.h"

// The game's own tables, from the zone's row to what is played.
TEST(FieldSounds, BelongToTheZoneAndAreHeardWhereTheHeroIs) {
  Tests::Play play;
  play.Enter();
  Tests::MainScene main;
  main.Run(0.5f);
  EXPECT_EQ(main.Played(), "stream birds meadow");
  const Util::Vec2 hero = play->Client.Player->Position();
  EXPECT_EQ(engine::Mixer::PlaceOf(1), (engine::Vector3{static_cast<float>(hero.X), 0, static_cast<float>(hero.Y)}));
  main.Run(200);
  EXPECT_EQ(main.Played(), "town");
}
