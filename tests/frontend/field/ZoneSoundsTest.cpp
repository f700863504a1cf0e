#include "client/World/FieldObject.h"
#include "engine/Sound/Mixer.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/shell/GameManager.h"
#include "tests/support/Game.h"
#include "tests/support/MainScene.h"

namespace {

struct ZoneSoundsTest : Tests::Game {};

// The game's own tables, from the zone's row to what is played.
TEST_F(ZoneSoundsTest, BelongToTheZoneAndAreHeardWhereTheHeroIs) {
  Tests::MainScene main;
  ZoneBuilder::ZoneIDChanged(client.ZoneId(), client.CurrentMapType);
  play->WaitUntil("zone", [] { return ZoneBuilder::IsReady(); });
  main.Run(0.5f);
  const std::string played = main.Played();
  for (const char* sound : {"meadow", "stream", "birds"}) EXPECT_NE(played.find(sound), std::string::npos) << played;
  const Util::Vec2 hero = client.Player->Position();
  EXPECT_EQ(engine::Mixer::PlaceOf(1) * engine::Vector3(1, 0, 1),
            (engine::Vector3{static_cast<float>(hero.X), 0, static_cast<float>(hero.Y)}));
}

}  // namespace
